#pragma once
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>

#include "base/checks/Guards.h"

namespace base {

class EnumGuard {
public:
    /// For described enumerations: the value must be one of those that have a name.
    template <class T>
    static void ShouldBeDefined(T value, std::string_view valueName = {}, std::string_view because = {}) {
        bool defined = false;
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>(
            [&](auto enumerator) { defined = defined || enumerator.value == value; });
        if (!defined) Guard::FailValue(ShownValue::Of(value), valueName, "be defined", because);
    }
};

}   // namespace base
