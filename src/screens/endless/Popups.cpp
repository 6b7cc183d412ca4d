/*
 * Runs two popups that turn clicks into a single answer. The first offers three ways on and blocks
 * the player's stats while it is open. The second shows a cooldown with the price of ending it,
 * renews the time through a frame update and closes by itself when nothing is left. Its data comes
 * from the booster service, which is also told when the cooldown has been paid off.
 */
#include "screens/endless/Popups.h"

#include <algorithm>
#include <stdexcept>

#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/endless/Endless.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/player/Currency.h"
#include "meta/player/Screens.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/localization/Localization.h"

namespace screens {

void EndlessDungeonPopupPresenter::Show() {
    // Ties a button to its answer. The value is captured by copy, as the click comes long after
    // this lambda is gone.
    const auto answer = [this](platform::Button& button, ResultType value) {
        engine::OnClickForeach(
            button, [this, value] { Answer(value); }, VisibilityCt());
    };
    answer(*View().TakeRewardButton, ResultType::TakeReward);
    answer(*View().StartBattleButton, ResultType::StartBattle);
    answer(*View().CloseButton, ResultType::Close);
    // Hide undoes this, so the two must stay a pair.
    _gameplay.SetPlayerStatsInteractable(false);
}
void EndlessDungeonPopupPresenter::Hide() { _gameplay.SetPlayerStatsInteractable(true); }

// Looks the type up before it touches a text, so an unknown type throws and leaves the view as it
// was.
void EndlessDungeonUpdateRewardScreen::ShowInfo(meta::CooldownPopupType type) {
    const auto info = std::ranges::find(Infos, type, &PopupInfo::PopupType);
    if (info == Infos.end()) throw std::out_of_range("The popup of the cooldown has no words for this occasion");
    DescriptionText->SetTerm(info->DescriptionText);
    FirstButtonText->SetTerm(info->FirstButtonText);
}

// The answer is true in one case only: the first button, with the type BeforeFight. That click
// also marks the popup as opened; each other way out gives false.
void EndlessDungeonUpdateRewardScreenPresenter::Show(meta::CooldownPopupType type) {
    auto& view = View();
    const bool beforeFight = type == meta::CooldownPopupType::BeforeFight;
    view.ShowInfo(type);
    engine::OnClickForeach(
        *view.FirstButton,
        [this, beforeFight] {
            if (beforeFight) _boosters.MarkOpenPopupBeforeFight();
            Answer(beforeFight);
        },
        VisibilityCt());
    engine::OnClickForeach(
        *view.BuyButton, [this] { return Buy(); }, VisibilityCt());
    engine::OnClickForeach(
        *view.CloseButton, [this] { Answer(false); }, VisibilityCt());

    // Written once. The price may fall while the popup is open, and this text then stays at the
    // higher number.
    view.PriceText->SetText(
        platform::FillNumbered(_texts.Text(view.PriceFormat), {std::to_string(_boosters.PriceToReset())}));
    view.Timer->SetText(_formats.FormatTimer(_boosters.Cooldown()));
    Forget(engine::AsyncUpdate::UpdateAsync(
               _frames, [this] { UpdateTimer(); }, VisibilityCt()),
           "the time of a cooldown");
}

void EndlessDungeonUpdateRewardScreenPresenter::UpdateTimer() {
    const TimeSpan left = _boosters.Cooldown();
    View().Timer->SetText(_formats.FormatTimer(left));
    if (left == TimeSpan()) Answer(false);   // nothing is left to buy
}

Task<> EndlessDungeonUpdateRewardScreenPresenter::Buy() {
    // The cooldown may have run out just before the click, and then nothing is charged.
    if (_boosters.Cooldown() == TimeSpan()) co_return;
    const int price = _boosters.PriceToReset();   // it falls with the time: never more than the player sees
    if (!_currency.TryPay(meta::CurrencyType::Hard, price, "From Endless Dungeon (Cooldown Reset)")) {
        // After the offer the popup stays open and does not pay by itself: the player has to press
        // the button again.
        co_await meta::HardOfferScreen.AskAsync(Navigation(), VisibilityCt(), price);
        co_return;
    }
    _boosters.ResetCooldown();
    Answer(false);
}

}   // namespace screens
