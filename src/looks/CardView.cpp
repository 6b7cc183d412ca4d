/*
 * Draws a card and its details into their widgets, with frames, pictures and names looked up in
 * CardViewConfig. The SetAllData overloads end in the one with plain values, which has SetView
 * draw the face without numbers and then adds cost and value. What only one source knows, such as
 * a discount or raised damage, is applied after that, because SetView resets it. ShowCostStyle
 * derives the cost badge from the discount and the look, so whoever changes either must call it.
 */
#include "looks/CardView.h"

#include "looks/CardViewConfig.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Panel.h"
#include "rules/abilities/AbilityKinds.h"
#include "rules/abilities/IAbilityCard.h"

namespace battle {
using platform::Colour;

void CardAttributeView::SetIcon(const std::string& picture) { _icon->SetSprite(picture); }
void CardAttributeView::SetBackground(const std::string& style, const Colour& rim) {
    _background->SetStyle(style);
    _background->SetAccent(rim);
}
void CardAttributeView::ShowAttributeName(const std::string& term) {
    // A view without a place for the name shows the icon alone.
    if (!_name) return;
    _name->Owner().SetActive(true);
    _name->SetTerm(term);
}
void CardAttributeView::HideAttributeName() {
    if (_name) _name->Owner().SetActive(false);
}

// The views set the limit: with three views and two elements the third view is switched off, and
// with four elements the fourth is not shown.
void CardAttributesView::SetData(std::span<const EffectAttribute> elements, RarityValue rarity) {
    const CardRarityViewConfig& look = _config.GetRarityConfig(rarity);
    // An accent that does not parse gives the default colour instead of an error.
    const Colour rim = Colour::Parse(look.Accent).value_or(Colour());
    for (std::size_t i = 0; i < _views.size(); ++i) {
        _views[i]->Owner().SetActive(i < elements.size());
        if (i >= elements.size()) continue;
        const CardAttributeViewConfig& element = _config.GetEffectAttributeConfig(elements[i]);
        _views[i]->SetIcon(element.Icon);
        _views[i]->SetBackground(look.AttributeBack, rim);
        if (_setAttributeName) _views[i]->ShowAttributeName(element.Name);
        else _views[i]->HideAttributeName();
    }
}

// The description is a term for the localized text, not the text itself.
void CardInfoView::SetData(const std::string& description, RarityValue rarity) {
    const CardRarityViewConfig& look = _config.GetRarityConfig(rarity);
    _rarityIcon->SetSprite(look.AttributeIcon);
    _rarityBack->SetStyle(look.DescriptionBackground);
    _rarityLocalize->SetTerm(look.RarityName);
    _desc->SetTerm(description);
}
void CardInfoView::SetData(const CardStatsModel& stats) { SetData(stats.FullDescription, stats.RarityValue); }
void CardInfoView::SetData(const IAbilityCard& card) { SetData(card.Stats()); }

int ValueInDeck(const CardStatsModel& stats) {
    const AbilityKind* kind = FindAbilityKind(stats.Type);
    // A type without an ability kind falls back to the main value.
    return kind && kind->Damage == CardDamage::AdditionValue ? stats.AdditionValue : stats.MainValue;
}

void CardView::SetAllData(const CardStatsModel& stats, bool fullDescription) {
    SetAllData(stats.Type, stats.RarityValue, stats.EffectAttributes, stats.Name,
               fullDescription ? stats.FullDescription : stats.ShortDescription, stats.MainValue, stats.Cost);
    // Replaces the fight icon that SetView has just set. MainValueIcon returns that same icon when
    // the type names no other, so most of the face stays as drawn.
    _effectIcon->SetSprite(_config.GetTypeConfig(stats.Type).MainValueIcon());
}

void CardView::SetAllData(const IAbilityCard& card, bool fullDescription) {
    const CardStatsModel& stats = card.Stats();
    // Attack cards show the damage they would deal now, which may differ from the main value in
    // their stats; other cards show the main value as the card reports it.
    const int value = stats.EffectType == EffectType::Attack ? card.Damage() : card.MainValue();
    SetAllData(stats.Type, stats.RarityValue, stats.EffectAttributes, stats.Name,
               fullDescription ? stats.FullDescription : stats.ShortDescription, value, card.Cost());
    // Must follow SetAllData, as the SetView in it clears the discount and puts the plain value
    // colour back.
    _hasDiscount = card.HasDiscount();
    ShowCostStyle();
    _mainValue->SetColour(card.HasDamageBuff() ? _buffedValueColour : _valueColour);
}

void CardView::SetAllData(CardType type, RarityValue rarity, std::span<const EffectAttribute> elements,
                          const std::string& title, const std::string& description, int mainValue, int cost) {
    SetView(type, rarity, elements, title, description);
    SetCost(cost);
    SetMainValue(mainValue);
}

void CardView::SetView(CardType type, RarityValue rarity, std::span<const EffectAttribute> elements,
                       const std::string& title, const std::string& description) {
    const CardRarityViewConfig& frame = _config.GetRarityConfig(rarity);
    const CardTypeViewConfig& kind = _config.GetTypeConfig(type);
    const Colour accent = Colour::Parse(frame.Accent).value_or(Colour());
    _cardBack->SetStyle(frame.CardBackground);
    _rule->SetAccent(accent);
    _diamond->SetColour(accent);
    _preview->SetSprite(kind.Preview);
    _effectIcon->SetSprite(kind.Effect);
    // A type may have no effect picture; its place is then hidden rather than left with an empty
    // sprite.
    _effectIcon->Owner().SetActive(!kind.Effect.empty());
    _title->SetTerm(title);
    _description->SetTerm(description);
    _attributesView->SetData(elements, rarity);
    // Numbers of another card must not stay behind.
    _apIcon->Owner().SetActive(false);
    _mainValue->Owner().SetActive(false);
    _mainValue->SetColour(_valueColour);
    // _look is left as it is, so a card marked TooDear keeps its coral cost when it is drawn
    // again.
    _hasDiscount = false;
    ShowCostStyle();
}
void CardView::SetView(const CardStatsModel& stats) {
    SetView(stats.Type, stats.RarityValue, stats.EffectAttributes, stats.Name, stats.ShortDescription);
}

// Shows the badge again, as SetView has hidden it; SetMainValue does the same for the value.
void CardView::SetCost(int cost) {
    _apIcon->Owner().SetActive(true);
    _apCost->SetText(std::to_string(cost));
}
void CardView::SetMainValue(int value) {
    _mainValue->Owner().SetActive(true);
    _mainValue->SetText(std::to_string(value));
}

// The default colour gives a strength of 0, so the card keeps its own colours; any other is laid
// on at 0.85.
void CardView::SetCardColor(const Colour& colour) { _tone->SetTone(colour, colour == Colour() ? 0.f : 0.85f); }

void CardView::SetLook(CardLook look) {
    _look = look;
    _preview->SetColour(look == CardLook::TooDear ? _dimmedPicture : platform::kLabelColour);
    ShowCostStyle();
}

// At 0 the shade is switched off altogether and not merely transparent.
void CardView::SetShade(float share) {
    _shade->Owner().SetActive(share > 0);
    _shade->SetAlpha(share);
}

void CardView::ShowCostStyle() {
    // TooDear outranks a discount: a reduced card that still costs too much is coral, not mint.
    // Waiting keeps the style and only switches the badge off, so a discount is still known when
    // the turn comes.
    _apIcon->SetStyle(_look == CardLook::TooDear ? "hexagon-coral" : _hasDiscount ? "hexagon-mint" : "hexagon");
    _apIcon->SetOff(_look == CardLook::Waiting);
}

}   // namespace battle
