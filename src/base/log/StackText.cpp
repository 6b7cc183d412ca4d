#include "base/log/StackText.h"

#include <dlfcn.h>
#include <fmt/format.h>
#include <unwind.h>

#include <boost/stacktrace/stacktrace.hpp>
#ifdef BACKTRACE_HEADER
#include BACKTRACE_HEADER
#endif

namespace base {

std::string StackText(std::size_t skipped) {
    struct Walk {
        std::size_t Skipped;
        int Number = 0;
        std::string Text{};
    } walk{skipped + 1};
    const auto take = [](_Unwind_Context* context, void* to) {
        auto& [skipped, number, text] = *static_cast<Walk*>(to);
        // A stack holds where its calls return to, which is the next line already; but not where a signal came.
        int isExact = 0;
#ifdef __arm__   // does not tell
        const auto address = _Unwind_GetIP(context);
#else
        const auto address = _Unwind_GetIPInfo(context, &isExact);
#endif
        if (address == 0 || number == 64) return _URC_END_OF_STACK;
        if (skipped > 0) return --skipped, _URC_NO_REASON;
        const boost::stacktrace::frame call(reinterpret_cast<const void*>(address));
        Dl_info file{};
        dladdr(call.address(), &file);
        const auto place = address - reinterpret_cast<std::uintptr_t>(file.dli_fbase) - (isExact ? 0 : 1);
        text += fmt::format("{:2}# {} {:#x}\n", number++, boost::stacktrace::to_string(call), place);
        return _URC_NO_REASON;
    };
    _Unwind_Backtrace(take, &walk);
    return walk.Text;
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
