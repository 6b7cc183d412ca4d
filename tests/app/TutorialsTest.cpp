/*
 * Plays whole tutorial battles on small text maps and checks which messages show, when the hero
 * may act and what is remembered afterwards. Lesson builds a battle through Touches, puts stubs
 * for flags, turn limit and analytics into its container and registers the controller under test.
 * A test then alternates input, time (Wait) and Read, which closes the latest message, and
 * compares the screen's message list after each step. Tests that pass one Flags object to several
 * battles show what a tutorial remembers from one to the next.
 */
#include "Touches.h"
#include "platform/services/Analytics.h"
#include "rules/CardType.h"
#include "rules/tutorials/BasicTutorialController.h"
#include "rules/tutorials/CardTutorialController.h"
#include "rules/tutorials/ShortTutorials.h"

using namespace battle;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Nothing here takes a flag back, so a battle built later on the same object sees what an earlier
// one has set.
struct Flags final : public virtual ITutorialFlags {
    std::set<TutorialFlag> All;
    bool IsSet(TutorialFlag flag) const override { return All.contains(flag); }
    void Set(TutorialFlag flag) override { All.insert(flag); }
};

struct Silent final : public virtual platform::IAnalytics {
    void LogEvent(std::string_view, platform::AnalyticsParameters) override {}
    Task<std::string> GetInstanceIdAsync() override { return Task<std::string>::FromResult(""); }
};

// No turns are left from the start, so in the endless battle of the last test the first OnEndTurn
// is already the end. Other lessons still play several turns under this limit.
struct NoTurnsLeft final : public virtual ITurnLimit {
    int TurnsLeft() const override { return 0; }
};

template <class Script>
class Lesson : public Touches {
public:
    // The lambda is handed to the base constructor, before Lesson itself exists, so it may use
    // only what Touches provides. Flags and the switch are captured by copy, because the
    // parameters may be gone when it runs. All six cards are BasicAttack, so any other card in a
    // hand was put there by the tutorial.
    explicit Lesson(const std::vector<std::string_view>& room, Ref<Flags> flags = New<Flags>(), bool automatic = false)
        : Touches(room, std::vector(6, CardType::BasicAttack), false, [=, this](Container& battle) {
              // Auto battle is switched on from the first-turn handler and not at once, because
              // the services are still being registered here.
              if (automatic) Stage->Screen->OnFirstTurn = [this] { Input().ToggleAutoBattle(); };
              battle.Instance<Flags, ITutorialFlags>(flags);
              battle.Instance<NoTurnsLeft, ITurnLimit>(New<NoTurnsLeft>());
              battle.Instance<Silent, platform::IAnalytics>(New<Silent>());
              battle.Value(TutorialConfig{});
              battle.Single<Script, ITutorialController>();
          }) {}

    // Refers to the screen's live list, which a message leaves once it is closed: after the entry
    // messages are read, MoveBasic stands in it alone.
    const std::vector<std::string>& Messages() const { return Stage->Screen->Messages; }
    // Needs a message to have been shown before, as it goes straight through LastMessage.
    void Read() { Stage->Screen->LastMessage->Close(); }
};

}   // namespace

TEST(Tutorials, the_first_battle_leads_from_the_walk_over_the_hit_to_the_end_of_the_turn) {
    Lesson<BasicTutorialController> lesson({".....", "...w.", ".....", "..H..", "....."});
    EXPECT_THAT(lesson.Messages(), ElementsAre("EntryMessage"));
    lesson.Read();
    lesson.Read();
    EXPECT_THAT(lesson.Messages(), ElementsAre("MoveBasic"));
    // Tap takes X, then Z, and rows count from the bottom: H in the fourth of five rows starts at
    // Z=1, X=2. This tap on X=1 is refused and he stays, while the next one, on X=3, Z=2, moves
    // him right before the enemy.
    lesson.Tap(1, 1);
    lesson.Wait(1);
    EXPECT_EQ(lesson.Place(), (TilePosition{.Z = 1, .X = 2}));
    lesson.Tap(3, 2);
    lesson.Wait(1);
    EXPECT_EQ(lesson.Place(), (TilePosition{.Z = 2, .X = 3}));

    EXPECT_THAT(lesson.Messages(), ElementsAre("AttackBasic"));
    EXPECT_FALSE(lesson.Stage->Screen->HandGate().IsUsed());
    lesson.Input().OnCardClick(lesson.Slot(0));
    EXPECT_THAT(lesson.Messages(), ElementsAre("AttackClick"));
    lesson.Tap(2, 2);   // nobody there
    EXPECT_THAT(lesson.Messages(), ElementsAre("AttackBasic"));
    lesson.Input().BeginCardDragAsync(lesson.Slot(0));
    EXPECT_THAT(lesson.Messages(), ElementsAre("AttackDrag"));
    // The w in the second row from the top stands at X=3, Z=3, so the card is dropped on the
    // enemy.
    lesson.Input().OnCardDragEnd({3, 3});
    EXPECT_THAT(lesson.Messages(), IsEmpty());   // nobody is told to strike while he strikes
    lesson.Wait(2);

    EXPECT_THAT(lesson.Messages(), ElementsAre("EndOfTurn"));
    lesson.Input().OnEndTurn();
    lesson.Wait(10);
    EXPECT_THAT(lesson.Messages(), ElementsAre("ClearLevel"));
    // The open ClearLevel message holds the turn gate; only closing it lets the hero walk again,
    // here from Z=2 back to Z=1.
    EXPECT_TRUE(lesson.Stage->Screen->TurnGate().IsUsed());
    lesson.Read();
    EXPECT_FALSE(lesson.Stage->Screen->TurnGate().IsUsed());
    lesson.Tap(3, 1);
    lesson.Wait(1);
    EXPECT_EQ(lesson.Place(), (TilePosition{.Z = 1, .X = 3}));
    EXPECT_THAT(lesson.Errors, IsEmpty());
}

TEST(Tutorials, the_second_battle_explains_a_card_and_brings_new_ones_before_later_turns) {
    Lesson<CardTutorialController> lesson({"a...a", ".....", ".....", ".....", "..H.."});
    lesson.Read();
    lesson.Read();
    EXPECT_THAT(lesson.Messages(), ElementsAre("HoldCardForInfo"));
    lesson.Input().OnShowPopupInfo(*lesson.Slot(0)->AbilityCard());
    EXPECT_THAT(lesson.Messages(), ElementsAre("AboutCardAp"));
    // The card's explanation takes three messages in a row, AboutCardAp being the first.
    for (int i = 0; i < 3; ++i) lesson.Read();
    EXPECT_THAT(lesson.Messages(), IsEmpty());

    std::vector<std::size_t> cards;
    std::vector<std::string> told;
    for (int turn = 0; turn < 4; ++turn) {
        lesson.Input().OnEndTurn();
        lesson.Wait(10);
        // Counted before the continue below, so each of the four turns gives a number, even those
        // without a message.
        cards.push_back(lesson.Hero().CardHandService().CardsInHand().size());
        if (lesson.Messages().empty()) continue;
        // While a message is open, either input is off altogether or the hand gate is held, so no
        // card can be played under it.
        EXPECT_FALSE(lesson.Input().InputWork() && !lesson.Stage->Screen->HandGate().IsUsed());
        // Copies the text before Read closes the message and takes it off the list.
        told.push_back(lesson.Messages().back());
        lesson.Read();
        lesson.Wait(1);
    }
    EXPECT_THAT(told, ElementsAre("ArcherAimAreaNeedMove", "Grenade"));
    EXPECT_THAT(cards, ElementsAre(3, 4, 4, 4));
    EXPECT_THAT(lesson.Errors, IsEmpty());
}

TEST(Tutorials, tapping_the_priest_is_learned_once) {
    const auto flags = New<Flags>();
    Lesson<EnemyInfoTutorialController> lesson({"w.p", "...", ".H."}, flags);
    EXPECT_EQ(lesson.Stage->Screen->Descriptions, 1);
    EXPECT_THAT(lesson.Messages(), ElementsAre("EnemyInfoPopup"));
    // The same tap is made twice. With the message open the hero stays at X=1; after the reading
    // it takes him to X=2.
    lesson.Tap(2, 0);
    lesson.Wait(1);
    EXPECT_EQ(lesson.Place(), (TilePosition{.Z = 0, .X = 1}));
    // Showing the message and tapping do not set the flag; closing the message does.
    EXPECT_FALSE(flags->IsSet(TutorialFlag::EnemyInfoTutorialPassed));
    lesson.Read();
    EXPECT_TRUE(flags->IsSet(TutorialFlag::EnemyInfoTutorialPassed));
    lesson.Tap(2, 0);
    lesson.Wait(1);
    EXPECT_EQ(lesson.Place(), (TilePosition{.Z = 0, .X = 2}));
}

TEST(Tutorials, hold_the_cards_until_the_distant_attacks_are_explained) {
    Lesson<DistantAttackTutorialController> lesson({"w.w", "...", ".H."});
    auto& gate = lesson.Stage->Screen->HandGate();
    EXPECT_THAT(lesson.Messages(), ElementsAre("DistantAttack"));
    lesson.Read();
    EXPECT_THAT(lesson.Messages(), ElementsAre("DistantAttackCards"));
    // The gate is held across both messages and is released only when the second is closed.
    EXPECT_TRUE(gate.IsUsed());
    lesson.Read();
    EXPECT_FALSE(gate.IsUsed());
}

TEST(Tutorials, the_stun_card_lies_in_the_first_hand) {
    Lesson<StunCardTutorialController> lesson({"w.w", "...", ".H."});
    // The deck given to Lesson holds no Stun card, so this one comes from the tutorial.
    EXPECT_EQ(lesson.Slot(0)->AbilityCard()->Type(), CardType::Stun);
    EXPECT_THAT(lesson.Messages(), ElementsAre("Berserkers"));
}

TEST(Tutorials, the_turns_of_an_endless_battle_are_explained_once) {
    const auto flags = New<Flags>();
    // The first pass finds fresh flags and reads the message. The second is a new battle on the
    // same flags, shows nothing and so has nothing to read.
    for (const bool known : {false, true}) {
        Lesson<EndlessBattleTutorialController> lesson({"w.w", "...", ".H."}, flags);
        EXPECT_EQ(lesson.Messages().empty(), known);
        if (!known) lesson.Read();
    }
}

namespace {

// Tells whether the hero still has his 5 points although auto battle was switched on at the first
// turn. An automatic move would have spent some of them.
template <class Script>
bool HeroWaits() {
    const Lesson<Script> lesson({"w.p", "...", ".H."}, New<Flags>(), true);
    return lesson.Points() == 5;
}

}   // namespace

TEST(Tutorials, stop_the_automatic_player_who_was_switched_on_before_them) {
    EXPECT_TRUE(HeroWaits<DistantAttackTutorialController>());
    EXPECT_TRUE(HeroWaits<EnemyInfoTutorialController>());
    EXPECT_TRUE(HeroWaits<EndlessBattleTutorialController>());
}

TEST(Tutorials, the_first_endless_battle_is_won_when_its_turns_run_out_and_when_the_hero_falls_beside_a_bomb) {
    const auto flags = New<Flags>();
    // With this flag set beforehand the opening explanation does not come, and the list can be
    // expected to hold the closing message alone.
    flags->Set(TutorialFlag::EndlessDungeonBattleMessageShown);
    for (const bool falls : {false, true}) {
        Touches touches({"w.w", "..x", ".H."}, std::vector(6, CardType::BasicAttack), false,
                        [flags](Container& battle) {
                            battle.Instance<Flags, ITutorialFlags>(flags);
                            battle.Instance<NoTurnsLeft, ITurnLimit>(New<NoTurnsLeft>());
                            battle.Single<EndlessBattleTutorialController, ITutorialController>();
                        });
        // The two endings differ only here; both must show the same message and count as a win,
        // even when the hero is dead.
        if (falls) touches.Hero().Kill({});
        else touches.Input().OnEndTurn();
        EXPECT_THAT(touches.Stage->Screen->Messages, ElementsAre("EndlessDungeonDeath"));
        touches.Stage->Screen->LastMessage->Close();
        touches.Wait(5);
        // ASSERT leaves the test here, so that GetResult is not asked of a battle that is still
        // running.
        ASSERT_TRUE(touches.Result.IsDone());
        EXPECT_TRUE(touches.Result.GetResult().Win);
    }
}
