#pragma once
#include <exception>

namespace base {

/// While it lives, an exception that nothing catches is logged before the program ends.
class UncaughtExceptionLog {
public:
    UncaughtExceptionLog() noexcept;
    ~UncaughtExceptionLog() { std::set_terminate(_before); }
    UncaughtExceptionLog(const UncaughtExceptionLog&) = delete;

private:
    std::terminate_handler _before;
};

}   // namespace base
