/*
 * Lists the values of an enumeration from its Boost.Describe description, so an enumeration
 * without one does not compile here.
 */
#pragma once
#include <algorithm>
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>
#include <initializer_list>
#include <vector>

#include "engine/Fwd.h"

namespace engine {

/// The named values of a described enumeration, from the lowest number to the highest.
struct EnumUtils {
    template <class T>
    static std::vector<T> GetValues() {
        std::vector<T> values;
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>(
            [&](auto one) { values.push_back(one.value); });
        // The description follows the order of declaration, and `unique` drops only neighbours, so
        // sorting must come first. Enumerators numbered 2, 1, 2 give 1, 2.
        std::ranges::sort(values);
        values.erase(std::unique(values.begin(), values.end()), values.end());
        return values;
    }
    template <class T>
    static std::vector<T> GetValuesExcept(std::initializer_list<T> excluded) {
        std::vector<T> values = GetValues<T>();
        // The order is kept, and excluding a value that has no name changes nothing.
        std::erase_if(values, [&](T value) { return std::ranges::find(excluded, value) != excluded.end(); });
        return values;
    }
};

}   // namespace engine
