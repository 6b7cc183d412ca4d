#pragma once
#include <optional>
#include <string>
#include <string_view>

namespace base {

/// Goes through a small text file of our own making, line by line and word by word. Comments begin with `#` at the
/// start of a line or after a space; empty lines are skipped. What does not fit is told as "file:line: what was
/// expected".
class Lines {
public:
    /// `name` is how the file is called in errors. The text must outlive this object.
    Lines(std::string_view text, std::string name) : _rest(text), _name(std::move(name)) {}

    /// To the next line that says something; false at the end of the text.
    bool Next();
    int Number() const noexcept { return _number; }
    /// The line begins with a space or tab, so it belongs to what stands above it.
    bool IsIndented() const noexcept { return _indented; }

    bool HasWord() const noexcept { return !_line.empty(); }
    /// The next word; `expected` completes the sentence "expected ..." when there is none.
    std::string_view Word(std::string_view expected);
    float Float(std::string_view expected);
    /// Everything that is left of the line.
    std::string_view Rest();
    /// An error if the line goes on.
    void End();

    [[noreturn]] void Fail(std::string_view message) const;

private:
    std::string_view _rest, _line;
    std::string _name;
    int _number = 0;
    bool _indented = false;
};

/// The whole file; an error that names it when it cannot be read.
std::string ReadFile(const std::string& path);

}   // namespace base
