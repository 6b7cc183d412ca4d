// Objects without an owner are deleted at the end of a frame. Tests of plain rules run no frames, so each test ends
// one; what is still alive at the end of the program is reported as a leak. And no test may ask the graphics card for
// what it refuses.
#include "base/Object.h"
#include "base/log/EngineLog.h"
#include "base/objects/ObjectCounter.h"
#include "base/objects/ObjectWatch.h"
#include "platform/render/Gl.h"

/// The sanitizer guesses where the drivers' libraries keep what belongs to a thread. A wrong guess ended the search for
/// leaks, and with it the test, by "Tracer caught signal 11".
extern "C" const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
/// What graphics drivers never give back is not ours.
extern "C" const char* __lsan_default_suppressions() { return "leak:_mesa.so\nleak:libgallium\nleak:libLLVM"; }

namespace {

class DeletesReleased : public testing::EmptyTestEventListener {
    /// What nobody has dealt with would end the game. A test that wants such a failure takes the log's output.
    void OnTestStart(const testing::TestInfo&) override {
        base::EngineLog::SetOutput([](const base::EngineLog::Line& line) {
            if (line.Level == base::LogLevel::Exception) ADD_FAILURE() << "Nobody dealt with this: " << line.Message;
            else base::EngineLog::Print(line);
        });
    }
    void OnTestEnd(const testing::TestInfo&) override { base::Object::DeleteReleased(); }

    /// The sanitizer says where what is left was made; this says what it is.
    void OnTestProgramEnd(const testing::UnitTest&) override {
        base::ObjectCounter::DoSnapshot();
        std::vector<base::ObjectCounter::Link> left;
        for (const base::Object* object : base::ObjectWatch::Alive()) left.emplace_back(typeid(*object));
        if (!left.empty()) std::cerr << "Never deleted: " << base::ObjectCounter::CompareTypeWithSnapshot(false, 30);
    }
};

const bool kListens = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new DeletesReleased);
    base::ObjectWatch::Begin();
    static const auto listening = base::EngineLog::Listen([](const base::EngineLog::Line& line) {
        if (line.Message.starts_with(platform::kGlFault)) ADD_FAILURE() << line.Message;
    });
    return true;
}();

}   // namespace
