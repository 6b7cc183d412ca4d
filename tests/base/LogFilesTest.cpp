/*
 * Runs the file logger, the crash reporter and the path helpers against real files in a temporary
 * folder. The fixture catches the engine log in Logged, while the files are read back as bytes and
 * matched by patterns, since their times differ from run to run. The crash tests let a child
 * process fail and then read the reports it left, as only files outlive the child.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

#include "ErrorOf.h"
#include "TemporaryFolder.h"
#include "base/log/CrashReporter.h"
#include "base/log/LoggerFile.h"
#include "base/storage/FileUtils.h"

using namespace base;
using testing::HasSubstr;
using testing::MatchesRegex;

namespace {

std::string TextOfFile(const std::filesystem::path& path) {
    std::ostringstream text;
    // Binary mode keeps the byte order mark and each \r\n as they were written.
    text << std::ifstream(path, std::ios::binary).rdbuf();
    return text.str();
}

/// The texts of all files in the order of their names.
std::vector<std::string> TextsIn(const std::filesystem::path& folder) {
    auto files = FileUtils::GetFiles(folder);
    // Names that differ only in their time sort from old to new. The tests rely on this when they
    // pick texts[1] or reports[0].
    std::ranges::sort(files);
    std::vector<std::string> texts;
    for (const auto& file : files) texts.push_back(TextOfFile(file));
    return texts;
}

class LogFiles : public testing::Test {
protected:
    LogFiles() {
        EngineLog::SetOutput([this](const EngineLog::Line& line) { Logged += line.Message + "|"; });
    }
    // The output holds a pointer to this fixture, so it is replaced before Logged is destroyed.
    ~LogFiles() override { EngineLog::SetOutput({}); }

    TemporaryFolder Folder;
    std::string Logged;
};
using LogFilesDeathTest = LogFiles;   // these run first, while there is one thread

}   // namespace

TEST_F(LogFiles, have_their_folders_and_the_first_free_name) {
    EXPECT_EQ(FileUtils::CreateLogfilePath(Folder.Path(), "run"), Folder / "Logs/run.txt");
    EXPECT_EQ(FileUtils::CreateCrashLogfilePath(Folder.Path(), "run"), Folder / "Crashes/run.log");
    const auto next = [&] { return FileUtils::GeneratePath(Folder / "Crashes", "run", ".log", 3); };
    for (const char* name : {"run.log", "run_1.log", "run_2.log"}) {
        EXPECT_EQ(next().filename(), name);
        // The name was only looked up above and becomes taken when the file is created, so this
        // second call yields the same path.
        std::ofstream(next()) << "taken";
    }
    EXPECT_THAT(ErrorOf(next), MatchesRegex("counter=4; and last fileName exist in '.*/run_3.log'"));
    // "run.log" has no underscore and does not match, which leaves two of the three files.
    EXPECT_EQ(FileUtils::GetFiles(Folder / "Crashes", "run_*.log").size(), 2u);
    EXPECT_EQ(FileUtils::GetAllDirectories(Folder.Path()).size(), 2u);
}

TEST_F(LogFiles, hold_each_message_with_its_time) {
    const std::string path = Folder / "log.txt";
    {
        LoggerFile file(path);
        file.Log(LogType::Info, "", "begun");
        // Set after the first message, so only the warning carries a stack trace.
        file.EnableStackTrace = LogType::Warning;
        file.Log(LogType::Warning, "Net", "slow");
        // The first logger still holds the file, so a second one on the same path must fail.
        EXPECT_NE(ErrorOf([&] { LoggerFile another(path); }), "");
    }
    const std::string day = "[0-9]{4}-[0-9]{2}-[0-9]{2} ", text = TextOfFile(path);
    const std::string name = day + "[0-9]{2}\\.[0-9]{2}\\.[0-9]{2} [0-9]{3}\n";
    const std::string time = day + "[0-9]{2}:[0-9]{2}:[0-9]{2}\\.[0-9]{5} ";
    // MatchesRegex has to match the whole text, and the dot must match line breaks too. The first
    // three bytes are the UTF-8 byte order mark.
    EXPECT_THAT(text, MatchesRegex("\xEF\xBB\xBFStart log at " + name + "\n" + time + "Info\nbegun\n\n" + time +
                                   "\\[Net\\] Warning\nslow\nStackTrace:\n.*\n\n\nEnd log at " + name));
    EXPECT_THAT(text, HasSubstr("TestBody()"));
    // The temporary logger is destroyed at the end of this statement, which has to write the
    // waiting message and the closing line before the file is read below.
    LoggerFile(path, LoggerFile::FlushOnThread).Log(LogType::Error, "", "appended");
    EXPECT_THAT(TextOfFile(path), MatchesRegex(".*End log at .*\nStart log at .*Error\nappended\n\n\nEnd log at .*"));
}

TEST_F(LogFiles, are_ended_and_begun_anew_when_they_have_grown) {
    {
        // The date in the name gives each further file a name of its own; a fixed name allows no
        // split.
        LoggerFile file(Folder / "log ?DATE?.txt", LoggerFile::FlushImmediate, {});
        file.MaxFileSize = 200;
        for (int i = 0; i < 20; ++i) {
            file.Log(LogType::Info, "", "message " + std::to_string(i) + ".");
            std::this_thread::sleep_for(std::chrono::milliseconds(2));   // names tell milliseconds apart
        }
    }
    const auto texts = TextsIn(Folder.Path());
    ASSERT_GT(texts.size(), 2u);
    std::string all;
    for (const auto& text : texts) all += text;
    for (int i = 0; i < 20; ++i) EXPECT_THAT(all, HasSubstr("message " + std::to_string(i) + "."));
    // With more than two files the second is neither the first nor the last, so it was begun by
    // one split and ended by another and carries both marks.
    EXPECT_THAT(texts[1],
                MatchesRegex(".*Start log at .*\n\n--- split file ---\n.*--- split file ---\n\nEnd log at .*"));
}

TEST_F(LogFiles, go_on_when_no_other_can_be_begun) {
    std::filesystem::create_directory(Folder / "logs");
    LoggerFile file(Folder / "logs/?DATE?.txt", LoggerFile::FlushImmediate, {});
    file.MaxFileSize = 1;
    // The open file moves along and can still be written, but the folder for the next one is gone,
    // so the split has to fail.
    std::filesystem::rename(Folder / "logs", Folder / "moved");
    file.Log(LogType::Info, "", "kept");
    const auto texts = TextsIn(Folder / "moved");
    EXPECT_THAT(texts.at(0), MatchesRegex(".*\nkept\n\n.* Warning\nFailed to split file log: .*"));
    EXPECT_TRUE(file.IsNeedSplitFile()) << "it may be tried again at once";
    // The next attempt less its delay is the moment of the last attempt, which can't lie in the
    // future.
    EXPECT_LE(file.FileSplitNextAttempt().value() - file.FileSplitNextAttemptDelay(), SystemClock().UtcNow());
}

TEST_F(LogFiles, tell_a_failure_once_even_if_it_comes_back_to_them) {
    LoggerFile file(Folder / "log.txt");
    file.MaxFileSize = 1;   // with a name that allows no second file
    // What Logger receives goes into the file, so a failure reported through Logger would return
    // to the file that failed and could go round without end.
    const auto listening = Logger::EventLog().Subscribe(
        [&](LogType type, std::string_view layer, const LogMessage& message) { file.Log(type, layer, message); });
    for (int i = 0; i < 3; ++i) Logger::Log("begun");
    file.Dispose();
    EXPECT_THAT(Logged, MatchesRegex("begun.*Can't write log file. Exception: For using MaxFileSize .*"));
    // The first and the last find are at the same place, so the failure was told exactly once.
    EXPECT_EQ(Logged.find("Can't"), Logged.rfind("Can't"));
}

TEST_F(LogFilesDeathTest, a_failure_that_nobody_handled_ends_a_tool_and_leaves_a_report) {
    const auto run = [&](const std::function<void()>& fail) {
        // A listener that throws while the failure is being logged must not keep the report from
        // being written; its own error is reported as well.
        Logger::EventLog().SubscribeForever([](LogType, std::string_view, const LogMessage& message) {
            if (message.Text.starts_with("Unhandled")) throw std::runtime_error("the log's window has gone");
        });
        CrashReporter reporter({.CrashPrefix = Folder / "tool"});
        // The last handlers may still start a thread that logs, and may throw; the exit code must
        // remain 1.
        reporter.EventFinally.SubscribeForever([] {
            std::thread([] { EngineLog::Warning("another thread ends"); }).join();
            throw std::runtime_error("ignored");
        });
        EngineLog::Info("not kept");
        EngineLog::Warning("the disk is nearly full");
        fail();
    };
    // An exception that leaves a thread ends in std::terminate, which by default aborts. Exit code
    // 1 therefore shows that the reporter took over.
    EXPECT_EXIT(run([] { std::thread([] { throw std::runtime_error("lost on a thread"); }).join(); }),
                testing::ExitedWithCode(1), "");
    EXPECT_EXIT(run([] { MakeUnhandled(std::make_exception_ptr(std::runtime_error("lost in a task")), "baking"); }),
                testing::ExitedWithCode(1), "");
    const auto reports = TextsIn(Folder.Path());
    ASSERT_EQ(reports.size(), 2u);
    const std::string line = std::string(78, '-') + "\r\n\n";
    EXPECT_THAT(reports[0], MatchesRegex("LogWarning at [-0-9]{10}T[0-9:.]{16}Z\nthe disk is nearly full\n" + line +
                                         "LogError at .*\nCan't log unhandled exception. Exception: "
                                         "the log's window has gone\n" +
                                         line +
                                         "LogError at .*\nUnhandledException ---> .*lost on a thread\n.*\n"
                                         "   --- End of UnhandledException stack trace ---\n" +
                                         line));
    EXPECT_THAT(reports[1], HasSubstr("baking: lost in a task\n"));
}

TEST_F(LogFiles, a_report_can_be_asked_for_and_loses_its_oldest_lines) {
    CrashReporter reporter({.CrashPrefix = Folder / "tool", .CrashReportMaxLength = 1000});
    // Each entry takes at least 135 characters with its heading and dividing line, so 20 of them
    // far exceed 1000. The dot after the number keeps "message 1." from being found in "message
    // 19.".
    for (int i = 0; i < 20; ++i) EngineLog::Warning("message " + std::to_string(i) + ".");
    EXPECT_TRUE(reporter.SaveClientCrashLog(7, "the player asks"));
    const auto reports = TextsIn(Folder.Path());
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_THAT(reports[0], testing::AllOf(HasSubstr("message 19."), HasSubstr("the player asks"),
                                           testing::Not(HasSubstr("message 2."))));
    EXPECT_THAT(FileUtils::GetFiles(Folder.Path())[0].filename().string(),
                testing::StartsWith("tool_player_7_crash_report_"));
}
