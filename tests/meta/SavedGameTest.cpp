/*
 * Follows the saved game through a first start, through play, through the move from old versions
 * and through damage. Keep puts a text and its version into the preferences, and the storage loads
 * them when it is first asked for, so Keep has to come before the first look at the player or at a
 * service that needs him. The checks then read the state, the services above it or the text that
 * was written back. A change is written a frame later, or at once through PendingSaves.
 */
#include "SavedGame.h"
#include "base/log/EngineLog.h"
#include "meta/cards/Collection.h"
#include "meta/heroes/Heroes.h"
#include "meta/player/Player.h"
#include "meta/shop/Offers.h"
#include "meta/worlds/Worlds.h"
#include "rules/CardType.h"

using namespace meta;

namespace {

/// What a player of old days has: coins, cards, and a way into the first world.
std::string OldText() {
    // Several things lie here where old versions kept them: one UniqueOfferState in place of a
    // list, and the count of resurrections inside the dungeon in progress. The test of old
    // versions checks where they end up, so a change of these values has to be made there too.
    // Card type 7, for one, comes back as Stun.
    return R"({"CurrencyState": {"Currencies": [{"CurrencyType": 1, "Value": 7}, {"CurrencyType": 0, "Value": 90}]},
        "DecksState": {"CardStates": [{"Type": 7, "CardAll": 4, "CardSpend": 2, "Level": 2, "Obtaining": 3}]},
        "TutorialState": {"FinishMessageShown": true, "EndlessDungeonBattleMessageShown": true},
        "UniverseState": {"States": [{"Id": "World1", "DungeonStates": [{"Id": "Dungeon0.1", "Pass": true},
            {"Id": "Dungeon0.2", "Pass": true}, {"Id": "Dungeon0.3", "Pass": true}]}],
            "CurrentInProgress": {"Id": "Dungeon0.4", "Resurrected": true, "ResurrectionCount": 1}},
        "OffersState": {"UniqueOfferState": {"OfferId": "UniqueCard", "ResetCardRewardTime": 5,
            "CurrentReward": {"$type": "Varnhold.Gameplay.CardReward, Varnhold", "CardType": 7, "Count": 1}}}})";
}

}   // namespace

TEST(SavedGame, begins_as_the_tables_say_and_is_written_with_the_first_change) {
    const TestContent content;
    SavedGame game(content);
    const MetaState& player = game.Player();
    EXPECT_EQ(player.DecksState.Decks.front().Name, game.Get<platform::Localization>().Text("KEY_DECK_DEFAULT_NAME"));
    EXPECT_EQ(player.DecksState.Decks.front().Cards, std::vector(10, CardType::BasicAttack));
    EXPECT_EQ(player.CurrencyState.Currencies.front().CurrencyType, CurrencyType::Hard);
    EXPECT_EQ(player.HeroesState.Heroes.front().Skins, std::vector<std::string>{"Knight"});
    const Json text = ToJson(player);
    EXPECT_EQ(text["UniqueOfferState"], Json());
    EXPECT_EQ(text["SoundStates"]["States"].size(), 2u);

    auto& preferences = game.Get<platform::Preferences>();
    // Loading and reading a new player writes nothing yet. The key appears with the first change,
    // here the nickname.
    EXPECT_FALSE(preferences.Has(SavedGame::kKey));
    game.Get<IUserService>().SetNickname("Wick");
    // No frame runs in this test, so the save that the nickname asked for has to be written by
    // hand.
    game.Get<engine::PendingSaves>().WriteNow();
    EXPECT_EQ(preferences.GetInt(SavedGame::kKey + "###SaveVersio\tn###"), 13);
}

TEST(SavedGame, knows_a_frame_later_whatever_the_player_did) {
    const TestContent content;
    SavedGame game(content);
    scripted::RemoteConfiguration remote;
    // SavedGame lends no remote configuration of its own, so this one is lent before the services
    // below are asked for.
    game.Services->Borrow<scripted::RemoteConfiguration, platform::IRemoteConfiguration>(remote);
    game.Player().UpdateState.WasUpdate = true;
    game.Get<ISessionService>();
    auto& cards = game.Get<IPlayerCardsService>();
    auto& decks = game.Get<IDeckMetaService>();
    auto& heroes = game.Get<IHeroService>();
    auto& user = game.Get<IUserService>();
    auto& settings = game.Get<ISettingService>();
    auto& screens = game.Get<IScreenInfoService>();
    const std::string deck = decks.CurrentDeck().Name;
    // Must be a hero whom a new player does not own yet, or getting him would change nothing and
    // the check below would fail.
    const Ref<OwnedHero> hero = heroes.Heroes()[1];

    // The order matters, since many deeds need an earlier one. The card is won before it is looked
    // at and put into the deck. A new deck gets the name of the current one with " 1" behind it,
    // is renamed to "Fire" and taken, and then the first deck can be given up. The hero likewise
    // comes before his skin.
    const std::pair<const char*, std::function<void()>> deeds[] = {
        {"won a card", [&] { cards.AddCard(CardType::FireBall, 1, CardObtaining::Battle); }},
        {"looked at it", [&] { cards.GetCardOrDefault(CardType::FireBall)->SetIsNew(false); }},
        {"looked at the deck", [&] { decks.CheckCard(); }},
        {"put it into the deck", [&] { decks.SetCurrentDeckCards({CardType::FireBall}); }},
        {"began a deck", [&] { decks.AddDeck(); }},
        {"named it", [&] { decks.TryChangeDeckName(deck + " 1", "Fire"); }},
        {"took it", [&] { decks.TryChangeDeck("Fire"); }},
        {"gave up the other", [&] { decks.TryRemoveDeck(deck); }},
        {"got a hero", [&] { heroes.AddHero(*hero); }},
        {"went with him", [&] { heroes.ChooseHero(*hero); }},
        {"got a skin", [&] { heroes.AddSkin(*hero->Skins().back()); }},
        {"put it on", [&] { heroes.ChooseSkin(*hero->Skins().back()); }},
        {"learnt", [&] { game.Get<IExperienceLevelService>().ExperienceUp(1); }},
        {"read what is new", [&] { game.Get<IUpdateHandleService>().OnUpdateShow(); }},
        {"took a name", [&] { user.SetNickname("Wick"); }},
        {"rose in the leaderboard", [&] { user.AddRating(5); }},
        {"has his place there", [&] { user.SetCloudDocumentId("17"); }},
        {"let cards ask first", [&] { settings.SetUseConforms(!settings.UseConforms()); }},
        {"let the hero fight alone", [&] { settings.SetAutoPlay(!settings.AutoPlay()); }},
        {"agreed to the policy", [&] { game.Get<IPolicyService>().ApplyPolicy(); }},
        {"opened the battles", [&] { screens.ScreenOpened(ScreenType::BattleScreen); }},
        {"opened the decks", [&] { screens.ScreenOpened(ScreenType::CardDeckScreen); }}};
    for (const auto& [what, deed] : deeds) {
        const Json before = ToJson(game.Player());
        deed();
        // Without this check a deed that did nothing would pass, as there would be nothing to
        // save.
        EXPECT_NE(ToJson(game.Player()), before) << what;
        // Runs one frame and compares the written text with the state. An empty list of
        // differences means that the service asked for the save itself.
        EXPECT_EQ(game.Unsaved(), Json::array()) << what;
    }
}

TEST(SavedGame, of_every_old_version_goes_on) {
    // Each version gets a fresh content and game, so that nothing moved over in one round helps
    // the next. The same text is used for all of them, and the version decides which steps it goes
    // through.
    for (int version = 0; version <= 12; ++version) {
        SCOPED_TRACE(version);
        const TestContent content;
        SavedGame game(content);
        game.Keep(OldText(), version);
        const MetaState& player = game.Player();
        // Whatever version the text had, it counts as the current one once it is loaded.
        EXPECT_EQ(game.Get<MetaSaveStorage>().SaveCurrentVersion(), 13);
        EXPECT_EQ(player.CurrencyState.Currencies.back().Value, 90);
        EXPECT_EQ(player.DecksState.CardStates.front().CardAll, 4);
        EXPECT_TRUE(game.Get<IUniverseService>().IsDungeonPassed("Dungeon0.3"));
        EXPECT_EQ(game.Get<IHeroService>().CurrentHero().Id(), "Knight");
        // A dungeon in progress is dropped from saves up to version 4 and goes on from version 5.
        EXPECT_EQ(bool(player.UniverseState.CurrentInProgress), version > 4);

        // The old text has no list of watched comics, so the move to a newer version has to fill
        // it in, or the player would be shown them again.
        if (version <= 2) {
            EXPECT_EQ(
                player.ComicsState.WatchedComicsIds,
                (std::vector<std::string>{"Intro", "SkeletonsRevival", "KillingTheKing", "RedBook", "KingOfUndead"}));
        }
        // The dungeon itself is dropped here, yet the resurrection counted inside it is kept in a
        // state of its own.
        if (version == 4) EXPECT_EQ(player.ResurrectionState.ResurrectionCount, 1);
        if (version <= 7) EXPECT_TRUE(player.TutorialState.EndlessDungeonTutorialPassed);
        // The dialog follows from the passed Dungeon0.3, and the single unique offer becomes the
        // first of a list with its reward unchanged.
        if (version <= 9) {
            EXPECT_EQ(player.DialogState.WatchedDialogIds, std::vector<std::string>{"After0.3"});
            EXPECT_EQ(player.OffersState.UniqueOfferStates.front().CurrentReward->CardType, CardType::Stun);
        }
        // Drawn from the one card in the old collection, which is noted by its name and no longer
        // by its number.
        if (version <= 11)
            EXPECT_EQ(player.AnalyticsTempState.CardAnalyticsState.AcquiredCards, std::vector<std::string>{"Stun"});
    }
}

TEST(SavedGame, loses_only_what_is_damaged) {
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    const TestContent content;
    SavedGame game(content);
    // Damage of three depths: a whole part with text where a list belongs, one status of an
    // unknown type within a list, and sound values beside them. The first falls back to what a new
    // player has, the second is left out of its list, and the rest is kept.
    game.Keep(R"({"CurrencyState": {"Currencies": "many"}, "ExperienceState": {"Level": 9},
        "UniverseState": {"States": [{"Id": "World1", "DungeonStates": [{"Id": "Dungeon0.1", "Pass": true}]}],
            "CurrentInProgress": {"Id": "Dungeon0.2", "CurrentHealth": 12, "Statuses": [{"$type": "Gone, Varnhold"},
                {"$type": "Varnhold.Battle.FlyStatus, Varnhold"}]}}})",
              13);
    const MetaState& player = game.Player();
    EXPECT_EQ(player.ExperienceState.Level, 9);
    EXPECT_EQ(player.CurrencyState.Currencies.size(), 2u);   // those of a new player
    EXPECT_TRUE(player.UniverseState.States.front().DungeonStates.front().Pass);
    EXPECT_EQ(player.UniverseState.CurrentInProgress->CurrentHealth, 12);
    EXPECT_EQ(player.UniverseState.CurrentInProgress->Statuses.size(), 1u);
    // Besides mending the state, loading leaves an entry of its own for the damaged save.
    EXPECT_TRUE(game.Get<platform::Preferences>().Has(SavedGame::kKey + "###Damaged1###"));
    EngineLog::SetOutput({});
}

TEST(SavedGame, of_a_newer_version_keeps_what_only_that_one_knows) {
    const TestContent content;
    SavedGame game(content);
    // Version 14 is newer than the current 13. One unknown member stands at the top and one within
    // a known part, because both places have to be carried through.
    game.Keep(R"({"Pets": [1], "UserState": {"Nickname": "Wick", "Hat": "red"}})", 14);
    // Some change is needed, so that the text is written anew from the state and does not just lie
    // there as it was kept.
    game.Get<IUserService>().AddRating(5);
    game.Get<engine::PendingSaves>().WriteNow();
    const Json text = Json::parse(game.Get<platform::Preferences>().GetText(SavedGame::kKey));
    EXPECT_EQ(text["Pets"][0], 1);
    EXPECT_EQ(text["UserState"]["Hat"], "red");
    EXPECT_EQ(text["UserState"]["Rating"], 5);
}

TEST(SavedGame, goes_on_without_a_hero_skin_world_or_card_that_an_update_took_away) {
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    const TestContent content;
    SavedGame game(content);
    // The Bard and the Moon are gone altogether, while the Mage is still there and lacks just his
    // skin. So the first two are passed over, and the Mage falls back to the skin that bears his
    // own name.
    game.Keep(R"({"UniverseState": {"States": [{"Id": "Moon", "DungeonStates": [{"Id": "Crater", "Pass": true}]}]},
        "HeroesState": {"CurrentHeroId": "Bard", "Heroes": [{"Id": "Bard", "CurrentSkin": "Lute", "Skins": ["Lute"]},
            {"Id": "Mage", "CurrentSkin": "Cloud", "Skins": ["Cloud"]}]},
        "OffersState": {"UniqueOfferStates": [{"OfferId": "DailyCard1", "TargetTime": 639132984000000000,
            "CurrentReward": {"$type": "Varnhold.Gameplay.CardReward, Varnhold", "CardType": 13, "Count": 1}}]}})",
              13);
    auto& heroes = game.Get<IHeroService>();
    EXPECT_EQ(heroes.CurrentHeroId(), "Knight");
    EXPECT_EQ(heroes.GetHero("Mage").CurrentSkin().Id(), "Mage");
    EXPECT_EQ(game.Get<IUniverseService>().LastOpenWorld().Def().Id, "World1");
    EXPECT_NE(static_cast<int>(game.Get<IOfferMetaService>().GetOfferModel("DailyCard1").Card->CardType), 13);
    // The services pass over what they do not know, but the state still holds it and it will be
    // written again.
    EXPECT_EQ(game.Player().HeroesState.Heroes.front().Id, "Bard");   // in case he comes back
    EXPECT_EQ(game.Player().UniverseState.States.front().DungeonStates.front().Id, "Crater");
    EngineLog::SetOutput({});
}
