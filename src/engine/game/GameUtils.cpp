/*
 * Formats a clock's time as text and describes a deck for analytics, with one entry for each type
 * of card.
 */
#include "engine/game/GameUtils.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/Clock.h"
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

std::string TimeUtils::GetTime(const Clock& clock) {
    const auto now = clock.Now().Split();
    // Day, month and two digits of the year come first: 5 March 2031, 09:07:02 gives
    // "05-03-31_09-07-02".
    return fmt::format("{:02}-{:02}-{:02}_{:02}-{:02}-{:02}", now.Day, now.Month, now.Year % 100, now.Hour, now.Minute,
                       now.Second);
}

int AnalyticUtils::GetNumberOfCopies(std::span<const CardModel> deck, std::string_view type) {
    return static_cast<int>(std::ranges::count(deck, type, &CardModel::Type));
}

int AnalyticUtils::GetLevel(std::span<const CardModel> deck, std::string_view type) {
    const auto found = std::ranges::find(deck, type, &CardModel::Type);
    // The first copy decides, even if later ones differ in level; -1 means that the deck has none.
    return found == deck.end() ? -1 : found->Level;
}

std::string AnalyticUtils::SerializeCards(std::span<const CardModel> deck) try {
    std::vector<CardInfo> cards;
    for (const auto& [type, level] : deck) {
        // Only the first card of a type adds an entry. A deck of A at level 3, B at 1 and A at 5
        // gives A with level 3 and two copies, then B with level 1 and one.
        if (std::ranges::find(cards, type, &CardInfo::name) == cards.end())
            cards.push_back({type, GetLevel(deck, type), GetNumberOfCopies(deck, type)});
    }
    return WriteJson(cards, -1);
} catch (const std::exception& failure) {
    // A failure anywhere above costs only the description: the caller gets an empty JSON list and
    // no exception.
    EngineLog::Warning(std::string("The deck cannot be described for analytics: ") + failure.what());
    return "[]";
}

}   // namespace engine
