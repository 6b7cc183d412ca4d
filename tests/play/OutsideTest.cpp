// What the player notices of the services outside the game: that he can always go on, and gets what he has paid for.
#include "ScriptedServices.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "platform/services/LocalServices.h"
#include "play/Veteran.h"

using Answer = platform::LocalAnswers::Answer;

TEST(Outside, gems_come_once_however_the_store_answers) {
    Veteran player([](engine::Host&, meta::MetaState&) {});
    const auto gems = [&] { return player.Service<meta::ICurrencyService>().Hard().Value(); };
    const std::string ware = "ShopScreen/Gems/First/Ware/Price";
    struct Case {
        Answer Store;
        int Now, InTheEnd;   // how many more he has when he can go on, and after a restart
    };
    for (const Case& it : std::vector<Case>{{Answer::Success, 80, 80},
                                            {Answer::Refusal, 0, 0},
                                            {Answer::Silence, 0, 0},
                                            {Answer::Late, 0, 80},
                                            {Answer::NextSession, 0, 80}}) {
        SCOPED_TRACE(static_cast<int>(it.Store));
        player.GoOnTo("PlayerStatsScreen/Gems");
        player.Service<platform::LocalAnswers>().Store = it.Store;
        const int before = gems();
        player.Tap("PlayerStatsScreen/Gems");
        player.Wait(2);   // the shop's page runs there
        player.Tap(ware);
        player.Tap("WareInfoScreen/Buy");
        player.Wait(1);
        ASSERT_TRUE(
            player.WaitFor([&] { return player.CanTouch("WareInfoScreen/Close") || player.CanTouch(ware); }, 200));
        EXPECT_EQ(gems(), before + it.Now);
        if (it.Store == Answer::Late) player.Wait(platform::LocalAnswers::kLateSeconds);
        player.Close();
        player.Open();
        player.GoOnTo("PlayerStatsScreen/Gems");
        EXPECT_EQ(gems(), before + it.InTheEnd);
    }
    player.Complaints.clear();   // of the refusals
}

TEST(Outside, the_game_begins_although_the_cloud_fails) {
    scripted::CloudPlatform cloud;
    cloud.Answer.TrySetException(std::make_exception_ptr(platform::ServiceError("no network")));
    Veteran player([&](engine::Host& host, meta::MetaState&) {
        host.Services->Borrow<scripted::CloudPlatform, platform::ICloudPlatform>(cloud);
    });
    EXPECT_NO_THROW(player.GoOnTo("PlayerStatsScreen/Gems"));
    player.Complaints.clear();   // of the cloud
}
