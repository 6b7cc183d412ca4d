#include "engine/precedents/Value.h"

#include <boost/core/demangle.hpp>

#include <stdexcept>

namespace engine {

std::string Value::NameOfType() const {
    if (_object) {
        const Object& object = *_object;
        return boost::core::demangle(typeid(object).name());
    }
    return _value.has_value() ? boost::core::demangle(_value.type().name()) : "nothing";
}

void Value::FailCast(std::string_view wanted) const {
    throw std::invalid_argument("A " + std::string(wanted) + " was expected, but " + NameOfType() + " was given");
}

}   // namespace engine
