/*
 * Passes the tutorial events of a battle on to the analytics under their own names, which must
 * outlive this object.
 */
#pragma once
#include "platform/services/Analytics.h"
#include "rules/turns/ITutorialController.h"

namespace battle {

class TutorialEvents final : public virtual ITutorialEvents {
public:
    explicit TutorialEvents(platform::IAnalytics& analytics) noexcept : _analytics(analytics) {}
    void LogEvent(std::string_view name) override { _analytics.LogEvent(name); }

private:
    platform::IAnalytics& _analytics;
};

}   // namespace battle
