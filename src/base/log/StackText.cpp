#include "base/log/StackText.h"

#include <boost/stacktrace/stacktrace.hpp>
#ifdef BACKTRACE_HEADER
#include BACKTRACE_HEADER
#endif

namespace base {

std::string StackText(std::size_t skipped) {
    return boost::stacktrace::to_string(boost::stacktrace::stacktrace(skipped + 1, 64));
}

#ifdef BACKTRACE_HEADER

SourceLine SourceLineOf(const void* call) {
    const auto ignoreError = [](void*, const char*, int) {};
    static backtrace_state* const program = backtrace_create_state(nullptr, true, ignoreError, nullptr);

    SourceLine line;
    // Comes for each function that was inlined there, too; the last is the one that was called.
    const auto take = [](void* found, std::uintptr_t, const char* file, int number, const char*) {
        if (file) *static_cast<SourceLine*>(found) = {file, number};
        return 0;
    };
    // A stack holds where its calls return to, which is the next line already.
    backtrace_pcinfo(program, reinterpret_cast<std::uintptr_t>(call) - 1, take, ignoreError, &line);
    // Builds stand inside the project, so its own files are found from there by steps up.
    if (const auto up = line.File.rfind("/../"); up != std::string::npos) line.File.erase(0, up + 4);
    return line;
}

#else

SourceLine SourceLineOf(const void*) { return {}; }

#endif

}   // namespace base
