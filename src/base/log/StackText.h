#pragma once
#include <cstddef>
#include <string>

namespace base {

/// The calls that lead here, innermost first, without this one and the last `skipped` before it. Each line ends with a
/// file and the place in it, as `addr2line -Cfipe` takes them.
std::string StackText(std::size_t skipped = 0);

/// A place in the source: "src/base/Clock.cpp" and 7; an empty name and 0 when it is not known.
struct SourceLine {
    std::string File;
    int Number = 0;
};
/// Where one call of a stack stands. Only debug builds know it.
SourceLine SourceLineOf(const void* call);

}   // namespace base
