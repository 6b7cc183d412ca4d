/*
 * Finds the type a Value really holds, for the check in As and for messages.
 */
#include "engine/precedents/Value.h"

#include "base/checks/Guards.h"

namespace engine {

const std::type_info& Value::Type() const {
    if (!_object) return _value.type();
    // Through a reference typeid gives the object's own class, not Object.
    const Object& object = *_object;
    return typeid(object);
}

std::string Value::NameOfType() const { return IsEmpty() ? "nothing" : TypeNameOf(Type()); }

void Value::CheckType(const std::type_info& expected) const {
    TypeGuard::ShouldBe(Type(), expected, "argument or result");
}

}   // namespace engine
