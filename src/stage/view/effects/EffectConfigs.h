#pragma once
#include <boost/describe/class.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "base/ContentName.h"
#include "base/Object.h"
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
    };
    struct StatusEffectConfig {
        battle::StatusType StatusType{};
        float Duration = 0;
        BOOST_DESCRIBE_CLASS(StatusEffectConfig, (), (StatusType, Duration), (), ())
    };
    std::vector<AreaEffectConfig> Configs;
    std::vector<StatusEffectConfig> StatusEffectConfigs;
    BOOST_DESCRIBE_CLASS(EffectConfigs, (), (Configs, StatusEffectConfigs), (), ())

    /// What is not listed is logged and lasts 0.
    float GetDuration(std::string_view areaEffectId) const;
    float GetDuration(StatusType status) const;
};

}   // namespace battle
