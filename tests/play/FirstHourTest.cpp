// A stranger's first hour, by touches alone.
#include "meta/lobby/Launcher.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/run/Run.h"
#include "platform/ui/UserInterface.h"
#include "play/Player.h"

namespace {

/// Somebody who does what the game asks of him, and otherwise what shines most.
class Beginner : public Player {
public:
    Beginner() : Player(meta::Launcher::Play, 1, {270, 585}) {}

    template <class T>
    T& Service() const {
        return Program().Host().Module().Services().Get<T>();
    }

    /// A tap on the words closes them, whatever the lesson has raised beside them.
    bool ReadsOn() {
        if (!Sees("TutorialMessageScreen/Tap")) return false;
        const glm::vec2 words = Where("TutorialMessageScreen/Panel");
        const auto* tap = Program().Host().Ui().Root().Find("TutorialMessageScreen/Tap");
        if (Program().Host().Ui().HitTest(words).Object != tap) return false;
        Last = "a message";
        Tap(words);
        return true;
    }
    /// One thing. False: there was nothing to do.
    bool GoOn() {
        if (ReadsOn()) return true;
        static const char* const kButtons[] = {
            "NotificationScreen/Tap", "LevelUpInfoPopupScreen/Ok", "RewardScreen/Next", "DungeonResultScreen/Ok",
            "ChestRewardScreen/Ok", "ChestScreen/Main", "DamageScreen/Ok", "HealScreen/Ok", "AltarScreen/Main",
            "DungeonBuffScreen/Ok", "DungeonDebuffScreen/Ok", "EmptyRoomScreen/Ok", "FightScreen/Ok",
            "ComicsScreen/Skip", "PolicyScreen/Apply", "BattleCardInfoPopupScreen/Close", "ResurrectionScreen/No"};
        for (const char* button : kButtons) {
            if (!CanTouch(button)) continue;
            Last = button;
                Tap(Where(button));
            return true;
        }
        if (CanTouch("ChoicePopupScreen/Gift0")) {
            Last = "a gift";
            Tap(Where("ChoicePopupScreen/Gift0"));
            Wait(0.5f);
            if (CanTouch("ChoicePopupScreen/Apply")) Tap(Where("ChoicePopupScreen/Apply"));
            return true;
        }
        if (Sees("Hints/Back")) {   // "Hold this card"
            Last = "a held card";
            const auto card = Where(*Hero().CardHandService().CardsInHand().front());
            Down(card);
            Wait(1.2f);
            Up(card);
            return true;
        }
        if (CanAct()) {
            Last = "a turn";
            PlayTurn({});
            return true;
        }
        for (const char* button : {"DungeonInfoScreen/Enter", "WorldScreen/Play"}) {
            if (!CanTouch(button)) continue;
            Last = button;
                Tap(Where(button));
            return true;
        }
        if (Sees("DungeonScreen")) {
            for (const auto& room : Service<meta::IDungeonProgressService>().CurrentDungeon()->Levels()) {
                const std::string door = "DungeonScreen/Room" + std::to_string(room->Id());
                if (!room->Available() || !CanTouch(door)) continue;
                Last = door;
                Tap(Where(door));
                return true;
            }
        }
        return false;
    }
    /// Until he sees it. False: he is stuck.
    bool GoOnTo(const std::string& sight, float patience = 40) {
        float waited = 0;
        const double end = Program().Host().Frames.Time(base::TimeKind::Unscaled) + 900;
        while (!Sees(sight) || !CanTouch(sight)) {
            if (GoOn()) {
                waited = 0;
                Wait(0.3f);
            } else {
                Wait(0.5f);
                waited += 0.5f;
            }
            if (waited > patience || Program().Host().Frames.Time(base::TimeKind::Unscaled) > end) {
                Keep("stuck");
                return false;
            }
        }
        return true;
    }
    std::string Last;
};

}   // namespace

TEST(FirstHour, leads_through_the_lessons_into_the_lobby_and_through_a_dungeon_back_into_it) {
    Beginner player;
    ASSERT_TRUE(player.GoOnTo("WorldScreen/Play")) << "after " << player.Last;
    EXPECT_EQ(player.Service<meta::ICurrencyService>().Soft().Value(), 210);
    EXPECT_EQ(player.Service<meta::ICurrencyService>().Hard().Value(), 40);
    player.Keep("first-lobby");

    for (int i = 0; i < 9 && player.Last != "DungeonInfoScreen/Enter"; ++i) {
        player.GoOn();
        player.Wait(0.5f);
    }
    EXPECT_EQ(player.Service<meta::IEnergyService>().Energy(), 15);
    player.Wait(5);
    ASSERT_TRUE(player.GoOnTo("WorldScreen/Play")) << "after " << player.Last;
    EXPECT_TRUE(player.Service<meta::IUniverseService>().IsDungeonPassed("Dungeon0.1"));
    player.Keep("second-lobby");
}

TEST(FirstHour, who_leaves_the_first_lesson_has_skipped_them_all) {
    Beginner player;
    ASSERT_TRUE(player.GoOnTo("Pause")) << "after " << player.Last;
    for (int i = 0; i < 40 && !player.Sees("PauseScreen"); ++i) {   // the lesson may still hold the button
        if (player.CanTouch("Pause") && player.CanAct()) player.Tap(player.Where("Pause"));
        else player.GoOn();
        player.Wait(0.5f);
    }
    player.Keep("pause");
    player.Tap("PauseScreen/Exit");
    EXPECT_THAT(player.Reads("ConfirmationScreen/Message"), testing::HasSubstr("lessons"));
    player.Tap("ConfirmationScreen/Yes");
    ASSERT_TRUE(player.GoOnTo("WorldScreen/Play")) << "after " << player.Last;
    EXPECT_FALSE(player.Service<meta::ITutorialService>().TrySkipTutorial()) << "there is something left to skip";
    EXPECT_TRUE(player.Service<meta::IUniverseService>().IsDungeonPassed("TutorialDungeon0"));
}
