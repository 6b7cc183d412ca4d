#pragma once
#include <span>
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Colour.h"
#include "rules/Enums.h"
#include "rules/Fwd.h"

namespace platform {
class CanvasGroup;
class Image;
class LocalizedText;
class Panel;
class Text;
}   // namespace platform

namespace battle {

class CardViewConfig;

/// A damage element: its icon and, where there is room, its name.
class CardAttributeView final : public platform::Component {
public:
    void SetIcon(const std::string& picture);
    void SetBackground(const std::string& style, const platform::Colour& rim);
    void ShowAttributeName(const std::string& term);
    void HideAttributeName();

private:
    platform::Handle<platform::Image> _icon;
    platform::Handle<platform::Panel> _background;
    platform::Handle<platform::LocalizedText> _name;   // or none
    BOOST_DESCRIBE_CLASS(CardAttributeView, (), (), (), (_icon, _background, _name))
};

/// The elements of a card, as many as it has places for.
class CardAttributesView final : public platform::Component {
public:
    explicit CardAttributesView(CardViewConfig& config) : _config(config) {}
    void SetData(std::span<const EffectAttribute> elements, RarityValue rarity);

private:
    CardViewConfig& _config;
    std::vector<platform::Handle<CardAttributeView>> _views;
    bool _setAttributeName = false;   // shows their names, too
    BOOST_DESCRIBE_CLASS(CardAttributesView, (), (), (), (_views, _setAttributeName))
};

/// Beside a card that is read: how rare it is, and all that it does.
class CardInfoView final : public platform::Component {
public:
    explicit CardInfoView(CardViewConfig& config) : _config(config) {}
    void SetData(const std::string& description, RarityValue rarity);
    void SetData(const CardStatsModel& stats);
    void SetData(const IAbilityCard& card);

private:
    CardViewConfig& _config;
    platform::Handle<platform::Image> _rarityIcon;
    platform::Handle<platform::Panel> _rarityBack;
    platform::Handle<platform::LocalizedText> _rarityLocalize, _desc;
    BOOST_DESCRIBE_CLASS(CardInfoView, (), (), (), (_rarityIcon, _rarityBack, _rarityLocalize, _desc))
};

/// How a card stands to the player at this moment.
enum class CardLook {
    Ready,
    TooDear,   // darker picture, coral cost
    Waiting    // not his turn: grey cost
};

/// The number of a card in the deck, as the hand will show it: what it deals or gives. Where that is the second value,
/// the main one, which the collection shows, counts turns.
int ValueInDeck(const CardStatsModel& stats);

/// The face of a card, wherever one is shown. It holds no state of the game: each call draws what it is given.
class CardView final : public platform::Component {
public:
    explicit CardView(CardViewConfig& config) : _config(config) {}

    /// A card of the collection.
    void SetAllData(const CardStatsModel& stats, bool fullDescription = false);
    /// A card in play, with its discounts and the damage that it would deal now.
    void SetAllData(const IAbilityCard& card, bool fullDescription = false);
    /// From plain values: rewards, and whatever else knows a card only so.
    void SetAllData(CardType type, RarityValue rarity, std::span<const EffectAttribute> elements,
                    const std::string& title, const std::string& description, int mainValue, int cost);

    /// Without numbers, until they are set.
    void SetView(CardType type, RarityValue rarity, std::span<const EffectAttribute> elements, const std::string& title,
                 const std::string& description);
    void SetView(const CardStatsModel& stats);
    void SetCost(int cost);
    void SetMainValue(int value);

    /// White shows it as it is. Any other colour darkens all of it and takes its own colours away: a card that the
    /// player does not have.
    void SetCardColor(const platform::Colour& colour);

    void SetLook(CardLook look);
    /// Darkens all of it; 0 to 1. Whoever lets a card wait decides how fast.
    void SetShade(float share);

private:
    void ShowCostStyle();

    CardViewConfig& _config;
    platform::Handle<platform::Panel> _cardBack, _apIcon, _rule;
    platform::Handle<platform::Image> _preview, _effectIcon, _diamond;
    platform::Handle<platform::Text> _mainValue, _apCost;
    platform::Handle<platform::LocalizedText> _title, _description;
    platform::Handle<CardAttributesView> _attributesView;
    platform::Handle<platform::CanvasGroup> _tone;    // of the whole card
    platform::Handle<platform::CanvasGroup> _shade;   // over the whole card
    platform::Colour _valueColour, _buffedValueColour, _dimmedPicture;

    bool _hasDiscount = false;
    CardLook _look = CardLook::Ready;

    BOOST_DESCRIBE_CLASS(CardView, (), (), (),
                         (_cardBack, _apIcon, _rule, _preview, _effectIcon, _diamond, _mainValue, _apCost, _title,
                          _description, _attributesView, _tone, _shade, _valueColour, _buffedValueColour,
                          _dimmedPicture))
};

}   // namespace battle
