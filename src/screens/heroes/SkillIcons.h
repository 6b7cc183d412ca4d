#pragma once
#include <span>
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/heroes/Heroes.h"
#include "meta/heroes/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"

namespace battle {
class StatusLooks;
}

namespace screens {
using namespace base;

/// What a hero can do, as a row of icons. A tap tells about one.
class SkillIcons final : public platform::Component {
public:
    explicit SkillIcons(battle::StatusLooks& looks) : _looks(looks) {}

    void Show(std::span<const Ref<meta::SkillModel>> skills);
    /// Opens what each says, until the token ends.
    void Bind(engine::IPrecedentNavigation& navigation, CancellationToken ct);
    /// They stay to be seen and tell nothing, until others are shown.
    void Unbind() { _skills.clear(); }

private:
    Task<> Tell(std::size_t index, engine::IPrecedentNavigation& navigation, CancellationToken ct);

    battle::StatusLooks& _looks;
    std::vector<platform::Handle<platform::Button>> _buttons;
    std::vector<platform::Handle<platform::Image>> _icons;
    std::vector<platform::Handle<platform::Canvas>> _layers;   // the one that is told about stays bright
    std::vector<Ref<meta::SkillModel>> _skills;
    BOOST_DESCRIBE_CLASS(SkillIcons, (), (), (), (_buttons, _icons, _layers))
};

class HeroSkillInfoPopupScreen final : public engine::ScreenView<HeroSkillInfoPopupScreenPresenter> {
public:
    platform::Handle<platform::SceneObject> Panel;
    platform::Handle<platform::LocalizedText> Description;
    platform::Handle<platform::Button> BackgroundButton;
    BOOST_DESCRIBE_CLASS(HeroSkillInfoPopupScreen, (), (Panel, Description, BackgroundButton), (), ())
};

/// Beside a skill's icon: what it does.
class HeroSkillInfoPopupScreenPresenter final : public engine::Screen<HeroSkillInfoPopupScreen> {
public:
    void Show(std::string description, glm::vec2 place);
};

}   // namespace screens
