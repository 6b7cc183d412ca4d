#include "platform/content/ContentCheck.h"

#include <fmt/format.h>

#include <algorithm>
#include <exception>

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
    std::vector<std::string> faults;
    const Report report(faults);
    for (const auto& [what, run] : _checks) {
        if (begin) begin(what);
        report.Try([&] { run(report); });
    }
    std::sort(faults.begin(), faults.end());
    return faults;
}

}   // namespace platform
