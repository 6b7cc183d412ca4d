#pragma once
#include "base/Container.h"
#include "engine/ui/Screen.h"
#include "rules/view/INotificationView.h"

namespace battle {

class IBattleScreen;

/// The battle's toasts, one at a time.
class NotificationView final : public virtual INotificationView {
public:
    /// `token` is the battle's.
    NotificationView(engine::IPrecedentNavigation& navigation, CancellationToken token,
                     Lazy<IBattleScreen> battleScreen)
        : _navigation(navigation), _token(std::move(token)), _battleScreen(battleScreen) {}

    Task<> ShowNotification(NotificationType type, Message message = {}) override;
    void TryHideNotification() override;
    Task<> ShowActionPointChanges(int value) override;

private:
    engine::IPrecedentNavigation& _navigation;
    CancellationToken _token;
    Lazy<IBattleScreen> _battleScreen;
    WeakRef<engine::IScreen> _notification;   // lives by itself until it closes
};

/// The toast that says whose turn it is. It stands beside the others.
class TurnNotificationController final : public virtual Object {
public:
    /// `token` is the battle's.
    TurnNotificationController(engine::IPrecedentNavigation& navigation, CancellationToken token)
        : _navigation(navigation), _token(std::move(token)) {}

    void ShowPlayerTurn() { ShowNotification(NotificationType::PlayerTurn); }   // the hero's buttons say it already
    void ShowEnemyTurn() { ShowNotification(NotificationType::EnemyTurn); }
    Task<> TryHideNotificationAsync();

private:
    void ShowNotification(NotificationType type);

    engine::IPrecedentNavigation& _navigation;
    CancellationToken _token;
    WeakRef<engine::IScreen> _notification;
};

}   // namespace battle
