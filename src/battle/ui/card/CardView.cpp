/*
 * Fills the widgets of a card from its stats and from the looks in CardViewConfig. SetAllData
 * takes either bare stats or a live card: both share SetView for what does not change in play,
 * then set the discount, the numbers and the colour of the value. SetLook and SetShade can change
 * later without new data, since the look and the discount are remembered.
 */
#include "battle/ui/card/CardView.h"

#include "battle/ui/card/CardViewConfig.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Panel.h"
#include "rules/abilities/CardType.h"
#include "rules/abilities/IAbilityCard.h"

namespace battle {
using platform::Colour;

void CardAttributeView::Show(const std::string& icon, const std::string& name, const Colour& rim) {
    _icon->SetSprite(icon);
    _background->SetAccent(rim);
    // The name is optional in a template; the icon and the background are not.
    if (_name) _name->SetTerm(name);
}

void CardAttributesView::SetData(std::span<const EffectAttribute> elements, RarityValue rarity) {
    // An accent that cannot be parsed falls back to the default colour.
    const Colour rim = Colour::Parse(_config.GetRarityConfig(rarity).Accent).value_or(Colour());
    for (std::size_t i = 0; i < _views.size(); ++i) {
        // The number of views is fixed: with 3 views and 2 elements the third is hidden, and a
        // fourth element would not be shown.
        _views[i]->Owner().SetActive(i < elements.size());
        if (i >= elements.size()) continue;
        const CardAttributeViewConfig& element = _config.GetEffectAttributeConfig(elements[i]);
        _views[i]->Show(element.Icon, element.Name, rim);
    }
}

void CardInfoView::SetData(const CardStats& stats) {
    const CardRarityViewConfig& rarity = _config.GetRarityConfig(stats.RarityValue);
    const Colour accent = Colour::Parse(rarity.Accent).value_or(Colour());
    _rarityIcon->SetColour(accent);
    _rarityText->SetColour(accent);
    _rarityLocalize->SetTerm(rarity.RarityName);
    _desc->SetTerm(stats.FullDescription);
}
void CardInfoView::SetData(const IAbilityCard& card) { SetData(card.Stats()); }

void CardView::SetAllData(const CardStats& stats, bool fullDescription) {
    SetView(stats, fullDescription);
    // Reset before SetNumbers, which styles the cost by it; otherwise a view used again would keep
    // the last card's discount.
    _hasDiscount = false;
    SetNumbers(stats.Cost, stats.MainValue);
    _mainValue->SetColour(_valueColour);
}

void CardView::SetAllData(const IAbilityCard& card, bool fullDescription) {
    const CardStats& stats = card.Stats();
    SetView(stats, fullDescription);
    // A live card gives its current cost and values, not those of its stats.
    _hasDiscount = card.HasDiscount();
    // The order matters: a stun card shows its addition value even if its effect is an attack.
    SetNumbers(card.Cost(), stats.Type == CardType::Stun             ? stats.AdditionValue
                            : stats.EffectType == EffectType::Attack ? card.Damage()
                                                                     : card.MainValue());
    _mainValue->SetColour(card.HasDamageBuff() ? _buffedValueColour : _valueColour);
}

void CardView::SetView(const CardStats& stats, bool fullDescription) {
    // Both lookups throw when an entry is missing, and they come before the first change to a
    // widget.
    const CardRarityViewConfig& rarity = _config.GetRarityConfig(stats.RarityValue);
    const CardTypeViewConfig& type = _config.GetTypeConfig(stats.Type);
    const Colour accent = Colour::Parse(rarity.Accent).value_or(Colour());
    _cardBack->SetStyle(rarity.CardBackground);
    _rule->SetAccent(accent);
    _diamond->SetColour(accent);
    _preview->SetSprite(type.Preview);
    _effectIcon->SetSprite(type.Effect);
    // A type without an effect icon hides the object, so no empty image remains.
    _effectIcon->Owner().SetActive(!type.Effect.empty());
    _title->SetTerm(stats.Name);
    _description->SetTerm(fullDescription ? stats.FullDescription : stats.ShortDescription);
    _attributesView->SetData(stats.EffectAttributes, stats.RarityValue);
}

void CardView::SetNumbers(int cost, int mainValue) {
    _apCost->SetText(std::to_string(cost));
    _mainValue->SetText(std::to_string(mainValue));
    ShowCostStyle();
}

void CardView::SetLook(CardLook look) {
    _look = look;
    // Only a card that is too dear has its picture dimmed.
    _preview->SetColour(look == CardLook::TooDear ? _dimmedPicture : platform::kLabelColour);
    ShowCostStyle();
}

void CardView::SetShade(float share) {
    // At 0 the shade is switched off altogether, not just made transparent.
    _shade->Owner().SetActive(share > 0);
    _shade->SetAlpha(share);
}

void CardView::ShowCostStyle() {
    // Too dear wins over a discount: a reduced card that still costs too much is coral, not mint.
    _apIcon->SetStyle(_look == CardLook::TooDear ? "hexagon-coral" : _hasDiscount ? "hexagon-mint" : "hexagon");
    _apIcon->SetOff(_look == CardLook::Waiting);
}

}   // namespace battle
