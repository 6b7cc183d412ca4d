#pragma once
#include <boost/describe/class.hpp>
#include <optional>
#include <vector>

#include "base/tasks/Frames.h"
#include "platform/assets/ContentPaths.h"
#include "platform/effects/Effects.h"
#include "platform/scene/Component.h"
#include "platform/templates/ContentName.h"
#include "rules/Fwd.h"

namespace battle {

class ParticleSystem;

/// All particles that can be seen at the moment. The picture of the battle takes them from here in each frame:
///
///     stage.AddTo(frame.Effects, EffectView::Of(camera.View));
///     figure.Flash = stage.TintOn(unit);
class ParticleStage final : public virtual Object {
public:
    explicit ParticleStage(const platform::ContentPaths& paths);

    /// For ModelStore::LoadPieces, whose meshes go to SceneFrame::Pieces.
    const platform::Effects& Known() const noexcept { return _known; }
    /// An unknown name raises.
    const platform::Effect& Find(std::string_view name) const;

    void AddTo(platform::EffectPicture& picture, const platform::EffectView& view) const;
    /// The colour that the effects of a unit lend to its figure (linear; alpha: how much).
    glm::vec4 TintOn(const platform::SceneObject& unit) const;

    /// How many play, for tests and the debug panel.
    std::size_t Count() const noexcept { return _playing.size(); }

private:
    friend class ParticleSystem;
    platform::Effects _known;
    std::vector<const ParticleSystem*> _playing;   // the newest last: its light counts most
    struct Afterglow {
        platform::Effect Effect;
        platform::EffectPlace Place;
        float Size = 1;
        const Frames* Clock = nullptr;
        double Began = 0;
        float Seconds() const { return static_cast<float>(Clock->Time() - Began); }
        bool IsOver() const { return Seconds() >= Effect.Length; }
    };
    std::vector<Afterglow> _afterglows;   // nobody owns them any more
    std::uint32_t _lastSeed = 0;
};

/// Plays one of content/effects where its object stands. A blow points along the object; size follows its scale.
class ParticleSystem final : public platform::Component {
public:
    explicit ParticleSystem(ParticleStage& stage) : _stage(stage) {}

    void Play();
    void Stop();
    /// Lets go of it: it plays to its end where it is now, whatever becomes of its object. What loops stops.
    void Release();
    /// Seconds until it is over. 0 for one that lasts until it is stopped.
    float Duration() const;
    /// Lets all its particles live that long from the next `Play` on, so that they fly farther or less far.
    void SetLife(float seconds);

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnRestored() override;

private:
    friend class ParticleStage;
    bool IsPlaying() const;
    const platform::Effect& Shown() const { return _own ? *_own : _stage.Find(_effect); }
    float Seconds() const;
    platform::EffectPlace Where() const;

    ParticleStage& _stage;
    platform::EffectName _effect;
    std::optional<platform::Effect> _own;   // when the authored one was changed
    double _began = 0;
    std::uint32_t _seed = 0;
    bool _goesOn = false;   // what lasts comes back with its unit
    BOOST_DESCRIBE_CLASS(ParticleSystem, (), (), (), (_effect))
};

}   // namespace battle
