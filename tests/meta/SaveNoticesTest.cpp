/*
 * Starts the game over six saves, sound and damaged, and notes which notices the player gets. Each
 * row says whether the preferences file can be read, which text was saved and whether anything can
 * be written. SaveNotices speaks to a navigation made for the test, whose builders put each notice
 * into one shared list instead of showing it.
 */
#include "SavedGame.h"
#include "base/log/EngineLog.h"
#include "meta/player/SaveNotices.h"
#include "meta/player/Screens.h"

using namespace meta;

namespace {

/// Notes what each popup tells, and closes it at once.
struct Popups final : public virtual engine::IPrecedentNavigation {
    // Both tasks are done from the start, so TellAsync has no player to wait for and its result
    // can be taken at once.
    struct Popup final : public virtual engine::IScreen {
        Task<engine::Value> EntryTask() override { return Task<engine::Value>::FromResult({}); }
        Task<engine::Value> ResultTask() override { return Task<engine::Value>::FromResult({}); }
        CancellationToken Ct() const override { return {}; }
        void Dispose() override {}
        Task<> DisposeAsync() override { return Task<>::Done(); }
        const ReactiveProperty<Task<>>& ShowEventStream() const override { return Shows; }
        const ReactiveProperty<Task<>>& HideEventStream() const override { return Shows; }
        CancellationToken VisibilityCt() const override { return {}; }
        ReactiveProperty<Task<>> Shows;
    };
    // Each setter gives back the builder itself, so that a chain of calls goes on. What is told
    // arrives through SetData, and the other arguments are dropped.
    struct Builder final : public virtual engine::IPrecedentBuilder {
        explicit Builder(std::vector<SaveNotice>& told) : Told(told) {}
        Ref<engine::IPrecedent> Entry() override { return New<Popup>(); }
        IPrecedentBuilder& AddEntryArgs(std::vector<engine::Value>) override { return *this; }
        IPrecedentBuilder& AddEntryArg(engine::Value) override { return *this; }
        IPrecedentBuilder& AddInstallArgs(std::vector<engine::Value>) override { return *this; }
        IPrecedentBuilder& AddInstallArg(engine::Value) override { return *this; }
        IPrecedentBuilder& SetData(const std::string&, engine::Value data) override {
            // The notice is expected as the first of the arguments packed into the data. If
            // SaveNotices packs them in another order, this line has to follow.
            Told.push_back(data.As<engine::Arguments>().front().As<SaveNotice>());
            return *this;
        }
        // Belongs to Popups, which therefore has to outlive its builders.
        std::vector<SaveNotice>& Told;
    };
    Ref<engine::IPrecedentBuilder> Build(std::string, CancellationToken) override { return New<Builder>(Told); }
    std::vector<SaveNotice> Told;
};

}   // namespace

TEST(SaveNotices, tell_once_what_was_lost_and_that_nothing_can_be_saved) {
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    const struct {
        bool IsFileSound;
        const char* Text;   // of the saved game, if there is one
        bool CanSave;
        std::vector<SaveNotice> Told;
    } starts[] = {{true, nullptr, true, {}},
                  {false, nullptr, true, {SaveNotice::Lost}},
                  {false, "{}", true, {}},   // of all that the file held, the game is whole
                  {true, "no game", true, {SaveNotice::Lost}},
                  {true, R"({"ExperienceState": 7, "UserState": {"Rating": 5}})", true, {SaveNotice::InParts}},
                  {true, "{}", false, {SaveNotice::MayNotSave}}};
    for (const auto& start : starts) {
        SCOPED_TRACE(start.Text ? start.Text : "no saved game");
        const TestContent content;
        // Has to happen before SavedGame is made, since the host gets the path of this file in its
        // constructor.
        if (!start.IsFileSound) std::ofstream(content.Preferences()) << "no preferences";
        SavedGame game(content);
        if (start.Text) game.Keep(start.Text, 13);
        // /dev/null is no folder, so no file can be made below it and writing fails whoever runs
        // the test.
        platform::Preferences refused("/dev/null/preferences");
        SaveNotices notices(game.Get<MetaSaveStorage>(), start.CanSave ? game.Get<platform::Preferences>() : refused,
                            game.Frames);
        Popups popups;
        // The second round must add nothing: each row expects one notice at most, and a repeated
        // one would make the lists differ.
        for (int i = 0; i < 2; ++i) notices.TellAsync(popups, {}).GetResult();
        EXPECT_EQ(popups.Told, start.Told);
    }
    EngineLog::SetOutput({});
}
