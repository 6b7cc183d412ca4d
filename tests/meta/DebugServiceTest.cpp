/*
 * Checks the debug switches: they start off, are read and written as text, show up as statuses of
 * the hero, and leave god mode alone until it is worked out anew.
 */
#include "meta/DebugService.h"

#include "base/Json.h"

using namespace meta;

TEST(DebugService, is_off_at_first_and_gives_the_hero_what_is_switched_on) {
    const auto service = New<DebugService>();
    EXPECT_TRUE(service->GetHeroStatuses().empty());
    EXPECT_TRUE(service->LoopAnimation());
    for (const char* name : {"StunningStrongAttack", "MovingStrongAttack", "BuffChargeAbility", "AllMapMagicArrow",
                             "ChangeStartHp", "BlockFrontDamage", "Fly", "Elementalist"}) {
        // A switch is found by its name, and its value travels as the text "false" or "true".
        const auto option = service->GetPrivateProperty(name, "Hero", name, {}, 0);
        EXPECT_EQ(option.Read(), "false");
        option.Write("true");
    }
    std::vector<int> numbers;
    for (const auto status : service->GetHeroStatuses()) numbers.push_back(static_cast<int>(status));
    // Order counts as well: 31 stands second, so the list is not sorted by number.
    EXPECT_EQ(numbers, (std::vector<int>{24, 31, 25, 26, 27, 28, 29, 30}));
}

TEST(DebugService, test_mode_is_no_god_mode_until_a_switch_of_the_battle_is_used) {
    const auto service = New<DebugService>();
    service->TestModeEnable();
    EXPECT_TRUE(service->Immortality().Value() && service->InfinityAP().Value() && service->ResurrectAfterDeath());
    // The three flags are on, yet god mode changes only with the call below.
    EXPECT_FALSE(service->GodMode().Value());
    service->UpdateGodMode();
    EXPECT_TRUE(service->GodMode().Value());
}
