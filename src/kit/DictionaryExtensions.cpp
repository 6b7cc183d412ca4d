/*
 * Turns a field whose type is known only at run time into the type the caller asks for, and
 * answers false when it cannot. The target's type picks the `Convert` overload. Those for numbers
 * go through `ToNumber`, which parses a text and leaves a held number of another type to
 * `VisitNumber`. `Take` ends most paths by storing a value if there is one, so a failed conversion
 * leaves the target as it was.
 */
#include "kit/DictionaryExtensions.h"

#include <fmt/format.h>

namespace base {
namespace {

/// Calls `visit(number)` with what the field holds, if that is a number or a flag.
template <class F>
bool VisitNumber(const std::any& field, F visit) {
    // The pointer form of `any_cast` gives null for another type instead of raising. False thus
    // means either that the type differs or that `visit` refused the number.
    const auto tryOne = [&]<class T>(std::type_identity<T>) {
        const T* number = std::any_cast<T>(&field);
        return number && visit(*number);
    };
    // The fold stops at the first true. After a refusal the other types are still tried, but a
    // field holds exactly one type, so none of them matches and the result stays false.
    const auto tryAll = [&]<class... T>(std::type_identity<T>... types) { return (tryOne(types) || ...); };
    return tryAll(std::type_identity<std::int32_t>(), std::type_identity<double>(), std::type_identity<float>(),
                  std::type_identity<bool>(), std::type_identity<std::int64_t>(), std::type_identity<std::uint32_t>(),
                  std::type_identity<std::uint64_t>(), std::type_identity<std::int16_t>(),
                  std::type_identity<std::uint16_t>(), std::type_identity<std::int8_t>(),
                  std::type_identity<std::uint8_t>());
}

// The held type must be exactly T, as `any_cast` converts nothing: a field with a `const char*` is
// no `std::string` here.
template <class T>
bool Take(const std::any& field, T& value) {
    if (const T* held = std::any_cast<T>(&field)) {
        value = *held;
        return true;
    }
    return false;
}
template <class T>
bool Take(std::optional<T> parsed, T& value) {
    if (parsed) value = *parsed;
    return parsed.has_value();
}

template <class T>
bool ToNumber(const std::any& field, T& value) {
    if (const auto* text = std::any_cast<std::string>(&field)) return Take(ParseNumber<T>(Trimmed(*text)), value);
    return VisitNumber(field, [&]<class Held>(Held number) {
        if constexpr (std::is_integral_v<T> && std::is_floating_point_v<Held>) {
            // Both ends are powers of two, which a real number holds exactly. Not a number is outside, too.
            const double whole = std::trunc(static_cast<double>(number));
            // For `std::int32_t`, `digits` is 31 and the end 2147483648. So 2147483647.9 is cut to
            // 2147483647 and fits, while 2147483648.0 is refused. The check must precede the cast
            // below, which is undefined for a real number out of range.
            const double end = std::ldexp(1.0, std::numeric_limits<T>::digits);
            if (!(whole < end && whole >= (std::is_signed_v<T> ? -end : 0))) return false;
        } else if constexpr (std::is_integral_v<T> && !std::is_same_v<Held, bool>) {
            // `std::in_range` does not accept `bool`, hence the exception above; a flag becomes 0
            // or 1 and always fits.
            if (!std::in_range<T>(number)) return false;
        }
        value = static_cast<T>(number);
        return true;
    });
}

}   // namespace

bool IDictionaryExtensions::Convert(const std::any& field, AnyList& value) { return Take(field, value); }
bool IDictionaryExtensions::Convert(const std::any& field, AnyFields& value) { return Take(field, value); }
bool IDictionaryExtensions::Convert(const std::any& field, std::string& value) { return Take(field, value); }
bool IDictionaryExtensions::Convert(const std::any& field, Guid& value) { return Take(field, value); }
bool IDictionaryExtensions::Convert(const std::any& field, std::int32_t& value) { return ToNumber(field, value); }
bool IDictionaryExtensions::Convert(const std::any& field, std::uint32_t& value) { return ToNumber(field, value); }
bool IDictionaryExtensions::Convert(const std::any& field, std::int64_t& value) { return ToNumber(field, value); }
bool IDictionaryExtensions::Convert(const std::any& field, std::uint64_t& value) { return ToNumber(field, value); }
bool IDictionaryExtensions::Convert(const std::any& field, double& value) { return ToNumber(field, value); }
bool IDictionaryExtensions::Convert(const std::any& field, float& value) { return ToNumber(field, value); }

bool IDictionaryExtensions::Convert(const std::any& field, Bytes& value) {
    const auto* text = std::any_cast<std::string>(&field);
    if (text) value = ToBytesFromBase64(*text);
    return text != nullptr;
}
bool IDictionaryExtensions::Convert(const std::any& field, bool& value) {
    if (const auto* text = std::any_cast<std::string>(&field)) return Take(ParseFlag(*text), value);
    // Any number but zero counts as true, 0.5 and negative ones included.
    return VisitNumber(field, [&](auto number) {
        value = number != 0;
        return true;
    });
}
bool IDictionaryExtensions::Convert(const std::any& field, DateTime& value) {
    // A text is decided here alone: if it cannot be parsed the answer is false, without a try at
    // the other kinds.
    if (const auto* text = std::any_cast<std::string>(&field))
        return Take(ParseIso(ToIso(std::string(Trimmed(*text)))), value);
    return Take(field, value);
}
bool IDictionaryExtensions::Convert(const std::any& field, TimeSpan& value) {
    if (const auto* text = std::any_cast<std::string>(&field)) return Take(ParseTimeSpan(*text), value);
    if (Take(field, value)) return true;
    // The number takes the way of a text, so that 2 and "2" give the same span; what the parser
    // refuses is refused here, too.
    return VisitNumber(field, [&](auto days) { return Take(ParseTimeSpan(fmt::format("{}", days)), value); });
}

}   // namespace base
