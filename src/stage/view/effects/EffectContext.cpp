/*
 * Guards the parameters that an effect is shown with. Names must be unique, and Has lets TryGet
 * tell an absent name from a value of another type.
 */
#include "stage/view/effects/EffectContext.h"

#include <fmt/format.h>

#include <algorithm>

namespace battle {

EffectContext::EffectContext(engine::ISceneObjectPool* pool, EffectParameters parameters)
    : _pool(pool), _parameters(std::move(parameters)) {
    // Reads the member, since the argument has been moved from. Each name is compared with the
    // later ones only: in a, b, a the first a finds the last.
    const auto& values = _parameters.Values();
    for (auto value = values.begin(); value != values.end(); ++value) {
        const auto isSame = [&](const auto& other) { return other.first == value->first; };
        if (std::any_of(std::next(value), values.end(), isSame)) Fail(value->first, "is given twice");
    }
}

bool EffectContext::Has(std::string_view name) const noexcept {
    return std::ranges::any_of(_parameters.Values(), [name](const auto& value) { return value.first == name; });
}

void EffectContext::Fail(std::string_view name, const char* what) {
    throw std::invalid_argument(fmt::format("The parameter \"{}\" of an effect {}.", name, what));
}

}   // namespace battle
