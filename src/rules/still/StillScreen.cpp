/*
 * Gives each screen call that must return an object a new one, whose methods do nothing and whose
 * wait, where it has one, is already over.
 */
#include "rules/still/StillScreen.h"

namespace battle {

namespace {

class ClosedMessage final : public virtual ITutorialMessage {
public:
    // Done from the start, so waiting for it does not depend on Close being called.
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

class StillArrow final : public virtual IDragArrowHandler {
public:
    void EnableOn(std::function<bool()>) override {}
    void Dispose() override {}
};

}   // namespace

Ref<IDragArrowHandler> StillScreen::ShowCardDragHint(TilePosition) { return New<StillArrow>(); }

// The id is not looked up, so an unknown one gives a message too.
Ref<ITutorialMessage> StillScreen::ShowTutorialMessage(std::string_view, CancellationToken) {
    return New<ClosedMessage>();
}

Ref<IBattleCardInfoPopup> StillScreen::ShowCardPopupAsync(IAbilityCard&, CancellationToken) {
    return New<ClosedPopup>();
}

}   // namespace battle
