#pragma once
#include <string>
#include <vector>

#include "engine/ui/InteractableGates.h"
#include "engine/ui/Screen.h"
#include "looks/TutorialMessageConfigs.h"
#include "looks/TypeTextAnimationPlayer.h"
#include "meta/lobby/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "rules/view/IBattleScreen.h"

namespace screens {
using namespace base;

class TutorialMessageScreen final : public engine::ScreenView<TutorialMessageScreenPresenter> {
public:
    struct PositionPreset {
        battle::TutorialMessagePosition Id{};
        float Y = 0;   // of the panel, from the middle of the page
        BOOST_DESCRIBE_CLASS(PositionPreset, (), (Id, Y), (), ())
    };
    struct PortraitPreset {
        std::string Id, Sprite;
        BOOST_DESCRIBE_CLASS(PortraitPreset, (), (Id, Sprite), (), ())
    };
    /// How the parts lie for a `MessageConfigType`, each seen from its anchors. Several messages share one.
    struct MessageConfig {
        std::string Id;
        glm::vec2 AngelPosition{0}, AngelSize{0};             // the portrait
        glm::vec2 BackgroundPosition{0}, BackgroundSize{0};   // the panel, seen from where the message stands
        glm::vec2 BackgroundBottomPosition{0};                // the mark that there is more
        glm::vec2 DescriptionSize{0}, DescriptionPosition{0};
        BOOST_DESCRIBE_CLASS(MessageConfig, (),
                             (Id, AngelPosition, AngelSize, BackgroundPosition, BackgroundSize,
                              BackgroundBottomPosition, DescriptionSize, DescriptionPosition),
                             (), ())
    };
    /// Puts every part as the message wants it: the view may come from another one.
    void Fill(const battle::TutorialMessageConfigs::TutorialMessageConfig& message);

    platform::Handle<platform::LocalizedText> Speaker, Message;
    platform::Handle<platform::Text> MessageText;
    platform::Handle<platform::Image> PortraitImage;
    platform::Handle<platform::Button> HideButton;   // over the whole page, below the panel
    platform::Handle<platform::SceneObject> Panel, Background, Portrait, NextMark;
    platform::Handle<battle::TypeTextAnimationPlayer> TypeTextAnimationPlayer;
    std::vector<PositionPreset> PositionPresets;
    std::vector<PortraitPreset> PortraitPresets;
    std::vector<MessageConfig> MessageConfigs;
    BOOST_DESCRIBE_CLASS(TutorialMessageScreen, (),
                         (Speaker, Message, MessageText, PortraitImage, HideButton, Panel, Background, Portrait,
                          NextMark, TypeTextAnimationPlayer, PositionPresets, PortraitPresets, MessageConfigs),
                         (), ())
};

/// One thing that somebody says, in a lesson or a dialog.
class TutorialMessageScreenPresenter final : public engine::Screen<TutorialMessageScreen>,
                                             public virtual battle::ITutorialMessage {
public:
    TutorialMessageScreenPresenter(battle::TutorialMessageConfigs& configs, engine::IUiInteractableGate& gate,
                                   Frames& frames)
        : _configs(configs), _gate(gate), _frames(frames) {}
    void Show(std::string id, meta::MessageShowParams params);

    Task<> Closed() override;
    void Close() override { Dispose(); }

private:
    battle::TutorialMessageConfigs& _configs;
    engine::IUiInteractableGate& _gate;
    Frames& _frames;
};

}   // namespace screens
