#pragma once
#include <stdexcept>
#include <string_view>

#include "platform/ui/Scenery.h"
#include "rules/Disposable.h"

namespace battle {
class UnitLooks;
}
namespace meta {
class SkinModel;
}

namespace screens {
using namespace base;

inline constexpr std::string_view kHeroRole = "hero";   // as scenes name him

/// Puts him into a scene, as he looks in this skin.
void ShowHero(platform::Scenery& scene, const meta::SkinModel& skin, const battle::UnitLooks& looks);

class HeroRenderSessionMultipleRequest final : public std::logic_error {
public:
    HeroRenderSessionMultipleRequest() : logic_error("There can be only one Hero Render Session at time") {}
};

/// A hero on a stage, until it is disposed. He stays there, but follows nobody any more.
class HeroStageRenderSession final : public virtual battle::IDisposable {
public:
    HeroStageRenderSession(platform::Scenery& stage, const battle::UnitLooks& looks) : _stage(stage), _looks(looks) {}

    /// The stage as it was last drawn: empty before its first frame.
    const platform::RenderTarget& Texture() const { return _stage->Drawn(); }
    /// As he looks in this skin, and from the front.
    void SetHero(const meta::SkinModel& hero);
    void RotateHorizontal(float degrees);   // a finger that moves to the right turns him by more than 0

    void Dispose() override { _stage = {}; }
    bool IsDisposed() const noexcept { return !_stage; }

private:
    platform::Handle<platform::Scenery> _stage;
    const battle::UnitLooks& _looks;
    float _turn = 0;
};

/// Gives the stage to one page at a time.
class HeroStageRenderService final : public virtual Object {
public:
    explicit HeroStageRenderService(const battle::UnitLooks& looks) : _looks(looks) {}
    /// `stage` has a scene with a `hero`, who stays until there is another. Raises `HeroRenderSessionMultipleRequest`
    /// while the last session lives.
    Ref<HeroStageRenderSession> StartRender(platform::Scenery& stage, const meta::SkinModel* hero = nullptr);

private:
    const battle::UnitLooks& _looks;
    Ref<HeroStageRenderSession> _session;
};

}   // namespace screens
