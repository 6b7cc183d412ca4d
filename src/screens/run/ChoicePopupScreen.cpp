/*
 * Runs the popup in which one of several gifts is taken. Show binds the gifts to the item
 * controllers, focuses the first and describes it; a click moves the focus and describes the new
 * one, and Apply hands the focused gift to the choice service. The focus in ChoicesCollection is
 * the single record of what is chosen. The look of a gift comes from ChoiceSettingsContainer, both
 * for the items and for the texts below them.
 */
#include "screens/run/ChoicePopupScreen.h"

#include <algorithm>

#include <fmt/format.h>

#include "base/log/EngineLog.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "looks/CardViewConfig.h"
#include "meta/cards/ICardsService.h"
#include "meta/run/Run.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "rules/EnumText.h"

namespace screens {

std::optional<ChoiceConfig> ChoiceSettingsContainer::FirstOrDefault(battle::ChoiceType type,
                                                                    std::optional<battle::CardType> card,
                                                                    const battle::CardViewConfig& cards) const {
    const auto found = std::ranges::find(Settings, type, &ChoiceConfig::Type);
    // Logged even when a card is given, although the card's picture is still returned in that
    // case.
    if (found == Settings.end()) EngineLog::Error(fmt::format("Not found settings for {}", battle::EnumText(type)));
    // The card takes precedence over a described type. Its result has no texts and no preset id,
    // so SetModel gives it the "Default" size; callers that need the texts pass no card.
    if (card) return ChoiceConfig{.Type = type, .Sprite = cards.GetPreview(*card)};
    return found == Settings.end() ? std::nullopt : std::optional(*found);
}

// A gift

void ChoiceItemController::SetModel(Ref<IChoiceStatus> choice) {
    CollectionItemController::SetModel(choice);
    // The kind of gift is found by casting: a card to add and an upgrade both name a card whose
    // picture can be shown, other gifts don't.
    const auto* addition = dynamic_cast<const battle::ICardAddonStatus*>(choice.Get());
    const auto* upgrade = dynamic_cast<const battle::IChangeCardLevelStatus*>(choice.Get());
    std::optional<battle::CardType> card;
    if (addition && addition->GetCardKey()) card = addition->GetCardKey()->Type;
    else if (upgrade) card = upgrade->GetCardType();
    _addCardIcon->SetActive(addition && card);
    _upgradeCardIcon->SetActive(upgrade != nullptr);

    const auto config = _settingsContainer.FirstOrDefault(choice->GetType(), card, _cards);
    _image->Owner().SetActive(config.has_value());
    // Picture and text exclude each other: without a config the type's name stands in for the
    // picture.
    _text->Owner().SetActive(!config);
    if (!config) return _text->SetText(battle::EnumText(choice->GetType()));
    const std::string id = config->PositionPresetId.empty() ? "Default" : config->PositionPresetId;
    const auto preset = std::ranges::find(_positionPresets, id, &PositionPreset::Id);
    // A missing size is an error in the content, so it stops here instead of showing a picture of
    // some other size.
    if (preset == _positionPresets.end())
        throw std::out_of_range(fmt::format("run/Choice.xml has no size called {}", id));
    _image->Owner().Rect()->SetSize(preset->Size);
    _image->SetSprite(config->Sprite);
}

void ChoiceItemController::Select() {
    _selectFrame->SetActive(true);
    Owner().Rect()->SetSize(_selectedSize);
    _audio.Play(_selectSound);
}
void ChoiceItemController::Unselect() {
    _selectFrame->SetActive(false);
    Owner().Rect()->SetSize(_size);
}

void ChoicesCollection::SetFocusedIndex(int index) {
    ChoiceItemController& focused = *Controllers().at(index);
    // The others are put back before the focused one grows, so no two frames are left on. Select
    // also plays its sound, which means it is heard for the first gift on opening and again when
    // the focused gift is clicked.
    for (ChoiceItemController* each : Controllers())
        if (each != &focused) each->Unselect();
    focused.Select();
    _focused = index;
}

void ChoicesCollection::FindAndFocus(const Ref<IChoiceStatus>& gift) {
    const auto found = std::ranges::find(Controllers(), gift, &ChoiceItemController::Model);
    // A gift that isn't among the items leaves the focus where it was.
    if (found != Controllers().end()) SetFocusedIndex(static_cast<int>(found - Controllers().begin()));
}

// The popup

void ChoicePopupScreenPresenter::Show() {
    std::vector<ChoiceItemController*> items;
    for (const auto& item : View().ItemControllers) items.push_back(item.Get());
    // The collection is made anew each time, while the gifts in _gifts stay, so a second Show
    // offers the same ones.
    _collection = New<ChoicesCollection>(std::move(items));
    if (_gifts.empty()) _gifts = _choiceService.GetModels();   // drawn once, also if something covers the popup
    _collection->Bind(_gifts);
    for (ChoiceItemController* item : _collection->Controllers()) {
        engine::OnClickForeach(
            item->ItemButton(),
            [this, item] {
                _collection->SetSelectedItem(item->Model());
                Describe(*item->Model());
            },
            VisibilityCt());
    }
    // Comes after Bind, because SelectedItem reads the model of the focused item and needs it for
    // the description below.
    _collection->SetFocusedIndex(0);
    Describe(*_collection->SelectedItem());
    TellWhatEnds();
    engine::OnClickForeach(
        *View().ApplyButton, [this] { Apply(); }, VisibilityCt());
}

void ChoicePopupScreenPresenter::Hide() { _collection->Unbind(); }

void ChoicePopupScreenPresenter::TellWhatEnds() {
    const auto held = _choiceService.Held();
    // Without a held gift, or with one of a type nobody has described, the config is empty and the
    // line is hidden.
    const auto config = held ? _settings.FirstOrDefault(held->GetType(), {}, _cards) : std::nullopt;
    View().EndingText->Owner().SetActive(config.has_value());
    if (!config) return;
    std::string card;
    // Only a text among the values is used, as the card's name: "Strike" becomes " (Strike)". If
    // there is none the place is filled with nothing, and of several the last one counts.
    for (const auto& value : _choiceService.GetDescriptionValues(*held))
        if (const auto* name = std::get_if<std::string>(&value)) card = fmt::format(" ({})", *name);
    View().EndingText->SetText(platform::FillNumbered(_texts.Text(config->Ending), {card}));
}

void ChoicePopupScreenPresenter::Describe(const IChoiceStatus& gift) {
    const std::string note = NoteOn(gift);
    View().NoteText->Owner().SetActive(!note.empty());
    View().NoteText->SetText(note);

    const auto config = _settings.FirstOrDefault(gift.GetType(), {}, _cards);
    // The note above is already set by now; the description keeps its former text.
    if (!config) return;
    std::vector<std::string> values;
    for (const auto& value : _choiceService.GetDescriptionValues(gift)) {
        const int* number = std::get_if<int>(&value);
        // Tested before the value is added, so for a Decomposition the first value is mint and
        // those after it are coral. For other types all are mint.
        const bool isLoss = gift.GetType() == battle::ChoiceType::Decomposition && !values.empty();
        values.push_back(fmt::format("<color={}>{}</color>", isLoss ? "coral" : "mint",
                                     number ? std::to_string(*number) : std::get<std::string>(value)));
    }
    const bool lacksValues = values.empty() && !config->DescriptionWithoutValues.empty();
    // The shorter wording is taken only if there are no values and such a wording exists;
    // otherwise the numbered one is used.
    const auto& term = lacksValues ? config->DescriptionWithoutValues : config->Description;
    View().DescriptionText->SetText(platform::FillNumbered(_texts.Text(term), values));
}

/// He may never have seen the card, and the health behind the popup cannot be read.
std::string ChoicePopupScreenPresenter::NoteOn(const IChoiceStatus& gift) const {
    const auto* addition = dynamic_cast<const battle::ICardAddonStatus*>(&gift);
    if (addition && addition->GetCardKey()) {
        const battle::CardStatsModel card = _cardsService.GetStats(*addition->GetCardKey());
        return platform::FillNumbered(_texts.Text(View().CardNote),
                                      {std::to_string(card.Cost), _texts.Text(card.ShortDescription)});
    }
    if (gift.GetType() != battle::ChoiceType::Healing) return {};
    const battle::HealthPointsPack health = _progress.CurrentDungeon()->Health().Value();
    // Both notes get the same two numbers: 50 of 50 picks FullHealthNote, 49 of 50 picks
    // HealthNote.
    const bool isFull = health.CurrentPoints >= health.MaximumPoints;
    return platform::FillNumbered(_texts.Text(isFull ? View().FullHealthNote : View().HealthNote),
                                  {std::to_string(health.CurrentPoints), std::to_string(health.MaximumPoints)});
}

void ChoicePopupScreenPresenter::Apply() {
    // exchange sets the flag and returns the old value, so the first click passes and later ones
    // stop here, even before Answer has taken effect.
    if (std::exchange(_applied, true)) return;   // a heal must not act twice
    _choiceService.ApplyStatus(_collection->SelectedItem());
    Answer();
}

}   // namespace screens
