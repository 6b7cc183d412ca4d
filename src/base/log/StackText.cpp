#include "base/log/StackText.h"

#include <boost/stacktrace/stacktrace.hpp>

namespace base {

std::string StackText(std::size_t skipped) {
    return boost::stacktrace::to_string(boost::stacktrace::stacktrace(skipped + 1, 64));
}

}   // namespace base
