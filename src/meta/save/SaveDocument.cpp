/*
 * Converts card rewards, lists of them and dungeon rewards to and from JSON. The two object
 * readers take members by name and leave absent ones as they were; they do not look at the type
 * name or the sums that the writers add.
 */
#include "meta/save/SaveDocument.h"

#include "base/Json.h"
#include "rules/CardType.h"

namespace base {
namespace {

template <class T>
void ReadIfThere(JsonReader& reader, const Json& node, const char* name, T& value) {
    // An absent name is no error: the value keeps what it had, so a node with only "CardType"
    // leaves Count untouched.
    if (const auto found = node.find(name); found != node.end()) reader.ReadMember(name, *found, value);
}

}   // namespace

void JsonForm<meta::CardReward>::Read(JsonReader& reader, const Json& node, meta::CardReward& reward) {
    if (!node.is_object()) reader.FailExpected("an object", node);
    ReadIfThere(reader, node, "CardType", reward.CardType);
    ReadIfThere(reader, node, "Count", reward.Count);
}
Json JsonForm<meta::CardReward>::Write(const meta::CardReward& reward) {
    return {{"$type", "Varnhold.Gameplay.CardReward, Varnhold"},
            {"CardType", ToJson(reward.CardType)},
            {"Count", reward.Count}};
}

void JsonForm<std::vector<meta::CardReward>>::Read(JsonReader& reader, const Json& node,
                                                   std::vector<meta::CardReward>& rewards) {
    detail::ReadList(reader, node, rewards);
}
Json JsonForm<std::vector<meta::CardReward>>::Write(const std::vector<meta::CardReward>& rewards) {
    // Made as an array at once, because a default Json is null and an empty list must still be
    // written as [].
    Json items = Json::array();
    for (const auto& reward : rewards) items.push_back(ToJson(reward));
    return {{"$type", "Varnhold.Gameplay.ICardReward[], Varnhold"}, {"$values", std::move(items)}};
}

void JsonForm<battle::DungeonRewards>::Read(JsonReader& reader, const Json& node, battle::DungeonRewards& rewards) {
    if (!node.is_object()) reader.FailExpected("an object", node);
    ReadIfThere(reader, node, "BattleReward", rewards.BattleReward);
    ReadIfThere(reader, node, "DungeonReward", rewards.DungeonReward);
}
Json JsonForm<battle::DungeonRewards>::Write(const battle::DungeonRewards& rewards) {
    // Soft, Hard and Cards are worked out from the object at writing. Read() above takes in the
    // two rewards alone, so editing a sum in the file changes nothing.
    return {{"BattleReward", ToJson(rewards.BattleReward)},
            {"DungeonReward", ToJson(rewards.DungeonReward)},
            {"Soft", rewards.Soft()},
            {"Hard", rewards.Hard()},
            {"Cards", rewards.Cards()}};
}

}   // namespace base
