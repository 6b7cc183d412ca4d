#pragma once
#include <string>
#include <string_view>

namespace base {

/// A text that loses its oldest lines when it has become too long.
class RollingLog {
public:
    explicit RollingLog(std::size_t maxLength) : MaxLength(maxLength) {}

    void Append(std::string_view text) {
        if (_text.size() > MaxLength) {
            // Whole lines, as few as will do; never the newest text.
            const auto end = _text.find('\n', _text.size() - MaxLength - 1);
            _text.erase(0, end == std::string::npos ? end : end + 1);
        }
        _text += text;
    }
    const std::string& Text() const noexcept { return _text; }

    std::size_t MaxLength;

private:
    std::string _text;
};

}   // namespace base
