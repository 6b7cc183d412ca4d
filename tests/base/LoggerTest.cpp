/*
 * Follows a message from Logger to the engine log and to subscribers, then through the loggers
 * that filter or group. Caught stands in for the engine's output for the length of a test, so the
 * tests can compare everything written as one string. Soft checks are covered here because their
 * failures end up in the same log.
 */
#include "base/log/Logger.h"

#include <gtest/gtest.h>

#include "ErrorOf.h"
#include "base/checks/Assert.h"
#include "base/checks/Guards.h"
#include "base/log/EngineLog.h"
#include "base/log/LogSinks.h"
#include "base/log/LoggerOutputEngine.h"

namespace base {
namespace {

/// Catches what reaches the engine log while the test runs.
struct Caught {
    // The output keeps a pointer to this object, so it must stay where it is until the destructor
    // takes the output back.
    Caught() {
        EngineLog::SetOutput([this](const EngineLog::Line& line) {
            Text += std::string(base::NameOf(line.Level)) + ":" + line.Message + "|";
        });
    }
    ~Caught() { EngineLog::SetOutput({}); }
    std::string Text;
};

TEST(Logger, reaches_the_engine_log_and_whoever_listens) {
    Caught caught;
    std::string heard;
    const auto listening =
        Logger::EventLog().Subscribe([&](LogType type, std::string_view layer, const LogMessage& message) {
            heard += NameOf(type) + "/" + std::string(layer) + "/" + message.Text + "|";
        });
    Logger::Log("a {brace}");
    Logger::LogWarning("Pool", "slow");
    Logger::LogError(std::make_exception_ptr(std::runtime_error("broken")));
    // Listeners get type, layer and text apart. The engine log puts the layer in front in brackets
    // and adds an introduction to an exception.
    EXPECT_EQ(heard, "Info//a {brace}|Warning/Pool/slow|Error//broken|");
    EXPECT_EQ(caught.Text, "Log:a {brace}|Warning:[Pool] slow|Error:Exception occurred. broken|");
    EXPECT_EQ(ErrorOf([] { Logger::Log("two kinds at once", LogType::All); }),
              "LoggerOutputEngine. Unknown LogType All for message: two kinds at once");
    caught.Text.clear();
    Logger::Log("no kind", LogType::None);
    LoggerOutputEngine::Log(LogType::Assert, "", "by another way");
    // None is written as a plain line, and Assert comes out as a warning.
    EXPECT_EQ(caught.Text, "Log:no kind|Warning:by another way|");
}

TEST(Logger, soft_checks_log_and_go_on) {
    Caught caught;
    Guard::VerifySoft(true, "quiet");
    Guard::VerifySoft(false, "The door should be open", "someone waits", {}, "Map");
    Assert::Test(false, [] { return "lost"; });
    Assert::Throw("wrong");
    EXPECT_EQ(caught.Text, "Warning:[Map] The door should be open because someone waits.|Error:lost|Error:wrong|");
    // The same false value is only logged by Test but thrown by TestStrong.
    EXPECT_THROW(Assert::TestStrong(false), AssertException);
}

TEST(FilteredLogger, a_layers_own_mask_replaces_the_general_one) {
    const auto filter = std::make_shared<DefaultLogFilter>();
    const auto memory = std::make_shared<MemoryLogger>();
    filter->EnabledLogTypes = LogType::Error;
    filter->EnableLayer("Net", LogType::Info);
    // The refused call must leave Info in place. If All had been set, the error on "Net" below
    // would be kept and "dropped" would be found.
    EXPECT_THROW(filter->EnableLayer("Net", LogType::All), std::invalid_argument);
    FilteredLogger logger(filter, {memory});
    logger.Log(LogType::Info, "", "dropped");
    logger.Log(LogType::Error, "Net", "dropped");
    logger.Log(LogType::Info, "Net", "kept");
    logger.Log(LogType::Error, "", "kept too");
    EXPECT_EQ(memory->CurrentLog().find("dropped"), std::string::npos);
    EXPECT_NE(memory->CurrentLog().find(" [Net] Info\nkept\n\n"), std::string::npos);
    EXPECT_NE(memory->CurrentLog().find(" Error\nkept too\n\n"), std::string::npos);
}

TEST(GroupingLogger, tells_repeats_when_the_message_comes_again) {
    // Within 10 seconds of a message that passed, repeats are held back. For 0, 1, 2, 12 the first
    // passes, 1 and 2 are counted, and 12 passes with the sum of 3 repeats in 12 seconds. For 0,
    // 11 there is just one repeat, so no count is told. For 0, 1, 2 no later message comes, so the
    // held ones are not mentioned.
    const struct {
        std::vector<int> Seconds;
        std::string Passed;
    } cases[] = {{{0, 1, 2, 12}, "hit|[3 in 12.000s]: hit|"}, {{0, 11}, "hit|hit|"}, {{0, 1, 2}, "hit|"}};
    for (const auto& [seconds, expected] : cases) {
        std::chrono::steady_clock::time_point now;
        // The logger reads its clock through this lambda, so setting now moves time without
        // waiting.
        GroupingLogger logger(10, [&] { return now; });
        std::string passed;
        const auto listening =
            logger.EventLog.Subscribe([&](LogType, std::string_view layer, const LogMessage& message) {
                if (layer.empty()) passed += message.Text + "|";
            });
        for (const int second : seconds) {
            now = std::chrono::steady_clock::time_point(std::chrono::seconds(second));
            logger.Log(LogType::Info, "", "hit");
            logger.Log(LogType::Info, "other", "hit");   // counted apart
        }
        EXPECT_EQ(passed, expected);
    }
}

}   // namespace
}   // namespace base
