/*
 * Makes the choices offered between floors of a run, applies the one taken and keeps it for later
 * floors. ChoiceFactory turns a row of settings into a status, drawing a card where the type needs
 * one; ChoiceService offers three of them. The run's progress holds the active choice as a status,
 * while _lastChoice remembers it so that it can be put back and is not offered again. The kinds
 * taken during a run are also saved for analytics until they are cleared.
 */
#include "meta/run/Choices.h"

#include <algorithm>
#include <cmath>

#include "base/Json.h"
#include "base/Numbers.h"
#include "base/RandomUtils.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

int Round(float value) { return static_cast<int>(std::lrint(value)); }   // halves to the even neighbour

// Goes by the interface, so this one predicate finds, counts and drops a choice of whatever kind
// among the run's statuses.
bool IsChoice(const IStatus& status) { return dynamic_cast<const IChoiceStatus*>(&status) != nullptr; }

/// The deck has no room for it to act on.
bool ChangesNothing(const IChoiceStatus& choice) {
    if (const auto* card = dynamic_cast<const RandomCardStatus*>(&choice)) return !card->CardKey;
    if (const auto* upgrade = dynamic_cast<const RandomUpgradeStatus*>(&choice)) return !upgrade->CardType;
    return false;
}

}   // namespace

// A type with a row but no case below also ends in out_of_range, so a new type needs both.
Ref<IChoiceStatus> ChoiceFactory::Create(ChoiceType type) const {
    const auto def = std::ranges::find(Definitions(), type, &ChoiceDef::Type);
    if (def == Definitions().end()) throw std::out_of_range("Not found def for " + EnumText(type) + " type");
    switch (type) {
        case ChoiceType::Healing:
            return New<HealingStatus>(def->Value);
        case ChoiceType::FastStart:
            return New<FastStartStatus>(Round(def->Value));
        case ChoiceType::RandomCardInDeck:
            return New<RandomCardStatus>(DrawNewCard());
        case ChoiceType::RandomUpgrade:
            // The draw gets the same rounded number as the status, so the card drawn has room for
            // just the levels that the status carries.
            return New<RandomUpgradeStatus>(Round(def->Value), DrawCardToUpgrade(Round(def->Value)));
        case ChoiceType::Decomposition:
            return New<DecompositionStatus>(def->Value, def->SecondValue);
        case ChoiceType::Stiffening:
            return New<StiffeningStatus>(Round(def->Value), def->SecondValue);
    }
    throw std::out_of_range("Not found status for " + EnumText(type) + " type");
}

std::optional<CardKey> ChoiceFactory::DrawNewCard() const {
    const auto deck = _deck.DeckCards();
    std::vector<const CardDef*> others;
    for (const CardDef& def : _cards.CardDefs()) {
        const bool inDeck = std::ranges::any_of(deck, [&](const auto& card) { return card->Type() == def.Type; });
        // Special cards are not offered, nor is a card whose type is already in the deck, whatever
        // its level.
        if (def.RarityValue != RarityValue::Special && !inDeck) others.push_back(&def);
    }
    if (others.empty()) return {};
    const CardDef& card = *RandomUtils::GetRandomElement(_random, others);
    int level = 1;   // as good as the best of its rarity that the player has
    // Owned cards of that rarity at levels 2 and 4 give level 4; with none owned it stays 1.
    for (const auto& owned : _collection.AvailableCards()) {
        const CardStatsModel stats = owned->GetStats();
        if (stats.RarityValue == card.RarityValue) level = std::max(level, stats.Level);
    }
    return CardKey{card.Type, level};
}

std::optional<CardType> ChoiceFactory::DrawCardToUpgrade(int levels) const {
    std::vector<CardType> cards;
    for (const auto& card : _deck.DeckCards()) {
        const CardStatsModel stats = card->GetStats();
        // The highest level itself is not lent: see BattleStartCardSet.
        if (stats.Level + levels < _cards.GetMaxLevel(stats.RarityValue)) cards.push_back(stats.Type);
    }
    if (cards.empty()) return {};
    return RandomUtils::GetRandomElement(_random, cards);
}

// Healing comes first in each offer; the two other places are drawn without repeats.
std::vector<Ref<IChoiceStatus>> ChoiceService::GetModels() {
    std::vector<Ref<IChoiceStatus>> models{_factory.Create(ChoiceType::Healing)};
    std::vector<ChoiceType> pool{ChoiceType::FastStart, ChoiceType::RandomCardInDeck, ChoiceType::RandomUpgrade,
                                 ChoiceType::Decomposition, ChoiceType::Stiffening};
    if (_lastChoice) std::erase(pool, _lastChoice->GetType());
    // Only the card and upgrade draws can come out empty. If _lastChoice has removed one of the
    // remaining three kinds, two are left, just enough for the two places, so the pool does not
    // run dry. Another kind that can come to nothing would break this.
    while (models.size() < 3) {
        const ChoiceType type = RandomUtils::GetRandomElement(_random, pool);
        std::erase(pool, type);
        // Three kinds always act, so enough are left.
        if (auto choice = _factory.Create(type); !ChangesNothing(*choice)) models.push_back(std::move(choice));
    }
    return models;
}

void ChoiceService::ApplyStatus(Ref<IChoiceStatus> choice) {
    // The old choice goes before the new one is added, so the run holds one choice at a time.
    _progress.DropStatus(IsChoice);
    // What was replaced must not come back on the next floor, and what was taken must not be offered there.
    _lastChoice = choice->GetDropAfterUse() ? nullptr : choice;

    auto& used = _save.State.ChoiceAnalyticsState.UsedChoices;
    if (!used) used.emplace();
    // Each kind is recorded once, and the save is written only when the list grows.
    if (!std::ranges::count(*used, choice->GetType())) {
        used->push_back(choice->GetType());
        _save.Save();
    }
    // Healing works at once and is not added to the run's statuses.
    if (const auto* heal = dynamic_cast<const HealingStatus*>(choice.Get())) {
        _progress.DealHeal(CeilPercent(_progress.CurrentDungeon()->Health().Value().MaximumPoints, heal->Percent));
    } else {
        _progress.AddStatus(choice);
    }
    _progress.OnChoiceTaken();
}

// An empty Ref when the run holds no choice, since a dynamic_cast of null gives null.
Ref<IChoiceStatus> ChoiceService::Held() const {
    const auto status = _progress.FirstOrDefault(IsChoice);
    return Ref(dynamic_cast<IChoiceStatus*>(status.Get()));
}

// With no choice held this also clears the memory, so nothing is put back later.
void ChoiceService::RegisterLastChoice() { _lastChoice = Held(); }
void ChoiceService::TryReapplyLastChoice() {
    // Adds nothing while a choice is still held, so a repeated call does not stack it.
    if (_lastChoice && !_lastChoice->GetDropAfterUse() && !_progress.AnyStatus(IsChoice))
        _progress.AddStatus(_lastChoice);
}

std::vector<std::variant<int, std::string>> ChoiceService::GetDescriptionValues(const IChoiceStatus& choice) const {
    const int maxHp = _progress.CurrentDungeon()->Health().Value().MaximumPoints;
    // A share that rounds down to 0 is shown as 1.
    const auto share = [maxHp](float percent) { return std::max(1, FloorPercent(maxHp, percent)); };
    const auto nameOf = [this](CardKey card) { return _texts.Text(_cards.GetStats(card).Name); };
    // The same rounding as in ApplyStatus, so the text names the amount that is passed to
    // DealHeal.
    if (const auto* heal = dynamic_cast<const HealingStatus*>(&choice)) return {CeilPercent(maxHp, heal->Percent)};
    if (const auto* stiff = dynamic_cast<const StiffeningStatus*>(&choice)) return {share(stiff->HealPercent)};
    if (const auto* loss = dynamic_cast<const DecompositionStatus*>(&choice))
        return {share(loss->HealPercent), share(loss->HealthDecreasePercent)};
    if (const auto* card = dynamic_cast<const RandomCardStatus*>(&choice); card && card->CardKey)
        return {nameOf(*card->CardKey)};
    // Only the name is wanted here, so level 1 serves for the lookup.
    if (const auto* upgrade = dynamic_cast<const RandomUpgradeStatus*>(&choice); upgrade && upgrade->CardType)
        return {nameOf({*upgrade->CardType, 1})};
    // Choices without numbers of their own to show end here, and so do card choices whose draw
    // came out empty.
    return {};
}

std::string ChoiceService::GetUsedChoices() const {
    std::vector<std::string> names;
    // No record yet is written as an empty list.
    for (const ChoiceType type : _save.State.ChoiceAnalyticsState.UsedChoices.value_or(std::vector<ChoiceType>()))
        names.push_back(EnumText(type));
    return WriteJson(names, -1);
}
void ChoiceService::ClearAnalyticsData() {
    _save.State.ChoiceAnalyticsState.UsedChoices.reset();
    _save.Save();
}

}   // namespace meta
