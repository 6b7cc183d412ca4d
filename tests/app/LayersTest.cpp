/*
 * Checks that no screen is opened beneath the one that opens it. Openings lists by hand which
 * screen opens which, Opens turns each row into pairs of type names, and the test looks up the
 * default layer of both names in the program's configuration and compares their order. The table
 * is not gathered from the screens themselves, so an opening without a row here is not checked.
 */
#include "engine/ui/ScreenConfigs.h"
#include "engine/ui/ScreenSystem.h"
#include "looks/Questions.h"
#include "meta/cards/Screens.h"
#include "meta/endless/Screens.h"
#include "meta/fight/Screens.h"
#include "meta/heroes/Screens.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Screens.h"
#include "meta/run/Screens.h"
#include "meta/shop/Screens.h"
#include "meta/worlds/Screens.h"
#include "samples/Samples.h"
#include "screens/cards/CardDeckInfoPopup.h"
#include "screens/shop/WareInfoScreen.h"

namespace battle {
// The name alone is enough: no object of this type is made here, it only serves as the tag of a
// ScreenOf.
class BattleScreenPresenter;
}

namespace {

using namespace meta;
using engine::ScreenOf;

/// What a screen opens while it stays: popups, questions, lessons.
struct Opening {
    std::string_view Opener, Opened;
};
// The screens are passed only so that their types can be deduced. The fold makes one pair for each
// screen after the first: LoadingScreen with three others gives three pairs, all with
// LoadingScreen as the opener.
template <class A, class SignatureA, class... B, class... SignaturesB>
void Opens(std::vector<Opening>& into, const ScreenOf<A, SignatureA>&, const ScreenOf<B, SignaturesB>&...) {
    (into.push_back({base::TypeName<A>(), base::TypeName<B>()}), ...);
}

std::vector<Opening> Openings() {
    constexpr ScreenOf<battle::BattleScreenPresenter, void()> BattleScreen;
    std::vector<Opening> all;
    // The start and the lobby
    Opens(all, LoadingScreen, PolicyScreen, ResumeScreen, FadeScreen);
    // TutorialMessageScreen comes back under many openers, down to the fight, and is compared with
    // each of them, so moving it to another layer touches all those rows.
    Opens(all, MetaNavigationScreen, TutorialMessageScreen, ChangeDeckPopup, CompleteScreen, HeroPreviewScreen);
    Opens(all, PlayerStatsScreen, SettingsScreen, EnergyScreen);
    Opens(all, SettingsScreen, NicknameScreen);
    Opens(all, EnergyScreen, HardOfferScreen, NoInternetScreen, TutorialMessageScreen);
    Opens(all, HardOfferScreen, NoInternetScreen);
    // Tabs
    Opens(all, WorldScreen, DungeonInfoScreen, ComicsScreen, EndlessDungeonScreen, TutorialMessageScreen);
    Opens(all, DungeonInfoScreen, EnergyScreen, TutorialMessageScreen);
    Opens(all, ComicsScreen, FadeScreen);
    Opens(all, ShopScreen, WareInfoScreen, RewardScreen, HardOfferScreen, LackOfCurrencyScreen, NoInternetScreen);
    Opens(all, WareInfoScreen, RewardScreen, HardOfferScreen, LackOfCurrencyScreen, NoInternetScreen);
    Opens(all, CardDeckScreen, screens::CardDeckInfoPopup, DecksEditorScreen, InfoScreen, TutorialMessageScreen);
    Opens(all, screens::CardDeckInfoPopup, screens::LevelUpInfoPopup, LackOfCurrencyScreen, TutorialMessageScreen);
    Opens(all, HeroScreen, HeroEditScreen, HeroSkillInfoPopup);
    Opens(all, HeroEditScreen, HeroSkillInfoPopup, HardOfferScreen, LackOfCurrencyScreen, NoInternetScreen);
    // The endless mode
    Opens(all, EndlessDungeonScreen, EndlessDungeonPopup, EndlessDungeonUpdateRewardScreen, EndlessDungeonRewardScreen,
          EndlessDungeonLeaderboardScreen, RewardScreen, NoInternetScreen, TutorialMessageScreen);
    Opens(all, EndlessDungeonUpdateRewardScreen, HardOfferScreen);
    Opens(all, EndlessDungeonLeaderboardScreen, NicknameScreen);
    // A run and its fights
    Opens(all, DungeonScreen, ChoicePopupScreen, AltarScreen, ChestScreen, ChestRewardScreen, DamageScreen, HealScreen,
          DungeonBuffScreen, DungeonDebuffScreen, EmptyRoomScreen, FightScreen, DungeonResultScreen, RewardScreen,
          InfoScreen, battle::ConfirmationScreen, TutorialMessageScreen);
    Opens(all, BattleScreen, BattleCardInfoPopup, ResurrectionScreen, battle::DialogScreen, battle::ConfirmScreen,
          PauseScreen, ConsumablesScreen, TutorialMessageScreen);
    Opens(all, PauseScreen, battle::ConfirmationScreen);
    Opens(all, BattleCardInfoPopup, TutorialMessageScreen);
    Opens(all, ResurrectionScreen, HardOfferScreen);
    return all;
}

}   // namespace

TEST(Layers, what_a_screen_opens_stands_above_it_or_on_the_same_stack) {
    const TestContent content;
    samples::SamplePlayer player(content);
    const auto& configs = player.Services->Get<engine::ScreenConfigs>();
    const auto& layers = player.Services->Get<engine::ScreenSystemConfig>().LayerConfigs;
    const auto layerOf = [&](std::string_view screen) {
        // Looked up by Id, so the default layer of every listed screen has to be among the
        // LayerConfigs.
        return *std::ranges::find(layers, configs.Get(screen).DefaultLayer, &engine::LayerConfig::Id);
    };
    for (const auto& [opener, opened] : Openings()) {
        const auto below = layerOf(opener), above = layerOf(opened);
        // Equal orders pass only within one layer of type Stack. Orders 10 and 20 pass and 20 and
        // 10 fail; two screens of order 10 fail as well if they are on different layers or on one
        // that is no stack.
        const bool isSameStack = below.Id == above.Id && below.LayerType == engine::LayerType::Stack;
        EXPECT_TRUE(above.Order > below.Order || isSameStack) << opener << " covers " << opened;
    }
}
