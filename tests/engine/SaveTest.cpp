/*
 * Checks the path of a player's state from a request to save, through one write per frame, to the
 * document that the next start loads. Program stands for one run of the game on a preferences
 * file, so a test restarts the game by making a second Program on the same file. Its providers for
 * coins, deck and player share one stored document, and a save through one carries the changes of
 * the others. The tests then age, damage or replace the stored texts, or kill a writing process,
 * and look at what is loaded afterwards. Texts must be put in place before the storage is first
 * asked for.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <thread>

#include "TemporaryFolder.h"
#include "base/log/EngineLog.h"
#include "engine/save/PreferencesStorage.h"
#include "engine/save/StateRegister.h"

using namespace engine;

namespace {

// The states list their members for Boost.Describe, and the stored text uses those names, as in
// "Coins". A member that is not listed is invisible to code that works from the description.
struct CoinsState : ISingletonState {
    int Coins = 0;
    BOOST_DESCRIBE_CLASS(CoinsState, (), (Coins), (), ())
};
struct DeckState : ISingletonState {
    std::string Name = "Default";
    std::vector<int> Cards;
    BOOST_DESCRIBE_CLASS(DeckState, (), (Name, Cards), (), ())
};
struct Purse {
    int Gems = 0;
    BOOST_DESCRIBE_CLASS(Purse, (), (Gems), (), ())
};
// The whole document. CoinsState and DeckState lie inside it, yet services can ask for each of
// them alone through its own provider.
struct Player : ISingletonState {
    CoinsState Coins;
    DeckState Deck;
    std::vector<Purse> Purses;
    std::map<std::string, int> Rooms;
    int Renamed = 0;
    BOOST_DESCRIBE_CLASS(Player, (), (Coins, Deck, Purses, Rooms, Renamed), (), ())
};

// Each step leaves its own trace in Renamed: a document that passes versions 1 and 2 ends at 10 +
// 1 = 11, one that begins at 2 ends at 0 + 1 = 1.
struct Steps : DefaultConverter<Player> {
    void ConvertVersion(Player& player, int version) override {
        if (version == 1) player.Renamed = 10;
        if (version == 2) player.Renamed += 1;
    }
};

TEST(SaveVersionConverter, asks_one_step_for_each_version) {
    struct Rename : ISaveVersionConverterStep<Player> {
        void Convert(Player& player) override { ++player.Renamed; }
    };
    struct Converter : SaveVersionConverter<Player> {
        Rename Step;
        std::vector<int> Asked;
        // The same step serves each version, so Renamed counts the conversions while Asked keeps
        // their order.
        ISaveVersionConverterStep<Player>& GetSaveVersionConverterStep(int version) override {
            Asked.push_back(version);
            return Step;
        }
    } converter;
    Player player;
    int version = 1;
    // From 1 up to 4 the steps are 1, 2 and 3, since the target itself is not converted. The
    // version is raised in the caller's variable.
    converter.Convert(player, version, 4);
    EXPECT_EQ(converter.Asked, (std::vector{1, 2, 3}));
    EXPECT_EQ(std::pair(version, player.Renamed), std::pair(4, 3));
}

class PlayerStorage final : public SaveStorage<Player> {
public:
    // Initialize is called here and not left to the base constructor, because virtual calls made
    // there would not reach the overrides below.
    explicit PlayerStorage(IStorage& storage) : SaveStorage("player", storage, std::make_unique<Steps>()) {
        Initialize();
    }

protected:
    int BuildSaveVersion() const override { return 3; }
    Player GetDefaultData() override {
        Player player;
        // 5 differs from the member's own default of 0, so a test can tell the data of a new game
        // from a state that was merely constructed.
        player.Coins.Coins = 5;
        return player;
    }
};

/// The program, from one start to its end.
struct Program {
    explicit Program(const std::filesystem::path& file) : Preferences(file) {
        Services->Borrow<FrameLoop, Frames>(Loop);
        // The prefix "p_" and the storage name "player" make up the key "p_player", which the
        // tests use to reach the stored text directly.
        Services->Instance<PreferencesStorage, IStorage>(New<PreferencesStorage>(Preferences, "p_"));
        Services->Single<PendingSaves>();
        RegisterState<PlayerStorage>(*Services);
    }
    // Disposing the services also writes a save that is still pending. It happens while the loop
    // and the preferences they use are alive, since members are destroyed only after this body.
    ~Program() { Services->Dispose(); }
    template <class T>
    SaveProvider<T>& Provider() {
        return Services->Get<SaveProvider<T>>();
    }

    platform::Preferences Preferences;
    FrameLoop Loop;
    Ref<Container> Services = New<Container>();
};

class Save : public testing::Test {
protected:
    // Puts the log output back, so tests that silence it need not do so themselves, even when an
    // assertion leaves them early.
    ~Save() override { EngineLog::SetOutput({}); }
    TemporaryFolder Folder;
    std::filesystem::path File = Folder / "preferences";
};

}   // namespace

TEST_F(Save, all_requests_of_one_frame_are_one_write_on_the_next) {
    struct Counter final : ISavable {
        void Save() override {
            // Counted before the throw, so a write that fails is seen as an attempt.
            ++Writes;
            if (Fails) throw std::runtime_error("the disk is full");
        }
        int Writes = 0;
        bool Fails = false;
    } counter;
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    FrameLoop loop;
    PendingSaves pending(loop);
    CoinsState state;
    DeckState deckState;
    SaveProvider<CoinsState> coins(counter, state, pending);
    SaveProvider<DeckState> deck(counter, deckState, pending);
    loop.RunFrame(0.1f);

    // Twenty requests from two providers lead to the same savable, and still a single write is
    // expected.
    for (int i = 0; i < 10; ++i) coins.Save(), deck.Save();
    EXPECT_EQ(counter.Writes, 0);
    loop.RunFrame(0.1f);
    // A second frame without new requests shows that the write is not repeated.
    loop.RunFrame(0.1f);
    EXPECT_EQ(counter.Writes, 1);

    counter.Fails = true;   // and the next request is written all the same
    coins.Save();
    loop.RunFrame(0.1f);
    counter.Fails = false;
    coins.Save();
    loop.RunFrame(0.1f);
    // One write from before, the failed one and the one after it make 3.
    EXPECT_EQ(counter.Writes, 3);

    coins.Save();
    pending.WriteNow();   // the phone puts the game away before the next frame
    EXPECT_EQ(counter.Writes, 4);
    loop.RunFrame(0.1f);
    EXPECT_EQ(counter.Writes, 4);
}

TEST_F(Save, what_services_change_is_there_after_a_restart) {
    {
        Program first(File);
        // 5 comes from GetDefaultData, as the file holds nothing yet.
        EXPECT_EQ(first.Provider<CoinsState>().State.Coins, 5);
        EXPECT_FALSE(first.Preferences.Has("p_player###HasSave###"));   // looking is no reason to write
        first.Provider<CoinsState>().State.Coins = 70;
        first.Provider<DeckState>().State.Cards = {3, 1};
        // Only the deck asks to be saved, but the 70 coins set above have to be there after the
        // restart too.
        first.Provider<DeckState>().Save();
    }   // ends before the next frame
    int texts = 0;
    // Counts the messages that begin like a document. Builds without NDEBUG show the loaded text
    // once, builds with it not at all.
    const auto listening = EngineLog::Listen([&](const auto& line) { texts += line.Message.starts_with("{"); });
    Program second(File);
    EXPECT_EQ(second.Provider<CoinsState>().State.Coins, 70);
#ifdef NDEBUG
    EXPECT_EQ(texts, 0);
#else
    EXPECT_EQ(texts, 1) << "developers read once what was loaded";
#endif
    EXPECT_EQ(second.Provider<Player>().State.Deck.Cards, (std::vector<int>{3, 1}));
    EXPECT_EQ(second.Preferences.GetInt("p_player###SaveVersio\tn###"), 3);
}

TEST_F(Save, a_record_that_a_run_asked_for_first_is_written_after_its_end) {
    Program program(File);
    // The provider is first asked for through a child container. If it or the pending request
    // belonged to that child, the disposal below would lose the save.
    const auto run = New<Container>(program.Services);
    auto& coins = run->Get<SaveProvider<CoinsState>>();
    ++coins.State.Coins;
    coins.Save();
    run->Dispose();
    program.Loop.RunFrame(0.1f);
    program.Loop.RunFrame(0.1f);
    EXPECT_THAT(program.Preferences.GetText("p_player"), testing::HasSubstr("\"Coins\": 6"));
}

TEST_F(Save, an_old_document_is_brought_up_version_by_version_and_one_of_the_future_is_left_alone) {
    // Each call starts a program on the same file and overwrites flag, text and version before the
    // storage is created by Get, so the earlier calls don't matter.
    const auto load = [&](int version) {
        Program program(File);
        program.Preferences.SetInt("p_player###HasSave###", 1);
        program.Preferences.SetText("p_player", R"({"Coins": {"Coins": 9}})");
        program.Preferences.SetInt("p_player###SaveVersio\tn###", version);
        auto& storage = program.Services->Get<PlayerStorage>();
        return std::tuple(storage.Data().Coins.Coins, storage.Data().Renamed, storage.SaveCurrentVersion());
    };
    // Version 0 passes both steps that leave a trace (10, then 11), version 2 only the last one
    // (1). Version 7 is newer than 3, so nothing is converted and it keeps its number.
    EXPECT_EQ(load(0), std::tuple(9, 11, 3));
    EXPECT_EQ(load(2), std::tuple(9, 1, 3));
    EXPECT_EQ(load(7), std::tuple(9, 0, 7));
}

TEST_F(Save, a_damaged_text_starts_a_fresh_game_and_is_kept) {
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    // The first text breaks off in the middle, the second is valid JSON but not an object. Both
    // rounds use one file, so the second damaged text must get a number of its own and not replace
    // the first.
    for (const std::string text : {"{\"Coins\": {\"Coins\": 8", "[]"}) {
        Program program(File);
        program.Preferences.SetInt("p_player###HasSave###", 1);
        program.Preferences.SetText("p_player", text);
        EXPECT_EQ(program.Provider<CoinsState>().State.Coins, 5);
        // The save puts a fresh document under the main key, and the damaged text has to survive
        // that under another one.
        program.Provider<CoinsState>().Save();
    }
    const platform::Preferences after(File);
    EXPECT_EQ(after.GetText("p_player###Damaged1###"), "{\"Coins\": {\"Coins\": 8");
    EXPECT_EQ(after.GetText("p_player###Damaged2###"), "[]");
}

TEST_F(Save, damage_costs_the_last_save_at_most) {
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    using Preferences = platform::Preferences;
    // Replaces the first match only. If the old text is not found, replace throws
    // std::out_of_range, so a case can't pass without having damaged something.
    const auto change = [](Preferences& preferences, std::string_view old, std::string_view now) {
        std::string text = preferences.GetText("p_player");
        preferences.SetText("p_player", text.replace(text.find(old), old.size(), now));
    };
    const struct {
        const char* Name;
        std::function<void(Preferences&)> Damage;
        int Coins;
    } cases[] = {{"a flipped bit in a number", [&](auto& p) { change(p, "700", "300"); }, 700},
                 {"a flipped bit in a name", [&](auto& p) { change(p, "Coins", "Cmins"); }, 700},
                 {"a wrong letter", [&](auto& p) { change(p, "{", "x"); }, 600},
                 {"a wrong letter in a name", [&](auto& p) { change(p, "Coins\": 700", "Cxins\": 700"); }, 600},
                 {"a wrong letter in a name within a list", [&](auto& p) { change(p, "Gems", "Gxms"); }, 600},
                 {"no document", [](auto& p) { p.Delete("p_player"); }, 600},
                 {"no flag", [](auto& p) { p.Delete("p_player###HasSave###"); }, 700},
                 {"no version", [](auto& p) { p.Delete("p_player###SaveVersio\tn###"); }, 700},
                 {"nothing but the document",
                  [](auto& p) {
                      // The flag and the previous document both go, so the 700 can only come from
                      // the document itself.
                      for (const char* end : {"###HasSave###", "###Previous###"})
                          p.Delete(std::string("p_player") + end);
                  },
                  700}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Name);
        // Without this, a case would start with the saves of the one before.
        std::filesystem::remove(File);
        {
            Program program(File);
            // The purses bring "Gems" into the text, which one of the cases needs to find.
            program.Provider<Player>().State.Purses.resize(2);
            // A frame after each save makes two separate writes. In a single frame they would
            // become one, and there would be no save with 600 to fall back on.
            for (const int coins : {600, 700}) {
                program.Provider<CoinsState>().State.Coins = coins;
                program.Provider<CoinsState>().Save();
                program.Loop.RunFrame(0.1f);
            }
            // No request is pending any more, so the end of the program doesn't write over the
            // damage.
            c.Damage(program.Preferences);
            program.Preferences.Flush();
        }
        Program program(File);
        EXPECT_EQ(program.Provider<CoinsState>().State.Coins, c.Coins);
        EXPECT_EQ(program.Provider<Player>().State.Renamed, 0);   // it was not taken for an old one
        EXPECT_EQ(program.Services->Get<PlayerStorage>().Condition(), SaveCondition::Whole);
    }
}

TEST_F(Save, a_name_that_the_game_itself_has_changed_is_no_damage) {
    {
        Program program(File);
        auto& player = program.Provider<Player>();
        // The saved document and the one before it differ in the name of a room. A check that
        // compares names with the previous save must not take "Room2" for a damaged "Room1".
        for (const char* room : {"Room1", "Room2"}) {
            player.State.Rooms = {{room, 1}};
            player.Save();
            program.Loop.RunFrame(0.1f);
        }
    }
    EXPECT_TRUE(Program(File).Provider<Player>().State.Rooms.contains("Room2"));
}

TEST_F(Save, what_another_program_has_put_there_counts) {
    const auto coinsAfter = [&](auto put) {
        std::filesystem::remove(File);
        {
            Program program(File);
            program.Provider<Player>().State.Rooms = {{"Room1", 1}};
            program.Provider<CoinsState>().State.Coins = 700;
            // Written at once through the storage, without a provider or a frame, so that put
            // changes a finished document.
            program.Services->Get<PlayerStorage>().Save();
            put(program);
            program.Preferences.Flush();
        }
        return Program(File).Provider<CoinsState>().State.Coins;
    };
    // An older version, which knows fewer members and no seal.
    EXPECT_EQ(coinsAfter([](Program& program) {
                  program.Preferences.SetText("p_player", R"({"Coins": {"Coins": 800}})");
                  program.Preferences.SetInt("p_player###SaveVersio\tn###", 2);
              }),
              800);
    // One of the same version without a seal, in which the player has gone on to another room.
    EXPECT_EQ(coinsAfter([](Program& program) {
                  program.Preferences.SetText("p_player", R"({"Coins": {"Coins": 800}, "Rooms": {"Cellar": 1}})");
              }),
              800);
    // A developer's state, which differs by one bit.
    const auto replace = [](Program& program) {
        // The same change from 700 to 300 is repaired when it is made behind the storage's back.
        // Made through Replace it is intended and has to stay.
        std::string text = program.Preferences.GetText("p_player");
        program.Services->Get<PlayerStorage>().Replace(text.replace(text.find("700"), 3, "300"), 3);
    };
    EXPECT_EQ(coinsAfter(replace), 300);
    EXPECT_EQ(coinsAfter([&](Program& program) {
                  replace(program);
                  program.Services->Get<PlayerStorage>().Save();   // the running game has the last word
              }),
              700);
}

TEST_F(Save, a_member_that_is_missing_is_as_in_a_new_game) {
    Program program(File);
    program.Preferences.SetText("p_player", R"({"Deck": {"Name": "Mine"}})");
    program.Preferences.SetInt("p_player###SaveVersio\tn###", 3);
    // Coins is absent from the text and comes out as 5, the value of a new game, not as the
    // member's 0.
    EXPECT_EQ(program.Provider<CoinsState>().State.Coins, 5);
    EXPECT_EQ(program.Provider<DeckState>().State.Name, "Mine");
}

TEST_F(Save, a_kill_at_any_moment_leaves_a_document_that_loads) {
    // The coins found after the last round. Each child adds at least one more and flushes it
    // before it reports, so the number has to grow from round to round.
    int reached = 0;
    for (int round = 0; round < 200; ++round) {
        int ready[2];
        // Through the pipe the child says that its first save is on the disk. Before that there
        // would be nothing the parent could demand.
        ASSERT_EQ(pipe(ready), 0);
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) {
            Program program(File);
            auto& player = program.Provider<Player>();
            for (bool isFirst = true;; isFirst = false) {
                ++player.State.Coins.Coins;
                // The number of cards follows from the coins, so a document mixed from two saves
                // shows. The changing length also moves the place where a write can be cut.
                player.State.Deck.Cards.assign(static_cast<std::size_t>(player.State.Coins.Coins % 300), 1);
                player.Save();
                program.Loop.RunFrame(0.01f);
                if (isFirst) program.Preferences.Flush();
                // The child leaves the loop only if it can't report. It then ends by itself, which
                // the parent detects with WIFSIGNALED.
                if (isFirst && write(ready[1], "!", 1) != 1) _exit(1);
            }
        }
        // The parent has to close its copy of the writing end, or read would wait for ever if the
        // child died before it reported.
        close(ready[1]);
        char sign = 0;
        EXPECT_EQ(read(ready[0], &sign, 1), 1);
        close(ready[0]);
        // The kill comes 0 to 2871 microseconds after the report in steps of 29, and 200 rounds go
        // through that range twice.
        std::this_thread::sleep_for(std::chrono::microseconds(29 * (round % 100)));
        kill(child, SIGKILL);
        int status = 0;
        // Waits until the child is really gone, so that two programs don't use the file at once.
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status)) << "the child ended by itself";

        Program program(File);
        const Player& player = program.Provider<Player>().State;
        ASSERT_FALSE(program.Preferences.Has("p_player###Damaged1###")) << "round " << round;
        ASSERT_EQ(player.Deck.Cards.size(), static_cast<std::size_t>(player.Coins.Coins % 300));
        ASSERT_GT(player.Coins.Coins, reached) << "a save that was on the disk is gone";
        reached = player.Coins.Coins;
    }
}
