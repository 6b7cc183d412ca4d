/*
 * Declares the gift popup in layers. ChoiceSettingsContainer says how a type of gift looks,
 * ChoiceItemController draws one gift, ChoicesCollection keeps the focus among them, and the
 * presenter joins these to the choice service and writes the texts. Members that the content fills
 * in are listed in BOOST_DESCRIBE_CLASS: a renamed one must be renamed there too or it won't
 * compile, and a new one that isn't listed is left out of the description without an error.
 */
#pragma once
#include <optional>

#include "engine/ui/CollectionController.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Selectable.h"
#include "meta/run/Screens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace battle {
class CardViewConfig;
}
namespace meta {
class ICardsService;
}
namespace platform {
class Audio;
class Localization;
}   // namespace platform

namespace screens {
using namespace base;
using battle::IChoiceStatus;

// Also built in code for a card, with just Type and Sprite set, so the texts and the preset id can
// be empty.
struct ChoiceConfig {
    battle::ChoiceType Type{};
    PictureName Sprite;
    TextName Description;                // with numbered places
    TextName DescriptionWithoutValues;   // if there is nothing to name, such as a card
    TextName Ending;                     // says that another gift takes its place
    std::string PositionPresetId;        // the picture's size; empty: "Default"
    BOOST_DESCRIBE_CLASS(ChoiceConfig, (),
                         (Type, Sprite, Description, DescriptionWithoutValues, Ending, PositionPresetId), (), ())
};

/// How choices look: content/config/ChoiceSettingsContainer.json.
class ChoiceSettingsContainer final : public virtual Object {
public:
    /// With a card it shows that card's picture. None, and a line in the log, if nobody has described the type.
    std::optional<ChoiceConfig> FirstOrDefault(battle::ChoiceType type, std::optional<battle::CardType> card,
                                               const battle::CardViewConfig& cards) const;
    // Searched in order by Type; the first entry for a type is the one used.
    std::vector<ChoiceConfig> Settings;
    BOOST_DESCRIBE_CLASS(ChoiceSettingsContainer, (), (Settings), (), ())
};

/// One of the offered gifts.
class ChoiceItemController final : public engine::CollectionItemController<Ref<IChoiceStatus>>,
                                   public engine::ISelectable {
public:
    ChoiceItemController(const ChoiceSettingsContainer& settings, const battle::CardViewConfig& cards,
                         platform::Audio& audio)
        : _settingsContainer(settings), _cards(cards), _audio(audio) {}

    // Draws the gift at once, and throws if its size preset is missing.
    void SetModel(Ref<IChoiceStatus> choice) override;
    void Select() override;
    void Unselect() override;
    platform::Button& ItemButton() const { return *_button; }

private:
    // A named size for the picture alone; the item as a whole has the two sizes below.
    struct PositionPreset {
        std::string Id;
        glm::vec2 Size{0};
        BOOST_DESCRIBE_CLASS(PositionPreset, (), (Id, Size), (), ())
    };
    const ChoiceSettingsContainer& _settingsContainer;
    const battle::CardViewConfig& _cards;
    platform::Audio& _audio;

    platform::Handle<platform::Button> _button;
    platform::Handle<platform::Image> _image;
    platform::Handle<platform::SceneObject> _selectFrame, _addCardIcon, _upgradeCardIcon;
    platform::Handle<platform::Text> _text;   // for want of a picture
    // Needs an entry called "Default", which is used for card pictures and for configs that name
    // no preset.
    std::vector<PositionPreset> _positionPresets;
    // Width and height of the item at rest and when focused. Select and Unselect switch between
    // them, and growing from 300 by 416 to 372 by 516 is about 24 percent either way.
    glm::vec2 _size{300, 416}, _selectedSize{372, 516};
    platform::SoundName _selectSound;
    BOOST_DESCRIBE_CLASS(ChoiceItemController, (), (), (),
                         (_button, _image, _selectFrame, _addCardIcon, _upgradeCardIcon, _text, _positionPresets, _size,
                          _selectedSize, _selectSound))
};

/// The offered gifts, of which one is always chosen.
class ChoicesCollection final : public engine::StaticCollectionController<ChoiceItemController, Ref<IChoiceStatus>>,
                                public engine::IIndexSelectableCollection,
                                public engine::IItemSelectableCollection<Ref<IChoiceStatus>>,
                                public engine::IItemSearchSelectableCollection<Ref<IChoiceStatus>> {
public:
    using StaticCollectionController::StaticCollectionController;
    int FocusedIndex() const override { return _focused; }
    void SetFocusedIndex(int index) override;
    // Derived from the index and not stored, so it can't disagree with the focused item. It needs
    // a bound collection with at least one item.
    const Ref<IChoiceStatus>& SelectedItem() const override { return Controllers().at(_focused)->Model(); }
    void SetSelectedItem(const Ref<IChoiceStatus>& gift) override { FindAndFocus(gift); }
    void FindAndFocus(const Ref<IChoiceStatus>& gift) override;

private:
    // An index into Controllers(). SetFocusedIndex writes it last, after the lookup has accepted
    // the index.
    int _focused = 0;
};

// Holds handles and terms and has no behaviour; the presenter sets everything in it.
class ChoicePopupScreen final : public engine::ScreenView<ChoicePopupScreenPresenter> {
public:
    platform::Handle<platform::Button> ApplyButton;
    // Their order gives the index used by the collection, so the first is the one focused on
    // opening.
    std::vector<platform::Handle<ChoiceItemController>> ItemControllers;
    platform::Handle<platform::Text> DescriptionText;
    platform::Handle<platform::Text> NoteText;     // what he needs to know to choose, if anything
    platform::Handle<platform::Text> EndingText;   // of the gift he has, whatever he takes now
    // Patterns with numbered places: CardNote takes the card's cost and short description, the
    // other two take current and maximum health.
    platform::TextName CardNote, HealthNote, FullHealthNote;
    BOOST_DESCRIBE_CLASS(ChoicePopupScreen, (),
                         (ApplyButton, ItemControllers, DescriptionText, NoteText, EndingText, CardNote, HealthNote,
                          FullHealthNote),
                         (), ())
};

/// The gifts between two floors. It goes only when one is taken.
class ChoicePopupScreenPresenter final : public engine::Screen<ChoicePopupScreen> {
public:
    // Stores references, so the services, settings and texts must live longer than the presenter.
    ChoicePopupScreenPresenter(meta::IChoiceService& choiceService, const meta::IDungeonProgressService& progress,
                               const meta::ICardsService& cardsService, const ChoiceSettingsContainer& settings,
                               const battle::CardViewConfig& cards, const platform::Localization& texts)
        : _choiceService(choiceService),
          _progress(progress),
          _cardsService(cardsService),
          _settings(settings),
          _cards(cards),
          _texts(texts) {}
    void Show();
    void Hide();

private:
    // Called on opening and after a click, always with the gift that has just been focused.
    void Describe(const IChoiceStatus& gift);
    // Depends on the gift already held and not on the focus, so Show calls it once and clicks
    // don't.
    void TellWhatEnds();
    // Empty for a gift that is neither a card to add nor a healing; Describe then hides the note.
    std::string NoteOn(const IChoiceStatus& gift) const;
    void Apply();

    meta::IChoiceService& _choiceService;
    const meta::IDungeonProgressService& _progress;
    const meta::ICardsService& _cardsService;
    const ChoiceSettingsContainer& _settings;
    const battle::CardViewConfig& _cards;
    const platform::Localization& _texts;
    // Filled by the first Show and kept over Hide, so that the offer doesn't change when the popup
    // is shown again.
    std::vector<Ref<IChoiceStatus>> _gifts;
    // Null until Show; Hide and Apply rely on it being set.
    Ref<ChoicesCollection> _collection;
    // Never set back, so one presenter applies a single gift.
    bool _applied = false;
};

}   // namespace screens
