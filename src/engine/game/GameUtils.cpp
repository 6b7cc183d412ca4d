#include "engine/game/GameUtils.h"

#include <algorithm>

#include "base/Json.h"
#include "base/log/EngineLog.h"

namespace engine {
namespace {

struct CardInfo {
    std::string name;
    int level = -1;
    int numCopies = -1;
    BOOST_DESCRIBE_CLASS(CardInfo, (), (name, level, numCopies), (), ())
};

}   // namespace

std::string AnalyticUtils::SerializeCards(std::span<const std::string> deck,
                                          const std::function<int(const std::string&)>& levelOf) try {
    std::vector<CardInfo> cards;
    for (const std::string& name : deck) {
        const auto known = std::ranges::find(cards, name, &CardInfo::name);
        if (known != cards.end()) ++known->numCopies;
        else cards.push_back({name, levelOf(name), 1});
    }
    return WriteJson(cards, -1);
} catch (const std::exception& failure) {
    EngineLog::Warning(std::string("The deck cannot be described for analytics: ") + failure.what());
    return "[]";
}

}   // namespace engine
