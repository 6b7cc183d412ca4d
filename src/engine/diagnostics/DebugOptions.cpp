/*
 * Makes the records for options and keeps the groups that the menu reads. Each group has a shared
 * flag, which the subscription from Add holds as well; once it is false, the group counts as
 * ended. Groups() runs the makers left by AddLater and drops what has ended.
 */
#include "engine/diagnostics/DebugOptions.h"

#include <stdexcept>

namespace engine {

DebugOption DebugAction(std::string category, std::string title, std::function<void()> run, int sortPriority) {
    return {.Category = std::move(category),
            .Title = std::move(title),
            .Write = [run = std::move(run)](const std::string&) { run(); },
            .SortPriority = sortPriority};
}

DebugOption DebugFlag(std::string category, std::string title, std::function<bool()> read,
                      std::function<void(bool)> write) {
    // The title is copied into the lambda here, because it is moved into the option further down.
    const auto parse = [write = std::move(write), title](const std::string& value) {
        // Exactly two texts pass: "True" or "1" raises before the write is called, so the flag
        // keeps its value.
        if (value != "true" && value != "false") throw std::invalid_argument(title + ": " + value + " is no flag");
        write(value == "true");
    };
    return {.Category = std::move(category),
            .Title = std::move(title),
            .Kind = DebugOptionKind::Flag,
            .Read = [read = std::move(read)] { return std::string(read() ? "true" : "false"); },
            .Write = parse};
}

DebugOption DebugInformation(std::string category, std::string title, std::function<std::string()> read) {
    return {.Category = std::move(category),
            .Title = std::move(title),
            .Kind = DebugOptionKind::Information,
            .Read = std::move(read)};
}

Subscription DebugOptions::Add(std::vector<DebugOption> options) {
    _groups.push_back(std::make_shared<const Group>(Group{std::move(options)}));
    return Subscription(_groups.back()->Active);
}

bool DebugOptions::RemoveOption(std::string_view category, std::string_view title) {
    return std::erase_if(_groups, [&](const auto& group) {
               const auto& options = group->Options;
               // Matches groups of exactly one option. A title inside a table of two or more is
               // left alone, since the subscription for that table governs all its rows.
               const bool isIt = options.size() == 1 && options[0].Category == category && options[0].Title == title;
               if (isIt) *group->Active = false;   // for a menu that is open
               return isIt;
           }) > 0;
}

std::vector<std::shared_ptr<const DebugOptions::Group>> DebugOptions::Groups() {
    std::vector<std::shared_ptr<const Group>> lasting;   // always stand first, whenever the menu is opened
    // Taking the list out first makes each maker run once, and one that calls AddLater itself does
    // not disturb this loop. With makers X and Y and a group A already there, the result is X, Y,
    // A.
    for (const auto& make : std::exchange(_later, {})) lasting.push_back(std::make_shared<const Group>(Group{make()}));
    _groups.insert(_groups.begin(), lasting.begin(), lasting.end());
    std::erase_if(_groups, [](const auto& group) { return !*group->Active; });
    return _groups;
}

}   // namespace engine
