#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// Finds the one bit in which a saved text differs from what was written. A flash memory that ages turns a 7 into a 3,
/// which can be read as well as before.
///
/// The text stands in rows of eight bytes. `Columns` has the parity of each of their 64 columns, and `Rows` all numbers
/// of rows with an odd one, added without carry. A flipped bit changes one column and adds the number of its row.
struct SaveSeal {
    SaveSeal(std::string_view text, int version);

    /// Takes the first line, which `Line` has made, off a text. Empty: there is none, and the text stays.
    static std::optional<SaveSeal> TakeFrom(std::string& text);
    std::string Line() const;

    /// True when the text is the one that was sealed, or has become so. Another program may have written it since: that
    /// one stays as it is.
    bool SetRight(std::string& text) const;

    int Version = 0;
    std::uint64_t Columns = 0, Rows = 0;

private:
    SaveSeal() = default;
};

}   // namespace engine
