/*
 * Makes failures happen and reads the report files that the crash reporter leaves in a temporary
 * folder. The reporter collects the engine log while it lives, writes a report when something goes
 * unhandled and asks the device to quit in the frame loop's own time. When a reporter is
 * constructed it also deals with the reports of earlier runs: it sends, keeps or removes them. The
 * tests therefore build several reporters over the same folder to stand for several starts of the
 * game. The files are the shared state between them, and the clock stands still so that times in
 * names and texts are known.
 */
#include "engine/diagnostics/CrashReporter.h"

#include <fmt/format.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "ScriptedServices.h"
#include "TemporaryFolder.h"
#include "base/storage/FileUtils.h"
#include "base/threads/FramesScope.h"
#include "engine/diagnostics/CrashLogs.h"
#include "engine/diagnostics/DeveloperWatch.h"
#include "platform/assets/TextLines.h"

using namespace engine;

namespace {

class Crashes : public testing::Test {
protected:
    Crashes() {
        Device.Folder = Folder.Path();
        // Keeps the provoked errors out of the test output; the destructor restores the output for
        // the tests that follow.
        EngineLog::SetOutput([](const EngineLog::Line&) {});
    }
    ~Crashes() override { EngineLog::SetOutput({}); }

    // The folder must exist, or the iterator throws. Its order is unspecified, so tests with
    // several reports compare them without regard to order.
    std::vector<std::string> Reports() const {
        std::vector<std::string> reports;
        for (const auto& entry : std::filesystem::directory_iterator(Folder / "Crashes")) {
            reports.push_back(platform::ReadWholeFile(entry.path(), "a report"));
        }
        return reports;
    }
    static void FailWith(const char* message) {
        MakeUnhandled(std::make_exception_ptr(std::runtime_error(message)), "a click");
    }

    TemporaryFolder Folder;
    scripted::Device Device;
    // Month, day, hour, minute and second all differ, so a swapped pair would show in the text:
    // the date reads 03/07/2025, month first.
    ManualClock Clock{DateTime::From(2025, 3, 7, 14, 5, 9)};
    FrameLoop Frames;
};

}   // namespace

TEST_F(Crashes, a_failure_that_nobody_handled_leaves_one_report_and_ends_the_game) {
    CrashReporter reporter(Frames, Device, Clock);
    EngineLog::Warning("the torch is low");
    // A warning alone writes no file; it waits in the log and appears at the head of the later
    // report.
    EXPECT_TRUE(Reports().empty());
    FailWith("no such room");
    // The first failure is already ending the game, so the second must not add a report.
    FailWith("a second one");
    EXPECT_TRUE(Device.HasQuit);
    ASSERT_EQ(Reports().size(), 1u);
    const std::string line(78, '-');
    EXPECT_THAT(Reports()[0],
                testing::StartsWith("Log:\nWarning at 03/07/2025 14:05:09\nthe torch is low\n\n" + line +
                                    "\n\nLog:\nException at 03/07/2025 14:05:09\na click: no such room\n"));
    EXPECT_THAT(Reports()[0], testing::HasSubstr("TestBody()"));   // where it was reported
    EXPECT_THAT(Reports()[0], testing::HasSubstr("\n\n" + std::string(150, '=') + "\nDevice Name: "));
    EXPECT_THAT(Reports()[0], testing::EndsWith("Model: test phone\nVersion: 1.0\n"));
}

TEST_F(Crashes, one_on_another_thread_is_reported_at_once_and_ends_the_game_with_the_next_frame) {
    CrashReporter reporter(Frames, Device, Clock);
    // Joined at once, so the report must have been written by the failing thread itself. Quitting
    // is left to the next frame.
    std::thread([] { FailWith("the network thread"); }).join();
    EXPECT_EQ(Reports().size(), 1u);
    EXPECT_FALSE(Device.HasQuit);
    Frames.RunFrame(0.1f);
    EXPECT_TRUE(Device.HasQuit);
}

TEST_F(Crashes, what_nothing_catches_is_reported_before_the_program_dies) {
    // The reporter is made inside the function because the death test runs it in a child process.
    // Of what happens there, the parent can see only the exit and the files on disk.
    const auto die = [&](void (*fail)()) {
        CrashReporter reporter(Frames, Device, Clock);
        fail();
    };
    // An exception that leaves a thread's function calls std::terminate, which aborts; no catch in
    // the main thread could receive it.
    const auto loseException = [] { std::thread([] { throw std::runtime_error("lost on a thread"); }).join(); };
    EXPECT_EXIT(die(loseException), testing::KilledBySignal(SIGABRT), "");
    EXPECT_EXIT(die(std::abort), testing::KilledBySignal(SIGABRT), "");   // a sanitizer keeps the other signals
    // The clock has not moved between the two deaths, and still neither report has replaced the
    // other.
    EXPECT_THAT(Reports(), testing::UnorderedElementsAre(testing::HasSubstr("lost on a thread"),
                                                         testing::HasSubstr("\nAborted\n")));
}

TEST_F(Crashes, the_next_start_hands_reports_on_and_keeps_what_cannot_be_sent) {
    CrashReporter(Frames, Device, Clock).SaveClientCrashLog();
    EXPECT_FALSE(Device.HasQuit);
    // The suffix marks a report as sent already, so the next start removes it without sending it
    // again.
    std::ofstream(Folder / "Crashes/crash_report_old_sended.log") << "old";
    // The sender throws, and the exception must not leave the constructor. The unsent report
    // stays, the marked one goes: one file is left.
    CrashReporter(Frames, Device, Clock, [](const std::string&) { throw std::runtime_error("no network"); });
    EXPECT_EQ(Reports().size(), 1u);
    CrashReporter(Frames, Device, Clock);   // with nobody to send it to
    EXPECT_EQ(Reports().size(), 1u);
    std::vector<std::string> sent;
    CrashReporter(Frames, Device, Clock, [&](const std::string& report) { sent.push_back(report); });
    EXPECT_EQ(sent.size(), 1u);
    EXPECT_TRUE(Reports().empty());
}

TEST_F(Crashes, reports_that_were_sent_may_be_marked_and_go_at_the_next_start) {
    std::vector<std::string> sent;
    // With false as the last argument, sent reports are renamed, not deleted at once.
    CrashReporter reporter(
        Frames, Device, Clock, [&](const std::string& report) { sent.push_back(report); }, false);
    reporter.SaveClientCrashLog();
    reporter.SendCrashLogs(FileUtils::GetFiles(reporter.CrashFolder()));
    const auto marked = FileUtils::GetFiles(reporter.CrashFolder());
    ASSERT_EQ(marked.size(), 1u);
    // The name is made from the clock's time, with dots in place of colons, and the suffix is put
    // before the extension.
    EXPECT_EQ(marked[0].filename(), "crash_report_2025-03-07 14.05.09 000_sended.log");
    reporter.CheckForNewCrashLogs();
    EXPECT_TRUE(Reports().empty());
    EXPECT_EQ(sent.size(), 1u);
    // The file was removed by the check above, so the renaming fails. This ends in the log and not
    // in an exception.
    CrashReporter::MarkCrashLogAsSent(marked[0]);
    EXPECT_THAT(reporter.CrashLog(), testing::HasSubstr("Can't rename file "));
}

TEST_F(Crashes, only_the_newest_reports_are_kept) {
    // Made by hand, as the old reports must be there before the reporter that thins them out.
    std::filesystem::create_directory(Folder / "Crashes");
    for (int year = 2000; year < 2030; ++year)
        std::ofstream(Folder / fmt::format("Crashes/crash_report_{}.log", year)) << year;
    const CrashReporter reporter(Frames, Device, Clock);
    // Of the 30 reports from 2000 to 2029, the 20 newest remain, so 2010 is the oldest that is
    // kept.
    EXPECT_THAT(Reports(), testing::AllOf(testing::SizeIs(20), testing::Contains("2029"), testing::Contains("2010")));
}

TEST_F(Crashes, a_report_tells_version_and_time_and_can_be_found) {
    CrashReporter reporter(Frames, Device, Clock);
    FailWith("no such room");
    const CrashLogs logs(Folder.Path());
    std::ofstream(reporter.LogsFolder() / "console_log.txt") << "begun";
    const auto files = logs.GetAllLogsAndCrashes();
    ASSERT_EQ(files.size(), 2u);
    // Crash reports come first in the list and logs after them, which the two indexes rely on.
    const auto info = CrashLogs::ParseCrashLog(files[0], {});
    EXPECT_EQ(info.Version, "1.0");
    EXPECT_EQ(info.Date, Clock.UtcNow());
    // A file without a version line gives "0", so parsing a plain log does not fail.
    EXPECT_EQ(CrashLogs::ParseCrashLog(files[1], {}).Version, "0");
    logs.DeleteLogs();
    EXPECT_TRUE(logs.GetAllLogsAndCrashes().empty());
}

TEST_F(Crashes, a_developers_run_leaves_its_log) {
    const FramesScope scope(Frames);
    {
        // Lives in a block of its own, so that the watch has ended and its file is complete before
        // the file is read.
        const DeveloperWatch watch(Device);
        EngineLog::Warning("the torch is low");
    }
    const auto files = FileUtils::GetFiles(Folder / "Logs", "run *.txt");
    ASSERT_EQ(files.size(), 1u);
    EXPECT_THAT(platform::ReadWholeFile(files[0], "the log"), testing::HasSubstr(" Warning\nthe torch is low\n"));
}

TEST_F(Crashes, a_long_run_keeps_its_last_lines) {
    CrashReporter reporter(Frames, Device, Clock);
    for (int i = 0; i < 3000; ++i) EngineLog::Warning("line " + std::to_string(i));
    // More than 40 characters for each of the 3000 warnings, so up to here nothing has been cut.
    EXPECT_GT(reporter.CrashLog().size(), 120'000u);
    // Set after the log has grown, so the limit has to shorten what is already stored.
    reporter.MaximumLogLength(10'000);
    FailWith("at last");
    const std::string report = Reports().at(0);
    // Twice the limit leaves room for the failure itself, the call stack and the device data,
    // which are added to the log.
    EXPECT_LT(report.size(), 20'000u);
    EXPECT_THAT(report, testing::HasSubstr("line 2999\n"));
    // The line break in the pattern makes it mean number 9 alone, one of the earliest lines, and
    // not 90 or 900.
    EXPECT_THAT(report, testing::Not(testing::HasSubstr("line 9\n")));
}
