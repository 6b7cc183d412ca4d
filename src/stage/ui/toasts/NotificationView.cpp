/*
 * Opens toasts as screens and disposes the one it opened before, so a new toast replaces the old.
 * Only a weak reference is kept between calls. The battle's toast can be awaited until it closes,
 * the turn toast cannot.
 */
#include "stage/ui/toasts/NotificationView.h"

#include "rules/view/IBattleScreen.h"
#include "stage/ui/toasts/NotificationScreen.h"

namespace battle {

Task<> NotificationView::ShowNotification(NotificationType type, Message message) {
    TryHideNotification();
    const Ref<engine::IScreen> toast = Notification.Open(_navigation, _token, type, std::move(message));
    _notification = toast;
    // Waits on the local reference, because a later call may already have put another toast into
    // the field.
    co_await toast->ResultTask();
}

void NotificationView::TryHideNotification() {
    // The field is emptied before Dispose, so hiding again does nothing.
    if (const Ref<engine::IScreen> toast(std::exchange(_notification, nullptr).Get()); toast) toast->Dispose();
}

Task<> NotificationView::ShowActionPointChanges(int value) { return _battleScreen->ShowActionPointChanges(value); }

void TurnNotificationController::ShowNotification(NotificationType type) {
    // The hiding is done before the call returns, so the old toast is gone before the next line
    // opens the new one.
    Forget(TryHideNotificationAsync(), "the toast before");
    _notification = Notification.Open(_navigation, _token, type, {}, engine::ScreenTransform::Turn);
}

Task<> TurnNotificationController::TryHideNotificationAsync() {
    if (const Ref<engine::IScreen> toast(std::exchange(_notification, nullptr).Get()); toast) toast->Dispose();
    return Task<>::Done();
}

}   // namespace battle
