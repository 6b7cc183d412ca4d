/*
 * Stands in for the battle screen where nothing is drawn. Messages and popups count as closed from
 * the start, so code that awaits them goes on at once, while gates still count their users.
 */
#include "battle/still/StillScreen.h"

namespace battle {

namespace {

class GateToken final : public virtual IDisposable {
public:
    // The count is shared, so a token may outlive its gate.
    explicit GateToken(std::shared_ptr<int> users) noexcept : _users(std::move(users)) { ++*_users; }
    void Dispose() override {
        // The pointer is emptied at the first call, so a second one does not lower the count
        // again. Dropping a token without Dispose leaves the gate in use.
        if (_users) --*std::exchange(_users, nullptr);
    }

private:
    std::shared_ptr<int> _users;
};

class ClosedMessage final : public virtual ITutorialMessage {
public:
    Task<> Closed() override { return Task<>::Done(); }
    void Close() override {}
};

class ClosedPopup final : public virtual IBattleCardInfoPopup {
public:
    void EnableCloseButton() override {}
    void DisableCloseButton() override {}
    void ShowApHint() override {}
    void HideApHint() override {}
    void ShowDamageHint() override {}
    void HideDamageHint() override {}
    void HideSelf() override {}
    Task<> Closed() override { return Task<>::Done(); }
};

}   // namespace

Ref<IDisposable> StillScreen::Gate::Use() { return New<GateToken>(_users); }

Ref<ITutorialMessage> StillScreen::ShowTutorialMessage(std::string_view, CancellationToken) {
    return New<ClosedMessage>();
}

Ref<IBattleCardInfoPopup> StillScreen::ShowCardPopupAsync(IAbilityCard&, CancellationToken) {
    return New<ClosedPopup>();
}

}   // namespace battle
