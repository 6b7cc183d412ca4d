/*
 * Answers how long an effect lasts, from one table for area effects and another for statuses. Both
 * overloads share one lookup.
 */
#include "stage/view/effects/EffectConfigs.h"

#include <fmt/format.h>

#include "base/log/EngineLog.h"
#include "rules/EnumText.h"
#include "rules/StatusType.h"

namespace battle {

namespace {

// The name serves only the log; it is passed apart from the key because a status must first be
// turned into text.
template <class Configs, class Key>
float DurationOf(const Configs& configs, const Key& key, std::string_view name) {
    if (const auto* config = configs.TryGetConfig(key)) return config->Duration;
    EngineLog::Error(fmt::format("{} undefined", name));
    return 0;
}

}   // namespace

float EffectConfigs::GetDuration(std::string_view areaEffectId) const {
    return DurationOf(Configs, areaEffectId, areaEffectId);
}
float EffectConfigs::GetDuration(StatusType status) const {
    return DurationOf(StatusEffectConfigs, status, EnumText(status));
}

}   // namespace battle
