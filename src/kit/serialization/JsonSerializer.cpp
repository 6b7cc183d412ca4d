#include "kit/serialization/JsonSerializer.h"

#include <fmt/format.h>

#include "base/text/SettingText.h"

namespace base {

JsonSettingsType JsonSerializer::Checked(JsonSettingsType settingsType) {
    if (settingsType == JsonSettingsType::Default || settingsType == JsonSettingsType::PreserveDate)
        return settingsType;
    throw std::out_of_range("There are no JSON settings " + std::to_string(static_cast<int>(settingsType)));
}

namespace detail {
namespace {

/// The time as the text tells it, with an offset or without.
std::optional<StampedTime> ParseMoment(const std::string& given) {
    const std::string iso = ToIso(given);
    std::string_view text = iso;
    DateTimeKind kind = DateTimeKind::Unspecified;
    if (text.ends_with('Z')) {
        kind = DateTimeKind::Utc;
        text.remove_suffix(1);
    } else if (text.size() > 6 && text[text.size() - 3] == ':' &&
               (text[text.size() - 6] == '+' || text[text.size() - 6] == '-')) {
        kind = DateTimeKind::Local;
    }
    const auto time = ParseIso(text);
    return time ? std::optional(StampedTime{*time, kind}) : std::nullopt;
}

constexpr std::uint32_t kMostDecimals = 28, kNegative = 1u << 31;

/// Takes the last digit off.
std::uint32_t TakeDigit(Decimal& value) {
    std::uint64_t rest = 0;
    for (std::uint32_t* word : {&value.High, &value.Middle, &value.Low}) {
        rest = rest << 32 | *word;
        *word = static_cast<std::uint32_t>(rest / 10);
        rest %= 10;
    }
    return static_cast<std::uint32_t>(rest);
}
/// Appends a digit. False: there is no room for it.
bool AddDigit(Decimal& value, std::uint32_t digit) {
    std::uint64_t carry = digit;
    for (std::uint32_t* word : {&value.Low, &value.Middle, &value.High}) {
        carry += std::uint64_t{*word} * 10;
        *word = static_cast<std::uint32_t>(carry);
        carry >>= 32;
    }
    return carry == 0;
}

std::optional<Decimal> ParseDecimal(std::string_view text) {
    Decimal value;
    const bool isNegative = text.starts_with('-');
    if (isNegative) text.remove_prefix(1);
    const auto point = text.find('.');
    const std::size_t decimals = point == std::string_view::npos ? 0 : text.size() - point - 1;
    if (text.empty() || point == 0 || point == text.size() - 1 || decimals > kMostDecimals) return std::nullopt;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (i == point) continue;
        if (text[i] < '0' || text[i] > '9' || !AddDigit(value, static_cast<std::uint32_t>(text[i] - '0')))
            return std::nullopt;
    }
    value.Flags = static_cast<std::uint32_t>(decimals) << 16 | (isNegative ? kNegative : 0);
    return value;
}

}   // namespace

Json WriteMoment(StampedTime moment, JsonSettingsType settings) {
    if (settings == JsonSettingsType::Default) return moment.ToUtc().Ticks;
    if (moment.Kind == DateTimeKind::Local) return FormatIso(moment.Time);
    const auto p = moment.Time.Split();
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:07}{}", p.Year, p.Month, p.Day, p.Hour, p.Minute,
                       p.Second, moment.Time.Ticks % TimeSpan::kPerSecond, moment.Kind == DateTimeKind::Utc ? "Z" : "");
}

StampedTime ReadMoment(const JsonReader& reader, const Json& node, JsonSettingsType settings) {
    const std::string text = node.is_string() ? node.get<std::string>() : "";
    const auto moment = ParseMoment(text);
    if (settings == JsonSettingsType::PreserveDate) {
        if (!moment) reader.FailExpected("a date and time such as \"2024-05-31T18:30:00Z\"", node);
        return *moment;
    }
    // A text without a time zone is taken for UTC, as numbers are.
    if (moment) return {moment->Kind == DateTimeKind::Local ? moment->ToUtc() : moment->Time, DateTimeKind::Utc};
    const auto ticks = node.is_string() ? ParseNumber<std::int64_t>(text)
                                        : std::optional(node.is_number_integer() ? node.get<std::int64_t>() : 0);
    if (!ticks || *ticks < 0 || *ticks >= StampedTime::kEndOfTicks)
        reader.FailExpected("the ticks of a moment, or a date", node);
    return {{*ticks}, DateTimeKind::Utc};
}

IPAddress ReadAddress(const JsonReader& reader, const Json& node) {
    const auto address = node.is_string() ? IPAddress::Parse(node.get_ref<const std::string&>()) : std::nullopt;
    if (!address) reader.FailExpected("a network address", node);
    return *address;
}

Json WriteDecimal(Decimal value) {
    const std::uint32_t decimals = value.Flags >> 16 & 0xFF;
    std::string text;   // from its end
    for (std::uint32_t i = 0; i <= decimals || value.Low || value.Middle || value.High; ++i) {
        if (i > 0 && i == decimals) text += '.';
        text += static_cast<char>('0' + TakeDigit(value));
    }
    if (value.Flags & kNegative) text += '-';
    std::ranges::reverse(text);
    return Json(text);
}

Decimal ReadDecimal(const JsonReader& reader, const Json& node) {
    const auto value = ParseDecimal(node.is_string() ? node.get_ref<const std::string&>() : node.dump());
    if (!value) reader.FailExpected("a decimal number such as \"12.50\"", node);
    return *value;
}

}   // namespace detail
}   // namespace base
