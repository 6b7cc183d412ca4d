/*
 * Puts the preferences through restarts, kills, damage and full disks, and reopens the file after
 * each to see what survived. The rule behind the tests is that a finished flush is kept whole and
 * that values in memory outlive trouble with the file. The object holds its file exclusively, so
 * the inner scopes matter: one Preferences must be gone before the next is opened on the same
 * path. Damaged files are kept beside the new one under a numbered name.
 */
#include "platform/preferences/Preferences.h"

#include <signal.h>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "ErrorOf.h"
#include "TemporaryFolder.h"
#include "base/log/EngineLog.h"

namespace fs = std::filesystem;
using platform::Preferences;

namespace {

TEST(Preferences, values_of_each_type_survive_a_restart) {
    const TemporaryFolder folder;
    // A key with signs that printf, SQL or a text format might treat specially, and letters beyond
    // ASCII.
    const std::string odd = "vh_%d#1\tПеревод";
    {
        // The folder "new" does not exist yet, so opening must create it.
        Preferences preferences(folder / "new/preferences.db");
        preferences.SetInt(odd, -5);
        preferences.SetFloat("volume", 0.1f);
        preferences.SetText("save", "{\"Имя\": \"\"}");
        preferences.SetText("empty", "");
        preferences.SetInt("gone", 1);
        preferences.Flush();
        // It is already in the file from the first flush, so the second one has to remove a stored
        // row, not just forget a pending value.
        preferences.Delete("gone");
        preferences.SetInt("volume", 3);   // may change its type
        preferences.SetFloat("volume", 0.1f);
        preferences.Flush();
        // Closing writes nothing that no flush was asked for, so this is lost.
        preferences.SetInt("never flushed", 1);
    }
    {
        Preferences preferences(folder / "new/preferences.db");
        EXPECT_EQ(preferences.GetInt(odd), -5);
        EXPECT_EQ(preferences.GetFloat("volume"), 0.1f);
        EXPECT_EQ(preferences.GetText("save"), "{\"Имя\": \"\"}");
        EXPECT_TRUE(preferences.Has("empty"));
        EXPECT_FALSE(preferences.Has("gone"));
        EXPECT_FALSE(preferences.Has("never flushed"));
        // A value of another type reads like a missing one.
        EXPECT_EQ(preferences.GetInt("save"), 0);
        EXPECT_EQ(preferences.GetText("missing"), "");

        preferences.DeleteAll();
        preferences.SetInt("only", 1);
        // Returns before the data is surely written. The destructor at the end of this scope has
        // to finish the work.
        preferences.FlushLater();
    }
    Preferences again(folder / "new/preferences.db");
    EXPECT_FALSE(again.Has("save"));
    EXPECT_EQ(again.GetInt("only"), 1);
}

// The child writes the same number under three keys, one of them long, and reports each finished flush.
[[noreturn]] void WriteUntilKilled(const fs::path& file, int report) {
    Preferences preferences(file);
    // Goes on from the number that the last round left, so the values rise over all rounds and an
    // old state cannot pass for a new one.
    for (int i = preferences.GetInt("first") + 1;; ++i) {
        preferences.SetInt("first", i);
        // Long enough to spread one flush over many pages, so that a kill can fall in the middle.
        // The letter follows from the number: 27 % 26 = 1 gives 'b'.
        preferences.SetText("save", std::string(200'000, static_cast<char>('a' + i % 26)));
        preferences.SetInt("last", i);
        preferences.Flush();
        // The number is sent only after Flush has returned, so whatever the parent reads was
        // promised to be on disk.
        if (write(report, &i, sizeof i) != sizeof i) _exit(1);
    }
}

TEST(Preferences, a_killed_program_loses_no_finished_flush_and_tears_none) {
    const TemporaryFolder folder;
    const fs::path file = folder / "preferences.db";
    for (int round = 0; round < 12; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = fork();
        if (child == 0) WriteUntilKilled(file, ends[1]);
        // The parent has to close its own writing end, or the reading loop below would wait
        // forever after the child is dead.
        close(ends[1]);
        int reported = 0;
        // Waits for the first finished flush, so the kill never comes before there is something to
        // lose.
        ASSERT_EQ(read(ends[0], &reported, sizeof reported), ssize_t{sizeof reported});
        // From 0 to 7.7 ms over the twelve rounds, which moves the kill through different moments
        // of the writing.
        usleep(static_cast<useconds_t>(700 * round));   // somewhere in a later flush
        kill(child, SIGKILL);
        // The child must be gone for certain before its file is opened here.
        waitpid(child, nullptr, 0);
        // The child may have reported more flushes before it died. The last number in the pipe is
        // the one that counts.
        for (int next; read(ends[0], &next, sizeof next) == sizeof next;) reported = next;
        close(ends[0]);

        const Preferences preferences(file);
        const int value = preferences.GetInt("first");
        // It may be greater than the reported one: the child can die after a flush and before its
        // report.
        EXPECT_GE(value, reported);
        // The three values were written by one flush, so they must all stem from the same number.
        EXPECT_EQ(preferences.GetInt("last"), value);
        EXPECT_EQ(preferences.GetText("save"), std::string(200'000, static_cast<char>('a' + value % 26)));
    }
}

TEST(Preferences, a_damaged_file_gives_what_is_left_of_it_and_is_kept) {
    constexpr int pageSize = 4096, rows = 100;
    const auto overwrite = [](const fs::path& file, int from, int length) {
        // Opened for reading and writing, the file keeps its length and only the given bytes
        // change.
        std::fstream(file, std::ios::in | std::ios::out | std::ios::binary)
            .seekp(from)
            .write(std::string(static_cast<std::size_t>(length), '\xA5').data(), length);
    };
    const struct {
        const char* Name;
        std::function<void(const fs::path&)> Damage;
        int ReadableAtLeast;
    } cases[] = {
        {"first page", [&](const fs::path& file) { overwrite(file, 0, pageSize); }, rows},
        {"one page in the middle", [&](const fs::path& file) { overwrite(file, 5 * pageSize, pageSize); }, rows - 10},
        {"cut short", [&](const fs::path& file) { fs::resize_file(file, fs::file_size(file) / 2 + 100); }, rows / 3},
        {"another file", [&](const fs::path& file) { std::ofstream(file) << "not a database at all"; }, 0},
        {"all overwritten", [&](const fs::path& file) { overwrite(file, 0, static_cast<int>(fs::file_size(file))); },
         0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Name);
        const TemporaryFolder folder;
        const fs::path file = folder / "preferences.db";
        const auto textOf = [](int i) { return std::string(500, static_cast<char>('a' + i % 26)); };
        {
            Preferences preferences(file);
            for (int i = 0; i < rows; ++i) preferences.SetText("key " + std::to_string(i), textOf(i));
            preferences.Flush();
        }
        c.Damage(file);

        int readable = 0;
        {
            Preferences preferences(file);
            for (int i = 0; i < rows; ++i) {
                const std::string key = "key " + std::to_string(i);
                // A lost row is allowed within the limit of the case, but a row that is there must
                // be whole.
                if (!preferences.Has(key)) continue;
                EXPECT_EQ(preferences.GetText(key), textOf(i));
                ++readable;
            }
            EXPECT_GE(readable, c.ReadableAtLeast);
            EXPECT_TRUE(preferences.WasDamaged()) << "the player is told";
        }
        // The game may have ended before it saved anything.
        const Preferences next(file);
        // The object above changed nothing and never flushed. What it rescued must have been
        // written on opening, or this start would find nothing.
        EXPECT_EQ(next.Has("key 0"), readable > 0);
        EXPECT_TRUE(fs::exists(file.string() + ".damaged-1"));
        // The second start finds a sound file and makes no further copy.
        EXPECT_FALSE(fs::exists(file.string() + ".damaged-2"));
    }
}

TEST(Preferences, a_row_that_nobody_could_have_written_is_damage_and_the_others_stay) {
    // The ids are set to values that leave no usable next one or are negative: 2147483647 is the
    // greatest 32-bit int. New rows must still find an id afterwards.
    for (const char* damage : {"UPDATE preferences SET key = NULL WHERE key = 'bad'",
                               "UPDATE preferences SET id = 2147483647 WHERE key = 'bad'",
                               "UPDATE preferences SET id = -3 WHERE key = 'bad'"}) {
        SCOPED_TRACE(damage);
        const TemporaryFolder folder;
        const fs::path file = folder / "preferences.db";
        {
            Preferences preferences(file);
            for (const char* key : {"first", "bad", "last"}) preferences.SetInt(key, 7);
            preferences.Flush();
        }
        // Goes around Preferences, which would not write such rows. It has been closed by now, so
        // the file is free.
        sqlite3* database = nullptr;
        ASSERT_EQ(sqlite3_open(file.c_str(), &database), SQLITE_OK);
        ASSERT_EQ(sqlite3_exec(database, damage, nullptr, nullptr, nullptr), SQLITE_OK);
        sqlite3_close(database);

        for (int start = 0; start < 2; ++start) {
            Preferences preferences(file);
            // The first start finds 7 + 7 = 14. It stores 8 for last, so the second finds 7 + 8 =
            // 15.
            EXPECT_EQ(preferences.GetInt("first") + preferences.GetInt("last"), 14 + start);
            preferences.SetInt("last", 8);
            preferences.SetInt("new", 1);
            preferences.Flush();
        }
        EXPECT_TRUE(fs::exists(file.string() + ".damaged-1"));
        EXPECT_FALSE(fs::exists(file.string() + ".damaged-2"));
    }
}

TEST(Preferences, one_wrong_byte_costs_nothing) {
    // Finds where a text lies in the raw file, so that a byte near it can be changed.
    const auto placeOf = [](const fs::path& file, std::string_view text) {
        std::ifstream in(file, std::ios::binary);
        const std::string all(std::istreambuf_iterator<char>(in), {});
        return static_cast<int>(all.find(text));
    };
    const struct {
        const char* Name;
        std::function<int(const fs::path&)> Place;
    } cases[] = {{"for which programs the file is", [](auto&) { return 18; }},
                 // The list of rows still has the last one, which is no longer found where it should be.
                 {"the id of a row", [&](auto& file) { return placeOf(file, "middle") - 5; }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Name);
        const TemporaryFolder folder;
        const fs::path file = folder / "preferences.db";
        {
            Preferences preferences(file);
            for (const char* key : {"first", "middle", "last"}) preferences.SetInt(key, 7);
            preferences.Flush();
        }
        // Replaces a single byte in place.
        std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(c.Place(file)).put(99);
        {
            Preferences preferences(file);
            // Reading alone would not show a file that takes no more writes, so something new is
            // stored as well.
            preferences.SetInt("new", 7);
            preferences.Flush();
        }
        const Preferences again(file);
        for (const char* key : {"first", "middle", "last", "new"}) EXPECT_EQ(again.GetInt(key), 7) << key;
    }
}

/// No file may grow beyond it.
class Quota {
public:
    explicit Quota(rlim_t bytes) {
        // Without this, the signal for too large a file would end the whole test program. Ignored,
        // it lets the write fail with an error instead.
        signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &_before);
        // Only the soft limit is lowered, and the hard one stays, so the destructor is allowed to
        // raise it again. The limit holds for the whole process, not for one file.
        const rlimit limit{bytes, _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~Quota() { setrlimit(RLIMIT_FSIZE, &_before); }

private:
    rlimit _before{};
};

TEST(Preferences, a_disk_that_takes_no_more_costs_nothing) {
    const std::size_t before = 100'000, after = 200'000;
    const auto saved = [](const fs::path& file) { return Preferences(file).GetText("save").size(); };
    // Three cases: room never returns, it returns but only closing tries again, and it returns
    // while a later flush is waiting.
    for (const auto& [hasRoomAtTheEnd, hasRoomBefore] : {std::pair{false, false}, {true, false}, {true, true}}) {
        SCOPED_TRACE(hasRoomAtTheEnd + hasRoomBefore);
        const TemporaryFolder folder;
        const fs::path file = folder / "preferences.db";
        {
            // Declared before the preferences and therefore destroyed after them: in the first
            // case the limit still holds during their last attempt to write.
            std::optional<Quota> quota;
            Preferences preferences(file);
            preferences.SetText("save", std::string(before, 's'));
            preferences.Flush();
            quota.emplace(50'000);
            preferences.SetText("save", std::string(after, 's'));
            EXPECT_THROW(preferences.Flush(), std::runtime_error);
            EXPECT_NE(preferences.Trouble(), 0);
            if (hasRoomAtTheEnd) quota.reset();
            // True in the first and the third case. In the second nobody asks again, so the
            // destructor alone must save what the failed flush left.
            if (hasRoomAtTheEnd == hasRoomBefore) preferences.FlushLater();   // though nothing has changed since
            // The later flush runs in the background, so this waits for it, up to 500 times 10 ms,
            // or 5 seconds.
            for (int i = 0; hasRoomBefore && i < 500 && preferences.Trouble() != 0; ++i) usleep(10'000);
            EXPECT_EQ(preferences.Trouble() == 0, hasRoomBefore);
        }
        // Without room the old text of 100,000 must still be there whole. The failed flush may not
        // have spoiled it.
        EXPECT_EQ(saved(file), hasRoomAtTheEnd ? after : before);

        // Slightly damaged, and found without room for a copy: that can wait.
        std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).put('?');
        {
            const Quota quota(50'000);
            // A copy of the damaged file would exceed the quota. Opening gives up before it
            // changes anything, so the check below finds the text once there is room.
            EXPECT_THROW(Preferences{file}, platform::NoRoomError);
        }
        EXPECT_EQ(saved(file), hasRoomAtTheEnd ? after : before);
    }
}

TEST(Preferences, a_second_program_is_told_and_does_not_touch_them) {
    const TemporaryFolder folder;
    const fs::path file = folder / "preferences.db";
    {
        const Preferences first(file);
        EXPECT_THAT(ErrorOf([&] { Preferences second(file); }), testing::HasSubstr("the game runs already"));
    }
    // Closing the first one frees the file again, so this must not throw.
    const Preferences next(file);
}

TEST(Preferences, live_in_memory_where_nothing_can_be_written) {
    const TemporaryFolder folder;
    // A plain file stands where the folder should be, so nothing can be created below it.
    std::ofstream(folder / "no folder") << "x";
    int errors = 0;
    const auto listening = base::EngineLog::Listen(
        [&](const base::EngineLog::Line& line) { errors += line.Message.ends_with("so nothing will be saved"); });
    {
        Preferences preferences(folder / "no folder/preferences.db");
        preferences.SetInt("coins", 5);
        // Must not throw, unlike a flush that fails on a full disk: here it was known from the
        // start that nothing is saved.
        preferences.Flush();
        EXPECT_EQ(preferences.GetInt("coins"), 5);
    }
    EXPECT_EQ(errors, 1);
}

TEST(Preferences, damage_during_the_game_costs_nothing) {
    const TemporaryFolder folder;
    const fs::path file = folder / "preferences.db";
    {
        Preferences preferences(file);
        preferences.SetText("save", std::string(100'000, 's'));
        preferences.Flush();
        // Overwrites the file from outside while it is open, so nothing of the database is left in
        // it.
        std::ofstream(file, std::ios::trunc) << std::string(50'000, 'x');
        preferences.SetInt("next", 1);
        preferences.FlushLater();
    }

    const Preferences again(file);
    // This text was not changed after its flush. It can only come back if the values in memory are
    // written again, not just the latest change.
    EXPECT_EQ(again.GetText("save"), std::string(100'000, 's'));
    EXPECT_EQ(again.GetInt("next"), 1);
}

}   // namespace
