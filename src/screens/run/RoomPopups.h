/*
 * Declares the popups as pairs: a view that holds handles to the widgets, and a presenter whose
 * Show fills them and waits for a button. The second template argument of engine::Screen is the
 * type of the answer, bool for the two questions and left out where the player merely confirms.
 * The widgets are public because the presenters write to them directly. Presenters that need a
 * service take it by reference in the constructor.
 */
#pragma once
// What happens in the rooms of a run beside fights. They only tell and ask; the run does it.
#include "engine/ui/Screen.h"
#include "engine/ui/Widgets.h"
#include "meta/run/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Slider.h"

namespace platform {
// Only references to it are kept here, so the name is enough; the source file includes the full
// type.
class Audio;
}

namespace screens {
using namespace base;

// Questions: true if the player dares

class AltarScreen final : public engine::ScreenView<AltarScreenPresenter> {
public:
    platform::Handle<platform::Button> OkButton, CancelButton;
    // Boost.Describe knows only the members listed here, so a new field must be added to be seen
    // by code that walks the description. After the class name come the bases, then the public,
    // protected and private members.
    BOOST_DESCRIBE_CLASS(AltarScreen, (), (OkButton, CancelButton), (), ())
};
// OkButton answers true and CancelButton false; the caller acts on it.
class AltarScreenPresenter final : public engine::Screen<AltarScreen, bool> {
public:
    void Show();
};

class ChestScreen final : public engine::ScreenView<ChestScreenPresenter> {
public:
    platform::Handle<platform::Button> OkButton, CancelButton;
    BOOST_DESCRIBE_CLASS(ChestScreen, (), (OkButton, CancelButton), (), ())
};
class ChestScreenPresenter final : public engine::Screen<ChestScreen, bool> {
public:
    void Show();
};

// What came of it

class ChestRewardScreen final : public engine::ScreenView<ChestRewardScreenPresenter> {
public:
    platform::Handle<platform::Button> OkButton;
    platform::Handle<platform::Text> Soft, Hard, Cards;
    // Each panel goes with the text of the same name and is switched off when that amount is not
    // above zero.
    platform::Handle<platform::SceneObject> SoftPanel, HardPanel, CardsPanel;
    platform::SoundName FortuneEvent = "event:/UI/fortune";
    BOOST_DESCRIBE_CLASS(ChestRewardScreen, (),
                         (OkButton, Soft, Hard, Cards, SoftPanel, HardPanel, CardsPanel, FortuneEvent), (), ())
};
class ChestRewardScreenPresenter final : public engine::Screen<ChestRewardScreen> {
public:
    explicit ChestRewardScreenPresenter(platform::Audio& audio) : _audio(audio) {}
    void Show(meta::Reward reward);

private:
    // Held by reference, so the audio must outlive the presenter.
    platform::Audio& _audio;
};

class DamageScreen final : public engine::ScreenView<DamageScreenPresenter> {
public:
    platform::Handle<platform::Button> OkButton;
    platform::Handle<platform::LocalizedText> HpInfo;
    platform::Handle<platform::Slider> HpSlider, DamageBackground;   // what is left, over what there was
    // Passed to HpInfo as hex strings, next to the numbers they belong to.
    platform::Colour CurrentHpColor{0x00FF00}, DamageColor{0xFF0000};
    platform::SoundName MisfortuneEvent = "event:/UI/unfortune";
    BOOST_DESCRIBE_CLASS(DamageScreen, (),
                         (OkButton, HpInfo, HpSlider, DamageBackground, CurrentHpColor, DamageColor, MisfortuneEvent),
                         (), ())
};
class DamageScreenPresenter final : public engine::Screen<DamageScreen> {
public:
    explicit DamageScreenPresenter(platform::Audio& audio) : _audio(audio) {}
    /// `currentHp` is the health before it.
    void Show(int damage, int currentHp, int maxHp);

private:
    platform::Audio& _audio;
};

/// Words with one number in them.
class NumberLine final : public platform::Component {
public:
    explicit NumberLine(const platform::Localization& texts) : _texts(texts) {}
    void Show(int number);

private:
    const platform::Localization& _texts;
    platform::Handle<platform::Text> _text;
    // Names the sentence, which is looked up in _texts at every Show before the number is filled
    // in.
    platform::TextName _format;
    // Both fields are private, so they stand in the last list and are still part of the
    // description.
    BOOST_DESCRIBE_CLASS(NumberLine, (), (), (), (_text, _format))
};

class HealScreen final : public engine::ScreenView<HealScreenPresenter> {
public:
    platform::Handle<platform::Button> OkButton;
    // This must be a NumberLine component, which AddRun registers, and not a plain text.
    platform::Handle<NumberLine> HealValue;
    BOOST_DESCRIBE_CLASS(HealScreen, (), (OkButton, HealValue), (), ())
};
class HealScreenPresenter final : public engine::Screen<HealScreen> {
public:
    void Show(int heal);
};

class DungeonBuffScreen final : public engine::ScreenView<DungeonBuffScreenPresenter> {
public:
    platform::Handle<platform::Button> OkButton;
    platform::Handle<NumberLine> ApValue;
    BOOST_DESCRIBE_CLASS(DungeonBuffScreen, (), (OkButton, ApValue), (), ())
};
class DungeonBuffScreenPresenter final : public engine::Screen<DungeonBuffScreen> {
public:
    // Only GetAp is read from the status, to show its number; the popup does not apply it.
    void Show(Ref<battle::IChangeApStatus> status);
};

class DungeonDebuffScreen final : public engine::ScreenView<DungeonDebuffScreenPresenter> {
public:
    platform::Handle<platform::Button> OkButton;
    platform::Handle<NumberLine> ApValue;
    BOOST_DESCRIBE_CLASS(DungeonDebuffScreen, (), (OkButton, ApValue), (), ())
};
// Works as the buff popup does; a negative value gets its minus from NumberLine.
class DungeonDebuffScreenPresenter final : public engine::Screen<DungeonDebuffScreen> {
public:
    void Show(Ref<battle::IChangeApStatus> status);
};

class EmptyRoomScreen final : public engine::ScreenView<EmptyRoomScreenPresenter> {
public:
    platform::Handle<platform::Button> OkButton;
    BOOST_DESCRIBE_CLASS(EmptyRoomScreen, (), (OkButton), (), ())
};
class EmptyRoomScreenPresenter final : public engine::Screen<EmptyRoomScreen> {
public:
    void Show();
};

class FightScreen final : public engine::ScreenView<FightScreenPresenter> {
public:
    /// Who waits behind the doors of a world.
    struct Foes {
        // Compared with the id of the current dungeon's world; the first entry that matches is
        // used.
        std::string WorldId;
        platform::PictureName Fight, Hard;
        BOOST_DESCRIBE_CLASS(Foes, (), (WorldId, Fight, Hard), (), ())
    };
    platform::Handle<platform::Button> OkButton;
    // Switched by the flags of Show: one message with its image, and one of the two titles.
    platform::Handle<platform::SceneObject> AltarMessage, AltarImage, FightMessage, HardMessage, TitleRegular,
        TitleHard;
    platform::Handle<platform::Image> FightImage, HardImage;
    std::vector<Foes> Worlds;   // another one has those of the first
    BOOST_DESCRIBE_CLASS(FightScreen, (),
                         (OkButton, AltarMessage, AltarImage, FightMessage, HardMessage, TitleRegular, TitleHard,
                          FightImage, HardImage, Worlds),
                         (), ())
};
/// A fight that the map did not announce.
class FightScreenPresenter final : public engine::Screen<FightScreen> {
public:
    explicit FightScreenPresenter(const meta::IDungeonProgressService& progress) : _progress(progress) {}
    void Show(bool altar, bool hard);

private:
    // Asked at each Show for the current dungeon, whose world picks the pictures.
    const meta::IDungeonProgressService& _progress;
};

}   // namespace screens
