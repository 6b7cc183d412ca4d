/*
 * Seals a text with two parities and uses them to turn one flipped bit back. `Line` writes the
 * seal as a line of text, which `TakeFrom` reads and cuts off. `SetRight` seals the present text
 * under the same version and XORs both seals, so that what remains names the column and the row of
 * the flip.
 */
#include "engine/save/SaveSeal.h"

#include <fmt/format.h>

#include <algorithm>
#include <bit>
#include <cstdio>
#include <cstring>

namespace engine {
namespace {

constexpr std::size_t kRow = sizeof(std::uint64_t);

}   // namespace

SaveSeal::SaveSeal(std::string_view text, int version)
    : Version(version), Columns(static_cast<std::uint64_t>(version)) {   // so that it is sealed, too
    for (std::size_t at = 0; at < text.size(); at += kRow) {
        std::uint64_t row = 0;
        std::memcpy(&row, text.data() + at, std::min(kRow, text.size() - at));
        Columns ^= row;
        // Numbers start at 1, as a row 0 would leave no trace in `Rows`.
        if (std::popcount(row) % 2 == 1) Rows ^= at / kRow + 1;
    }
}

std::string SaveSeal::Line() const { return fmt::format("{} {:x} {:x}\n", Version, Columns, Rows); }

std::optional<SaveSeal> SaveSeal::TakeFrom(std::string& text) {
    SaveSeal seal;
    unsigned long long columns = 0, rows = 0;
    const auto end = text.find('\n');
    if (end == std::string::npos || std::sscanf(text.c_str(), "%d %llx %llx\n", &seal.Version, &columns, &rows) != 3)
        return {};
    text.erase(0, end + 1);
    seal.Columns = columns;
    seal.Rows = rows;
    return seal;
}

bool SaveSeal::SetRight(std::string& text) const {
    const SaveSeal now(text, Version);
    const std::uint64_t column = now.Columns ^ Columns, row = now.Rows ^ Rows;
    if (column == 0 && row == 0) return true;
    if (!std::has_single_bit(column) || row == 0) return false;
    const auto bit = static_cast<std::size_t>(std::countr_zero(column));
    // Column 10 and row 3 give byte (3 - 1) * 8 + 1 = 17 and its bit 2, with the lowest byte first
    // in memory.
    const std::size_t at = (row - 1) * kRow + bit / 8;
    if (at >= text.size()) return false;
    text[at] = static_cast<char>(text[at] ^ (1 << bit % 8));
    return true;
}

}   // namespace engine
