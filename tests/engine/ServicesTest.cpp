/*
 * Judges the engine's services by what comes out of them. A Program is a whole Host over a
 * TestContent, checked by its mixed samples, saved preferences and label texts; programs built in
 * turn on one TestContent share a preferences path, which plays a restart. The later tests drive
 * runtime and game helpers without a Host, and where a FrameLoop is involved time passes only
 * through RunFrame.
 */
#include "ScriptedServices.h"
#include "TestContent.h"
#include "engine/Host.h"
#include "engine/assets/SettingsLoader.h"
#include "engine/audio/SoundService.h"
#include "engine/game/EnumUtils.h"
#include "engine/game/GameUtils.h"
#include "engine/runtime/AsyncBus.h"
#include "engine/runtime/AsyncUpdate.h"
#include "engine/runtime/ChannelUtils.h"
#include "engine/runtime/TickableManager.h"
#include "engine/save/StateRegister.h"
#include "engine/text/LocalizationService.h"
#include "platform/audio/Audio.h"
#include "platform/preferences/Preferences.h"
#include "platform/scene/Scene.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"

using namespace engine;

namespace {

struct Player : ISingletonState {
    engine::SoundStates SoundStates;
    BOOST_DESCRIBE_CLASS(Player, (), (SoundStates), (), ())
};
class PlayerStorage final : public SaveStorage<Player> {
public:
    // Called in this body, where virtual calls already reach the overrides below; during the
    // base's construction they would not.
    explicit PlayerStorage(IStorage& storage) : SaveStorage("player", storage, nullptr) { Initialize(); }

protected:
    int BuildSaveVersion() const override { return 1; }
    Player GetDefaultData() override {
        Player player;
        player.SoundStates.States = {{SoundType::Music, {}}, {SoundType::Effect, {}}};
        return player;
    }
};

struct Program : Host {
    explicit Program(const TestContent& content) : Host(content.Paths(), content.Preferences(), "en") {
        RegisterState<PlayerStorage>(*Services);
    }
    /// How loud a tap is at its loudest.
    float LoudnessOfTap() {
        auto& audio = Services->Get<platform::Audio>();
        std::vector<float> samples(2 * 24'000);
        audio.Mix(samples);   // the buses reach their volume
        audio.Play("event:/UI/info_tap");
        audio.Mix(samples);
        float loudest = 0;
        for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
        return loudest;
    }
};

struct Lamp : virtual Object {
    int Oil = 0;
    BOOST_DESCRIBE_CLASS(Lamp, (), (Oil), (), ())
};
// Entry() returns the oil of the lamp it was built with, so a test can tell which configuration
// came in. The lamp must outlive it.
class Mine final : public Precedent {
public:
    explicit Mine(Lamp& lamp) : _lamp(lamp) {}
    int Entry() const { return _lamp.Oil; }

private:
    Lamp& _lamp;
};

}   // namespace

// References gives Mine the lamp called MineLamp, with Oil 7. Without it Mine would get the lamp
// added last, whose empty configuration leaves Oil at 0.
TEST(Host, builds_a_class_with_the_configuration_that_is_its_own) {
    const TestContent content;
    content.Write("config/ProjectContext.json", R"({"Entities": [{"Name": "Mine", "References": ["MineLamp"]}]})");
    content.Write("config/MineLamp.json", R"({"Oil": 7})");
    content.Write("config/Lamp.json", "{}");
    Program program(content);
    for (const char* name : {"MineLamp", "Lamp"})   // all others get the last one
        AddSettings<Lamp>(*program.Services, program.Services->Get<SettingsAssets>(), name);
    program.Registry.Add<Mine>();
    program.Start();
    const auto mine = program.Module().Build(std::string(TypeName<Mine>()), {})->Entry();
    EXPECT_EQ(mine->EntryTask().GetResult().As<int>(), 7);
}

// Each block ends its program before the next one opens the same preferences. Volumes from the
// first and the Effect mute from the second must be found again, and lifting the mute must bring
// back the half volume, not the full one.
TEST(SoundService, volumes_and_mutes_are_heard_and_survive_a_restart) {
    const TestContent content;
    float full = 0;
    {
        Program program(content);
        auto& sounds = program.Services->Get<ISoundService>();
        full = program.LoudnessOfTap();
        EXPECT_GT(full, 0.01f);
        sounds.SetVolume(SoundType::Music, 0.3f);   // not the tap's bus
        EXPECT_FLOAT_EQ(program.LoudnessOfTap(), full);
        sounds.SetVolume(SoundType::Effect, 0.5f);
    }
    {
        Program program(content);
        auto& sounds = program.Services->Get<ISoundService>();
        EXPECT_NEAR(program.LoudnessOfTap(), full / 2, full / 20);
        EXPECT_FLOAT_EQ(sounds.GetSoundParams(SoundType::Music).Volume, 0.3f);
        sounds.SetMute(SoundType::Master, true);
        EXPECT_LT(program.LoudnessOfTap(), full / 100);
        sounds.SetMute(SoundType::Master, false);
        sounds.SetMute(SoundType::Effect, true);
        EXPECT_LT(program.LoudnessOfTap(), full / 100);
    }
    Program program(content);
    auto& sounds = program.Services->Get<ISoundService>();
    EXPECT_LT(program.LoudnessOfTap(), full / 100);
    sounds.SetMute(SoundType::Effect, false);
    EXPECT_NEAR(program.LoudnessOfTap(), full / 2, full / 20);
}

TEST(Host, what_waits_to_be_saved_is_written_when_the_phone_puts_the_game_away) {
    const TestContent content;
    Program program(content);
    scripted::Device device;
    program.Services->Borrow<scripted::Device, platform::IDevice>(device);
    program.Start();
    program.Services->Get<ISoundService>().SetMute(SoundType::Music, true);
    // The file is copied right after this, so saving must be finished when Raise() returns.
    device.Suspending.Raise();
    const auto copy = content.Preferences().string() + ".copy";   // the program has its own in use
    std::filesystem::copy_file(content.Preferences(), copy);
    const platform::Preferences onDisk(copy);
    EXPECT_THAT(onDisk.GetText("vh_main_storageplayer"), testing::HasSubstr("\"Mute\": true"));
}

TEST(Localization, a_text_on_the_screen_follows_the_language_and_keeps_its_values) {
    const TestContent content;
    content.Write("texts/Test.txt", "KEY_TEST_DAY\n    en Day {[DayNumber]}\n    ru День {[DayNumber]}\n");
    Program program(content);
    auto& scene = program.Services->Get<platform::Scene>();
    platform::SceneObject& label = scene.CreateRectangle("Label", &program.Ui().Root());
    auto& text = label.AddComponent<platform::Text>(program.Ui());
    auto& localized = label.AddComponent<platform::LocalizedText>(program.Services->Get<platform::Localization>());
    // Nothing sets the key and value again after the language changes, so the label must keep
    // both.
    SetLocalization(localized, "KEY_TEST_DAY", {{LocalizationParams::DayNumber, "7"}});
    EXPECT_EQ(text.GetText(), "Day 7");

    auto& language = program.Services->Get<ILocalizationService>();
    language.SetLanguage("Russian");
    EXPECT_EQ(language.CurrentLanguage(), "Russian");
    EXPECT_EQ(text.GetText(), "День 7");
    language.SetLanguage("Klingon");
    EXPECT_EQ(language.CurrentLanguage(), "Russian");
}

TEST(AsyncUpdate, progress_ends_at_exactly_one_whatever_time_does) {
    FrameLoop frames;
    std::vector<float> calls;
    const auto note = [&](float progress) { calls.push_back(progress); };
    const auto third = AsyncUpdate::ProgressUpdateAsync(frames, note, 0.3f);
    EXPECT_TRUE(calls.empty());
    // Four frames reach 0.28 of the 0.3 s; the fifth overshoots to 0.35 and must still report 1,
    // not 1.17. The three left over must not bring any other last value.
    for (int i = 0; i < 8; ++i) frames.RunFrame(0.07f);
    EXPECT_TRUE(third.IsDone());
    EXPECT_TRUE(std::ranges::is_sorted(calls));
    EXPECT_EQ(calls.back(), 1);

    calls.clear();
    // Elapsed time over length would be 0/0 here, yet one frame must bring a single call with 1.
    frames.SetTimeScale(0);
    const auto none = AsyncUpdate::ProgressUpdateAsync(frames, note, 0);
    frames.RunFrame(0.07f);
    EXPECT_TRUE(none.IsDone());
    EXPECT_EQ(calls, std::vector<float>{1});

    calls.clear();
    frames.SetTimeScale(1);
    CancellationSource stop;
    // Each call gets the share of its own frame: two quarters of a second give 0.25 twice, not
    // 0.25 and 0.5. The frame after Cancel() adds nothing.
    const auto shares = AsyncUpdate::DeltaUpdateAsync(frames, note, 1, stop.Token());
    frames.RunFrame(0.25f);
    frames.RunFrame(0.25f);
    stop.Cancel();
    frames.RunFrame(0.25f);
    EXPECT_EQ(shares.Status(), TaskStatus::Cancelled);
    EXPECT_EQ(calls, (std::vector<float>{0.25f, 0.25f}));
}

// Nothing is kept for latecomers, so the 1 is lost, and nothing is filtered, so the repeated 3 is
// heard twice. No frame is run: a push reaches its listeners without one.
TEST(AsyncBus, whoever_listens_hears_every_push_from_then_on) {
    AsyncBus<int> bus;
    std::vector<int> first, second;
    CancellationSource stop;
    bus.Push(1);
    Forget(ForEachChange(
               bus, [&](int value) { first.push_back(value); }, stop.Token()),
           "the first listener");
    bus.Push(2);
    Forget(ForEachChange(bus, [&](int value) { second.push_back(value); }, {}), "the second listener");
    bus.Push(3);
    bus.Push(3);
    stop.Cancel();
    bus.Push(4);
    EXPECT_EQ(first, (std::vector<int>{2, 3, 3}));
    EXPECT_EQ(second, (std::vector<int>{3, 3, 4}));
}

TEST(TickableManager, taking_one_off_during_a_pass_skips_nobody_else) {
    struct Ticked final : ITickable {
        void Tick() override {
            ++Ticks;
            if (Then) Then();
        }
        int Ticks = 0;
        std::function<void()> Then;
    } a, b, c, d;
    FrameLoop frames;
    TickableManager manager(frames);
    for (Ticked* each : {&a, &b, &c}) manager.Register(*each);
    // In the first pass a leaves, its second Deregister doing nothing, and d joins in time to tick
    // in that same pass. b then removes c before its turn, so c stays at 0.
    a.Then = [&] {
        manager.Deregister(a);
        manager.Deregister(a);
        manager.Register(d);
    };
    b.Then = [&] { manager.Deregister(c); };
    frames.RunFrame(0.1f);
    EXPECT_EQ(std::tuple(a.Ticks, b.Ticks, c.Ticks, d.Ticks), std::tuple(1, 1, 0, 1));
    // Takes effect within the pass: b reaches 2, but d comes after it and stays at 1.
    b.Then = [&] { manager.Enabled = false; };
    frames.RunFrame(0.1f);
    EXPECT_EQ(std::tuple(b.Ticks, d.Ticks), std::tuple(2, 1));
}

// The 1 waits for the reader, the 2 reaches it while it listens, and the 3 comes after the
// cancellation and is not read. A default-made Channel accepts nothing, and TryWrite answers
// false.
TEST(ChannelUtils, keep_what_comes_before_anybody_reads) {
    const Channel<int> channel = ChannelUtils::Create<int>();
    ChannelUtils::TryWrite(channel, 1);
    std::vector<int> read;
    CancellationSource cancel;
    ChannelUtils::ReadAllForeachAsync(
        channel, [&](int value) { read.push_back(value); }, cancel.Token());
    ChannelUtils::TryWrite(channel, 2);
    cancel.Cancel();
    ChannelUtils::TryWrite(channel, 3);
    EXPECT_EQ(read, (std::vector{1, 2}));
    EXPECT_FALSE(ChannelUtils::TryWrite(Channel<int>(), 4));
}

// Equal cards share an entry, placed where the first of them stood. A name that is not in the deck
// has level -1.
TEST(AnalyticUtils, tell_each_kind_of_card_once) {
    const std::vector<AnalyticUtils::CardModel> deck{{"Kick", 3}, {"Stun", 1}, {"Kick", 3}};
    EXPECT_EQ(AnalyticUtils::SerializeCards(deck),
              R"([{"name":"Kick","level":3,"numCopies":2},{"name":"Stun","level":1,"numCopies":1}])");
    EXPECT_EQ(AnalyticUtils::GetLevel(deck, "Blink"), -1);
    EXPECT_EQ(AnalyticUtils::SerializeCards({}), "[]");
}

// Float fractions miss whole results by a hair. 0.15f lies just above 0.15, so a plain ceiling of
// 100 times it, worked out in double, gives 16; 0.84f lies just below 0.84, so a floor for 75
// gives 62. Real fractions still split: 50 % of 7 is 3.5, hence 4 and 3.
TEST(PercentUtils, whole_results_stay_whole) {
    const struct {
        int Value;
        float Percent;
        int Ceil, Floor;
    } cases[] = {{7, 50, 4, 3},  {100, 15, 15, 15},        {25, 60, 15, 15}, {75, 84, 63, 63},
                 {100, 1, 1, 1}, {10'000, 99, 9900, 9900}, {999, 1, 10, 9}};
    for (const auto& [value, percent, ceil, floor] : cases) {
        EXPECT_EQ(PercentUtils::GetCeilValue(value, percent), ceil) << percent << " % of " << value;
        EXPECT_EQ(PercentUtils::GetFloorPercent(value, percent), floor) << percent << " % of " << value;
    }
}

// Out of order, with a negative number and with First as a second name for Monday's 1. Values must
// come sorted as -1, 1, 2, 7 without a repeat, and excluding First excludes Monday.
enum class Weekday { Sunday = 7, None = -1, Monday = 1, Tuesday, First = Monday };
BOOST_DESCRIBE_ENUM(Weekday, Sunday, None, Monday, Tuesday, First)

TEST(EnumUtils, values_come_once_and_by_their_numbers) {
    using enum Weekday;
    EXPECT_THAT(EnumUtils::GetValues<Weekday>(), testing::ElementsAre(None, Monday, Tuesday, Sunday));
    EXPECT_THAT(EnumUtils::GetValuesExcept({None, First}), testing::ElementsAre(Tuesday, Sunday));
}
