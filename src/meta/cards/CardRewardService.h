/*
 * Declares the card drawing service, which owns neither the catalogue nor the odds: it holds
 * references to them, to the player's progress, the saved loot and the random source, and these
 * must outlive it. The public draws build a pool and pass it down through the private helpers to
 * `Draw`. Only `AddToLoot` changes the saved state.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/cards/Collection.h"

namespace base {
class Random;
}

namespace meta {

class IUniverseService;
struct RewardState;

/// Draws a rarity by its weight, then one of its kinds. Which kinds can come depends on who asks.
class CardRewardService final : public virtual ICardRewardService {
public:
    static constexpr bool kIsRegistered = true;

    CardRewardService(const ICardsService& cards, engine::SaveProvider<RewardState>& save,
                      const IUniverseService& universe, const IConstantBalanceService& constants, Random& random)
        : _cards(cards), _save(save), _universe(universe), _constants(constants), _random(random) {}

    std::vector<CardReward> GetDungeonReward(const IDungeonModel& dungeon, int randomCount, bool passed,
                                             bool forceWin) override;
    std::vector<CardReward> GetReward(int count, std::span<const CardReward> mandatory,
                                      const CardDropChance& chance) override;
    std::vector<CardReward> GetAvailableRewardForCardOffer(int count, std::span<const CardReward> mandatory,
                                                           const CardDropChance& chance) override;
    // Unlike the other draws it makes a single pick, so it returns one entry and needs no
    // grouping.
    CardReward GetFromAllCardsRewardForOffer(const std::function<int(RarityValue)>& getCount,
                                             const CardDropChance& chance, std::span<const RarityValue> rarities,
                                             std::span<const CardType> cardsToExclude) override;
    void AddToLoot(std::span<const CardType> cards) override;

private:
    using Pool = std::vector<const CardDef*>;
    // A pool points into the card catalogue and copies nothing, so it is built anew for a call and
    // not kept.
    Pool AvailablePool(const std::vector<std::string>& dungeonIds) const;
    std::vector<std::string> DropFromIds() const;
    // The reference is to the catalogue's own row, not to an element of the pool, and so outlives
    // the pool. The pool must not be empty.
    const CardDef& Draw(const Pool& pool, const CardDropChance& chance);
    static std::vector<CardReward> GroupingRewards(std::span<const CardType> kinds);
    std::vector<CardType> DrawKinds(const Pool& pool, int count, const CardDropChance& chance);
    // Shared by the two draws that take mandatory cards; those come on top of `count`.
    std::vector<CardReward> DrawAndAdd(const Pool& pool, int count, std::span<const CardReward> mandatory,
                                       const CardDropChance& chance);

    const ICardsService& _cards;
    engine::SaveProvider<RewardState>& _save;
    const IUniverseService& _universe;
    const IConstantBalanceService& _constants;
    Random& _random;
};

}   // namespace meta
