/*
 * Loads the game's texts, looks them up by term and fills values into their braces. The
 * constructor reads Languages.txt first, because the position of a language in `_languages` is
 * also the index of its text under each term in `_texts`; `Read` then takes the other .txt files
 * of the folder one by one. Loading checks that each term has a text in every language and names
 * the same values in all of them, so later lookups need only the term and `_current`. Changing the
 * language just moves that index and raises `Changed`.
 */
#include "platform/localization/Localization.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "base/Text.h"
#include "base/log/EngineLog.h"
#include "platform/assets/TextLines.h"
#include "platform/preferences/Preferences.h"

namespace platform {
namespace {

constexpr std::string_view kChosenLanguage = "Language";

/// Copies the text and lets `valueOf` replace what stands in braces, if it knows it.
template <class F>
std::string Fill(std::string_view text, F valueOf) {
    std::string filled;
    while (!text.empty()) {
        const auto open = std::min(text.find('{'), text.size());
        filled += text.substr(0, open);
        text.remove_prefix(open);
        const auto close = text.find('}');
        // No brace is left, or one that never closes: the rest is copied as it is.
        if (close == text.npos) return filled += text;
        const std::optional<std::string_view> value = valueOf(text.substr(1, close - 1));
        // A value goes straight to the result and is not searched for braces itself. For an
        // unknown place only the `{` is copied and the search goes on behind it: with x for 0,
        // "{a{0}" becomes "{ax".
        if (value) filled += *value;
        else filled += text.front();
        text.remove_prefix(value ? close + 1 : 1);
    }
    return filled;
}

/// What a text wants to be told, sorted: its translations must want the same.
std::vector<std::string> PlacesIn(std::string_view text) {
    std::vector<std::string> places;
    // Any value would do, since the filled text is dropped; having one makes `Fill` step over the
    // whole place.
    Fill(text, [&](std::string_view place) {
        places.emplace_back(place);
        return std::optional<std::string_view>("");
    });
    // Translations may order their values differently, but one that is used twice must be used
    // twice in all.
    std::ranges::sort(places);
    return places;
}

std::string WithLineBreaks(std::string_view text) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // A text has one line in its file, so a break is written there as a backslash and an n.
        // Both characters are read, and one is written.
        const bool isBreak = text.substr(i, 2) == "\\n";
        result += isBreak ? '\n' : text[i];
        i += isBreak;
    }
    return result;
}

}   // namespace

Localization::Localization(const ContentPaths& paths, Preferences& preferences, std::string_view systemLanguageCode)
    : _preferences(preferences) {
    const std::filesystem::path folder = paths.Content / "texts";
    TextLines lines(folder / "Languages.txt", "texts/Languages.txt");
    while (lines.NextLine()) {
        Language language;
        language.Id = lines.Word("the id of a language");
        language.Code = lines.Word("the code of the language");
        lines.End();
        _languages.push_back(std::move(language));
    }
    if (_languages.empty()) lines.Fail("the game needs a language");

    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() == ".txt" && entry.path().stem() != "Languages") files.push_back(entry.path());
    }
    // The order of a directory is not fixed; sorted, a term that exists twice is reported at the
    // same place on each run.
    std::ranges::sort(files);
    for (const auto& file : files) Read(file, "texts/" + file.filename().string());

    const std::string chosen = _preferences.GetText(kChosenLanguage);
    // Backwards, so that the first of several languages with the same code wins. Without a match
    // `_current` stays 0.
    for (std::size_t i = _languages.size(); i-- > 0;) {
        if (_languages[i].Code == systemLanguageCode) _current = i;
    }
    // Comes second to override the system's language. An id that is no longer listed changes
    // nothing.
    for (std::size_t i = 0; i < _languages.size(); ++i) {
        if (_languages[i].Id == chosen) _current = i;
    }
}

// Sorted, as the map is. The views point to its keys and must not outlive this object.
std::vector<std::string_view> Localization::Terms() const {
    std::vector<std::string_view> terms;
    for (const auto& [term, texts] : _texts) terms.push_back(term);
    return terms;
}

void Localization::Read(const std::filesystem::path& file, const std::string& shown) {
    const std::string all = ReadWholeFile(file, shown);
    TextPlace place{std::make_shared<std::string>(shown)}, termPlace = place;
    std::string term;
    std::vector<std::optional<std::string>> texts;

    // A term's end shows only at the next term or the end of the file, so this runs at both. Its
    // errors name the line of the term, not the one reached by then.
    const auto finishTerm = [&] {
        if (term.empty()) return;
        std::vector<std::string> whole;
        for (std::size_t i = 0; i < texts.size(); ++i) {
            // The first language is checked first, so `texts[0]` holds a text by the time the
            // others are compared with it.
            if (!texts[i]) termPlace.Fail(fmt::format("{} has no text in {}", term, _languages[i].Id));
            if (PlacesIn(*texts[i]) != PlacesIn(*texts[0]))
                termPlace.Fail(
                    fmt::format("{} names other values in {} than in {}", term, _languages[i].Id, _languages[0].Id));
            whole.push_back(*texts[i]);
        }
        // `_texts` is shared by all files, so this also finds a term repeated in another file.
        if (!_texts.emplace(term, std::move(whole)).second)
            termPlace.Fail(fmt::format("the term {} exists already", term));
    };

    constexpr std::string_view blanks = " \t\r";
    for (std::string_view rest = all; !rest.empty();) {
        const auto end = std::min(rest.find('\n'), rest.size());
        std::string_view line = rest.substr(0, end);
        // The last line may lack its line feed; then `end + 1` would lie past the end.
        rest.remove_prefix(std::min(end + 1, rest.size()));
        ++place.Line;
        const auto begin = line.find_first_not_of(blanks);
        if (begin == line.npos || line[begin] == '#') continue;
        line = line.substr(begin, line.find_last_not_of(blanks) + 1 - begin);

        // The first column decides: a term begins there, while its texts are indented, each with
        // the code of its language in front.
        if (begin == 0) {
            finishTerm();
            if (line.find_first_of(blanks) != line.npos)
                place.Fail(fmt::format("\"{}\" stands where a term, one word, should", line));
            term = line;
            termPlace = place;
            texts.assign(_languages.size(), std::nullopt);
            continue;
        }
        const std::string_view code = line.substr(0, line.find_first_of(blanks));
        const auto language = std::ranges::find(_languages, code, &Language::Code);
        // The code below counts on `Fail` not returning: the index would lie past the end of
        // `texts`.
        if (language == _languages.end())
            place.Fail(fmt::format("\"{}\" stands where the code of a language should", code));
        if (term.empty()) place.Fail("a text stands above the first term");
        auto& text = texts[static_cast<std::size_t>(language - _languages.begin())];
        if (text) place.Fail(fmt::format("{} has two texts in {}", term, language->Id));
        line.remove_prefix(code.size());
        // A code with nothing behind it gives an empty text, which still counts as one.
        line.remove_prefix(std::min(line.find_first_not_of(blanks), line.size()));
        text = WithLineBreaks(line);
    }
    finishTerm();
}

void Localization::SetLanguage(std::string_view id) {
    const auto language = std::ranges::find(_languages, id, &Language::Id);
    if (language == _languages.end())
        throw std::invalid_argument(fmt::format("There is no language \"{}\" in texts/Languages.txt", id));
    const auto index = static_cast<std::size_t>(language - _languages.begin());
    // Raised after `_current` is set, so listeners already read the new language. The choice is
    // stored even if nothing changed, which makes the system's language a chosen one.
    if (std::exchange(_current, index) != index) Changed.Raise();
    _preferences.SetText(kChosenLanguage, id);
    _preferences.FlushLater();   // a full disk hinders nobody from reading
}

std::string Localization::Text(std::string_view term) const {
    const auto found = _texts.find(term);
    if (found != _texts.end()) return found->second[_current];
    // An empty term gives an empty text without a warning.
    if (!term.empty() && _missing.emplace(term).second)
        EngineLog::Warning(fmt::format("There is no text for the term \"{}\"", term));
    return std::string(term);
}

std::string Localization::TextIn(const Language& language, std::string_view term) const {
    const auto number = std::ranges::find(_languages, language.Id, &Language::Id) - _languages.begin();
    const auto found = _texts.find(term);
    // A language that is not listed makes `at` throw, but only for a term that exists.
    return found == _texts.end() ? std::string(term) : found->second.at(std::size_t(number));
}

std::string FillNamed(std::string_view text, const TextParameters& values) {
    return Fill(text, [&](std::string_view place) -> std::optional<std::string_view> {
        // The place arrives with its square brackets. The size is tested first because "{}" gives
        // an empty one, which has no front or back.
        if (place.size() < 2 || place.front() != '[' || place.back() != ']') return std::nullopt;
        const auto value =
            std::ranges::find(values, place.substr(1, place.size() - 2), &TextParameters::value_type::first);
        return value == values.end() ? std::nullopt : std::optional<std::string_view>(value->second);
    });
}

std::string FillNumbered(std::string_view text, std::span<const std::string> values) {
    return Fill(text, [&](std::string_view place) -> std::optional<std::string_view> {
        // With "3" and "10", "{0}/{1}" becomes "3/10"; with "3" alone it becomes "3/{1}".
        const auto index = ParseNumber<unsigned>(place);
        return index && *index < values.size() ? std::optional<std::string_view>(values[*index]) : std::nullopt;
    });
}

}   // namespace platform
