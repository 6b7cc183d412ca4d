/*
 * Turns a list of words into a fight's HUD in some state and draws it over a rendered battle. Card
 * names among the words make up the hand before the HUD opens; the other words then run in order
 * as steps from a table or as toasts, so a later step acts on what the earlier ones left behind.
 * The steps share one object that holds the sketch, the fight and the presenter. The battle has to
 * be drawn before the HUD, because both go to the same screen.
 */
#include <algorithm>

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

namespace {

/// Names of cards make up the hand.
std::vector<CardType> HandOf(std::span<const std::string> words) {
    // Words that name no card are passed over here and run later as steps. A card named twice is
    // dealt twice, and with no card named the four below make the hand.
    std::vector<CardType> hand;
    for (const std::string& word : words)
        if (CardType card; TryParseEnum(word, card)) hand.push_back(card);
    return hand.empty() ? std::vector{CardType::BasicAttack, CardType::Shield, CardType::Grenade, CardType::Blink}
                        : hand;
}
// The hand comes by value, so the caller's cards stay as they are. The three extra cards go behind
// it: the default hand of four gives a deck of seven.
std::vector<CardType> DeckOf(std::vector<CardType> hand) {
    for (const CardType type : {CardType::FireBall, CardType::TitansWrath, CardType::Healing}) hand.push_back(type);
    return hand;
}

/// The HUD of a fight, with the first hand dealt.
struct PlayedHud {
    PlayedHud(const Desk& desk, const char* language)
        : Sketch(language), Fight(Sketch.Cards, HandOf(desk.Words), DeckOf(HandOf(desk.Words))) {
        // The size is set before the HUD opens, and the shield is there before it as well, so the
        // HUD starts out with both.
        Sketch.Program.Ui().SetScreen(desk.Device.Size());
        Fight.Health.AddShield(8);
        Hud = Sketch.Open(Fight);
        Hud->TurnGate().Use().Dispose();
        // Dealing is started without waiting for it; passing 0.6 seconds afterwards gives it time
        // to go on.
        Forget(Hud->TakeHandAsync({}), "the hand");
        Sketch.Pass(0.6f);
    }
    ~PlayedHud() { Hud->Unbind(); }   // a card may still be in the air when the fight goes

    Ref<IHandSlot> Slot(std::size_t i) { return Fight.Hand.GetCardByIndex(i); }

    // The order of these members matters: Fight is built from Sketch.Cards, and on the way out
    // Sketch is destroyed last.
    HudSketch Sketch;
    HudFight Fight;
    Ref<BattleScreenPresenter> Hud;
};

void DragCard(PlayedHud& it) {
    const glm::vec2 screen = it.Sketch.Program.Ui().ScreenPixels();
    // The pointer goes down and moves but is not lifted, so the card is still held when the
    // picture is drawn. The place is a share of the screen: on 1000 by 2000 pixels it is 450, 840.
    it.Sketch.Program.Pointer().Down(0, it.Sketch.PixelOf(it.Sketch.Find("Slot3")));
    it.Sketch.Program.Pointer().Move(0, glm::vec2(0.45f, 0.42f) * screen);
    it.Hud->UpdatePossibleAp(2);
}

void ReadAboutFoe(PlayedHud& it) {
    const DescriptionModel about{.Title = "KEY_ENEMY_SKELETON_WARRIOR_NAME",
                                 .Description = "KEY_ENEMY_SKELETON_WARRIOR_TEXT",
                                 .Image = "portrait:SkeletonWarrior",
                                 .ParticlesId = "SkeletonWarrior",
                                 .SpecialTitle = "KEY_ENEMY_ELITE_TEXT",
                                 .Hp = {{18, 24}},
                                 .Speed = 2,
                                 .Damage = 7,
                                 .Statuses = {{"RageStatus"}, {"FireEffectWeaknessStatus", 3}, {"FlyStatus"}}};
    Description.Open(it.Sketch.Program.Module(), {}, about);
}

void HoldCard(PlayedHud& it) {
    it.Hud->OnSelectedSlotChange(it.Slot(2).Get());
    it.Hud->UpdatePossibleAp(2);
}

void PlayCard(PlayedHud& it) {
    // The slot is looked up anew for each call, so the last one gets what the slot holds after
    // CardPlayed. Neither task is awaited; they go on while time passes after the step.
    Forget(it.Hud->DropCardAsync(it.Slot(2), {}), "card");
    it.Fight.Hand.CardPlayed(*it.Slot(2));
    Forget(it.Hud->TakeNewCardAsync(it.Slot(2), {}), "card");
}

void BuffAttacks(PlayedHud& it) {
    it.Fight.Damage.Add(New<EffectTypeAbilityModificator>(3, EffectType::Attack));
    it.Fight.Hand.UpdateSlots();
}

void MakeCardsCheap(PlayedHud& it) {
    it.Fight.Statuses.Add(New<UltimateMagicStatus>(2, 1));
    it.Fight.Hand.UpdateSlots();
}

/// The toasts of the turns come in a place of their own.
void ShowPlayerTurn(PlayedHud& it) {
    New<TurnNotificationController>(it.Sketch.Program.Module(), CancellationToken())->ShowPlayerTurn();
}

// Words match exactly, capitals included. The lambdas capture nothing, which lets them stand as
// plain function pointers beside the named functions.
constexpr struct {
    std::string_view Word;
    void (*Do)(PlayedHud& it);
} kSteps[] = {
    {"hold", HoldCard},
    {"drag", DragCard},
    {"play", PlayCard},
    {"new", [](PlayedHud& it) { it.Sketch.Tap("Deck"); }},
    {"poor", [](PlayedHud& it) { it.Fight.ActionPoints.SpendPoints(3); }},
    {"broke", [](PlayedHud& it) { it.Fight.ActionPoints.SpendPoints(4); }},
    {"rich", [](PlayedHud& it) { it.Fight.ActionPoints.ChangePoints(3); }},
    {"bonus", [](PlayedHud& it) { Forget(it.Hud->ShowActionPointChanges(2), "points"); }},
    {"hit", [](PlayedHud& it) { it.Fight.Health.InflictDamage(23); }},
    {"heal", [](PlayedHud& it) { it.Hud->UpdatePossibleHp(7); }},
    {"buff", BuffAttacks},
    {"cheap", MakeCardsCheap},
    {"foes", [](PlayedHud& it) { Forget(it.Hud->TurnEndAsync(), "turn"); }},
    {"foe", ReadAboutFoe},
    {"hint", [](PlayedHud& it) { it.Hud->ShowHealthHint(); }},
    {"PlayerTurn", ShowPlayerTurn},
};

/// The name of a toast shows it.
void ShowToast(PlayedHud& it, const std::string& name) {
    NotificationType type;
    // This is the last try for a word: it was no card and no step, so if it names no toast either,
    // it is an error.
    if (!TryParseEnum(name, type)) throw std::invalid_argument("the HUD does not know the step " + name);
    const bool isPlot = type == NotificationType::PlotEnemyMessage;
    Forget(it.Sketch.Program.Services->Get<INotificationView>().ShowNotification(
               type, isPlot ? INotificationView::Message("Dungeon0.2") : 2),
           "toast");
}

}   // namespace

/// A hand of cards on the HUD after these steps, over the still picture of a battle.
void Hud(const Desk& desk) {
    std::span<const std::string> words = desk.Words;
    const bool isRussian = !words.empty() && words.front() == "ru";
    if (isRussian) words = words.subspan(1);
    PlayedHud played(desk, isRussian ? "ru" : "en");
    for (const std::string& word : words) {
        // Such a card is already in the hand, so its word takes no time either.
        if (CardType card; TryParseEnum(word, card)) continue;
        const auto step = std::ranges::find(kSteps, word, [](const auto& one) { return one.Word; });
        if (step != std::end(kSteps)) step->Do(played);
        else ShowToast(played, word);
        // Time adds up over the steps: after two of them the HUD has run 0.6 + 2 * 0.5 = 1.6
        // seconds.
        played.Sketch.Pass(0.5f);
    }

    // The room behind it stands in a picture of its own size.
    Battle({desk.Device, desk.Renderer, desk.Models, {}});
    platform::PictureStudio studio(desk.Renderer, desk.Models);
    platform::Atlas atlas(played.Sketch.Program.Services->Get<platform::Fonts>(), played.Sketch.Content.Paths());
    platform::AddModelPictures(atlas, studio);
    platform::Painter painter(desk.Device, atlas);
    played.Sketch.Program.Ui().Draw(painter, desk.Device.Screen());
}

}   // namespace view
