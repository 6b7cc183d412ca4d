/*
 * Drives the engine's developer tools through a running Host: the log container and its call
 * stacks, the console and its files, the debug menu, the profiler and the assertions. The fixture
 * puts in a device, a clock and a folder of its own before the start, then taps rows and presses
 * keys as a person would and reads back texts, files and services. Three functions outside the
 * anonymous namespace give the call stacks a name to show. The tests of sample tables,
 * placeholders and help links need no Host; the tables get a stopwatch that is moved by hand.
 */
#include <SDL.h>

#include <fstream>
#include <thread>

#include "ErrorOf.h"
#include "OnScreen.h"
#include "ScriptedServices.h"
#include "TestContent.h"
#include "base/checks/Assert.h"
#include "base/log/Logger.h"
#include "engine/Host.h"
#include "engine/diagnostics/Console.h"
#include "engine/diagnostics/ConsoleLog.h"
#include "engine/diagnostics/DebugMenu.h"
#include "engine/diagnostics/DebugOptions.h"
#include "engine/diagnostics/EngineAssert.h"
#include "engine/diagnostics/LogBridges.h"
#include "engine/diagnostics/Profile.h"
#include "engine/diagnostics/Profiler.h"
#include "engine/diagnostics/Register.h"
#include "engine/diagnostics/WikiUrl.h"
#include "engine/runtime/SceneSingletons.h"
#include "platform/assets/TextLines.h"
#include "platform/input/Keyboard.h"
#include "platform/input/PointerInput.h"
#include "platform/ui/Text.h"
#include "platform/ui/TextField.h"
#include "platform/ui/UserInterface.h"

using namespace engine;

/// Call stacks name what the program exports and what is a call of its own: neither inlined nor left by a jump.
[[gnu::noinline]] std::size_t ReportFromHere(std::string_view message) {
    EngineLog::Warning(message);
    // Reading the size after the call leaves work to do here, so the compiler cannot end with a
    // jump that would take this frame off the stack.
    return message.size();
}
// Both assertions return to their caller, so one call leaves two lines, one from each layer; the
// test finds them as items 3 and 4.
[[gnu::noinline]] std::size_t AssertFromHere(std::string_view message) {
    base::Assert::Throw(message);
    engine::Assert::Throw(message, nullptr);
    return message.size();
}

// Goes in through the base logger, whose tag ends up in front of the message: "Net" and "a door"
// are kept as "[Net] a door".
[[gnu::noinline]] std::size_t WarnFromHere(std::string_view message) {
    base::Logger::LogWarning("Net", message);
    return message.size();
}

namespace {

class Diagnostics : public testing::Test {
protected:
    Diagnostics() {
        EngineLog::SetOutput([](const auto&) {});   // hundreds of lines
        Device.Folder = Folder.Path();
        Program.emplace(Content.Paths(), Content.Preferences(), "en");
        // Device and clock are borrowed, not copied: they go in before Start and must outlive the
        // Host.
        Program->Services->Borrow<scripted::Device, platform::IDevice>(Device);
        Program->Services->Borrow<ManualClock, Clock>(Time);
        AddDiagnostics(*Program);
        Program->Start();
        Program->Ui().SetScreen({1080, 2340});
    }
    // The output is set for the whole process, so the silence from the constructor is undone here
    // for whichever test runs next.
    ~Diagnostics() override { EngineLog::SetOutput({}); }
    LogContainer& Lines() { return Program->Services->Get<LogContainer>(); }
    template <class T>
    T& Tool() {
        return Program->Services->Get<SceneSingletons>().Get<T>();
    }
    std::string File(const std::string& name) {
        const auto path = Folder / "Logs" / name;
        return platform::ReadWholeFile(path, name);
    }

    // As a developer sees and touches them
    void Pass() { Program->Frames.RunFrame(0.02f); }
    platform::SceneObject& Find(std::string_view name) { return onscreen::Find(*Program, name); }
    // The frame after the tap lets the tools redraw, so that the next Find or Page sees the new
    // state.
    void Tap(std::string_view name) {
        onscreen::Tap(*Program, Find(name));
        Pass();
    }
    /// The rows of the open page.
    std::string Page() {
        std::string all;
        // Takes the first text below each row, which must have one, and closes it with a bar.
        for (const auto& row : Find("DebugMenu/Panel/Page/Content").Children())
            all += row->GetInChildren<platform::Text>()->GetText() + "|";
        return all;
    }
    void Press(SDL_Keycode key, std::uint16_t modifier, bool isRepeated = false) {
        SDL_Event event{.key = {.type = SDL_KEYDOWN, .repeat = isRepeated, .keysym = {.sym = key, .mod = modifier}}};
        auto& typing = Program->Services->Get<platform::TextFocus>();
        // Text that is being typed gets the key first, and the keyboard sees only what was not
        // taken. So Return can finish a field while Alt+D still reaches the menu.
        if (!typing.Take(event)) Program->Services->Get<platform::Keyboard>().Take(event);
        Pass();
    }

    TemporaryFolder Folder;
    TestContent Content;
    scripted::Device Device;
    ManualClock Time{DateTime::From(2026, 5, 1, 14, 5, 9)};
    // Declared last so that it is destroyed first, while the device and the clock it borrows still
    // stand. It is optional because the constructor's body builds it after the device has got its
    // folder.
    std::optional<Host> Program;
};

// A constant and not a preprocessor switch: tests that skip themselves in a release build are
// still compiled there.
constexpr bool kIsDebugBuild = Profiler::IsOn;

TEST_F(Diagnostics, a_line_is_kept_with_its_writer_and_its_frame) {
    if (!kIsDebugBuild) GTEST_SKIP() << "Only debug builds know the lines of their source";
    Pass();
    Lines();
    ReportFromHere("a door\nis missing");
    // Joined at once, so that this line is certain to be the second item.
    std::thread([] { EngineLog::Info("from elsewhere"); }).join();
    // Set after two lines, so only the third is kept without a writer and ends in a bare line
    // break.
    Lines().DisableCallStack = true;
    EngineLog::Info("short\nand long");

    const auto items = Lines().Items();
    ASSERT_EQ(items.size(), 3u);
    const auto writer = items[0]->CallStack()[0];
    EXPECT_THAT(writer.ToString(),
                testing::MatchesRegex("ReportFromHere\\(.* \\(at .*tests/engine/DiagnosticsTest.cpp:[0-9]+\\)"));
    // Only the first line of the message is shown, then the method and its line number: "a door"
    // stays and "is missing" does not.
    EXPECT_EQ(items[0]->ToString(), "a door\n" + writer.GetMethod() + ":" + std::to_string(writer.GetFileLineNumber()));
    EXPECT_EQ(items[0]->FrameNumber, static_cast<std::int64_t>(Program->Frames.FrameNumber()));
    // A line from another thread belongs to no frame and gets -1.
    EXPECT_EQ(items[1]->FrameNumber, -1);
    EXPECT_EQ(items[2]->ToString(), "short\n");

    Lines().DisableCallStack = false;
    AssertFromHere("no torch");
    ASSERT_EQ(Lines().Items().size(), 5u);
    for (const int assertion : {3, 4})
        EXPECT_THAT(Lines().Items()[assertion]->ToString(), testing::StartsWith("no torch\nAssertFromHere("));
    WarnFromHere("a door");
    EXPECT_THAT(Lines().Items().back()->ToString(), testing::StartsWith("[Net] a door\nWarnFromHere("));
}

TEST_F(Diagnostics, a_prefix_says_when_a_message_was_written) {
    std::vector<std::string> printed;
    DebugLogHandler handler([&](const auto& line) { printed.push_back(line.Message); }, Program->Frames, Time);
    handler.Log({LogLevel::Log, "plain", ""});
    handler.ShowTimestamp = handler.ShowDeltaTime = handler.ShowFrameCount = true;
    // The clock counts in steps of 100 nanoseconds: 167'000 of them are 0.0167 seconds, printed as
    // 0.016700. The next line follows without an advance and so shows 0.000000.
    Time.Advance({167'000});
    handler.Log({LogLevel::Log, "Loaded", ""});
    std::thread([&] { handler.Log({LogLevel::Warning, "Elsewhere", ""}); }).join();
    // An exception gets no prefix, though all three marks are still set.
    handler.Log({LogLevel::Exception, "Broken", ""});
    EXPECT_EQ(printed, (std::vector<std::string>{"plain", "[14:05:09 0.016700 0] Loaded",
                                                 "[14:05:09 0.000000 -1] Elsewhere", "Broken"}));
}

TEST_F(Diagnostics, the_console_joins_lines_of_all_threads_and_writes_them_down) {
    Lines();
    EngineLog::Info("before it was open");
    ConsoleLog log(Lines(), Time, Folder / "Logs", {});
    // The line logged before is already in the container, but the console shows just its heading
    // until the first Merge.
    EXPECT_EQ(log.Logs(), std::vector<std::string>{"EngineLog:\n"});
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([] {
            // 98 letters and two line breaks make 100 characters. Four threads write 800 such
            // lines, which at 163 to a text fill four texts and part of a fifth.
            for (int k = 0; k < 200; ++k) EngineLog::Info(std::string(98, 'x'));
        });
    for (auto& thread : threads) thread.join();
    EXPECT_TRUE(log.Merge());
    ASSERT_EQ(log.Logs().size(), 5u);   // 163 lines of 100 find room in one
    EXPECT_LT(log.Logs()[0].size(), ConsoleLog::kMaxCharsInTextArea);

    ReportFromHere("a torch is out");
    log.Merge();
    EXPECT_NE(log.Logs().back().find("Warning: a torch is out\nReportFromHere("), std::string::npos);
    log.DumpToFile();
    const std::string shown = File("console_log.txt"), written = File("console_auto_log.txt");
    // The dump holds what the console shows, heading first. The file written along the way starts
    // with a dated header instead and leaves out the line from before the console was open. With
    // both openings cut off, the two must agree to the last character.
    const std::string first = "\n\nStart log at 05/01/2026 14:05:09", earlier = "EngineLog:\n\n\nbefore it was open";
    EXPECT_TRUE(written.starts_with(first + "\n\nxxx"));
    EXPECT_TRUE(shown.substr(earlier.size()) == written.substr(first.size()));

    log.LoadAutoLog();
    // Loading puts a notice first and then the file, cut into texts of the full size.
    EXPECT_EQ(log.Logs()[0], "Loaded aoutlog");
    EXPECT_EQ(log.Logs()[1].size(), ConsoleLog::kMaxCharsInTextArea);
}

TEST_F(Diagnostics, a_console_without_a_disk_says_so_and_logs_on) {
    // With a file at this path nothing can be opened below it, so writing a log there must fail.
    // The unnamed stream closes at the end of the statement, so the file is in place before the
    // console is made.
    std::ofstream(Folder / "Logs") << "a file where the folder should be";
    ConsoleLog log(Lines(), Time, Folder / "Logs", {});
    EngineLog::Info("one");
    EngineLog::Info("two");
    log.Merge();
    // By now the failure has switched automatic writing off and left a notice in the log, and the
    // line "two" still comes after it.
    EXPECT_FALSE(log.AutoWriteFile());
    EXPECT_THAT(log.Logs().back(),
                testing::AllOf(testing::HasSubstr("AutoWriteFile is off"), testing::EndsWith("two")));
    // Dumping and loading fail as well, and both put their message into the log instead of
    // throwing.
    log.DumpToFile();
    EXPECT_THAT(log.Logs().back(), testing::StartsWith("console crash "));
    log.LoadAutoLog();
    EXPECT_THAT(log.Logs().back(), testing::StartsWith("console crash "));
}

TEST_F(Diagnostics, the_console_opens_from_the_menu_and_can_be_hidden) {
    Tool<DebugMenu>();
    Lines();
    Tap("Toggle");
    Tap("Console False");
    // The same button closes the menu again; the console stays open without it.
    Tap("Toggle");
    EngineLog::Info("a bat");
    Pass();
    EXPECT_THAT(Find("Console/Area/Log").GetInChildren<platform::Text>()->GetText(), testing::HasSubstr("a bat"));
    Tap("AutoWrite");
    EXPECT_EQ(Find("AutoWrite/Label").Get<platform::Text>()->GetText(), "AutoWriteFile False");
    Tap("Visible");
    EXPECT_FALSE(Find("Console/Area").IsActive());
    Tap("Visible");
    Tap("DeInit");
    // Visible only switches the area off, while DeInit takes the whole console out of the tree.
    EXPECT_EQ(Program->Ui().Root().Find("Console"), nullptr);
}

TEST_F(Diagnostics, the_menu_offers_what_is_there_and_calls_nobody_who_has_gone) {
    if (!kIsDebugBuild) GTEST_SKIP() << "Only the menu of a debug build has a profiler";
    int gold = 5, spent = 0;
    bool immortal = false;
    std::string world = "Vale";
    auto& options = Program->Services->Get<DebugOptions>();
    // The callbacks hold references to the locals above, so they may run only while those live.
    // The handle that comes back takes out the whole group at once.
    auto rows = options.Add({{.Category = "Purse",
                              .Title = "Gold",
                              .Kind = DebugOptionKind::Value,
                              .Read = [&] { return std::to_string(gold); },
                              .Write = [&](const std::string& value) { gold = std::stoi(value); }},
                             DebugAction(
                                 "Purse", "Spend", [&] { ++spent; }, -1),
                             DebugFlag(
                                 "Purse", "Immortal", [&] { return immortal; }, [&](bool value) { immortal = value; }),
                             {.Category = "World",
                              .Title = "Id",
                              .Kind = DebugOptionKind::Value,
                              .Read = [&] { return world; },
                              .Write = [&](const std::string& value) { world = value; },
                              .Choices = {"Vale", "Moor"}}});
    auto& menu = Tool<DebugMenu>();
    EXPECT_FALSE(menu.IsPositionOverMenu({10, 500}));
    // Alt+D opens the menu. The repeated event of a held key must not count as a second press,
    // which would close it.
    Press(SDLK_d, KMOD_LALT);
    Press(SDLK_d, KMOD_LALT, true);   // still held
    // The right edge of the menu lies between 700 and 703 on a screen 1080 wide.
    EXPECT_TRUE(menu.IsPositionOverMenu({700, 500}));
    EXPECT_FALSE(menu.IsPositionOverMenu({703, 500}));

    Tap("World...");
    Tap("Id...");
    // An option with choices has a page of its own. Picking one writes it and leads back to the
    // category, which reads the value afresh.
    EXPECT_EQ(Page(), "Back|Vale|Moor|");
    Tap("Moor");
    EXPECT_EQ(Page(), "Back|Id: Moor|Id...|");
    Tap("Back");

    Tap("Purse...");
    // The -1 given to Spend puts it before Gold, which was added first.
    EXPECT_EQ(Page(), "Back|Spend|Gold: 5|Immortal: false|");
    Tap("Spend");
    Tap("Immortal: false");
    // The tap comes first because the text goes to whichever field has the focus.
    const auto type = [&](const char* text) {
        Tap("Gold: 5/Field");
        Program->Services->Get<platform::TextFocus>().Field()->Type(text);
    };
    // std::stoi throws on "many" before gold is assigned, so it stays 5, and the menu shows the
    // failure.
    type("many");
    Tap("Go");
    EXPECT_TRUE(Find("Failure").IsActive());   // he reads why
    EXPECT_EQ(Page(), "Back|Spend|Gold: 5|Immortal: true|");
    type("12");
    // Return writes the value just as Go does, and a write that worked leaves the field empty.
    Press(SDLK_RETURN, 0);
    EXPECT_EQ(gold, 12);
    EXPECT_EQ(Find("Field").Get<platform::TextField>()->GetText(), "");

    options.AddOption(DebugAction("Purse", "Steal", [&] { ++spent; }));
    // An option added alone can be removed by its name; one that came with others answers only to
    // the handle of its group.
    EXPECT_TRUE(options.RemoveOption("Purse", "Steal"));
    EXPECT_FALSE(options.RemoveOption("Purse", "Spend"));   // one of several
    rows.Remove();                                          // what they belong to has ended
    // The open page still has its old rows. The tap calls nothing, and the page drawn after it
    // shows bare titles, as there is no value left to read.
    Tap("Spend");
    EXPECT_EQ(Page(), "Back|Spend|Gold|Immortal|");
    EXPECT_EQ(spent, 1);
    // Closed and opened again, the menu starts at its top page, where Purse and World no longer
    // stand.
    Press(SDLK_d, KMOD_LALT);
    Press(SDLK_d, KMOD_LALT);
    EXPECT_EQ(Page(), "Console False|Profiler...|Exit|");
    Tap("Exit");
    EXPECT_TRUE(Device.HasQuit);
}

/// Time passes only when the test says so.
struct Stopwatch {
    std::chrono::steady_clock::time_point Now;
    // Rounds to whole microseconds, so 0.5625 ms passes as 563.
    void Pass(double milliseconds) { Now += std::chrono::microseconds(std::llround(milliseconds * 1000)); }
};

TEST(Samples, brackets_are_summed_over_the_frames) {
    Stopwatch watch;
    SampleTable table({"LoadLevel", "Ai_Move2"}, [&] { return watch.Now; });
    for (int i = 0; i < 40; ++i) {
        table.BeginSample(0);
        // Seven rounds of 0.3 ms and one of 3.9 make 6, and 32 rounds of 0.5625 make 18: 24 ms in
        // 40 brackets. A frame is counted after each second round, 20 in all.
        watch.Pass(i == 7 ? 3.9 : i < 8 ? 0.3 : 18.0 / 32);
        table.EndSample();
        if (i % 2) table.CountFrame();
    }
    table.StaticSamplesToShow = {0};
    // 24 ms over 20 frames give 1.20, 40 brackets over 20 frames give 2.0, then comes the count
    // itself, and 24 ms over 40 brackets give 0.60. The last column is the peak in whole
    // milliseconds.
    EXPECT_EQ(table.GetDump(), "LoadLevel: 1.20; 2.0; 40; 0.60; 4\n");
    table.Columns.UseShortName = true;
    // Short names drop the small letters and lower the capitals, and no line break parts the
    // entries. An unused name shows NaN, since 0 ms are divided by 0 brackets.
    EXPECT_EQ(table.GetDumpAll(), "ll: 1.20; 2.0; 40; 0.60; 4a_m2: 0.00; 0.0; 0; NaN; 0");
}

TEST(Samples, brackets_may_be_nested_deeper_than_there_are_names_and_never_closed_too_often) {
    std::vector<std::string> warnings;
    const auto listening = EngineLog::Listen([&](const auto& line) { warnings.push_back(line.Message); });
    Stopwatch watch;
    SampleTable table({"A", "B"}, [&] { return watch.Now; });
    table.BeginSample(0);
    table.BeginSample("Named");
    // A third bracket goes past the two names and draws a warning, but it is still kept: of the
    // four ends below only the last finds the stack empty.
    table.BeginSample(0);
    watch.Pass(5);
    table.EndSample();   // stops the time of A
    watch.Pass(2);
    table.EndSample();
    table.EndSample();
    table.EndSample();
    EXPECT_THAT(warnings, testing::ElementsAre(testing::HasSubstr("stack overflow"), testing::HasSubstr("size is 0")));
    table.CountFrame();
    // A has one clock for both its brackets. The inner end stops it at 5 ms and the outer one adds
    // nothing, so two brackets share 5 ms, 2.50 each. Named runs until 7.
    EXPECT_EQ(table.GetDumpAll(), "A: 5.00; 2.0; 2; 2.50; 5\nB: 0.00; 0.0; 0; NaN; 0\nNamed: 7.00; 1.0; 1; 7.00; 7\n");
}

TEST_F(Diagnostics, the_profiler_shows_what_was_measured_and_is_set_up_in_the_menu) {
    if (!kIsDebugBuild) GTEST_SKIP() << "Only a debug build has a profiler";
    Tool<DebugMenu>().Enable();
    auto& profiler = Tool<Profiler>();
    { PROFILE(SaveGame); }
    { PROFILE_NAMED("Shop"); }
    Pass();
    Tap("Profiler...");
    EXPECT_EQ(Page(),
              "Back|Visible False|Show All Static Samples True|Show All Dynamic Samples True|"
              "Clear Static Samples To Show 0|Clear Dynamic Samples To Show 0|Reset|Dump|Dump All|StaticSamples...|");
    // With this off, only the static samples picked below are shown; dynamic ones such as Shop
    // still all appear.
    Tap("Show All Static Samples True");
    Tap("StaticSamples...");
    Tap("DrawScene False");
    Tap("SaveGame False");
    profiler.SetVisible(true);
    Pass();
    EXPECT_THAT(Find("Profiler/Panel/Text").Get<platform::Text>()->GetText(),
                testing::MatchesRegex("SaveGame: .*; 1; .*\nDrawScene: .*; 0; .*\nShop: .*; 1; .*\n"));
    Tap("Profiler/Panel/Dump");
    // The name carries the fixture's clock, which stands still here, with points in place of the
    // colons.
    EXPECT_THAT(File("profiler_dump_2026-05-01 14.05.09.txt"), testing::StartsWith("SaveGame: "));
    Tap("Profiler/Panel/Reset");
    EXPECT_THAT(profiler.Samples().GetDump(), testing::HasSubstr("; 0; "));

    std::filesystem::remove_all(Folder / "Logs");
    std::ofstream(Folder / "Logs") << "a file where the folder should be";
    Tap("Profiler/Panel/Dump");   // fails, and the game goes on
    // Leads from the list of samples back to the profiler's page, where Dump All stands. A dump
    // that fails from there is shown in the menu.
    Tool<DebugMenu>().PopMenu();
    Pass();
    Tap("Dump All");
    EXPECT_TRUE(Find("Failure").IsActive());
}

TEST(Samples, a_placeholder_says_that_it_is_one) {
    const SampleEntry none;
    EXPECT_TRUE(none.IsFake());
    EXPECT_EQ(none.Name(), "FakeSampleEntry");
}

TEST_F(Diagnostics, assertions_name_the_object_that_they_are_about) {
    std::vector<std::string> lines;
    const auto listening = EngineLog::Listen([&](const auto& line) { lines.push_back(line.Message); });
    auto& door = Program->Services->Get<platform::Scene>().Create("Door");
    // Keeps the memory of the door, so that its address can still be asked about after Destroy.
    const Ref<platform::SceneObject> kept(&door);
    const auto fail = [] { return std::string("It is open"); };
    // The message comes from a function that is called only when the check fails; this one would
    // throw if it ran.
    engine::Assert::TestStrong(
        true, []() -> std::string { throw std::logic_error("made for nothing"); }, &door);
    engine::Assert::Test(false, fail, &door);
    // Test logs and goes on, TestStrong logs and throws: two lines and one error, with the
    // object's path in each.
    EXPECT_EQ(ErrorOf([&] { engine::Assert::TestStrong(false, fail, &door); }), "It is open (/Door)");
    EXPECT_THAT(lines, testing::ElementsAre("It is open (/Door)", testing::StartsWith("It is open (/Door)")));
    EXPECT_TRUE(IsAlive(&door));
    door.Destroy();
    EXPECT_FALSE(IsAlive(kept.Get()));
    EXPECT_FALSE(IsAlive(nullptr));
}

TEST(Help, links_lead_to_a_page_and_a_place_on_it) {
    EXPECT_EQ(WikiUrlIT("https://wiki", 42, "intro").Url, "https://wiki/page?id=42#intro");
}

}   // namespace
