#include "stage/view/effects/EffectConfigs.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/log/EngineLog.h"
#include "rules/EnumText.h"
#include "rules/StatusType.h"

namespace battle {

namespace {

template <class Config, class Key, class Id>
float DurationOf(const std::vector<Config>& configs, Key Config::*key, const Id& wanted, std::string_view name) {
    const auto found = std::ranges::find(configs, wanted, key);
    if (found != configs.end()) return found->Duration;
    EngineLog::Error(fmt::format("{} undefined", name));
    return 0;
}

}   // namespace

float EffectConfigs::GetDuration(std::string_view areaEffectId) const {
    return DurationOf(Configs, &AreaEffectConfig::AreaEffectId, areaEffectId, areaEffectId);
}
float EffectConfigs::GetDuration(StatusType status) const {
    return DurationOf(StatusEffectConfigs, &StatusEffectConfig::StatusType, status, EnumText(status));
}

}   // namespace battle
