#pragma once
#include <vector>

#include "base/Object.h"

namespace base {

/// Knows all objects, so that a test program can say which of them were never deleted. Slows down what makes many.
struct ObjectWatch {
    static void Begin();   // for good, and for all threads
    static std::vector<const Object*> Alive();
};

}   // namespace base
