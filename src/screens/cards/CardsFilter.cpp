/*
 * Puts the whole card collection in order and narrows a list of cards by the chosen filters.
 * Sorting handles the available and the missing cards apart and joins them at the end, so no mode
 * mixes the two. Filtering keeps a list of active choices, splits them into rarities and elements,
 * and asks a card to match one choice in each group that has any.
 */
#include "screens/cards/CardsFilter.h"

#include <algorithm>
#include <stdexcept>

#include "base/Text.h"
#include "platform/localization/Localization.h"
#include "screens/cards/CardDeckScreenInteractor.h"

namespace screens {

namespace {

using Cards = std::vector<Ref<meta::ICardModel>>;

// Rests on the numbering of the enum: rarities run from 1 and elements from 100, so a new rarity
// needs a number below 100.
constexpr bool IsRarity(CardsFilterMode filter) { return filter < CardsFilterMode::AttributePhysic; }

EffectAttribute ElementOf(CardsFilterMode filter) {
    switch (filter) {
        case CardsFilterMode::AttributePhysic:
            return EffectAttribute::Physic;
        case CardsFilterMode::AttributeMagic:
            return EffectAttribute::Magic;
        case CardsFilterMode::AttributeFire:
            return EffectAttribute::Fire;
        case CardsFilterMode::AttributeLightning:
            return EffectAttribute::Lightning;
        case CardsFilterMode::AttributeEarth:
            return EffectAttribute::Earth;
        case CardsFilterMode::AttributeLight:
            return EffectAttribute::Light;
        case CardsFilterMode::AttributeMental:
            return EffectAttribute::Mental;
        default:
            throw std::invalid_argument("This filter asks for no element");
    }
}

bool Matches(CardsFilterMode filter, const CardStatsModel& card) {
    // The filters count rarities from 1, the cards from 0: a RarityValue of 2 fits filter 3,
    // RarityEpic.
    if (IsRarity(filter)) return int(card.RarityValue) + 1 == int(filter);
    return std::ranges::find(card.EffectAttributes, ElementOf(filter)) != card.EffectAttributes.end();
}

/// Latin and Cyrillic letters; what the game speaks has no others.
char32_t ToUpper(char32_t code) {
    // In the basic letters of both alphabets a capital stands 0x20 below its small letter: я,
    // 0x44F, becomes Я, 0x42F. The second Cyrillic range stands 0x50 above its capitals: ё, 0x451,
    // becomes Ё, 0x401.
    if ((code >= U'a' && code <= U'z') || (code >= U'а' && code <= U'я')) return code - 0x20;
    return code >= U'ѐ' && code <= U'џ' ? code - 0x50 : code;
}
std::u32string InCapitals(std::string_view text) {
    std::u32string capitals;
    while (!text.empty()) capitals += ToUpper(TakeCharacter(text));
    return capitals;
}

/// Keys are computed once for each card.
template <class F>
void SortBy(Cards& cards, F key, bool fallsOff = false) {
    // decltype does not evaluate its operand, so an empty list is fine here.
    std::vector<std::pair<decltype(key(*cards[0])), Ref<meta::ICardModel>>> keyed;
    for (auto& card : cards) keyed.emplace_back(key(*card), card);
    // Stable, so cards with equal keys keep the order they came in, and SortByObtaining builds on
    // that. Falling order swaps the operands instead of reversing the result, which leaves ties in
    // their old order as well.
    std::ranges::stable_sort(
        keyed, [fallsOff](const auto& a, const auto& b) { return fallsOff ? b.first < a.first : a.first < b.first; });
    std::ranges::transform(keyed, cards.begin(), [](const auto& pair) { return pair.second; });
}

}   // namespace

Cards SortedCardModelsFactory::GetCardsSortedBy(CardsSortMode mode) const {
    Cards cards = _cards.AvailableCards(), missing = _cards.UnAvailableCards();
    const auto sortBoth = [&](auto key, bool fallsOff = false) {
        SortBy(cards, key, fallsOff);
        SortBy(missing, key, fallsOff);
    };
    const auto name = [this](const meta::ICardModel& card) { return InCapitals(_texts.Text(card.GetStats().Name)); };
    const auto level = [](const meta::ICardModel& card) { return card.GetStats().Level; };
    const auto cost = [](const meta::ICardModel& card) { return card.GetStats().Cost; };
    const auto mainValue = [](const meta::ICardModel& card) { return card.GetStats().MainValue; };
    switch (mode) {
        // The available cards stay as the service lists them, and NewCardFirst merely reverses
        // them; only the missing ones are sorted in these two modes.
        case CardsSortMode::OldCardFirst:
            SortByObtaining(missing, false);
            break;
        case CardsSortMode::NewCardFirst:
            std::ranges::reverse(cards);
            SortByObtaining(missing, true);
            break;
        case CardsSortMode::Alphabet:
            sortBoth(name);
            break;
        case CardsSortMode::LevelIncrease:
            sortBoth(level);
            break;
        case CardsSortMode::LevelDecrease:
            sortBoth(level, true);
            break;
        case CardsSortMode::ApCostIncrease:
            sortBoth(cost);
            break;
        case CardsSortMode::ApCostDecrease:
            sortBoth(cost, true);
            break;
        case CardsSortMode::MainValueIncrease:
            sortBoth(mainValue);
            break;
        case CardsSortMode::MainValueDecrease:
            sortBoth(mainValue, true);
            break;
        default:
            throw std::invalid_argument("Invalid cards sort mode " + std::to_string(int(mode)));
    }
    cards.insert(cards.end(), missing.begin(), missing.end());
    // The two lists together have to make up the whole collection, so a card that is in both or in
    // neither changes the sum and is noticed here.
    if (static_cast<int>(cards.size()) != _cards.AllCardsCount()) throw std::logic_error("Invalid sort result");
    return cards;
}

/// By the dungeon that opens them; those that no dungeon opens stand last, by their kind.
void SortedCardModelsFactory::SortByObtaining(Cards& missing, bool newFirst) const {
    // The least important key goes first: each later step is stable, so cards of one dungeon stay
    // ordered by type. An empty index would stand first in rising order, and the partition at the
    // end moves such cards behind the others in both directions.
    SortBy(missing, [](const meta::ICardModel& card) { return int(card.Type()); });
    SortBy(
        missing, [](const meta::ICardModel& card) { return card.DungeonIndex(); }, newFirst);
    std::ranges::stable_partition(missing, [](const auto& card) { return !card->DungeonIndex().empty(); });
}

void CardsFilter::HandleFilterAndApply(std::vector<Ref<CardInLibrary>>& cards, CardsFilterMode filter) {
    // The number of erased entries tells whether the filter was on. Zero means that it was not, so
    // it is added; otherwise this call has just switched it off.
    if (std::erase(_filters, filter) == 0) _filters.push_back(filter);
    ApplyCurrentFilters(cards);
}
void CardsFilter::ApplyCurrentFilters(std::vector<Ref<CardInLibrary>>& cards) const {
    std::erase_if(cards, [this](const auto& card) { return !Fits(card->Stats()); });
}

bool CardsFilter::Fits(const CardStatsModel& card) const {
    // One match is enough within a group, and a group without active filters lets the card pass.
    // With RarityRare, RarityEpic and AttributeFire chosen, an epic card with Fire fits, while a
    // rare one without Fire fails the second call.
    const auto fitsGroup = [&](bool rarities) {
        bool isAsked = false;
        for (const CardsFilterMode filter : _filters) {
            if (IsRarity(filter) != rarities) continue;
            if (Matches(filter, card)) return true;
            isAsked = true;
        }
        return !isAsked;
    };
    return fitsGroup(true) && fitsGroup(false);
}

}   // namespace screens
