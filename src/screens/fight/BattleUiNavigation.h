/*
 * Declares the way from the battle rules to the screens: the rules see only
 * battle::IBattleUiNavigation.
 */
#pragma once
#include "engine/precedents/IPrecedent.h"
#include "rules/view/IBattleScreen.h"

namespace platform {
class IAnalytics;
}

namespace screens {
using namespace base;

/// What opens over a battle. The screens end with the battle.
class BattleUiNavigation final : public virtual battle::IBattleUiNavigation {
public:
    BattleUiNavigation(engine::IPrecedentNavigation& navigation, platform::IAnalytics& analytics, CancellationToken ct)
        : _navigation(navigation), _analytics(analytics), _ct(std::move(ct)) {}

    // This call and the next take a token from the caller, so one message or card can be ended
    // before the battle is.
    Ref<battle::ITutorialMessage> ShowTutorialMessage(std::string_view id, CancellationToken ct) override;
    Ref<battle::IBattleCardInfoPopup> ShowCardPopupAsync(battle::IAbilityCard& card, CancellationToken ct) override;
    Task<battle::ResurrectionAnswer> OfferResurrectionAsync() override;

private:
    engine::IPrecedentNavigation& _navigation;
    platform::IAnalytics& _analytics;
    // Used by OfferResurrectionAsync, which has no token of its own.
    CancellationToken _ct;
};

}   // namespace screens
