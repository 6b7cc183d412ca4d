/*
 * Keeps what the player owns of each kind of card: the copies, the level and whether he has seen
 * it. The constructor joins every kind in the game with its entry in the save, if there is one,
 * and model and save then share that entry through a pointer. Gains run from AddCards through
 * AddCard to AddGift, the one place where a new entry is made. UpgradeCard checks, pays and then
 * lets the model change itself. The model's AddCards and IncreaseLevel do not save; the service
 * does so after them.
 */
#include "meta/cards/PlayerCardsService.h"

#include <algorithm>
#include <stdexcept>

#include "base/Numbers.h"
#include "base/log/EngineLog.h"
#include "meta/cards/State.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/worlds/WorldSettingsService.h"
#include "platform/services/Analytics.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

constexpr std::string_view kDefaultLoot = "DefaultLoot";   // kinds that can be found from the start

}   // namespace

CardModel::CardModel(CardType type, CardState* state, engine::SaveProvider<DecksState>& save,
                     const ICardsService& cards, const ILevelLimitService& limits)
    : _save(save), _cards(cards), _limits(limits), _state(state) {
    // The save may name a level that an update took away.
    const int highest = std::max(cards.GetMaxLevel(cards.GetDef(type).RarityValue), 1);
    // The bound of at least 1 keeps the range of std::clamp in order. With a highest level of 7, a
    // saved 9 counts as 7 and a saved 0 as 1. Only _stats gets the corrected level; the entry in
    // the save keeps its own until the next upgrade.
    _stats = cards.GetStats(type, state ? std::clamp(state->Level, 1, highest) : 1);
}

// CardSpend starts at 1 for the copy that is the card itself, so 5 copies received and no upgrade
// yet leave 4 to spend.
int CardModel::CurrentCount() const { return _state ? _state->CardAll - _state->CardSpend : 0; }
bool CardModel::IsNew() const { return _state && _state->IsNew; }
void CardModel::SetIsNew(bool isNew) {
    if (!_state || _state->IsNew == isNew) return;
    _state->IsNew = isNew;
    _save.Save();
}

void CardModel::AddCards(int count) {
    if (!_state) throw std::logic_error("Can't add because card is not in player deck");
    // The sum is made in 64 bits, so that it cannot overflow before Saturate brings it back into
    // the range of the field.
    _state->CardAll = Saturate(std::int64_t{_state->CardAll} + count);
    _changed.Raise(*this);
}

void CardModel::IncreaseLevel() {
    if (!_state) throw std::logic_error("Can't increase because card is not in player library");
    // This has to come first, because UpgradeInfo depends on the level and the spare copies as
    // they were. With 10 copies received, 1 spent and an upgrade that takes 4, CardSpend becomes 5
    // and the spare copies fall from 9 to 5.
    _state->CardSpend += UpgradeInfo().CardToUpgrade;
    // GetStats builds the numbers afresh from the tables, which would lose the dungeon that
    // FindDungeons has filled in. So it is carried over to the new level.
    const std::string openAfterDungeon = _stats.OpenAfterDungeon;
    _state->Level = _stats.Level + 1;
    _stats = GetStats(_state->Level);
    _stats.OpenAfterDungeon = openAfterDungeon;
    _changed.Raise(*this);
}

void CardModel::SetOpenAfterDungeon(std::string dungeonId, std::string dungeonIndex) {
    _stats.OpenAfterDungeon = std::move(dungeonId);
    _dungeonIndex = std::move(dungeonIndex);
}

PlayerCardsService::PlayerCardsService(engine::SaveProvider<DecksState>& save,
                                       engine::SaveProvider<AnalyticsTempState>& reported, const ICardsService& cards,
                                       const ILevelLimitService& limits, IExperienceLevelService& level,
                                       ICurrencyService& currency, const WorldSettingsService& worlds,
                                       platform::IAnalytics& analytics)
    : _save(save), _reported(reported), _cards(cards), _level(level), _currency(currency), _analytics(analytics) {
    const auto types = cards.CardTypes();
    for (CardState& state : save.State.CardStates) {
        // An update may have taken the kind away. It stays in the save, in case it comes back.
        if (std::ranges::count(types, state.Type) == 0) {
            EngineLog::Warning("The saved game has the card " + EnumText(state.Type) + ", which does not exist");
            continue;
        }
        // If the save names a kind twice, the first entry wins and the second gets no model.
        if (Find(state.Type)) continue;
        _models.push_back(New<CardModel>(state.Type, &state, save, cards, limits));
        _owned.push_back(_models.back().Get());
    }
    // The kinds left over get a model without an entry, so that they can be shown before the
    // player has them.
    for (const CardType type : types) {
        if (!Find(type)) _models.push_back(New<CardModel>(type, nullptr, save, cards, limits));
    }
    FindDungeons(worlds);
}

/// A card that does not say after which dungeon it can be found comes with the first pass of one.
void PlayerCardsService::FindDungeons(const WorldSettingsService& worlds) {
    for (const auto& model : _models) {
        std::string id = model->_stats.OpenAfterDungeon;
        if (id.empty()) {
            const auto& dungeons = worlds.DungeonDefs();
            const auto found = std::ranges::find_if(dungeons, [&](const DungeonDef& dungeon) {
                return std::ranges::count(dungeon.FirstPassCard, model->Type()) > 0;
            });
            if (found != dungeons.end()) id = found->Id;
        }
        // The index must be fetched before the next line moves the id away.
        std::string index = worlds.GetDungeonIndex(id);
        model->SetOpenAfterDungeon(std::move(id), std::move(index));
    }
}

Ref<CardModel> PlayerCardsService::Find(CardType type) const {
    const auto found = std::ranges::find_if(_models, [&](const auto& model) { return model->Type() == type; });
    return found == _models.end() ? nullptr : *found;
}

Ref<ICardModel> IPlayerCardsService::GetCard(CardType type) const {
    if (auto card = GetCardOrDefault(type)) return card;
    throw std::out_of_range("There is no card " + EnumText(type));
}

std::vector<Ref<ICardModel>> PlayerCardsService::AvailableCards() const {
    std::vector<Ref<ICardModel>> cards;
    for (CardModel* model : _owned) cards.emplace_back(model);
    return cards;
}
std::vector<Ref<ICardModel>> PlayerCardsService::UnAvailableCards() const {
    std::vector<Ref<ICardModel>> cards;
    for (const auto& model : _models) {
        if (!model->IsInPlayerLibrary()) cards.push_back(model);
    }
    return cards;
}

bool PlayerCardsService::HasNotDefaultDeckChange() const { return _save.State.HasNotDefaultChange; }

void PlayerCardsService::AddCard(CardType type, int count, CardObtaining obtaining) {
    if (IsCurrencyCard(type) || count == 0) return;
    // Must be asked before AddGift, after which the player has the card in any case.
    const bool wasThere = HasCard(type);
    AddGift(type, count, obtaining);
    // The lesson about the deck is for who has not bought any. What he has won or was given changes nothing.
    if (obtaining == CardObtaining::Shop && (wasThere || Find(type)->IsNew())) _save.State.HasNotDefaultChange = true;
}

void PlayerCardsService::AddGift(CardType type, int count, CardObtaining obtaining) {
    if (IsCurrencyCard(type) || count == 0) return;
    // Zero has already returned quietly above; only a negative count raises, before anything is
    // changed.
    if (count < 0) throw std::invalid_argument("initCount " + std::to_string(count));
    const Ref<CardModel> card = Find(type);
    if (!card) throw std::out_of_range("There is no card " + EnumText(type) + " to give");

    DecksState& state = _save.State;
    if (card->_state) {
        card->AddCards(count);
    } else {
        // Cards that can be found from the start are not marked as new. A row that names a
        // dungeon, or nothing at all, gives a new card.
        const bool isNew = _cards.GetDef(type).OpenAfterDungeon != kDefaultLoot;
        // CardStates is a list, so adding to it leaves the pointers of the other models valid. The
        // entry starts at level 1, as do the numbers of a model without an entry. A first gift of
        // 3 copies leaves 2 to spend, since CardSpend is 1 by default.
        card->_state = &state.CardStates.emplace_back(
            CardState{.Type = type, .CardAll = count, .IsNew = isNew, .Obtaining = obtaining});
        _owned.push_back(card.Get());
    }
    state.CardsUpdated = true;
    _save.Save();
}

void PlayerCardsService::AddCards(std::span<const CardReward> rewards, CardObtaining obtaining) {
    // Each entry is added and saved by itself, so if one raises, those before it stay with the
    // player.
    for (const auto& reward : rewards) {
        ReportAcquired(reward.CardType);
        AddCard(reward.CardType, reward.Count, obtaining);
    }
}

void PlayerCardsService::ReportAcquired(CardType type) {
    auto& known = _reported.State.CardAnalyticsState.AcquiredCards;
    const std::string name = EnumText(type);
    // The names already reported are kept in a saved state of their own, so a kind is logged once
    // and not again after a restart. Cards that come directly through AddCard or AddGift do not
    // pass here.
    if (std::ranges::count(known, name) > 0) return;
    known.push_back(name);
    _reported.Save();
    _analytics.LogEvent("card_acquired_" + name);
}

bool PlayerCardsService::CanUpgrade(const CardUpgradeInfo& info) const {
    return info.CanUpgrade() && _currency.CanPay(info.CurrencyType, info.Price);
}

void PlayerCardsService::UpgradeCard(ICardModel& chosen) {
    auto& card = dynamic_cast<CardModel&>(chosen);
    // A copy taken before the upgrade: afterwards UpgradeInfo would give the price and experience
    // of the level after.
    const CardUpgradeInfo info = card.UpgradeInfo();
    // All conditions are checked before the first change, so a refused upgrade costs nothing. The
    // limit set by the player's level is asked for here because CanUpgrade leaves it out.
    if (!card._state || !CanUpgrade(info) || card.LevelLimitReached()) throw std::logic_error("Can't upgrade card");

    _save.State.HasNotDefaultChange = true;
    _level.ExperienceUp(info.UpgradeExperience);
    _currency.ChangeCurrencyValue(info.CurrencyType, -info.Price, "ForUpgradeCard");
    card.IncreaseLevel();
    _save.Save();

    // Looks through all decks, not just the current one.
    const bool isInDeck = std::ranges::any_of(
        _save.State.Decks, [&](const DeckState& deck) { return std::ranges::count(deck.Cards, card.Type()) > 0; });
    _analytics.LogEvent("upgrade_card_" + EnumText(card.Type()),
                        {{"Level", card._state->Level}, {"InDeck", isInDeck ? "True" : "False"}});
    // Comes last, so that listeners find the new level in place and saved.
    _cardUpgraded.Raise();
}

bool PlayerCardsService::HasNewCard() const {
    return std::ranges::any_of(_owned, [](const CardModel* card) { return card->IsNew(); });
}
bool PlayerCardsService::HasCardToUpgrade() const {
    return std::ranges::any_of(_owned, [&](const CardModel* card) { return CanUpgrade(card->UpgradeInfo()); });
}

}   // namespace meta
