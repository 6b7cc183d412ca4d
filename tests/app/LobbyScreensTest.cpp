/*
 * Plays the lobby as a player would: a sample player is started with test content, screens are
 * opened, buttons are tapped by name, time is passed by hand, and then the purse, the tab, the
 * saved state or the screens left standing are checked. Each fixture test gets a new player, so
 * what one spends or sets does not reach the next. Screens need time to come and go, which is why
 * a Pass usually follows a tap; two taps with no Pass between them reach the program in quick
 * succession, and several tests are about just that.
 */
#include "LayerWatch.h"
#include "OnScreen.h"
#include "app/Display.h"
#include "base/Json.h"
#include "engine/balance/JsonSettingLoader.h"
#include "looks/UnitLooks.h"
#include "meta/cards/Collection.h"
#include "meta/endless/Endless.h"
#include "meta/endless/Screens.h"
#include "meta/fight/Screens.h"
#include "meta/heroes/HeroTables.h"
#include "meta/heroes/Screens.h"
#include "meta/lobby/MetaGameplay.h"
#include "meta/player/Currency.h"
#include "meta/player/ExperienceLevelDef.h"
#include "meta/player/Player.h"
#include "meta/shop/InApp.h"
#include "meta/shop/Offers.h"
#include "platform/audio/Audio.h"
#include "platform/services/LocalServices.h"
#include "platform/ui/Button.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "platform/window/GraphicsDevice.h"
#include "rules/CardType.h"
#include "samples/Samples.h"
#include "screens/heroes/HeroEditScreen.h"
#include "screens/player/EnergyScreen.h"
#include "screens/shop/OfferBuyer.h"
#include "screens/worlds/DungeonInfoScreen.h"
#include "screens/worlds/WorldMap.h"
#include "screens/worlds/WorldScreen.h"

using meta::CurrencyType;

namespace {

class LobbyScreens : public testing::Test {
protected:
    void Pass(float seconds) { onscreen::Pass(Player, seconds); }
    platform::SceneObject& Find(const std::string& name) { return onscreen::Find(Player, name); }
    void Tap(const std::string& name) { onscreen::Tap(Player, Find(name)); }
    std::string Read(const std::string& name) { return Find(name).Get<platform::Text>()->GetText(); }
    int Purse(CurrencyType currency) {
        return Player.Services->Get<meta::ICurrencyService>().GetCurrency(currency).Value();
    }
    template <class Row>
    std::vector<Row> Table() {
        return Player.Services->Get<engine::IJsonSettingLoader>().GetData<Row>();
    }

    // The test of the tower's rest counts on these two: 8 hours and 40 gems at the start, hence 20
    // gems once half of it is over.
    TestContent Content{{"RatingBoosterCooldown", "8"}, {"RatingPriceToResetCooldown", "40"}};
    samples::SamplePlayer Player{Content};
    LayerWatch Layers{Player};
};

TEST_F(LobbyScreens, the_bar_above_leads_to_shop_level_and_torches_once_it_may_be_touched) {
    const auto bar =
        engine::Entry<meta::IPlayerStatsScreenPresenter>(*meta::PlayerStatsScreen.Build(Player.Module(), {}));
    Pass(0.4f);
    // A new bar does not answer yet: these taps must leave the tab on World and Details closed.
    // They are repeated below, which proves that SetInteractable made the difference.
    Tap("Stats/Coins");
    Tap("Stats/Level");
    EXPECT_EQ(Player.Lobby.Tab, meta::MetaScreenType::World);
    EXPECT_FALSE(Find("Details").IsActive());

    bar->SetInteractable(true);
    Tap("Stats/Coins");
    EXPECT_EQ(Player.Lobby.Tab, meta::MetaScreenType::Shop);
    Tap("Stats/Level");
    EXPECT_TRUE(Find("Details").IsActive());
    EXPECT_EQ(Find("Details/Page/Sheet/Content/Title/Label").Get<platform::Text>()->GetText(),
              "Level 1 of " + std::to_string(Table<meta::ExperienceLevelDef>().size()));
    Pass(0.4f);
    Tap("Details/Page/Sheet/Close");
    EXPECT_FALSE(Find("Details").IsActive());

    // The second tap comes right after the first. One Close leaves no EnergyScreen behind, so just
    // one was opened, and the bar stays locked for as long as it stands.
    Tap("Stats/Torches");
    Tap("Stats/Torches");
    Pass(0.4f);
    EXPECT_FALSE(bar->Interactable());
    Tap("EnergyScreen/Popup/Page/Sheet/Close");
    Pass(0.4f);
    EXPECT_EQ(Player.Ui().Root().GetInChildren<screens::EnergyScreen>(), nullptr);
    EXPECT_TRUE(bar->Interactable());
}

TEST_F(LobbyScreens, the_news_of_an_update_lead_to_the_shop_or_back_to_the_map) {
    const auto tabAfter = [this](const std::string& answer) {
        // Each answer starts from World again, so that a tab left by the one before cannot pass
        // for the result of this one.
        Player.Lobby.Tab = meta::MetaScreenType::World;
        const auto read = meta::UpdatePopup.AskAsync(Player.Module(), {});
        Pass(0.5f);
        Tap("UpdatePopupScreen/Popup/Page/Sheet/" + answer);
        Pass(0.5f);
        EXPECT_TRUE(read.IsDone());
        return Player.Lobby.Tab;
    };
    EXPECT_EQ(tabAfter("Content/Answers/Main"), meta::MetaScreenType::World);
    EXPECT_EQ(tabAfter("Close"), meta::MetaScreenType::World);
    EXPECT_EQ(tabAfter("Content/Answers/Quiet"), meta::MetaScreenType::Shop);
}

TEST_F(LobbyScreens, popups_lead_to_the_tab_that_they_speak_of) {
    using enum meta::MetaScreenType;
    // The sample player begins with 12480 coins, so this leaves none. That is what makes Upgrade
    // in the last way end at LackOfCurrencyScreen, whose main answer then leads to the shop.
    Player.Services->Get<meta::ICurrencyService>().ChangeCurrencyValue(CurrencyType::Soft, -12480, "test");
    const struct {
        std::string Popup;
        std::vector<std::string> Taps;
        meta::MetaScreenType Tab;
    } ways[] = {{"ChangeDeck", {"ChangeDeckPopup/Answers/Main"}, Deck},
                {"ChangeDeck", {"ChangeDeckPopup/Answers/Quiet"}, Shop},
                {"HeroPreview", {"HeroPreviewScreen/Go"}, Hero},
                {"Card missing", {"CardDeckInfoPopupScreen/Missing/ToShop"}, Shop},
                {"Card", {"CardDeckInfoPopupScreen/Owned/Upgrade", "LackOfCurrencyScreen/Answers/Main"}, Shop}};
    const auto samples = samples::All();
    for (const auto& [popup, taps, tab] : ways) {
        SCOPED_TRACE(popup);
        Player.Lobby.Tab = World;
        const auto screen = std::ranges::find(samples, popup, &samples::Sample::Name)->Open(Player);
        Pass(0.5f);
        for (const auto& button : taps) Tap(button), Pass(0.5f);
        // The popup has to close by itself on its way to the tab; nothing here disposes of it.
        EXPECT_TRUE(screen->ResultTask().IsDone());
        EXPECT_EQ(Player.Lobby.Tab, tab);
    }
}

TEST_F(LobbyScreens, the_settings_keep_what_was_set_and_lead_to_the_store) {
    // Each round expects what the one before has left: the first finds 1 and ends on .3, the
    // second finds .3 and ends on 0, the third finds 0. The order of this list and the values set
    // below belong together.
    for (const float heard : {1.f, .3f, 0.f}) {
        const auto settings = meta::SettingsScreen.AskAsync(Player.Module(), {});
        Pass(0.4f);
        auto& volume = *Find("SettingsScreen/Music/Volume").Get<platform::Slider>();
        EXPECT_EQ(volume.Value(), heard);
        EXPECT_EQ(Find("SettingsScreen/Music/Switch").Get<platform::Toggle>()->IsOn(), heard > 0);
        Tap("SettingsScreen/Music/Volume/Knob");
        EXPECT_NEAR(volume.Value(), heard, .01f);   // the knob is where the finger was
        // The .5 differs from every value in the list, so each round has a real change even when
        // it ends on 0 again. Two changes 0.05 seconds apart must be heard as one tap and not as
        // two.
        for (const float way : {.5f, heard == 1 ? .3f : 0}) volume.SetValue(way), Pass(0.05f);
        EXPECT_EQ(Player.Services->Get<platform::Audio>().CountPlaying("event:/UI/info_tap"), 1);
        Tap("SettingsScreen/Feedback");
        EXPECT_THAT(Player.Device.Opened.back(), testing::MatchesRegex("https://.+=" + Player.Device.AppId()));
        Tap("SettingsScreen/Close");
        Pass(0.4f);
        EXPECT_TRUE(settings.IsDone());
    }
}

TEST_F(LobbyScreens, the_bar_of_the_last_league_is_empty_for_who_is_far_below_it) {
    const auto leagues = meta::EndlessDungeonRewardScreen.Open(Player.Module(), {});
    const std::string page = "EndlessDungeonRewardScreen/Page/";
    // Next disappears on the last page, which ends the loop. Pass(3) runs once before the first
    // look and Pass(2) after each tap, so a page has settled before it is asked for its Next.
    for (Pass(3); Find(page + "Next").IsActive(); Pass(2)) Tap(page + "Next");
    EXPECT_EQ(Read(page + "Progress/Bar/Low/Label"), "700");
    // The bar begins at 700, and a player who is below that sees it at exactly 0.
    EXPECT_EQ(Find(page + "Progress/Bar").Get<platform::Slider>()->Value(), 0);
}

TEST_F(LobbyScreens, a_pause_tells_where_the_player_stands_and_asks_before_he_leaves) {
    // No must lead back to the pause with its task still open, and Yes must end it with true. The
    // message is read before Yes is tapped, since the answer closes the screen that shows it.
    const auto question = [this](const char* dungeon) {
        samples::StartRun(Player, dungeon, 1);
        const auto leaves = meta::PauseScreen.AskAsync(Player.Module(), {}, {});
        Pass(0.4f);
        EXPECT_EQ(Read("PauseScreen/Rooms/Label"), "1");
        Tap("PauseScreen/Exit");
        Pass(0.4f);
        Tap("ConfirmationScreen/No");
        Pass(0.4f);
        EXPECT_FALSE(leaves.IsDone());
        Tap("PauseScreen/Exit");
        Pass(0.4f);
        const std::string words = Read("ConfirmationScreen/Message");
        Tap("ConfirmationScreen/Yes");
        Pass(0.4f);
        EXPECT_TRUE(leaves.IsDone() && leaves.GetResult());
        return words;
    };
    const auto usual = testing::HasSubstr("defeat"), lesson = testing::HasSubstr("lessons");
    EXPECT_THAT(question("TutorialDungeon0"), lesson);
    EXPECT_THAT(question("Dungeon0.1"), usual);
    EXPECT_THAT(question("Dungeon0.2"), usual);
    // The words for Dungeon0.1 depend on this flag: the same call spoke of defeat above and has to
    // speak of lessons now, while Dungeon0.2 stays as it was.
    Player.Services->Get<meta::MetaSaveStorage>().Data().TutorialState.DungeonTutorialPassed = false;
    EXPECT_THAT(question("Dungeon0.1"), lesson);
    EXPECT_THAT(question("Dungeon0.2"), usual);
}

TEST_F(LobbyScreens, the_first_fight_in_the_tower_cannot_be_left) {
    auto& lessons = Player.Services->Get<meta::ITutorialService>();
    // The false has to come first: the flag is set for the same player and is not cleared again.
    // Exit is hidden before it and shown after, while Resume ends the pause with false both times.
    for (const bool knowsTower : {false, true}) {
        if (knowsTower) lessons.Set(meta::TutorialFlag::EndlessDungeonTutorialPassed);
        const auto leaves = meta::PauseScreen.AskAsync(Player.Module(), {}, meta::TurnsOfFight{.Made = 5, .Most = 20});
        Pass(0.4f);
        EXPECT_EQ(Read("PauseScreen/Turns/Label"), "5/20");
        EXPECT_EQ(Find("PauseScreen/Exit").IsActive(), knowsTower);
        Tap("PauseScreen/Resume");
        Pass(0.4f);
        EXPECT_TRUE(leaves.IsDone() && !leaves.GetResult());
    }
}

TEST_F(LobbyScreens, the_card_of_a_popup_is_bought_once_also_when_the_day_ends_behind_it) {
    const auto shop = samples::Tab("", meta::ShopScreen, meta::MetaScreenType::Shop).Open(Player);
    Pass(0.4f);
    // Taken before the day changes. The popup must sell this card at this price, although the
    // service already offers another one by the time Buy is tapped.
    const auto shown = Player.Services->Get<meta::IOfferMetaService>().GetOfferModel("DailyCard1");
    const int coins = Purse(CurrencyType::Soft);
    Tap("Daily/First/Sale/Price");
    Tap("Daily/First/Sale/Price");
    Pass(0.5f);
    Player.Time.Set(base::DateTime::From(2026, 5, 2, 23));
    Pass(1.5f);
    const auto next = Player.Services->Get<meta::IOfferMetaService>().GetOfferModel("DailyCard1");
    // Makes sure that the day has really turned; otherwise the rest would pass without having
    // tested it.
    EXPECT_NE(next.Card->CardType, shown.Card->CardType);
    auto& cards = Player.Services->Get<meta::IPlayerCardsService>();
    const auto card = cards.GetCardOrDefault(shown.Card->CardType);
    // Asked before the purchase, which may change both answers. The first copy of a card that the
    // player lacks unlocks it and is not counted: ten copies of a new card add 9 to the count, ten
    // of a known one add 10.
    const bool isNew = !card->IsInPlayerLibrary();
    const int before = card->CurrentCount();
    Tap("WareInfoScreen/Popup/Page/Sheet/Content/Buy");
    Tap("WareInfoScreen/Popup/Page/Sheet/Content/Buy");
    Pass(0.5f);
    EXPECT_EQ(card->CurrentCount(), before + shown.Card->Count - (isNew ? 1 : 0));
    EXPECT_EQ(Purse(CurrencyType::Soft), coins - shown.Cost.CostValue);
    shop->Dispose();
}

TEST_F(LobbyScreens, the_time_of_an_offer_begins_when_it_comes_by_itself) {
    samples::OfferCasket(Player);
    const auto& offer = Player.Services->Get<meta::IOfferMetaService>().GetTimedOffer("MiniSpecial");
    const auto shop = samples::Tab("", meta::ShopScreen, meta::MetaScreenType::Shop).Open(Player);
    Pass(0.4f);
    EXPECT_TRUE(Find("ShopScreen/Page/Wares/Content/Small/Casket").IsActive());
    EXPECT_FALSE(offer.Suggested());
    shop->Dispose();
    Pass(0.4f);

    const auto map = engine::Entry<meta::IWorldScreenPresenter>(*meta::WorldScreen.Build(Player.Module(), {}));
    Pass(0.4f);
    Forget(map->Focus({}), "the map");
    Tap("WorldScreen/Page/Offer");
    EXPECT_TRUE(Find("WorldScreen/Sale").IsActive());
    EXPECT_FALSE(offer.Suggested());
    // Up to here the player found the offer himself, in the shop and by a tap on the map, and its
    // time did not begin. This call lets the map bring it up unasked, and that does begin it.
    map->UpdateOfferViews();
    EXPECT_TRUE(offer.Suggested());
}

TEST_F(LobbyScreens, the_first_pack_of_the_list_leads_to_the_free_one_but_not_an_offer) {
    auto& offers = Player.Services->Get<meta::IOfferMetaService>();
    auto& buyer = Player.Services->Get<screens::OfferBuyer>();
    // Waits about 2 seconds at most for the reward and taps through it 20 times at most, so a
    // screen that does not come or go fails the test instead of hanging it. The promotion belongs
    // to the purchase, which is why the task has to be still open while that screen stands.
    const auto isPromotedAfter = [&](const base::Task<bool>& purchase) {
        const auto next = [this] { return Player.Ui().Root().Find("RewardScreen/Next"); };
        for (int i = 0; i < 20 && !next(); ++i) Pass(0.1f);
        for (int i = 0; i < 20 && next(); ++i) Tap("RewardScreen/Next"), Pass(0.5f);
        EXPECT_EQ(offers.PacksPurchasedCount(), 1);
        return !purchase.IsDone() && Player.Ui().Root().Find("CardPackPromotionScreen") != nullptr;
    };
    // This offer counts as the first pack bought, as the check inside shows, and yet no promotion
    // may follow it.
    EXPECT_FALSE(isPromotedAfter(buyer.BuyAtOnce(Player.Module(), offers.GetOfferModel("MiniSpecial"), {}, {})));

    // Back to no packs bought; otherwise the next purchase would be the second and the count of 1
    // that is checked above would not hold.
    Player.Services->Get<meta::MetaSaveStorage>().Data().OffersState.CardsPackOfferState = {};
    const auto purchase = buyer.Buy(Player.Module(), offers.GetOfferModel("PackFire"), {});
    Pass(0.5f);
    Tap("WareInfoScreen/Popup/Page/Sheet/Content/Buy");
    EXPECT_TRUE(isPromotedAfter(purchase));
}

TEST_F(LobbyScreens, the_tower_rests_until_its_time_is_over_or_what_is_left_of_it_is_paid_for) {
    const std::string popup = "EndlessDungeonUpdateRewardScreen/Popup/Page/Sheet/Content/";
    const int gems = Purse(CurrencyType::Hard);
    // Paying comes first and waiting second, while gems is read once before both. The second round
    // must find gems - 20 again, which shows that waiting costs nothing.
    for (const bool isPaid : {true, false}) {
        const auto now = Player.Time.Now();
        auto& state = Player.Services->Get<meta::MetaSaveStorage>().Data().EndlessRewardState;
        state.Timestamp = (now + base::TimeSpan::FromHours(8)).Ticks;
        const auto tower = meta::EndlessDungeonScreen.Open(Player.Module(), {});
        Pass(0.4f);
        EXPECT_TRUE(Find("EndlessDungeonScreen/Page/Reward/Rest").IsActive());
        const auto rest = meta::EndlessDungeonUpdateRewardScreen.AskAsync(Player.Module(), {},
                                                                          meta::CooldownPopupType::RewardNotAvailable);
        Pass(0.8f);
        // Of 480 minutes 241 are gone and 239 are left, which is the 03:59:00 read below. That
        // share of 40 gems is about 19.9, and 20 are taken.
        Player.Time.Set(now + base::TimeSpan::FromMinutes(241));
        Pass(0.1f);
        EXPECT_EQ(Read(popup + "Time/Label"), "03:59:00");
        EXPECT_THAT(Read(popup + "Answers/Main/Price"), testing::HasSubstr("40"));
        EXPECT_FALSE(rest.IsDone());
        if (isPaid) Tap(popup + "Answers/Main");
        else Player.Time.Set(now + base::TimeSpan::FromHours(8));
        Pass(0.5f);
        EXPECT_TRUE(rest.IsDone());
        EXPECT_EQ(Purse(CurrencyType::Hard), gems - 20);   // half of the time has passed since
        EXPECT_FALSE(Find("EndlessDungeonScreen/Page/Reward/Rest").IsActive());
        tower->Dispose();
        Pass(0.4f);
    }
}

TEST_F(LobbyScreens, who_goes_on_tapping_on_a_video_pays_nothing) {
    auto& answers = Player.Services->Get<platform::LocalAnswers>();
    answers.Ads = platform::LocalAnswers::Answer::Refusal;
    // Nothing is done with the result: the request is there so that the service exists and can
    // load a video during the second that follows.
    Player.Services->Get<meta::IAdvertisementService>();
    Pass(1);   // until a video is loaded
    const int gems = Purse(CurrencyType::Hard);
    const auto tapOften = [this](base::Ref<engine::IScreen> page, const std::string& button) {
        Pass(1.4f);
        ASSERT_TRUE(Find(button).IsActiveInHierarchy());
        // The spot is fixed before the first tap. All 20 taps, spread over 8 seconds, land there
        // whatever the screen puts under the finger meanwhile, be it a button with a price.
        const glm::vec2 finger = onscreen::PixelOf(Player, Find(button));
        for (int i = 0; i < 20; ++i) {
            Player.Pointer().Down(0, finger);
            Player.Pointer().Up(0, finger);
            Pass(0.4f);
        }
        page->Dispose();
        Pass(0.4f);
    };
    tapOften(meta::EnergyScreen.Open(Player.Module(), {}, false), "EnergyScreen/Ways/Ad/Body/Price");
    tapOften(meta::ResurrectionScreen.Open(Player.Module(), {}), "ResurrectionScreen/Ways/Watch");
    answers.Ads = platform::LocalAnswers::Answer::Success;   // while the next one is loaded, and when the last was seen
    tapOften(meta::EnergyScreen.Open(Player.Module(), {}, false), "EnergyScreen/Ways/Ad/Body/Price");
    EXPECT_EQ(Purse(CurrencyType::Hard), gems);
}

TEST_F(LobbyScreens, the_torches_that_a_dungeon_first_lacks_are_given_once) {
    Player.Services->Get<meta::ICurrencyService>().ChangeCurrencyValue(CurrencyType::Hard, 1000, "test");
    Player.Services->Get<meta::MetaSaveStorage>().Data().TutorialState.FirstEnergyShortageMessageShown = false;
    const auto& energy = Player.Services->Get<meta::IEnergyService>();
    // The flag is cleared once, before the loop: the first refill is the gift, and as that uses it
    // up, the second has to cost gems. The torches must grow in both rounds.
    for (const bool isGift : {true, false}) {
        const int gems = Purse(CurrencyType::Hard), torches = energy.Energy();
        const auto refill = meta::EnergyScreen.AskAsync(Player.Module(), {}, true);
        Pass(0.5f);
        Tap("EnergyScreen/Big/Price");
        Pass(0.5f);
        EXPECT_TRUE(refill.IsDone());
        EXPECT_GT(energy.Energy(), torches);
        EXPECT_EQ(Purse(CurrencyType::Hard) == gems, isGift);
    }
}

TEST_F(LobbyScreens, who_taps_twice_on_gems_buys_them_once) {
    Pass(1);   // until the store has told its prices
    const int gems = Purse(CurrencyType::Hard),
              pack = Player.Services->Get<meta::ICurrencyPackService>().Hard()[0]->Value();
    const auto offer = meta::HardOfferScreen.Open(Player.Module(), {}, gems + 1000);
    Pass(0.8f);
    // Found once, before the screen can change: four taps fall on this spot in about 0.6 seconds,
    // and together they may buy one pack.
    const glm::vec2 finger = onscreen::PixelOf(Player, Find("HardOfferScreen/First/Price"));
    for (int i = 0; i < 4; ++i) {
        Player.Pointer().Down(0, finger);
        Player.Pointer().Up(0, finger);
        Pass(0.15f);
    }
    // Leaves time for a second purchase to arrive, had one been started; a check made at once
    // could miss it.
    Pass(2);
    EXPECT_EQ(Purse(CurrencyType::Hard), gems + pack);
    offer->Dispose();
}

TEST_F(LobbyScreens, the_tabs_are_asked_for_and_tell_of_news) {
    const auto bar = engine::Entry<meta::IMetaNavigationScreenPresenter>(
        *meta::MetaNavigationScreen.Build(Player.Module(), {}, meta::MetaScreenType::World));
    Pass(0.4f);
    Tap("Tabs/Hero");
    EXPECT_EQ(Player.Lobby.Tab, meta::MetaScreenType::World);   // popups come first
    bar->EnableInput();
    Tap("Tabs/Hero");
    EXPECT_EQ(Player.Lobby.Tab, meta::MetaScreenType::Hero);

    auto& cards = Player.Services->Get<meta::IPlayerCardsService>();
    Player.Services->Get<meta::IDeckMetaService>().CheckCard();
    // All cards count as seen first. With the dot dark, its lighting up can come only from the
    // Bomb that is added below.
    for (const auto& card : cards.AvailableCards()) card->SetIsNew(false);
    Pass(0.02f);
    EXPECT_FALSE(Find("Tabs/Deck/Dot").IsActive());
    cards.AddCard(battle::CardType::Bomb, 1, meta::CardObtaining::Battle);
    Pass(0.02f);
    EXPECT_TRUE(Find("Tabs/Deck/Dot").IsActive());
}

TEST_F(LobbyScreens, the_map_goes_on_to_the_next_world_and_answers_again_whatever_fails_on_the_way) {
    const auto title = [this] {
        const auto* map = Player.Ui().Root().GetInChildren<screens::WorldMap>();   // the one that is seen
        return map->WorldName->Owner().Get<platform::Text>()->GetText();
    };
    const auto popup = [this] { return Player.Ui().Root().GetInChildren<screens::DungeonInfoScreen>(); };
    auto& universe = Player.Services->Get<meta::IUniverseService>();
    const auto& world = universe.GetDungeon("Dungeon0.1")->World();
    for (const auto& dungeon : world.Dungeons()) universe.MarkDungeonPass(*dungeon);
    const auto& texts = Player.Services->Get<platform::Localization>();
    const std::string valley = texts.Text(world.Def().Name), mines = texts.Text(world.Next()->Def().Name);
    const auto tab = engine::Entry<meta::IWorldScreenPresenter>(*meta::WorldScreen.Build(Player.Module(), {}));
    Pass(0.4f);

    // The story throws in the middle of the way. The move to the next world must finish all the
    // same, and the tap on Play made meanwhile must be ignored: popup() is still empty more than
    // two seconds later.
    const auto coming = tab->Focus(meta::PassedDungeon{
        world.Dungeons().back(), []() -> base::Task<> { throw std::runtime_error("the story has no words"); }});
    EXPECT_EQ(title(), valley);
    Tap("WorldScreen/Play");
    Pass(2);
    EXPECT_TRUE(coming.IsDone());
    EXPECT_EQ(title(), mines);
    EXPECT_EQ(popup(), nullptr);

    Tap("WorldScreen/Play");
    Pass(0.4f);
    ASSERT_NE(popup(), nullptr);
    EXPECT_FALSE(Player.Lobby.Interactable);
    // The popup is taken away from outside, through its flow, and not by a button of its own. The
    // lobby has to become interactable again in this case too.
    for (const auto& flow : Player.Module().Precedents()) {
        if (dynamic_cast<screens::DungeonInfoScreenPresenter*>(flow.Get())) flow->Dispose();
    }
    Pass(0.4f);
    EXPECT_TRUE(Player.Lobby.Interactable);
    Tap("WorldScreen/Prev");
    Pass(1);
    EXPECT_EQ(title(), valley);
}

TEST_F(LobbyScreens, the_map_answers_while_it_is_bound) {
    const auto tab = engine::Entry<meta::IWorldScreenPresenter>(*meta::WorldScreen.Build(Player.Module(), {}));
    Pass(0.4f);
    Forget(tab->Focus({}), "the map");
    auto& map = dynamic_cast<screens::WorldScreenPresenter&>(*tab);
    const auto answers = [this] {
        Tap("WorldScreen/Play");
        Pass(0.4f);
        return Player.Ui().Root().GetInChildren<screens::DungeonInfoScreen>() != nullptr;
    };
    // Unbind is tried first because a popup opened by answers() stays, and would make the next
    // question true by itself.
    map.Unbind();
    EXPECT_FALSE(answers());
    map.Bind();
    EXPECT_TRUE(answers());

    auto& play = *Find("WorldScreen/Play").Get<platform::Canvas>();
    play.SetOrder(82);
    map.HideHint(play);
    EXPECT_FALSE(play.HasOwnOrder());
    // Done without any Pass: for this dungeon there is nothing that one would have to wait for.
    EXPECT_TRUE(map.ShowDungeonComics("Dungeon0.2").IsDone());
}

TEST_F(LobbyScreens, the_map_opens_no_dungeon_before_its_turn) {
    const auto tab = engine::Entry<meta::IWorldScreenPresenter>(*meta::WorldScreen.Build(Player.Module(), {}));
    Pass(0.4f);
    Forget(tab->Focus({}), "the map");
    const auto opens = [this](std::size_t dungeon) {
        const auto* map = Player.Ui().Root().GetInChildren<screens::WorldMap>();
        onscreen::Tap(Player, map->Controllers[dungeon]->Button->Owner());
        Pass(0.5f);
        return Player.Ui().Root().GetInChildren<screens::DungeonInfoScreen>() != nullptr;
    };
    // Counted from 0: with two passed, index 2 is the third dungeon and the next in turn, while 3
    // is one too far. The closed one is tried first, as a popup that is already open would answer
    // for both.
    EXPECT_FALSE(opens(3));
    EXPECT_TRUE(opens(2));   // he has passed two
}

TEST_F(LobbyScreens, the_map_takes_up_a_language_that_is_chosen_above_it) {
    const auto tab = engine::Entry<meta::IWorldScreenPresenter>(*meta::WorldScreen.Build(Player.Module(), {}));
    Pass(0.4f);
    // No time passes after this line: the labels that are already built have to change at once,
    // not when the map is opened again.
    Player.Services->Get<platform::Localization>().SetLanguage("Russian");
    const auto* map = Player.Ui().Root().GetInChildren<screens::WorldMap>();
    EXPECT_THAT(map->Controllers[3]->Label->GetText(), testing::HasSubstr("Босс"));
}

/// Some floors have no fight, and only won fights are counted.
TEST_F(LobbyScreens, a_passed_dungeon_lacks_no_floor) {
    auto& universe = Player.Services->Get<meta::IUniverseService>();
    const base::Ref dungeon(universe.GetDungeon("Dungeon0.4"));
    // Marks the dungeon as passed without a fight being won here, so the popup cannot rely on won
    // fights to reach 5/5.
    universe.MarkDungeonPass(*dungeon);
    meta::DungeonInfoScreen.Open(Player.Module(), {}, dungeon, false);
    Pass(0.4f);
    EXPECT_THAT(Read("DungeonInfoScreen/Popup/Page/Sheet/Content/Stats/Floors/Label"), testing::HasSubstr("5/5"));
}

TEST_F(LobbyScreens, a_skill_tells_what_it_does_once_for_two_taps) {
    // Counts the popups, since a search for the first one could not tell a single popup from two
    // lying on each other.
    const auto popups = [&] {
        std::vector<screens::HeroSkillInfoPopupScreen*> found;
        Player.Ui().Root().CollectInChildren(found);
        return found.size();
    };
    const auto tab = samples::Tab("", meta::HeroScreen, meta::MetaScreenType::Hero).Open(Player);
    Pass(0.4f);
    Tap("Skills/First");
    Tap("Skills/First");
    Pass(0.4f);
    EXPECT_EQ(popups(), 1u);
    Tap("HeroSkillInfoPopupScreen/Veil");
    Pass(0.4f);
    EXPECT_EQ(popups(), 0u);
    // Opened again so that there is a popup to be taken along when the page itself is disposed of.
    Tap("Skills/Second");
    Pass(0.4f);
    EXPECT_EQ(popups(), 1u);
    tab->Dispose();   // the lobby is left
    Pass(0.4f);
    EXPECT_EQ(popups(), 0u);
}

TEST_F(LobbyScreens, the_heros_stage_follows_one_page_at_a_time) {
    const auto tab = samples::Tab("", meta::HeroScreen, meta::MetaScreenType::Hero).Open(Player);
    Pass(0.4f);
    auto& stages = Player.Services->Get<screens::HeroStageRenderService>();
    auto& hall = Find("HeroScreen/Stage");
    auto& scene = *hall.Get<platform::Scenery>();
    // The throw is the proof that the page holds the one session there may be. The same check
    // after the editor has closed shows that the page took it back.
    EXPECT_THROW(stages.StartRender(scene), screens::HeroRenderSessionMultipleRequest);
    Tap("HeroScreen/Page/Edit");   // the editor takes it over, and gives it back
    Pass(0.4f);
    Tap("HeroEditScreen/Page/Close");
    Pass(0.4f);
    EXPECT_THROW(stages.StartRender(scene), screens::HeroRenderSessionMultipleRequest);

    // The page has to let go first, or StartRender would throw as it did above.
    hall.Get<screens::HeroStage>()->Unbind();
    const auto session = stages.StartRender(scene, &Player.Services->Get<meta::IHeroService>().GetSkin("MageFlask"));
    // Draws off screen, so no window is needed. The texture of the stage is measured after Draw
    // and has to match the 180 by 390 of this device.
    platform::GraphicsDevice device({.Size = {180, 390}, .Offscreen = true});
    platform::SceneRenderer renderer(device);
    renderer.UseQuality(platform::kPlainQuality);
    platform::ModelStore models(Content.Paths());
    app::Display display(device, renderer, models, Player);
    display.Draw();
    EXPECT_EQ(session->Texture().Size(), device.Size());
    tab->Dispose();   // gives back what it has on the graphics card
    Pass(0.4f);
}

TEST_F(LobbyScreens, a_hero_is_bought_before_his_skin_and_two_quick_taps_buy_one_thing) {
    const auto& heroes = Player.Services->Get<meta::IHeroService>();
    const auto priceOf = [](const auto& rows, const char* id) {
        return std::ranges::find(rows, id, [](const auto& row) { return row.Id; })->CostValue;
    };
    const int hero = priceOf(Table<meta::HeroDef>(), "Mage"), skin = priceOf(Table<meta::SkinDef>(), "MageFlask");
    // Both prices are added together, and gems is read after that, so each purchase below can be
    // checked as a subtraction from gems.
    Player.Services->Get<meta::ICurrencyService>().ChangeCurrencyValue(CurrencyType::Hard, hero + skin, "test");
    const int gems = Purse(CurrencyType::Hard);
    meta::HeroEditScreen.Open(Player.Module(), {});
    Pass(0.4f);
    const auto price = [this] { return Find("Main/Price").Get<platform::Text>()->GetText(); };
    Tap("Heroes/Third");
    Tap("Skins/Third");
    EXPECT_THAT(price(), testing::HasSubstr(std::to_string(skin)));
    // The first tap buys nothing and leads back to the first skin and the price of the hero. The
    // second follows at once and must not buy him unseen, so the purse stays as it was.
    for (int i = 0; i < 2; ++i) Tap("Page/Main");   // nobody is there to wear it
    EXPECT_TRUE(Find("Skins/First/Selection").IsActive());
    EXPECT_THAT(price(), testing::HasSubstr(std::to_string(hero)));
    EXPECT_EQ(Purse(CurrencyType::Hard), gems);
    Pass(1.6f);
    Tap("Page/Main");
    Tap("Skins/Third");
    // Taps are held back for a while after a purchase: these come about 0 and 0.5 seconds after it
    // and buy no skin. With the 0.2 seconds below about 1.2 have passed, and the next tap does buy
    // it.
    for (int i = 0; i < 2; ++i) {
        Tap("Page/Main");
        Pass(0.5f);
    }
    EXPECT_EQ(Purse(CurrencyType::Hard), gems - hero);
    EXPECT_EQ(Player.Services->Get<platform::Audio>().CountPlaying("event:/UI/fortune"), 1);
    // Buying the hero also chooses him, and he wears his first skin.
    EXPECT_EQ(heroes.CurrentHeroId(), "Mage");
    EXPECT_EQ(heroes.CurrentHero().CurrentSkin().Id(), "Mage");

    Pass(0.2f);
    EXPECT_THAT(price(), testing::HasSubstr(std::to_string(skin)));
    Tap("Page/Main");
    EXPECT_EQ(Purse(CurrencyType::Hard), gems - hero - skin);
    EXPECT_EQ(heroes.CurrentHero().CurrentSkin().Id(), "MageFlask");
    Pass(0.7f);

    Tap("Skins/First");   // what he has is worn at once
    EXPECT_EQ(heroes.CurrentHero().CurrentSkin().Id(), "Mage");
    Tap("Heroes/First");   // a look does not choose
    EXPECT_EQ(heroes.CurrentHeroId(), "Mage");
    // For a hero that the player owns, the same button chooses instead of buying.
    Tap("Page/Main");
    EXPECT_EQ(heroes.CurrentHeroId(), "Knight");
    Tap("Heroes/Third");
    Tap("Skins/Third");   // but his clothes do
    EXPECT_EQ(heroes.CurrentHeroId(), "Mage");
}

TEST_F(LobbyScreens, who_lacks_the_coins_for_a_skin_finds_the_way_to_the_shop) {
    Player.Services->Get<meta::ICurrencyService>().ChangeCurrencyValue(CurrencyType::Soft, -12000, "test");   // 480
    const auto editor = meta::HeroEditScreen.AskAsync(Player.Module(), {});
    Pass(0.4f);
    Tap("Skins/Second");
    Tap("Page/Main");
    Pass(0.4f);
    Tap("LackOfCurrencyScreen/Main");
    Pass(0.4f);
    // The editor closes by itself on the way to the shop, and the coins that are left stay
    // untouched.
    EXPECT_TRUE(editor.IsDone());
    EXPECT_EQ(Player.Lobby.Tab, meta::MetaScreenType::Shop);
    EXPECT_EQ(Purse(CurrencyType::Soft), 480);
}

TEST(Lobby, congratulates_who_passes_the_last_dungeon_of_all_for_the_first_time) {
    const TestContent content;
    // One case shows the screen, and each of the others changes one condition: the last dungeon
    // passed once more, and the one before the last passed for the first time.
    const struct {
        int FromEnd;
        bool IsFirstPass, IsEnd;
    } cases[] = {{1, true, true}, {1, false, false}, {2, true, false}};
    for (const auto& [fromEnd, isFirstPass, isEnd] : cases) {
        samples::SamplePlayer player(content);
        const auto& dungeons = player.Services->Get<meta::IUniverseService>().Dungeons();
        // One step back from end() is the last dungeon and two steps the one before it, so FromEnd
        // has to be at least 1.
        meta::MetaGameplay::Start(player.Module(), meta::DungeonResult{isFirstPass, *(dungeons.end() - fromEnd)});
        onscreen::Pass(player, 2);
        EXPECT_EQ(player.Ui().Root().Find("CompleteScreen") != nullptr, isEnd);
    }
}

}   // namespace
