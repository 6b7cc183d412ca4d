/*
 * Opens three screens for a battle and hands them back as interfaces or as a task with the answer.
 * A tutorial message is also reported to analytics before it is built.
 */
#include "screens/fight/BattleUiNavigation.h"

#include "engine/precedents/PrecedentUtils.h"
#include "meta/fight/Screens.h"
#include "meta/lobby/Screens.h"
#include "platform/services/Analytics.h"
#include "rules/abilities/IAbilityCard.h"

namespace screens {

Ref<battle::ITutorialMessage> BattleUiNavigation::ShowTutorialMessage(std::string_view id, CancellationToken ct) {
    struct Step {
        std::string_view Message, Event;
    };
    // One message may stand here more than once, and then each of its events is logged.
    static constexpr Step kSteps[] = {{"EntryMessage", "tutorial_start_10"},
                                      {"DestroyAllEnemy", "tutorial_goal_11"},
                                      {"MoveBasic", "tutorial_move_12"},
                                      {"AttackBasic", "tutorial_attack_13"},
                                      {"EndOfTurn", "tutorial_end_turn_hint_14"},
                                      {"EndOfTurn", "tutorial_end_turn_hint_15"},
                                      {"ClearLevel", "tutorial_free_turn_16"},
                                      {"AboutCardAp", "tutorial_energy_21"},
                                      {"AboutCardDamage", "tutorial_damage_22"},
                                      {"DestroyAllEnemyInRoom", "tutorial_goal_23"},
                                      {"ArcherAimAreaNeedMove", "tutorial_archer_tip_24"}};
    // There is no early exit, on purpose of the table: "EndOfTurn" logs both
    // tutorial_end_turn_hint_14 and tutorial_end_turn_hint_15. An id that is not in the table logs
    // nothing, yet its message is still shown.
    for (const auto& [message, event] : kSteps) {
        if (id == message) _analytics.LogEvent(event);
    }
    // The id is copied into a string, because a string_view does not keep its characters alive.
    return engine::Entry<battle::ITutorialMessage>(*meta::TutorialMessageScreen.Build(
        _navigation, std::move(ct), std::string(id), {}, engine::ScreenTransform::BattleMessage));
}

Ref<battle::IBattleCardInfoPopup> BattleUiNavigation::ShowCardPopupAsync(battle::IAbilityCard& card,
                                                                         CancellationToken ct) {
    return engine::Entry<battle::IBattleCardInfoPopup>(
        *meta::BattleCardInfoPopup.Build(_navigation, std::move(ct), Ref(&card)));
}

Task<battle::ResurrectionAnswer> BattleUiNavigation::OfferResurrectionAsync() {
    // No token comes with this call, so the offer uses the one given to the constructor.
    return meta::ResurrectionScreen.AskAsync(_navigation, _ct);
}

}   // namespace screens
