#pragma once
#include <exception>

namespace base {

/// While it lives, an exception that nothing catches is logged before the program ends. So is what the system ends it
/// for: somebody used an object that is none, or `kill -ABRT` asks where it hangs.
class UncaughtExceptionLog {
public:
    UncaughtExceptionLog() noexcept;
    ~UncaughtExceptionLog() { std::set_terminate(_before); }
    UncaughtExceptionLog(const UncaughtExceptionLog&) = delete;

private:
    std::terminate_handler _before;
};

}   // namespace base
