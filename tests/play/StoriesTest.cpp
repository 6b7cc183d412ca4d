// The game as a person plays it. What he sees is kept beside the tests' programs, in pictures/play/.
#include "Player.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/UserInterface.h"
#include "rules/CardType.h"
#include "rules/abilities/CardHandService.h"
#include "rules/enemies/EnemyController.h"
#include "rules/flow/EnemyLifecycleController.h"
#include "rules/map/ITileMap.h"
#include "rules/run/BattleRun.h"
#include "rules/view/IBattleScene.h"

using namespace battle;

namespace {

// Gives the cards in the order of their slots. Hands are compared by address, so two are equal
// only when the same card objects lie in the same places.
std::vector<IAbilityCard*> Hand(const Player& player) {
    std::vector<IAbilityCard*> cards;
    for (const auto& slot : player.Hero().CardHandService().CardsInHand()) cards.push_back(slot->AbilityCard());
    return cards;
}

// One sum for all foes falls whichever of them is hit, so a test need not know whom the hero
// strikes.
int HealthOfFoes(const Player& player) {
    int sum = 0;
    for (const auto& enemy : player.Battle().Get<EnemyLifecycleController>().Enemies()) sum += enemy->CurrentHp();
    return sum;
}

}   // namespace

// Walks one tile by a tap and one by a drag. Each step takes one point, so the count goes from
// points to points - 1 and then to points - 2.
TEST(Stories, walks_show_their_way_and_what_they_cost) {
    Player player(1, {540, 1170});
    ASSERT_TRUE(player.WaitForTurn());
    player.Wait(0.5f);
    player.Keep("first-turn");
    const TilePosition start = player.Hero().Transform().ToTile();
    const int points = player.Points();

    player.Tap(player.Where(start + TilePosition::Up));
    ASSERT_TRUE(player.WaitForTurn());
    EXPECT_EQ(player.Hero().Transform().ToTile(), start + TilePosition::Up);
    EXPECT_EQ(player.Points(), points - 1);

    const TilePosition goal = start + TilePosition::One;
    // The cost has to be read before the finger goes up, because the label is expected to be gone
    // after the walk. From the tile above the start to the goal is a single step, hence "1".
    player.Drag(player.Where(start + TilePosition::Up), player.Where(goal), [&] {
        player.Wait(0.2f);
        EXPECT_EQ(player.Reads("PathCost"), "1");
        player.Keep("drag-hero");
    });
    ASSERT_TRUE(player.WaitForTurn());
    EXPECT_FALSE(player.Sees("PathCost"));
    EXPECT_EQ(player.Hero().Transform().ToTile(), goal);
    EXPECT_EQ(player.Points(), points - 2);
}

TEST(Stories, a_tap_on_a_foe_tells_about_it) {
    Player player(1, {540, 1170});
    ASSERT_TRUE(player.WaitForTurn());
    const auto foe = player.Battle().Get<EnemyLifecycleController>().Enemies().front();
    player.Tap(player.Where(foe->Transform().ToTile()));
    player.Wait(0.3f);
    player.Keep("about-a-foe");
    EXPECT_EQ(player.Reads("DescriptionScreen/Title"), "Skeleton Warrior");
    // The foe has not been hurt yet, so its present health is also its full health: with 12 it
    // would read "12/12".
    const std::string health = std::to_string(foe->CurrentHp());
    EXPECT_THAT(player.Reads("DescriptionScreen/Hp/Label"), testing::HasSubstr(health + "/" + health));
    player.Tap(player.Where("DescriptionScreen/Close"));
    player.Wait(0.3f);

    // A walk after closing proves that the description no longer takes the touches meant for the
    // map.
    const TilePosition start = player.Hero().Transform().ToTile();
    player.Tap(player.Where(start + TilePosition::Up));
    ASSERT_TRUE(player.WaitForTurn());
    EXPECT_EQ(player.Hero().Transform().ToTile(), start + TilePosition::Up);
}

TEST(Stories, a_fight_can_be_left_after_a_question) {
    Player player;
    ASSERT_TRUE(player.WaitForTurn());
    // Holding the old fight keeps its address in use, so a new fight cannot be mistaken for it in
    // the comparison below.
    const base::Ref<BattleGameplay> fight(player.Fight());
    // Taps by name wait until the thing can be seen and touched, so no pauses are needed between
    // these screens. The first round resumes the fight, the second one leaves it.
    player.Tap("Pause");
    player.Tap("PauseScreen/Resume");
    player.Tap("Pause");
    player.Tap("PauseScreen/Exit");
    player.Tap("ConfirmationScreen/Yes");
    // Between two fights there may be none, and that must not count as a new one.
    EXPECT_TRUE(player.WaitFor([&] { return player.Fight() && player.Fight() != fight.Get(); }, 20));
}

TEST(Stories, a_new_hand_is_paid_and_the_next_turn_brings_the_points_back) {
    Player player;
    ASSERT_TRUE(player.WaitForTurn());
    player.Wait(0.5f);
    const int points = player.Points();
    const auto hand = Hand(player);
    player.Tap(player.Where("Deck"));
    // Tapping a point does not wait for anything, so the dialog gets time to open before its
    // button is looked up.
    player.Wait(0.3f);
    player.Keep("new-hand");
    player.Tap(player.Where("DialogScreen/A"));
    ASSERT_TRUE(player.WaitForTurn());
    EXPECT_NE(Hand(player), hand);
    EXPECT_LT(player.Points(), points);

    player.Tap(player.Where("EndTurn"));
    // The turn must be given away with the tap itself, before another frame is waited for.
    EXPECT_FALSE(player.CanAct());
    player.Wait(0.5f);
    player.Keep("foes-turn");
    // The same button object is asked again after the foes' turn, so it has to live through that
    // turn.
    const auto& button = *player.Program().Host().Ui().Root().Find("EndTurn")->Get<platform::Button>();
    EXPECT_FALSE(button.IsInteractable());
    ASSERT_TRUE(player.WaitForTurn());
    EXPECT_TRUE(button.IsInteractable());
    // Rounds count from 0, so after the first turn has ended this is round 1. The points are back
    // to what they were before the new hand was paid.
    EXPECT_EQ(player.Round(), 1);
    EXPECT_EQ(player.Points(), points);
}

TEST(Stories, a_card_strikes_whom_it_is_dragged_or_tapped_onto) {
    Player player(2, {540, 1170});
    ASSERT_TRUE(player.WaitForTurn());
    // Both lookups are made afresh for every strike, since cards leave the hand and foes die or
    // move. Null from either one ends the inner loop, and the turn with it.
    const auto strike = [&]() -> base::Ref<IHandSlot> {
        for (const auto& slot : player.Hero().CardHandService().CardsInHand())
            if (slot->AbilityCard()->Type() == CardType::BasicAttack) return slot;
        return nullptr;
    };
    const auto foe = [&]() -> base::Ref<EnemyController> {
        for (const auto& enemy : player.Battle().Get<EnemyLifecycleController>().Enemies()) {
            const auto& map = player.Battle().Get<ITileMap>();
            // Only a foe at distance 1 will do as a target for the basic attack.
            if (map.GetDistance(enemy->Transform(), player.Hero().Transform()) == 1) return enemy;
        }
        return nullptr;
    };
    int strikes = 0;
    // A turn may bring no attack card or no foe beside him, so he gets up to eight turns for two
    // strikes.
    for (int turn = 0; turn < 8 && strikes < 2; ++turn) {
        for (; strikes < 2 && player.Points() > 0 && strike() && foe(); ++strikes) {
            const auto card = strike();
            const auto enemy = foe();
            // All of this is noted before the strike, as the checks afterwards need the old
            // values. The references keep card and foe alive, so a foe that dies of it can still
            // be asked for its health.
            const int health = enemy->CurrentHp(), damage = card->AbilityCard()->Damage(), points = player.Points();
            const GridPoint feet = enemy->Transform().FloatPosition, face{feet.X, feet.Z + 0.65f};   // as they are seen
            const auto& toScreen = player.Battle().Get<ITileToScreenPoint>();
            const TilePosition behind = enemy->Transform().ToTile() + TilePosition::Up;
            // Although he aims above the foe's feet, the middle of the next tile up must still be
            // read as that tile and not as the foe's.
            EXPECT_EQ(toScreen.ScreenPointToTile(player.Where(behind)).Tile->Position(), behind);
            // The first strike is dragged onto the foe, the second is made with two taps: one
            // chooses the card, the other the target.
            if (strikes == 0) {
                player.Down(player.Where(*card));
                player.Wait(0.3f);   // any longer, and he reads it
                player.Drag(player.Where(*card), toScreen.FloatTileToScreen(face), [&] {
                    player.Wait(0.3f);
                    player.Keep("aim");
                });
            } else {
                player.Tap(player.Where(*card));
                player.Wait(0.2f);
                player.Keep("chosen-card");
                player.Tap(toScreen.FloatTileToScreen(face));
            }
            ASSERT_TRUE(player.WaitFor([&] { return enemy->CurrentHp() < health; }, 2));
            player.Wait(0.1f);
            player.Keep(strikes == 0 ? "strike" : "second-strike");
            // Health stops at zero: 3 health and 5 damage leave 0, not -2.
            EXPECT_EQ(enemy->CurrentHp(), std::max(0, health - damage));
            ASSERT_TRUE(player.WaitForTurn());
            EXPECT_EQ(player.Points(), points - 1);
        }
        player.EndTurn();
    }
    EXPECT_EQ(strikes, 2);
}

TEST(Stories, a_blast_beside_the_hero_shows_what_it_will_cost_him) {
    Player player(1, {540, 1170});
    ASSERT_TRUE(player.WaitForTurn());
    const auto& hand = player.Hero().CardHandService().CardsInHand();
    const auto grenade =
        std::ranges::find(hand, CardType::Grenade, [](const auto& slot) { return slot->AbilityCard()->Type(); });
    // The iterator is dereferenced below, so a seed that deals no grenade must stop the test here.
    ASSERT_NE(grenade, hand.end());
    // On a neighbouring tile the blast reaches the hero too.
    const TilePosition beside = player.Hero().Transform().ToTile() + TilePosition::Up;
    // While he aims, the health label already shows what would be left. The text is kept to be
    // compared with the label after the blast.
    std::string shown;
    player.Drag(player.Where(**grenade), player.Where(beside), [&] {
        player.Wait(0.2f);
        player.Keep("own-loss");
        shown = player.Reads("Health/Label");
    });
    ASSERT_TRUE(player.WaitForTurn());
    // Without real damage the label would match trivially, so the loss itself is checked first.
    EXPECT_LT(player.Hero().CurrentHp(), player.Hero().MaxHp());
    EXPECT_EQ(player.Reads("Health/Label"), shown);
}

TEST(Stories, a_careful_player_is_asked_before_a_card_is_used) {
    Player player(5, {540, 1170});
    ASSERT_TRUE(player.WaitForTurn());
    // The switch is set in the model of the running fight, so it holds for this fight's next card.
    player.Battle().Get<BattleModel>().Settings.UseConfirms = true;
    const auto& hand = player.Hero().CardHandService().CardsInHand();
    // The iterator found here serves both answers, so the slot must still be in the hand after the
    // first one. It is, because "No" plays nothing.
    const auto shield =
        std::ranges::find(hand, CardType::Shield, [](const auto& slot) { return slot->AbilityCard()->Type(); });
    ASSERT_NE(shield, hand.end());
    const int points = player.Points();
    // Chooses the card, aims at two tiles of row 3 one after the other, and then answers the
    // question. Either answer must close it.
    const auto choose = [&](const char* answer) {
        player.Tap(player.Where(**shield));
        player.Wait(0.2f);
        for (const int x : {0, 6}) {   // the second aim takes the question with it
            player.Tap(player.Where({.Z = 3, .X = x}));
            player.Wait(0.3f);
        }
        player.Keep("asked");
        player.Tap(player.Where(answer));
        EXPECT_TRUE(player.WaitForTurn());
        EXPECT_FALSE(player.Sees("ConfirmScreen"));
    };
    choose("ConfirmScreen/No");
    EXPECT_EQ(player.Points(), points);
    choose("ConfirmScreen/Yes");
    EXPECT_EQ(player.Points(), points - 1);
}

TEST(Stories, the_hero_fights_alone_until_he_is_stopped) {
    Player player;
    ASSERT_TRUE(player.WaitForTurn());
    const int health = HealthOfFoes(player);
    player.Tap(player.Where("StartAuto"));
    // The sum falls with the first hit, so this is enough to know that he fights without being
    // touched.
    ASSERT_TRUE(player.WaitFor([&] { return HealthOfFoes(player) < health; }, 60));
    player.Keep("auto-battle");

    player.Tap(player.Where("StopAuto"));
    // What had begun before the tap may still be playing, so points and round are read only when
    // he can act again.
    ASSERT_TRUE(player.WaitForTurn());
    EXPECT_TRUE(player.Sees("StartAuto"));
    const int points = player.Points(), round = player.Round();
    // If he were still fighting alone, five seconds would change the points or the round.
    player.Wait(5);
    EXPECT_EQ(player.Points(), points);
    EXPECT_EQ(player.Round(), round);
}

/// Four fights in one run of the program: the first and the last played with care, and two in between in which he does
/// not defend himself.
TEST(Stories, fights_follow_each_other_and_leave_nothing_behind) {
    Player player;
    // These count frames, not fights, and are never reset, so each picture is taken once: the
    // tenth frame of victory is half a second in, the twentieth of defeat a second.
    int joy = 0, grief = 0;
    player.AfterFrame = [&] {
        const BattleGameplay* fight = player.Fight();
        if (player.Sees("CleanFloor") && ++joy == 10) player.Keep("won");
        if (fight && fight->IsEnding() && player.Hero().CurrentHp() == 0 && ++grief == 20) player.Keep("lost");
    };
    std::size_t objects = 0, routines = 0;   // of the second fight: the first one makes what all share
    for (int fight = 1; fight <= 4; ++fight) {
        SCOPED_TRACE(fight);
        // This also decides how he plays below: with care in fights 1 and 4, only ending his turns
        // in 2 and 3.
        const bool wins = fight == 1 || fight == 4;   // what is lost comes again, so the last three are in one room
        ASSERT_TRUE(player.WaitForTurn());
        player.Wait(1);
        if (fight == 2) objects = base::Object::AliveCount(), routines = base::Routine::AliveCount();
        if (fight > 2) {
            EXPECT_LT(base::Object::AliveCount(), objects + 250);   // some views are made when they are first needed
            EXPECT_EQ(base::Routine::AliveCount(), routines);
        }
        // The program drops a fight when it goes on to the next, but its result is read after
        // that, so it is held here.
        const base::Ref<BattleGameplay> present(player.Fight());
        const int health = player.Hero().CurrentHp(), foes = HealthOfFoes(player);
        EXPECT_EQ(health, player.Hero().MaxHp());
        int lowest = health;
        for (int turn = 0; turn < 40 && player.Fight() == present.Get(); ++turn) {
            // Read before the turn, because after the last one the hero already belongs to another
            // fight.
            lowest = player.Hero().CurrentHp();
            // From the fourth turn on, a careful player must have hurt somebody.
            if (wins) EXPECT_TRUE(turn < 3 || HealthOfFoes(player) < foes);
            // Fight 1 drags cards and taps the way, fight 4 does the reverse, so both kinds of
            // input have to win.
            if (wins) player.PlayTurn({.DragsCards = fight == 1, .DragsHero = fight == 4});
            else player.EndTurn();
        }
        ASSERT_NE(player.Fight(), present.Get()) << "The fight does not end";
        const auto result = present->ResultTask().GetResult().As<BattleResult>();
        EXPECT_EQ(result.Win, wins) << "with " << lowest << " health before the last turn";
    }
    EXPECT_GT(joy, 0);
    EXPECT_GT(grief, 0);
}
