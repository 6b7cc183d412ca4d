/*
 * Runs the boss notification against a screen that writes what it is told into one string, so an
 * expectation compares kinds, numbers, texts and order at once. Notices builds a fresh battle and
 * screen for each call and hands that one screen over in four roles. The flags start afresh too,
 * so "again" has to come in as an argument.
 */
#include "rules/EnemyType.h"
#include "rules/flow/DungeonBossNotification.h"
#include "rules/still/StillScreen.h"

namespace battle {
namespace {

class WrittenScreen final : public StillScreen, public virtual ITutorialFlags {
public:
    Task<> ShowNotification(NotificationType type, Message message) override {
        Shown += std::to_string(static_cast<int>(type));
        if (const int* number = std::get_if<int>(&message)) Shown += ":" + std::to_string(*number);
        if (const auto* text = std::get_if<std::string>(&message)) {
            if (text->empty()) throw std::invalid_argument("no line of this dungeon");
            Shown += ":" + *text;
        }
        Shown += ' ';
        return Task<>::Done();
    }
    void ActivateInfoButton() override { Shown += "info "; }
    // One Set turns the answer to true for whatever flag is asked, not just for the one that was
    // set.
    bool IsSet(TutorialFlag flag) const override { return flag == TutorialFlag::BattleTutorialPassed || DebuffShown; }
    void Set(TutorialFlag) override { DebuffShown = true; }
    std::string Shown;
    bool DebuffShown = false;
};

std::string Notices(DungeonRoom room, std::vector<Ref<IStatus>> statuses, bool again) {
    const auto battle = New<BattleModel>();
    battle->Statuses = std::move(statuses);
    const auto screen = New<WrittenScreen>();
    const auto notices =
        New<DungeonBossNotification>(std::move(room), *battle, *screen, *screen, *screen, *screen, CancellationToken());
    notices->TryShowBossNotification(again).GetResult();
    return screen->Shown;
}

TEST(BossNotification, tells_the_final_battle_once_and_the_strongest_aura_in_the_first_room) {
    const std::vector<Ref<IStatus>> auras{New<SummonMobStatus>(EnemyType::DemonImp, 3, EnemyCreationMethod::Summoned),
                                          New<ChangeCardLevelStatus>(-1, EffectAttribute::Physic),
                                          New<KingOfUndeadAuraStatus>(9, -20)};
    const DungeonRoom last{.DungeonId = "Crypt", .OnLastFloor = true};
    EXPECT_EQ(Notices(last, auras, false), "14 15:Crypt info ");
    // The second time the two messages of the final battle, 14 and 15, give way to the aura: -20
    // is told as 20.
    EXPECT_EQ(Notices(last, auras, true), "2:20 info ");
    EXPECT_EQ(Notices({.IsFirst = true}, {auras[0], auras[1]}, false), "7:1 info ");
    EXPECT_EQ(Notices({.IsFirst = true}, {auras[0]}, false), "13:3 info ");
    // Outside the first room the aura itself is not told, yet the info button still comes.
    EXPECT_EQ(Notices({}, {auras[2]}, false), "info ");
    EXPECT_EQ(Notices({.IsFirst = true}, {}, false), "");
    EXPECT_EQ(Notices({.IsFirst = true, .OnLastFloor = true}, auras, false), "14 152:20 info ");   // it has no line
    EXPECT_EQ(Notices({.OnLastFloor = true, .DungeonPassed = true}, {}, false), "14 ");
}

}   // namespace
}   // namespace battle
