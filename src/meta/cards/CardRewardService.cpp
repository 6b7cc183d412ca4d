/*
 * Draws card rewards in two steps: first a pool of the kinds that may come, then random picks from
 * it. The public methods differ mainly in how they fill the pool: from the dungeons reached and
 * the bought loot, from the dungeons alone, or from the whole catalogue. Draws are made with
 * replacement, so a kind can come again, and equal kinds are merged into one entry with a count.
 * The results are only returned; nothing here hands the cards to the player.
 */
#include "meta/cards/CardRewardService.h"

#include <algorithm>
#include <stdexcept>

#include "base/Random.h"
#include "meta/cards/State.h"
#include "meta/worlds/Worlds.h"

namespace meta {

/// The ids of the dungeons up to the last one that the player has passed, as the cards name them.
std::vector<std::string> CardRewardService::DropFromIds() const {
    // The first id stands for no dungeon and survives the cut below, as `reached` starts at 1.
    // With dungeons A passed, B not, C passed and D not, `reached` ends at 4: D is cut off, while
    // B stays because a later one was passed.
    std::vector<std::string> ids = {"DefaultLoot"};
    std::size_t reached = ids.size();
    for (const auto& dungeon : _universe.VisiblyDungeons()) {
        ids.push_back(dungeon->Def().Id);
        if (dungeon->Passed()) reached = ids.size();
    }
    ids.resize(reached);
    return ids;
}

CardRewardService::Pool CardRewardService::AvailablePool(const std::vector<std::string>& dungeonIds) const {
    Pool pool;
    for (const CardDef& def : _cards.CardDefs()) {
        // Special cards are left out here, whatever their dungeon; they can still come from the
        // loot or from the whole catalogue.
        if (def.RarityValue != RarityValue::Special && std::ranges::count(dungeonIds, def.OpenAfterDungeon) > 0)
            pool.push_back(&def);
    }
    return pool;
}

const CardDef& CardRewardService::Draw(const Pool& pool, const CardDropChance& chance) {
    std::vector<RarityValue> rarities;   // those that the pool has, in its order
    float total = 0;
    for (const CardDef* def : pool) {
        // A rarity counts once, however many kinds it has, and one that the pool lacks adds no
        // weight. With chances of 70, 25 and 5 and a pool without the third, the total is 95; a
        // draw of 80 passes the 70 and stops at the second rarity.
        if (std::ranges::count(rarities, def->RarityValue) > 0) continue;
        rarities.push_back(def->RarityValue);
        total += chance.GetChance(def->RarityValue);
    }
    if (rarities.empty()) throw std::logic_error("There is no card to draw: the pool is empty");

    const float drawn = _random.Range(0.0f, total);
    float sum = 0;
    const auto hit = std::ranges::find_if(rarities, [&](RarityValue rarity) {
        sum += chance.GetChance(rarity);
        return drawn <= sum;
    });
    // The last rarity stands in when no running sum reaches the drawn number. As it was taken from
    // the pool, the group below has at least one card, and each of them is equally likely.
    const RarityValue rarity = hit == rarities.end() ? rarities.back() : *hit;
    Pool group;
    std::ranges::copy_if(pool, std::back_inserter(group),
                         [&](const CardDef* def) { return def->RarityValue == rarity; });
    return *group[static_cast<std::size_t>(_random.Below(static_cast<int>(group.size())))];
}

/// One entry for each kind, with how often it came.
std::vector<CardReward> CardRewardService::GroupingRewards(std::span<const CardType> kinds) {
    std::vector<CardReward> rewards;
    for (const CardType kind : kinds) rewards.push_back({kind, 1});
    return CardRewardUtils::Grouping(rewards);
}

std::vector<CardType> CardRewardService::DrawKinds(const Pool& pool, int count, const CardDropChance& chance) {
    std::vector<CardType> kinds;
    // An empty pool raises only if there is something to draw: a count of 0 or less gives an empty
    // list.
    for (int i = 0; i < count; ++i) kinds.push_back(Draw(pool, chance).Type);
    return kinds;
}

std::vector<CardReward> CardRewardService::DrawAndAdd(const Pool& pool, int count,
                                                      std::span<const CardReward> mandatory,
                                                      const CardDropChance& chance) {
    auto rewards = GroupingRewards(DrawKinds(pool, count, chance));
    // The mandatory cards may repeat drawn kinds, hence the second grouping: two drawn copies of a
    // kind and three mandatory ones become one entry of five.
    rewards.insert(rewards.end(), mandatory.begin(), mandatory.end());
    return CardRewardUtils::Grouping(rewards);
}

std::vector<CardReward> CardRewardService::GetDungeonReward(const IDungeonModel& dungeon, int randomCount, bool passed,
                                                            bool forceWin) {
    const DungeonDef& def = dungeon.Def();
    // Ask for the reward before the dungeon is marked as passed, or a first pass is taken for a
    // repeated one.
    const bool isFirstPass = forceWin || (passed && !dungeon.Passed());
    if (passed) randomCount += isFirstPass ? def.FirstPassCardDrop : def.OtherPassCardDrop;

    auto ids = DropFromIds();
    // The dungeon is not yet among the passed ones, so its own cards would be missing from the
    // very reward that opens them.
    if (isFirstPass) ids.push_back(def.Id);
    Pool pool = AvailablePool(ids);
    for (const CardType type : _save.State.Loot) {
        const auto bought =
            std::ranges::find(_cards.CardDefs(), type, &CardDef::Type);   // none: an update took it away
        // Loot skips the checks of dungeon and rarity. A kind already in the pool is not added
        // twice, since that would double its chance within its rarity.
        if (bought != _cards.CardDefs().end() && std::ranges::count(pool, &*bought) == 0) pool.push_back(&*bought);
    }

    auto kinds = DrawKinds(pool, randomCount, _constants.Values().DefaultCardDropChance());
    if (isFirstPass) kinds.insert(kinds.end(), def.FirstPassCard.begin(), def.FirstPassCard.end());
    return GroupingRewards(kinds);
}

std::vector<CardReward> CardRewardService::GetReward(int count, std::span<const CardReward> mandatory,
                                                     const CardDropChance& chance) {
    Pool pool;
    for (const CardDef& def : _cards.CardDefs()) pool.push_back(&def);
    return DrawAndAdd(pool, count, mandatory, chance);
}

std::vector<CardReward> CardRewardService::GetAvailableRewardForCardOffer(int count,
                                                                          std::span<const CardReward> mandatory,
                                                                          const CardDropChance& chance) {
    return DrawAndAdd(AvailablePool(DropFromIds()), count, mandatory, chance);
}

CardReward CardRewardService::GetFromAllCardsRewardForOffer(const std::function<int(RarityValue)>& getCount,
                                                            const CardDropChance& chance,
                                                            std::span<const RarityValue> rarities,
                                                            std::span<const CardType> cardsToExclude) {
    Pool pool;
    for (const CardDef& def : _cards.CardDefs()) {
        if (std::ranges::count(rarities, def.RarityValue) > 0 && std::ranges::count(cardsToExclude, def.Type) == 0)
            pool.push_back(&def);
    }
    // Raises if the rarities and exclusions leave no card. The number of copies is asked for
    // afterwards, as it depends on the rarity drawn.
    const CardDef& drawn = Draw(pool, chance);
    return {drawn.Type, getCount(drawn.RarityValue)};
}

void CardRewardService::AddToLoot(std::span<const CardType> cards) {
    auto& loot = _save.State.Loot;
    for (const CardType type : cards) {
        // Looking into the growing list also drops kinds that repeat within `cards`.
        if (!IsCurrencyCard(type) && std::ranges::count(loot, type) == 0) loot.push_back(type);
    }
    _save.Save();
}

}   // namespace meta
