#include "kit/serialization/JsonSerializer.h"

#include <fmt/format.h>

namespace base {

JsonSettingsType JsonSerializer::Checked(JsonSettingsType settingsType) {
    if (settingsType == JsonSettingsType::Default || settingsType == JsonSettingsType::PreserveDate)
        return settingsType;
    throw std::out_of_range("There are no JSON settings " + std::to_string(static_cast<int>(settingsType)));
}

namespace detail {
namespace {

/// The time as the text tells it, with an offset or without.
std::optional<StampedTime> ParseMoment(std::string_view text) {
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

}   // namespace detail
}   // namespace base
