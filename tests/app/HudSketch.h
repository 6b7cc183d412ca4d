/*
 * Runs the battle HUD inside a real program with no fight behind it. HudSketch registers looks,
 * HUD, fight screens and toasts, starts the program and offers a card service over the balance
 * tables; a HudFight made from such a service holds hand, deck, points and health. Open binds a
 * presenter to the model of that fight, and what the player does on the HUD ends in HeardInput,
 * which counts it instead of acting. A fight has to outlive the HUD bound to it, since the model
 * calls back into it.
 */
#pragma once
#include "OnScreen.h"
#include "TestContent.h"
#include "base/Random.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/ui/ScreenUtils.h"
#include "looks/Register.h"
#include "meta/cards/CardsService.h"
#include "platform/input/PointerInput.h"
#include "platform/ui/UserInterface.h"
#include "rules/abilities/CardCostCalculator.h"
#include "rules/abilities/CardSketch.h"
#include "rules/input/PlayerInput.h"
#include "rules/run/BattleRun.h"
#include "screens/Register.h"
#include "stage/ui/BattleScreenPresenter.h"
#include "stage/ui/Register.h"
#include "stage/ui/toasts/NotificationView.h"

namespace battle {

/// The player's input without a battle behind it: it remembers what the HUD tells it.
class HeardInput final : public PlayerInput {
public:
    HeardInput() { Gate.Reset(); }
    void OnEndTurn() override { ++TurnsEnded; }
    Task<bool> TryDropHand() override {
        ++HandsDropped;
        return Task<bool>::FromResult(true);
    }
    // The comma counts the request first and then gives CardsOpen as the answer, so a refused
    // popup is counted too.
    bool OnShowPopupInfo(IAbilityCard&) override { return ++CardsRead, CardsOpen; }
    // The flag is flipped before the event is raised, so listeners get the new value and find the
    // same one in AutoBattle.
    void ToggleAutoBattle() override { EventAutoBattleStateChange().Raise(AutoBattle = !AutoBattle); }

    PlayerInputSyncToken Gate{*this};
    bool AutoBattle = false;
    bool CardsOpen = true;   // a card that is held long enough opens its popup
    int TurnsEnded = 0, HandsDropped = 0, CardsRead = 0;
};

/// A hero's cards, points and health, as the HUD sees them, with the real tables behind them.
struct HudFight {
    HudFight(const ICardsService& cards, std::vector<CardType> hand, std::vector<CardType> deck, int points = 4)
        : ActionPoints(points),
          Deck(cards, StatsOf(cards, deck), Cost, Damage, Chance),
          Hand(Deck, hand, ActionPoints) {}

    static std::vector<CardStatsModel> StatsOf(const ICardsService& cards, const std::vector<CardType>& types) {
        std::vector<CardStatsModel> stats;
        for (const CardType type : types) stats.push_back(cards.GetStats({type, 1}));
        return stats;
    }
    // CanDropCard asks the points anew at each call and turns false once fewer than 2 are left;
    // its 2 has to stay equal to DropCost. It captures this fight's address, so the fight must
    // stay where it is while the model is in use.
    BattleUiModel Model() {
        return {.PlayerInput = Input,
                .ActionPoints = ActionPoints,
                .Health = Health,
                .CardHand = Hand,
                .Look = Look,
                .CanDropCard = [this] { return ActionPoints.EnoughPoints(2); },
                .DropCost = 2,
                .ProgressCounter = Counter.Get()};
    }

    // Stands at 3 of 5 at first. Writing AreTurns or Now announces nothing; whoever does it has to
    // raise Changed as well.
    struct Floors final : public virtual IBattleProgressCounter {
        bool CountsTurns() const override { return AreTurns; }
        int Current() const override { return Now; }
        int Last() const override { return 5; }
        Event<>& ChangedEvent() override { return Changed; }
        bool AreTurns = false;
        int Now = 3;
        Event<> Changed;
    };

    HeardInput Input;
    HeroLook Look{.HeroId = "Knight"};
    QuietStatuses Statuses;
    CardCostCalculator Cost{Statuses};
    AbilityDamageCalculator Damage;
    Random Chance{7};
    ActionPointsService ActionPoints;
    HealthService Health{40, 40};
    // Members are built in the order written here: Cost, Damage, Chance and ActionPoints have to
    // stand above Deck and Hand, which take them, and Deck above Hand.
    CardDeckService Deck;
    CardHandService Hand;
    Ref<Floors> Counter = New<Floors>();
};

/// The program with the battle's HUD and nothing else of a battle.
class HudSketch {
public:
    explicit HudSketch(std::string_view language = "en") : Program(Content.Paths(), Content.Preferences(), language) {
        AddLooks(Program);
        AddBattleUi(Program);
        screens::AddFight(Program);
        RegisterBattleToasts(*Program.Services);
        Program.Services->Value(BattleToken.Token());
        Program.Start();
        Program.Ui().SetScreen({1080, 2340});
        Pass(0.1f);
    }

    Ref<BattleScreenPresenter> Open(HudFight& fight) {
        const auto hud =
            engine::Entry<BattleScreenPresenter>(*engine::Build<BattleScreenPresenter>(Program.Module(), {}));
        hud->Bind(fight.Model());
        Program.Services->Borrow<IBattleScreen>(*hud);
        Pass(0.1f);
        return hud;
    }

    void Pass(float seconds) { onscreen::Pass(Program, seconds); }
    platform::SceneObject& Find(const std::string& name) { return onscreen::Find(Program, name); }
    glm::vec2 PixelOf(const platform::SceneObject& object) { return onscreen::PixelOf(Program, object); }
    void Tap(const std::string& name) {
        onscreen::Tap(Program, Find(name));
        Pass(0.1f);
    }

    // Content stands above Program and Tables because both take its paths while they are built.
    TestContent Content;
    CancellationSource BattleToken;
    engine::Host Program;
    struct NewPlayer final : public virtual meta::IPlayerStatsModel {
        int CurrentLevel() const override { return 1; }
    } Player;
    engine::JsonSettingLoader Tables{Content.Paths().Content / "balance"};
    meta::CardsService Cards{Tables, Player};
};

}   // namespace battle
