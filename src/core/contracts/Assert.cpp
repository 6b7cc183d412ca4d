/*
 * Hands assertion messages to Logger::LogAssert, which alone decides what follows.
 */
#include "core/contracts/Assert.h"

#include "core/logging/Logger.h"

namespace core {

void Assert::Throw(std::string_view message) { Logger::LogAssert(message); }

}   // namespace core
