#include <map>

#include "Kinds.h"
#include "app/HudSketch.h"
#include "platform/render/PictureStudio.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/ModelPictures.h"
#include "platform/ui/Painter.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"
#include "rules/records/ActionPoints.h"
#include "stage/ui/DescriptionScreen.h"

namespace view {
using namespace battle;

/// A hand of cards on the HUD after these steps, over the still picture of a battle. Names of cards make up the hand.
void Hud(const Desk& desk) {
    const bool russian = !desk.Words.empty() && desk.Words.front() == "ru";
    HudSketch sketch(russian ? "ru" : "en");
    sketch.Program.Ui().SetScreen(desk.Device.Size());
    std::vector<CardType> hand;
    for (const std::string& word : desk.Words)
        if (CardType card; TryParseEnum(word, card)) hand.push_back(card);
    if (hand.empty()) hand = {CardType::BasicAttack, CardType::Shield, CardType::Grenade, CardType::Blink};
    std::vector<CardType> deck = hand;
    for (const CardType type : {CardType::FireBall, CardType::TitansWrath, CardType::Healing}) deck.push_back(type);
    HudFight fight(sketch.Cards, hand, deck);
    fight.Health.AddShield(8);
    const auto hud = sketch.Open(fight);
    struct Leaving {
        BattleScreenPresenter& Hud;
        ~Leaving() { Hud.Unbind(); }
    } const leaving{*hud};   // a card may still be in the air when the fight goes
    hud->TurnGate().Use().Dispose();
    Forget(hud->TakeHandAsync({}), "the hand");
    sketch.Pass(0.6f);

    const auto slot = [&](int i) { return fight.Hand.CardsInHand()[static_cast<std::size_t>(i)]; };
    const auto drag = [&](glm::vec2 to) {
        sketch.Program.Pointer().Down(0, sketch.PixelOf(sketch.Find("Slot3")));
        const glm::vec2 screen = desk.Device.Size();
        sketch.Program.Pointer().Move(0, to * screen);
        hud->UpdatePossibleAp(2);
    };
    const std::map<std::string_view, std::function<void()>> steps = {
        {"ru", [] {}},
        {"hold",
         [&] {
             hud->OnSelectedSlotChange(slot(2).Get());
             hud->UpdatePossibleAp(2);
         }},
        {"poor", [&] { fight.ActionPoints.SpendPoints(3); }},
        {"broke", [&] { fight.ActionPoints.SpendPoints(4); }},
        {"rich", [&] { fight.ActionPoints.ChangePoints(3); }},
        {"bonus", [&] { Forget(hud->ShowActionPointChanges(2), "points"); }},
        {"hit", [&] { fight.Health.InflictDamage(23); }},
        {"heal", [&] { hud->UpdatePossibleHp(7); }},
        {"buff",
         [&] {
             fight.Damage.Add(New<EffectTypeAbilityModificator>(3, EffectType::Attack));
             fight.Hand.UpdateSlots();
         }},
        {"cheap",
         [&] {
             fight.Statuses.Add(New<UltimateMagicStatus>(2, 1));
             fight.Hand.UpdateSlots();
         }},
        {"foes", [&] { Forget(hud->TurnEndAsync(), "turn"); }},
        {"drag",
         [&] {
             drag({0.45f, 0.42f});
         }},
        {"new", [&] { sketch.Tap("Deck"); }},
        {"foe",
         [&] {
             const DescriptionModel about{.Title = "KEY_ENEMY_SKELETON_WARRIOR_NAME",
                                          .Description = "KEY_ENEMY_SKELETON_WARRIOR_TEXT",
                                          .Image = "portrait:SkeletonWarrior",
                                          .SpecialTitle = "KEY_ENEMY_ELITE_TEXT",
                                          .Hp = {{18, 24}},
                                          .Speed = 2,
                                          .Damage = 7,
                                          .Statuses = {{"RageStatus"}, {"FireEffectWeaknessStatus", 3}, {"FlyStatus"}}};
             Description.Open(sketch.Program.Module(), {}, about);
         }},
        {"hint", [&] { hud->ShowHealthHint(); }},
        {"play",
         [&] {
             Forget(hud->DropCardAsync(slot(2), {}), "card");
             fight.Hand.CardPlayed(*slot(2));
             Forget(hud->TakeNewCardAsync(slot(2), {}), "card");
         }},
    };
    for (const std::string& word : desk.Words) {
        if (CardType card; TryParseEnum(word, card)) continue;
        const auto step = steps.find(word);
        if (step != steps.end()) step->second();
        else if (NotificationType type; TryParseEnum(word, type))
            Forget(sketch.Program.Services->Get<INotificationView>().ShowNotification(
                       type, type == NotificationType::PlotEnemyMessage ? INotificationView::Message("Dungeon0.2") : 2),
                   "toast");
        else throw std::invalid_argument("the HUD does not know the step " + word);
        sketch.Pass(0.5f);
    }

    // The room behind it stands in a picture of its own size.
    Battle({desk.Device, desk.Renderer, desk.Models, {}});
    platform::PictureStudio studio(desk.Renderer, desk.Models);
    platform::Atlas atlas(sketch.Program.Services->Get<platform::Fonts>(), sketch.Content.Paths());
    platform::AddModelPictures(atlas, studio);
    platform::Painter painter(desk.Device, atlas);
    sketch.Program.Ui().Draw(painter, desk.Device.Screen());
}

}   // namespace view
