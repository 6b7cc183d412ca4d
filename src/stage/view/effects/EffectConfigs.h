#pragma once
#include <boost/describe/class.hpp>
#include <string>
#include <string_view>

#include "base/ContentName.h"
#include "base/Object.h"
#include "engine/balance/KeyableConfigs.h"
#include "rules/Enums.h"
#include "rules/Fwd.h"

namespace battle {

/// How long effects last that belong to an area or to a status: content/config/EffectConfigs.json.
class EffectConfigs final : public virtual Object {
public:
    struct AreaEffectConfig {
        std::string AreaEffectId;
        TemplateName Template;
        float Duration = 0;   // seconds
        BOOST_DESCRIBE_CLASS(AreaEffectConfig, (), (AreaEffectId, Template, Duration), (), ())
        std::string_view Key() const noexcept { return AreaEffectId; }
    };
    struct StatusEffectConfig {
        battle::StatusType StatusType{};
        float Duration = 0;
        BOOST_DESCRIBE_CLASS(StatusEffectConfig, (), (StatusType, Duration), (), ())
        battle::StatusType Key() const noexcept { return StatusType; }
    };
    engine::KeyableConfigs<AreaEffectConfig, std::string_view> Configs;
    engine::KeyableConfigs<StatusEffectConfig, StatusType> StatusEffectConfigs;
    BOOST_DESCRIBE_CLASS(EffectConfigs, (), (Configs, StatusEffectConfigs), (), ())

    /// What is not listed is logged and lasts 0.
    float GetDuration(std::string_view areaEffectId) const;
    float GetDuration(StatusType status) const;
};

}   // namespace battle
