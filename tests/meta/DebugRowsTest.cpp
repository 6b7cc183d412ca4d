/*
 * Presses the rows of the developers' menu and checks what they do to the game. Workshop is a
 * saved game with the diagnostics and debug rows added. Its tests find a row by title, read or
 * write its text, and then look at the services, the saved state or the device. Many buttons work
 * with what another row holds, so the value has to be written before the button is pressed.
 */
#include "SavedGame.h"
#include "base/log/EngineLog.h"
#include "engine/diagnostics/Register.h"
#include "meta/DebugService.h"
#include "meta/IDebugParts.h"
#include "meta/cards/Collection.h"
#include "meta/debug/DebugUserService.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/shop/DailyReward.h"
#include "meta/worlds/Worlds.h"
#include "rules/CardType.h"
#include "samples/SampleLobby.h"

using namespace meta;

namespace {

/// The game with the developers' rows, as their menu holds them.
struct Workshop : SavedGame {
    // The device, lobby and ads are lent first, so that the services made by the later steps find
    // them. Start comes last, when all the rows have been added.
    explicit Workshop(const TestContent& content) : SavedGame(content) {
        Device.Folder = Folder.Path();
        Services->Borrow<scripted::Device, platform::IDevice>(Device);
        Services->Borrow<samples::Lobby, IMetaGameplay>(Lobby);
        Services->Borrow<scripted::Ads, platform::IAds>(Ads);
        engine::AddDiagnostics(*this);
        AddDebug(*this);
        Start();
    }
    // Titles are not unique, so a category narrows the search, and without one the first match
    // wins. The option is returned as a copy that can be kept and used again. A missing row
    // throws, which also lets a test show that a row is gone.
    engine::DebugOption Row(std::string_view title, std::string_view category = "") {
        for (const auto& group : Get<engine::DebugOptions>().Groups())
            for (const auto& option : group->Options)
                if (option.Title == title && (category.empty() || option.Category == category)) return option;
        throw std::runtime_error("There is no row " + std::string(title));
    }
    // A button has no value of its own, so writing an empty text is enough to trigger it.
    void Press(std::string_view title) { Row(title).Write(""); }

    TemporaryFolder Folder;
    scripted::Device Device;
    samples::Lobby Lobby;
    scripted::Ads Ads;
};

struct DebugRows : testing::Test {
    const TestContent Content;
    Workshop Game{Content};
    MetaState& Player() { return Game.Player(); }
    DebugValues& Values() { return Game.Get<DebugService>().Values; }
};

}   // namespace

TEST_F(DebugRows, give_what_their_titles_say) {
    auto& purse = Game.Get<ICurrencyService>();
    auto& user = Game.Get<IUserService>();
    const int hard = purse.Hard().Value(), energy = Game.Get<IEnergyService>().Energy();
    std::vector<CurrencyType> order;
    // The subscription is kept in a variable so that it lasts through the presses below.
    const auto heard = purse.EventCurrencyChanged().Subscribe(
        [&](const CurrencyChangeParams& change) { order.push_back(change.CurrencyType); });
    for (const char* title : {"Add X Hard", "Add 999999 Soft and Hard", "Add X Energy", "Add X Rating"})
        Game.Press(title);
    EXPECT_EQ(purse.Hard().Value(), hard + 1000 + 999'999);
    // The first button gives Hard alone. The second reports Hard before Soft although its title
    // names Soft first.
    EXPECT_EQ(order, (std::vector{CurrencyType::Hard, CurrencyType::Hard, CurrencyType::Soft}));
    EXPECT_EQ(Game.Get<IEnergyService>().Energy(), energy + 5);
    EXPECT_EQ(user.Rating().Value(), 100);

    auto& cards = Game.Get<IPlayerCardsService>();
    EXPECT_FALSE(cards.HasCard(CardType::Kick));
    const auto type = Game.Row("Type", "Get Card");
    EXPECT_EQ(type.Read(), "BasicAttack");
    // The choices must offer the card by name, since the row is written with that same text.
    EXPECT_NE(std::ranges::find(type.Choices, "Kick"), type.Choices.end());
    type.Write("Kick");
    Game.Press("Get");
    EXPECT_TRUE(cards.HasCard(CardType::Kick));
    Game.Press("Get All Card");
    EXPECT_TRUE(cards.UnAvailableCards().empty());

    const auto dungeon = Game.Row("DungeonId", "World Progress");
    EXPECT_EQ(dungeon.Read(), "Dungeon0.1");
    dungeon.Write("Dungeon0.3");
    Game.Press("Pass Dungeon");
    EXPECT_TRUE(Game.Get<IUniverseService>().IsDungeonPassed("Dungeon0.2"));
    // The row passes the dungeons before the chosen one and leaves the chosen one to be played.
    EXPECT_FALSE(Game.Get<IUniverseService>().IsDungeonPassed("Dungeon0.3"));
}

TEST_F(DebugRows, of_god_mode_follow_each_other) {
    const auto god = Game.Row("GodMode");
    // One cheat is enough to set the GodMode value, but the row itself reads true only when the
    // hero cannot die either.
    Game.Row("FreeCard").Write("true");
    EXPECT_TRUE(Values().GodMode.Value());
    EXPECT_EQ(god.Read(), "false");   // the hero can still die
    god.Write("true");
    EXPECT_TRUE(Values().SuperDamageCard.Value() && Values().Immortality.Value());
    // The row stays true without the extra damage, so it does not wait for every cheat to be on.
    Game.Row("SuperDamageCard").Write("false");
    EXPECT_EQ(god.Read(), "true");
    god.Write("false");
    EXPECT_FALSE(Values().GodMode.Value());
    EXPECT_THROW(god.Write("perhaps"), std::invalid_argument);
}

TEST_F(DebugRows, skip_the_tutorials_and_save_before_the_game_ends) {
    Game.Get<IUniverseService>();   // makes the worlds
    std::vector<std::string> errors;
    const auto listening = EngineLog::Listen([&](const auto& line) {
        if (line.Level == LogLevel::Error) errors.push_back(line.Message);
    });
    // The state is emptied behind the back of the service, so the skip finds a world without
    // dungeons. It has to log one error and carry on.
    Player().UniverseState.GetOrCreate("World1").DungeonStates.clear();   // as a new world begins
    Game.Press("Skip battle tutorial");
    EXPECT_FALSE(Player().TutorialState.DeckTutorialPassed);
    EXPECT_EQ(errors, std::vector<std::string>{"The world World1 has no dungeons yet"});

    // Two dungeons are needed to show that the skip passes the first and leaves the second.
    Player().UniverseState.GetOrCreate("World1").DungeonStates = {{.Id = "Dungeon0.1"}, {.Id = "Dungeon0.2"}};
    Game.Press("Skip Tutorial");
    // The game must not quit at the press itself. A few frames have to run first.
    EXPECT_FALSE(Game.Device.HasQuit);
    for (int i = 0; i < 3; ++i) Game.Frames.RunFrame(0.02f);
    EXPECT_TRUE(Game.Device.HasQuit);
    // The save is read from the preferences and not from the live state, which proves that it was
    // written before the game quit.
    const auto saved = ReadJson<MetaState>(Game.Get<platform::Preferences>().GetText(SavedGame::kKey), "the save");
    EXPECT_TRUE(saved.TutorialState.DeckTutorialPassed && saved.TutorialState.FinishMessageShown);
    // Only the dungeons of the tutorial world and Dungeon0.1 may be passed. Dungeon0.2 in World1
    // must still be closed to show that the skip went no further.
    for (const auto& world : saved.UniverseState.States)
        for (const auto& dungeon : world.DungeonStates)
            EXPECT_EQ(dungeon.Pass, world.Id == "TutorialWorld" || dungeon.Id == "Dungeon0.1") << dungeon.Id;
}

TEST_F(DebugRows, take_a_saved_game_out_and_nothing_else_in) {
    auto& user = Game.Get<DebugUserService>();
    Game.Row("Debug User Id").Write("Test User 1");
    Player().ExperienceState.Level = 7;
    Game.Press("Export To File");
    Game.Press("Copy to Clipboard");
    // In the file name the spaces of the user id become underscores, followed by the date and
    // time.
    std::ifstream file(Game.Folder / "Test_User_1_01-05-26_10-00-00.json");
    std::stringstream text;
    text << file.rdbuf();
    EXPECT_EQ(text.str(), Game.Device.Copied);
    // A name that leads out of the folder is refused.
    EXPECT_THROW(user.ExportToFile("../elsewhere"), std::invalid_argument);

    auto& preferences = Game.Get<platform::Preferences>();
    Game.Get<engine::PendingSaves>().WriteNow();
    // The nickname changes after the export, so the current save and the exported text differ and
    // can be told apart at the end.
    user.SetNickname("Wick");   // there has been a save
    Game.Get<engine::PendingSaves>().WriteNow();
    const std::string before = preferences.GetText(SavedGame::kKey);
    // The texts come closer to a real save step by step: nothing, no JSON, no fields, a version
    // without a state, a version with an empty state. Each has to be refused before anything is
    // written.
    for (const char* wrong : {"", "no game", "{}", R"({"SaveVersion": 13})", R"({"SaveVersion": 14, "State": {}})"})
        EXPECT_ANY_THROW(user.ApplyState(wrong)) << wrong;
    EXPECT_EQ(preferences.GetText(SavedGame::kKey), before);

    user.ApplyState(text.str());
    preferences.Flush();
    const auto next = ReadJson<MetaState>(preferences.GetText(SavedGame::kKey), "the next start");
    // Level 7 was set before the export and the nickname after it. Finding the one without the
    // other shows that the whole state was replaced and not merged.
    EXPECT_EQ(next.ExperienceState.Level, 7);
    EXPECT_NE(next.UserState.Nickname, "Wick");
}

TEST_F(DebugRows, of_the_lobby_start_a_run_that_exists) {
    // The lobby adds rows of its own, which last until the returned object is disposed.
    const auto lobby = Game.Get<IDebugParts>().OpenLobby(*Game.Services, Game.Module());
    EXPECT_EQ(Values().TestWorldId, Game.Get<IUniverseService>().Worlds()[1]->Def().Id);
    // Dungeon0.2 belongs to World1, so this pair does not fit together, and the start has to fail
    // before test mode is switched on.
    Game.Row("WorldId").Write("TutorialWorld");
    Game.Row("DungeonId", "Test Mode").Write("Dungeon0.2");
    EXPECT_THROW(Game.Press("Start Test"), std::invalid_argument);
    EXPECT_FALSE(Values().TestModeEnabled);   // or real runs would not be kept any more

    // Only the world is corrected. The dungeon row keeps its text from the failed attempt.
    Game.Row("WorldId").Write("World1");
    Game.Press("Start Test");
    EXPECT_TRUE(Values().TestModeEnabled);
    EXPECT_EQ(Game.Lobby.Started, "Dungeon0.2");
    lobby->Dispose();
    EXPECT_THROW(Game.Row("Start Test"), std::runtime_error);
}
