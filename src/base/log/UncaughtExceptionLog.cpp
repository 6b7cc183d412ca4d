#include "base/log/UncaughtExceptionLog.h"

#include <cstdlib>

#include "base/log/EngineLog.h"

namespace base {

UncaughtExceptionLog::UncaughtExceptionLog() noexcept
    : _before(std::set_terminate([] {
          if (const auto error = std::current_exception())
              EngineLog::Exception(error, "an exception that nothing caught");
          std::abort();
      })) {}

}   // namespace base
