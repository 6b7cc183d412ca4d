#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/templates/ContentName.h"

namespace platform {

struct ContentPaths;
class Localization;
class StyleSheet;
class Templates;

/// Finds what is broken in content/ before a player does. Each module adds checks for the kinds of files that it reads:
///
///     check.Add("cards", [&](const ContentCheck::Report& report) { report.Try([&] { ReadCards(paths); }); });
///
/// tools/content and the tests run them all.
class ContentCheck {
public:
    /// Collects sentences that begin with file and line.
    class Report {
    public:
        explicit Report(std::vector<std::string>& faults) : _faults(faults) {}
        void Tell(std::string fault) const;   // the same one counts once
        /// Goes on behind a failure, so that one run shows all of them.
        void Try(const std::function<void()>& read) const;

    private:
        std::vector<std::string>& _faults;
    };

    void Add(std::string what, std::function<void(const Report&)> run) {
        _checks.emplace_back(std::move(what), std::move(run));
    }
    /// Answers whether something of that kind exists, for the names that templates mention.
    void AddNames(ContentKind kind, std::function<bool(const std::string& name)> exists) {
        _exists.emplace_back(kind, std::move(exists));
    }
    void CheckNames(const std::vector<ContentMention>& mentions, const Report& report) const;
    /// What no file mentions, because the code itself asks for it.
    void Need(ContentKind kind, std::string name);
    void CheckNeeded(const Report& report) const { CheckNames(_needed, report); }

    /// All faults, by file. `begin` hears the name of each check.
    std::vector<std::string> Run(const std::function<void(std::string_view what)>& begin = {}) const;

private:
    std::vector<std::pair<std::string, std::function<void(const Report&)>>> _checks;
    std::vector<std::pair<ContentKind, std::function<bool(const std::string&)>>> _exists;
    std::vector<ContentMention> _needed;
};

/// What the platform itself reads: templates with all names in them, figures, clips, animators, effects, sounds, and
/// whether each table is JSON at all. The services must live as long as the check.
void AddPlatformChecks(ContentCheck& check, const ContentPaths& paths, Templates& templates, const Localization& texts,
                       const StyleSheet& styles);

/// The names in tables and configurations, and whether each of these files was read as its type while `notes` listened.
/// It comes last, when all other checks have read theirs.
void AddRecordCheck(ContentCheck& check, const ContentPaths& paths, const base::ContentNotes& notes);

}   // namespace platform
