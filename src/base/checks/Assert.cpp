#include "base/checks/Assert.h"

#include "base/log/Logger.h"

namespace base {

void Assert::Throw(std::string_view message) { Logger::LogAssert(message); }

}   // namespace base
