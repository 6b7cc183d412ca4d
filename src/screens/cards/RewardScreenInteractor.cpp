/*
 * Turns rewards into what their cards will say, and adds the won copies to the player's
 * collection. Building only reads the collection, so the caller must say whether the rewards are
 * in it already.
 */
#include "screens/cards/RewardScreenInteractor.h"

#include "meta/player/Currency.h"

namespace screens {

std::vector<RewardScreenCardModel> RewardScreenInteractor::BuildModels(std::span<const meta::CardReward> rewards,
                                                                       bool areGiven) const {
    std::vector<RewardScreenCardModel> models;
    models.reserve(rewards.size());
    for (const meta::CardReward& reward : rewards) models.push_back(BuildModel(reward, areGiven));
    return models;
}

RewardScreenCardModel RewardScreenInteractor::BuildModel(const meta::CardReward& reward, bool isGiven) const {
    const bool isCurrency = meta::IsCurrencyCard(reward.CardType);
    const auto card = isCurrency ? nullptr : _playerCards.GetCardOrDefault(reward.CardType);
    const bool isOwned = card && card->IsInPlayerLibrary();
    const int level = isOwned ? card->GetStats().Level : 1;

    RewardScreenCardModel model;
    const bool isHeldBack = _limits.LevelLimitReached(level);
    model.Stats = CardStatsModel(_cards.GetDef(reward.CardType), level, isHeldBack);
    model.RewardCount = reward.Count;
    // Currency has no copies or upgrades, so the remaining fields keep their defaults.
    if (isCurrency) return model;
    // The first copy of a kind is the card itself; only the others are to spare.
    const int spare = isOwned ? card->CurrentCount() : 0;
    // Once given, 3 copies of a new kind leave 2 to spare, and 2 < 3 marks it new. Had the card
    // been owned with none to spare, there would be 3, and it is not new.
    model.IsNew = isGiven ? spare < reward.Count : !isOwned;
    model.Info = _cards.GetUpgradeInfo(reward.CardType, isGiven ? spare : spare + reward.Count, level);
    // Enough copies are not sufficient: a card at the level limit is held back.
    model.CanUpgrade = model.Info.CanUpgrade() && !isHeldBack;
    model.CanPayUpgrade = _currency.CanPay(model.Info.CurrencyType, model.Info.Price);
    return model;
}

void RewardScreenInteractor::ApplyReward(std::span<const meta::CardReward> rewards, meta::CardObtaining obtaining) {
    for (const meta::CardReward& reward : rewards) _playerCards.AddCard(reward.CardType, reward.Count, obtaining);
}

}   // namespace screens
