/*
 * Cuts a text into lines and words without copying it. Next moves to a line with content and
 * strips its comment; Word, Float and Rest then eat that line from the front, and End checks that
 * nothing is left. Next must come before the first word.
 */
#include "base/Lines.h"

#include <fmt/format.h>

#include <fstream>
#include <iterator>
#include <stdexcept>

#include "base/Text.h"

namespace base {
namespace {

// Holds the carriage return too, so lines ending in "\r\n" leave no trace of it.
constexpr std::string_view kBlank = " \t\r";

std::string_view Trim(std::string_view text) {
    const auto first = text.find_first_not_of(kBlank);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(kBlank) - first + 1);
}

// Only a `#` at the start or behind a blank counts: "a#b #c" keeps "a#b ".
std::string_view WithoutComment(std::string_view line) {
    for (auto at = line.find('#'); at != std::string_view::npos; at = line.find('#', at + 1)) {
        if (at == 0 || kBlank.find(line[at - 1]) != std::string_view::npos) return line.substr(0, at);
    }
    return line;
}

}   // namespace

bool Lines::Next() {
    while (!_rest.empty()) {
        const auto end = _rest.find('\n');
        const std::string_view line = WithoutComment(_rest.substr(0, end));
        _rest.remove_prefix(end == std::string_view::npos ? _rest.size() : end + 1);
        // Skipped lines count as well, so errors name the true line.
        ++_number;
        _line = Trim(line);
        // Looks at the untrimmed line; `_line` has already lost its indentation.
        _indented = !line.empty() && kBlank.find(line[0]) != std::string_view::npos;
        if (!_line.empty()) return true;
    }
    return false;
}

std::string_view Lines::Word(std::string_view expected) {
    if (_line.empty()) Fail(fmt::format("expected {} at the end of the line", expected));
    const auto end = std::min(_line.find_first_of(kBlank), _line.size());
    const std::string_view word = _line.substr(0, end);
    _line = Trim(_line.substr(end));
    return word;
}

float Lines::Float(std::string_view expected) {
    const std::string_view word = Word(expected);
    const auto value = ParseNumber<float>(word);
    if (!value) Fail(fmt::format("expected {}, a number, and found \"{}\"", expected, word));
    return *value;
}

// Leaves the line empty, so End passes afterwards.
std::string_view Lines::Rest() { return std::exchange(_line, {}); }

void Lines::End() {
    if (HasWord()) Fail(fmt::format("\"{}\" is too much here", _line));
}

void Lines::Fail(std::string_view message) const {
    throw std::runtime_error(fmt::format("{}:{}: {}", _name, _number, message));
}

std::string ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(file), {});
    // Reading through the buffer sets no end flag, so an empty file is no error.
    if (!file) throw std::runtime_error(path + ": the file is missing or cannot be read");
    return text;
}

}   // namespace base
