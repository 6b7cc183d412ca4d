/*
 * Runs the registered checks one after another and gathers what they tell in a single list. Each
 * check writes through a Report, which merely refers to that list, and a standard exception ends
 * the check that raised it but not the run. Names are held against the lookups registered for
 * their kind.
 */
#include "platform/content/ContentCheck.h"

#include <fmt/format.h>

#include <algorithm>
#include <exception>

#include "base/log/EngineLog.h"

namespace platform {

void ContentCheck::Report::Tell(std::string fault) const {
    if (std::find(_faults.begin(), _faults.end(), fault) == _faults.end()) _faults.push_back(std::move(fault));
}

void ContentCheck::Report::Try(const std::function<void()>& read) const {
    try {
        read();
    } catch (const std::exception& error) {
        Tell(error.what());
    }
}

void ContentCheck::CheckNames(const std::vector<ContentMention>& mentions, const Report& report) const {
    for (const ContentMention& mention : mentions) {
        // A kind without a lookup passes unnoticed, so AddNames must have been called for it by
        // then. With two lookups for one kind, both must know the name.
        for (const auto& [kind, exists] : _exists) {
            if (kind == mention.Kind && !exists(mention.Name)) {
                report.Tell(fmt::format("{}: \"{}\" does not exist", mention.Place.Name(), mention.Name));
            }
        }
    }
}

void ContentCheck::Need(ContentKind kind, std::string name) {
    _needed.push_back({kind, std::move(name), {std::make_shared<std::string>("the program's own code")}});
}

std::vector<std::string> ContentCheck::Run(const std::function<void(std::string_view)>& begin) const {
    std::vector<std::string> faults, unhandled;
    const Report report(faults);
    // What a component raises when it is made ends in the log, so that the others go on.
    const auto onLog = base::EngineLog::Listen([&](const base::EngineLog::Line& line) {
        if (line.Level == base::LogLevel::Exception) unhandled.push_back(line.Message);
    });
    for (const auto& [what, run] : _checks) {
        if (begin) begin(what);
        report.Try([&] { run(report); });
    }
    if (faults.empty()) faults = std::move(unhandled);   // otherwise a fault above is the reason
    std::sort(faults.begin(), faults.end());
    return faults;
}

}   // namespace platform
