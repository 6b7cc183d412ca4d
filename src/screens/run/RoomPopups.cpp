/*
 * Fills the popups of a run's rooms and turns button presses into answers. Each Show binds its
 * buttons with the visibility token, and a press calls Answer. The altar and the chest answer true
 * or false; the other popups answer without a value. Damage, healing and rewards are only
 * displayed here, not applied.
 */
#include "screens/run/RoomPopups.h"

#include <algorithm>
#include <cstdlib>

#include "engine/ui/ButtonAsyncUtils.h"
#include "platform/audio/Audio.h"

namespace screens {

void AltarScreenPresenter::Show() {
    engine::OnClickForeach(
        *View().OkButton, [this] { Answer(true); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CancelButton, [this] { Answer(false); }, VisibilityCt());
}

void ChestScreenPresenter::Show() {
    engine::OnClickForeach(
        *View().OkButton, [this] { Answer(true); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CancelButton, [this] { Answer(false); }, VisibilityCt());
}

void ChestRewardScreenPresenter::Show(meta::Reward reward) {
    const auto& view = View();
    _audio.Play(view.FortuneEvent, VisibilityCt());
    // An amount of zero or less hides its panel, so a reward of 50, 0 and 2 shows the first and
    // third panels only.
    const auto show = [](platform::SceneObject& panel, platform::Text& text, int amount) {
        text.SetText(std::to_string(amount));
        panel.SetActive(amount > 0);
    };
    show(*view.SoftPanel, *view.Soft, reward.Soft);
    show(*view.HardPanel, *view.Hard, reward.Hard);
    show(*view.CardsPanel, *view.Cards, reward.Cards);
    engine::OnClickForeach(
        *view.OkButton, [this] { Answer(); }, VisibilityCt());
}

void DamageScreenPresenter::Show(int damage, int currentHp, int maxHp) {
    const auto& view = View();
    _audio.Play(view.MisfortuneEvent, VisibilityCt());
    view.HpInfo->SetParameter("HpColor", view.CurrentHpColor.ToHex());
    view.HpInfo->SetParameter("CurrentHp", std::to_string(currentHp));
    view.HpInfo->SetParameter("DamageColor", view.DamageColor.ToHex());
    view.HpInfo->SetParameter("Damage", std::to_string(damage));
    // Damage beyond the remaining health shows 0: 20 health and 30 damage give max(0, -10) = 0.
    view.HpInfo->SetParameter("HpLeft", std::to_string(std::max(0, currentHp - damage)));
    // Comes after the parameters so that the text is built with the values of this call.
    view.HpInfo->Localize();
    // With 60 health and 25 damage the two bars stand at 35 and 60, and the strip between them
    // shows the loss.
    for (const auto& [bar, health] :
         {std::pair(view.HpSlider.Get(), currentHp - damage), std::pair(view.DamageBackground.Get(), currentHp)}) {
        bar->SetRange(0, static_cast<float>(maxHp));
        bar->SetValue(static_cast<float>(health));
    }
    engine::OnClickForeach(
        *view.OkButton, [this] { Answer(); }, VisibilityCt());
}

void NumberLine::Show(int number) {
    // The sign is a true minus character put in by hand, so the digits come from the absolute
    // value: -3 becomes "−3", and 3 gets no plus.
    _text->SetText(
        platform::FillNumbered(_texts.Text(_format), {(number < 0 ? "−" : "") + std::to_string(std::abs(number))}));
}

void HealScreenPresenter::Show(int heal) {
    View().HealValue->Show(heal);
    engine::OnClickForeach(
        *View().OkButton, [this] { Answer(); }, VisibilityCt());
}

void DungeonBuffScreenPresenter::Show(Ref<battle::IChangeApStatus> status) {
    View().ApValue->Show(status->GetAp());
    engine::OnClickForeach(
        *View().OkButton, [this] { Answer(); }, VisibilityCt());
}

void DungeonDebuffScreenPresenter::Show(Ref<battle::IChangeApStatus> status) {
    View().ApValue->Show(status->GetAp());
    engine::OnClickForeach(
        *View().OkButton, [this] { Answer(); }, VisibilityCt());
}

void EmptyRoomScreenPresenter::Show() {
    engine::OnClickForeach(
        *View().OkButton, [this] { Answer(); }, VisibilityCt());
}

void FightScreenPresenter::Show(bool altar, bool hard) {
    const auto& view = View();
    if (const auto run = _progress.CurrentDungeon()) {
        // A world without an entry borrows the first one, so Worlds must not be empty. Outside a
        // run neither picture is touched.
        const auto own =
            std::ranges::find(view.Worlds, run->DungeonInfo().World().Def().Id, &FightScreen::Foes::WorldId);
        const auto& foes = own == view.Worlds.end() ? view.Worlds.front() : *own;
        view.FightImage->SetSprite(foes.Fight);
        view.HardImage->SetSprite(foes.Hard);
    }
    // The altar outranks hard, so exactly one of the three rooms is shown. The title follows hard
    // alone: both flags together give the altar's message under the hard title.
    const bool isHardRoom = hard && !altar, isFight = !hard && !altar;
    view.AltarMessage->SetActive(altar);
    view.AltarImage->SetActive(altar);
    view.FightMessage->SetActive(isFight);
    view.FightImage->Owner().SetActive(isFight);
    view.HardMessage->SetActive(isHardRoom);
    view.HardImage->Owner().SetActive(isHardRoom);
    view.TitleRegular->SetActive(!hard);
    view.TitleHard->SetActive(hard);
    engine::OnClickForeach(
        *view.OkButton, [this] { Answer(); }, VisibilityCt());
}

}   // namespace screens
