#pragma once
#include <iosfwd>
#include <span>

#include "base/text/ConvertExtensions.h"

namespace base {

// They raise an error when the stream refuses.
Bytes ReadToEnd(std::istream& stream);
void WriteBytes(std::ostream& stream, std::span<const std::uint8_t> data);

/// Closes a file; other streams have nothing to close. Raises an error when the disk does not take the last bytes.
void Close(std::ios& stream);
/// Says nothing of a second failure.
void CloseAfterFailure(std::ios& stream) noexcept;

/// Closes the stream behind the work, also behind work that fails.
template <class Work>
void ThenClose(std::ios& stream, Work work) {
    try {
        work();
    } catch (...) {
        CloseAfterFailure(stream);
        throw;
    }
    Close(stream);
}

}   // namespace base
