/*
 * Runs the platform's content checks over the content that ships with the game and fails if they
 * report anything.
 */
#include "TemporaryFolder.h"
#include "battle/ui/Register.h"
#include "engine/Host.h"
#include "platform/content/ContentCheck.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/StyleSheet.h"
#include "screens/Register.h"

TEST(ShippedContent, nothing_is_broken) {
    // Declared before the host, so the preferences folder outlives it.
    const TemporaryFolder folder;
    const auto paths = platform::ContentPaths::Find();
    // The host is built but not started; its services are all that the checks are given.
    engine::Host host(paths, folder / "preferences", "en");
    battle::RegisterBattleUi(host.Components);
    screens::RegisterScreens(host.Components);
    platform::ContentCheck check;
    platform::AddPlatformChecks(check, paths, host.Services->Get<platform::Templates>(),
                                host.Services->Get<platform::Localization>(),
                                host.Services->Get<platform::StyleSheet>());
    // The matcher prints the findings when there are some.
    EXPECT_THAT(check.Run(), testing::IsEmpty());
}
