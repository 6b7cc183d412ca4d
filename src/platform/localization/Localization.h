#pragma once
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "base/Object.h"
#include "platform/assets/ContentPaths.h"

namespace platform {
using namespace base;

class Preferences;

struct Language {
    std::string Id;     // "English"
    std::string Code;   // "en"
};

/// The texts of the game in every language, by their terms. content/texts/ holds them; its Languages.txt explains how.
class Localization final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    /// Begins with the language that was chosen last, else with the system's, else with the first one.
    Localization(const ContentPaths& paths, Preferences& preferences, std::string_view systemLanguageCode);

    const std::vector<Language>& Languages() const noexcept { return _languages; }
    const Language& Current() const noexcept { return _languages[_current]; }
    /// By the language's id, and for the next starts too.
    void SetLanguage(std::string_view id);
    /// After the language has changed. A `LocalizedText` asks again by itself; what else is written has to be written
    /// anew, on every page above which the settings can be opened.
    Event<> Changed;

    bool Has(std::string_view term) const { return _texts.contains(term); }
    /// A term that does not exist is shown as it is, and logged once.
    std::string Text(std::string_view term) const;
    std::vector<std::string_view> Terms() const;
    /// The same in any of the languages, for checks.
    std::string TextIn(const Language& language, std::string_view term) const;

private:
    void Read(const std::filesystem::path& file, const std::string& shown);

    std::vector<Language> _languages;
    std::size_t _current = 0;
    std::map<std::string, std::vector<std::string>, std::less<>> _texts;   // by language, in the order of _languages
    mutable std::set<std::string, std::less<>> _missing;
    Preferences& _preferences;
};

using TextParameters = std::vector<std::pair<std::string, std::string>>;

/// Puts values where the text has their names: "Day {[DayNumber]}". A name without a value stays as it is.
std::string FillNamed(std::string_view text, const TextParameters& values);
/// Puts values where the text has their numbers: "{0}/{1}".
std::string FillNumbered(std::string_view text, std::span<const std::string> values);
inline std::string FillNumbered(std::string_view text, std::initializer_list<std::string> values) {
    return FillNumbered(text, std::span(values.begin(), values.size()));
}

}   // namespace platform
