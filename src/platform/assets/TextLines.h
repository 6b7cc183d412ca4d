#pragma once
#include <filesystem>
#include <glm/glm.hpp>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace platform {

/// A fault in an authored file. Its sentence begins with the place: "figures/Knight.txt:41: ...".
struct ContentError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A line that a later step may have to name.
struct TextPlace {
    std::shared_ptr<const std::string> File;
    int Line = 0;   // 0: the whole file

    std::string Name() const;
    [[noreturn]] void Fail(std::string_view fault) const;   // throws ContentError
};

/// Reads the small text files of content/ line by line and word by word. A '#' that stands alone begins a comment;
/// lines without words are skipped. What is asked for and not there is a ContentError that names file, line and word.
class TextLines {
public:
    /// `shown` is the name for error texts.
    TextLines(const std::filesystem::path& file, std::string shown);
    TextLines(std::string shown, std::string text);   // a text that is no file
    TextLines(const TextLines&) = delete;
    TextLines& operator=(const TextLines&) = delete;

    bool NextLine();                                           // false: the end
    bool Indented() const noexcept { return _indented; }       // it belongs to a line above it
    bool Done() const noexcept { return _word.empty(); }       // no word left on this line
    std::string_view Peek() const noexcept { return _word; }   // the next word, not taken
    TextPlace Place() const { return {_file, _line}; }

    std::string_view Word(std::string_view wanted);
    bool TakeIf(std::string_view word);   // takes the next word if it is this one
    bool IsNumber() const noexcept;
    float Number(std::string_view wanted = "a number");
    int Count(std::string_view wanted = "a whole number");
    glm::vec2 Two() { return {Number(), Number()}; }
    glm::vec3 Three() { return {Number(), Number(), Number()}; }
    float NumberOr(float otherwise) { return IsNumber() ? Number() : otherwise; }
    void End();   // fails if a word is left

    [[noreturn]] void Fail(std::string_view fault) const { Place().Fail(fault); }

private:
    void Advance() noexcept;

    std::shared_ptr<const std::string> _file;
    std::string _text;
    std::string_view _rest;    // lines not begun yet
    std::string_view _words;   // of this line, after _word
    std::string_view _word;
    int _line = 0;
    bool _indented = false;
};

/// "F6982A" as 0 to 1 in each channel, as written (not linear); empty if it is no colour.
std::optional<glm::vec3> ColourOf(std::string_view sixDigits) noexcept;

/// The whole file; a ContentError that names `shown` if it cannot be read.
std::string ReadWholeFile(const std::filesystem::path& file, std::string_view shown);

}   // namespace platform
