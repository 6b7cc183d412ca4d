/*
 * Reads authored text line by line and word by word, and names file and line in its faults.
 * NextLine moves to the next line that holds a word, and Word, TakeIf, Number and Count then use
 * its words up from the left. One word is always held ahead in _word, which Advance fills, so a
 * caller can look before taking. End closes a line by refusing what is left.
 */
#include "platform/assets/TextLines.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <fstream>

namespace platform {

std::string TextPlace::Name() const {
    const std::string file = File ? *File : "?";
    return Line ? fmt::format("{}:{}", file, Line) : file;
}
void TextPlace::Fail(std::string_view fault) const { throw ContentError(fmt::format("{}: {}", Name(), fault)); }

std::string ReadWholeFile(const std::filesystem::path& file, std::string_view shown) {
    // Opened at its end, so tellg gives the size; binary keeps that size equal to the number of
    // characters read.
    std::ifstream in(file, std::ios::binary | std::ios::ate);
    if (!in)
        throw ContentError(
            fmt::format("{}: this file is missing or cannot be read. Put it back, or install the game again", shown));
    std::string text(static_cast<std::size_t>(in.tellg()), '\0');
    in.seekg(0);
    in.read(text.data(), static_cast<std::streamsize>(text.size()));
    if (!in) throw ContentError(fmt::format("{}: it cannot be read to its end", shown));
    return text;
}

// _text has to be filled after _file, whose name it uses for faults, and before _rest, which looks
// into it.
TextLines::TextLines(const std::filesystem::path& file, std::string shown)
    : _file(std::make_shared<std::string>(std::move(shown))), _text(ReadWholeFile(file, *_file)), _rest(_text) {}
TextLines::TextLines(std::string shown, std::string text)
    : _file(std::make_shared<std::string>(std::move(shown))), _text(std::move(text)), _rest(_text) {}

static constexpr std::string_view kBlanks = " \t\r";

bool TextLines::NextLine() {
    while (!_rest.empty()) {
        const std::size_t end = std::min(_rest.find('\n'), _rest.size());
        _words = _rest.substr(0, end);
        // Steps over the line break too; a last line without one ends at the size of the text.
        _rest.remove_prefix(std::min(end + 1, _rest.size()));
        // Skipped lines are counted as well, so that faults name the true line.
        _line++;
        _indented = !_words.empty() && kBlanks.find(_words.front()) != kBlanks.npos;
        Advance();
        if (!Done()) return true;
    }
    return false;
}

void TextLines::Advance() noexcept {
    _words.remove_prefix(std::min(_words.find_first_not_of(kBlanks), _words.size()));
    _word = _words.substr(0, _words.find_first_of(kBlanks));
    _words.remove_prefix(_word.size());
    // Only a # that stands alone begins a remark and drops the rest of the line; "#12" remains a
    // word.
    if (_word == "#") _word = _words = {};
}

std::string_view TextLines::Word(std::string_view wanted) {
    if (Done()) Fail(fmt::format("the line ends where {} should stand", wanted));
    const auto word = _word;
    Advance();
    return word;
}

bool TextLines::TakeIf(std::string_view word) {
    if (_word != word) return false;
    Advance();
    return true;
}

static std::optional<float> NumberOf(std::string_view word) noexcept {
    float number = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // The whole word must be used up, so "1.5x" is no number. from_chars also accepts "inf" and
    // "nan", which isfinite turns away.
    const bool whole = error == std::errc() && end == word.data() + word.size() && std::isfinite(number);
    return whole ? std::optional(number) : std::nullopt;
}

bool TextLines::IsNumber() const noexcept { return NumberOf(_word).has_value(); }

float TextLines::Number(std::string_view wanted) {
    if (Done()) Fail(fmt::format("the line ends where {} should stand", wanted));
    const auto number = NumberOf(_word);
    if (!number) Fail(fmt::format("\"{}\" stands where {} should", _word, wanted));
    Advance();
    return *number;
}

int TextLines::Count(std::string_view wanted) {
    // Copied before Number moves on to the next word, so that the fault can still show this one.
    const std::string word(Peek());
    const float number = Number(wanted);
    // Up to a million a float holds every whole number exactly, so the cast loses nothing. "1e3"
    // gives 1000, "2.5" fails.
    if (number < 0 || number > 1e6f || number != std::floor(number))
        Fail(fmt::format("\"{}\" stands where {} should", word, wanted));
    return static_cast<int>(number);
}

void TextLines::End() {
    if (!Done()) Fail(fmt::format("\"{}\" is one word too many", _word));
}

std::optional<glm::vec3> ColourOf(std::string_view digits) noexcept {
    unsigned value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    // Exactly six hex digits without a # in front. The size is tested first, so data() + 6 is
    // formed only when it lies within the text.
    if (digits.size() != 6 || error != std::errc() || end != digits.data() + 6) return std::nullopt;
    // "ff8000" gives 255, 128 and 0, and so about (1, 0.5, 0). Red needs no mask, since six digits
    // leave nothing above it.
    return glm::vec3(value >> 16, value >> 8 & 255, value & 255) / 255.f;
}

}   // namespace platform
