/*
 * Plays small sounds, written as text into a temporary folder, and measures what comes out of the
 * mixer. Time moves in two ways: Run lets frames pass, and Loudness mixes the next tenth of a
 * second, which also carries the sounds forward. Most tests compare such measurements before and
 * after a change. The others check the loudspeaker with its device, the synthesizer's faults and
 * repeats, the packed format, and the loudness and joins of the game's own sounds.
 */
#include "platform/audio/Audio.h"

#include <SDL.h>
#include <sys/socket.h>
#include <sys/un.h>

#include <fstream>
#include <thread>

#include "ErrorOf.h"
#include "TemporaryFolder.h"
#include "base/log/EngineLog.h"
#include "platform/assets/TextLines.h"
#include "platform/audio/Speaker.h"
#include "platform/audio/Synth.h"

using namespace platform;

namespace {

// The sum of the squares. Loudness divides it by the number of samples and takes the root, so a
// steady 0.5 measures as 0.5, whatever its sign.
double Energy(std::span<const float> samples) {
    double sum = 0;
    for (const float sample : samples) sum += sample * sample;
    return sum;
}

/// A game without a sound device, whose time runs as the test wants.
class AudioTest : public testing::Test {
protected:
    AudioTest() {
        Write("ding", "voice a\n  pitch 500\n  sine 1\n  envelope 0.01 0.3 0.1\n");
        Write("hum", "length 0.5\nloop\nvoice a\n  pitch 200\n  sine 1\n  envelope 0 0.5 0\n");
        Write("drums", "length 0.5\nloop\nvoice a\n  pitch 800\n  sine 1\n  envelope 0 0.5 0\n");
        // The volume of 0.001 keeps victory, comic and shield themselves out of the measurement:
        // what Loudness finds beside them is the sound they are meant to quieten. The indented
        // line gives the music a second layer that depends on the parameter Danger.
        Write("events",
              "event:/ding Effect ding\nevent:/hum Effect hum\nevent:/music Music hum\n  drums Danger 0 1\n"
              "event:/victory Effect ding volume 0.001 fade 2 hush 0.9\nevent:/other Music tune\n"
              "event:/comic Music ding volume 0.001 hush 1\nevent:/shield Effect ding volume 0.001 covers hum\n");
        Write("tune", "length 8\nloop\nvoice a\n  pitch 200\n  sine 1\n  envelope 0 2 0\n");   // then silence
        Sounds = New<Audio>(Frames, ContentPaths{_folder.Path(), _folder / "baked"});
        EngineLog::SetOutput([this](const EngineLog::Line& line) { Log.push_back(line.Message); });
    }
    // The log's output is shared by the whole program and the function set above holds this
    // fixture, so it has to be taken out before the fixture is gone.
    ~AudioTest() override { EngineLog::SetOutput({}); }

    void Write(const std::string& name, const char* text) {
        std::filesystem::create_directories(_folder / "sounds");
        std::ofstream(_folder / ("sounds/" + name + ".txt")) << text;
    }
    void Run(float seconds) {
        // Only whole frames are run, so the time is rounded up: 0.32 seconds become seven frames,
        // or 0.35. The rounding of floats can add one more, and no test may rely on the exact
        // frame.
        for (float rest = seconds; rest > 0; rest -= 0.05f) Frames.RunFrame(0.05f);
    }
    /// How loud the next tenth of a second is.
    double Loudness() {
        // Two samples for each frame of sound, one for each side.
        std::vector<float> samples(Wave::kRate / 10 * 2);
        Sounds->Mix(samples);
        return std::sqrt(Energy(samples) / static_cast<double>(samples.size()));
    }

private:
    TemporaryFolder _folder;

public:
    std::vector<std::string> Log;
    // Declared before Sounds, which is made with it: members go in reverse order, so the fixture
    // lets go of the audio first.
    FrameLoop Frames;
    Ref<Audio> Sounds;
};

TEST_F(AudioTest, awaiting_a_sound_ends_when_it_has_ended_even_without_a_device) {
    const Task<> playing = Sounds->PlayAsync("event:/ding", {});
    // The envelope of the ding adds up to 0.41 seconds, so 0.3 is too early and 0.55 is late
    // enough.
    Run(0.3f);
    EXPECT_FALSE(playing.IsDone());
    Run(0.25f);
    EXPECT_TRUE(playing.IsDone());
}

TEST_F(AudioTest, cancelling_fades_the_sound_out_and_ends_the_wait) {
    CancellationSource screen;
    const Task<> playing = Sounds->PlayAsync("event:/hum", screen.Token());
    Run(1);
    const double before = Loudness();
    EXPECT_GT(before, 0.05);
    screen.Cancel();
    // The wait ends at once, while the sound itself still needs a moment to fade. The next tenth
    // is therefore quieter than before but not silent, which would be heard as a click.
    EXPECT_EQ(playing.Status(), TaskStatus::Cancelled);
    const double fading = Loudness();
    EXPECT_GT(fading, 0.01);
    EXPECT_LT(fading, before);
    Run(0.3f);
    EXPECT_EQ(Loudness(), 0);

    CancellationSource turn;   // over before anybody heard that it began
    Sounds->Play("event:/ding", turn.Token());
    // Nothing has been mixed since Play, so there is nothing to fade and not even a short tail may
    // sound.
    turn.Cancel();
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(AudioTest, a_path_without_a_sound_is_logged_and_no_path_is_silence) {
    Sounds->Play("event:/nothing");
    EXPECT_EQ(Log, std::vector<std::string>{"Not valid sound event:/nothing"});
    Log.clear();
    Sounds->Play("");
    EXPECT_TRUE(Log.empty());
    // A task for an unknown sound is done from the start, so a caller with a mistyped path does
    // not hang.
    EXPECT_TRUE(Sounds->PlayAsync("event:/nothing", {}).IsDone());
    EXPECT_FALSE(Sounds->Create("event:/nothing").IsValid());
}

TEST_F(AudioTest, an_instance_belongs_to_its_maker_until_it_is_released) {
    SoundInstance steps = Sounds->Create("event:/hum");
    EXPECT_TRUE(steps.IsValid());
    EXPECT_FALSE(steps.IsOneShot());
    // The ding has no loop line and ends by itself; the hum repeats until it is stopped, which is
    // what IsOneShot tells apart.
    EXPECT_TRUE(Sounds->Create("event:/ding").IsOneShot());
    for (int i = 0; i < 2; ++i) {   // again and again
        steps.Start();
        Run(2);
        EXPECT_EQ(steps.State(), PlaybackState::Playing);
        steps.Stop();
        EXPECT_EQ(steps.State(), PlaybackState::FadingOut);
        Run(0.5f);
        EXPECT_EQ(steps.State(), PlaybackState::Stopped);
    }
    steps.Start();
    steps.Release();   // never stopped: it must not hum for ever
    EXPECT_FALSE(steps.IsValid());
    Run(0.5f);
    EXPECT_EQ(Loudness(), 0);
    // A released instance stays a harmless object: Start is ignored and raises nothing.
    steps.Start();
    EXPECT_EQ(Loudness(), 0);

    SoundInstance late = Sounds->Create("event:/hum");
    // The instance outlives the audio it came from. The loop must still run a frame, and Stop must
    // do nothing, though there is no longer anything to stop.
    Sounds = nullptr;
    Frames.RunFrame(0);
    late.Stop();
    EXPECT_FALSE(late.IsValid());
}

TEST_F(AudioTest, buses_and_parameters_change_what_is_heard) {
    Sounds->Play("event:/music");
    // Thrown away, as after the later changes: the first tenth may still hold a transition and
    // would spoil the comparison.
    Loudness();
    const double calm = Loudness();
    Sounds->SetParameter("Danger", 1);
    // Two seconds for the second layer to come in. Two equally loud tones of different pitch
    // measure about 1.41 times one alone, so the limit of 1.15 leaves room for a quieter layer.
    for (int i = 0; i < 20; ++i) Loudness();
    EXPECT_GT(Loudness(), 1.15 * calm);

    Sounds->SetBusVolume("bus:/Effect", 0);   // not its bus
    Sounds->SetBusMute("bus:/Music", true);
    Loudness();
    EXPECT_EQ(Loudness(), 0);
    Sounds->SetBusMute("bus:/Music", false);
    Loudness();
    // Danger is still 1, so the music comes back with its second layer and is louder than it was
    // when calm.
    EXPECT_GT(Loudness(), calm);
    EXPECT_THROW(Sounds->SetBusVolume("bus:/Voices", 1), std::invalid_argument);
}

TEST_F(AudioTest, music_makes_room_for_a_tune_and_comes_back) {
    Sounds->Play("event:/music");
    Loudness();
    const double before = Loudness();
    CancellationSource toast;
    Sounds->Play("event:/victory", toast.Token());
    Run(0.3f);
    toast.Cancel();   // the tune rings on for as long as it wants
    // Measured from 0.3 to 0.4 seconds, while the ding of 0.41 seconds still lasts. Cancelling
    // must bring neither the tune nor the hush to an early end.
    EXPECT_LT(Loudness(), 0.2 * before);
    // Leaves the music about 0.6 seconds after the end of the ding to return to its old loudness.
    Run(0.6f);
    EXPECT_NEAR(Loudness(), before, 0.1 * before);
}

TEST_F(AudioTest, one_music_leaves_before_the_next_comes_and_goes_on_later) {
    CancellationSource lobby, fight;
    Sounds->Play("event:/music", lobby.Token());
    const double whole = Loudness();
    lobby.Cancel();
    Sounds->Play("event:/other", fight.Token());
    double loudest = 0;
    // Both pieces are a tone of the same pitch and could add up if they overlapped. That no tenth
    // is clearly louder than one of them alone shows that the second waits for the first to leave.
    for (int i = 0; i < 15; ++i) loudest = std::max(loudest, Loudness());
    EXPECT_LT(loudest, 1.05 * whole);
    EXPECT_NEAR(Loudness(), whole, 0.1 * whole);
    Run(1.5f);   // its tune is over, and silence follows
    fight.Cancel();
    Run(2);
    Sounds->Play("event:/other");
    Run(1);
    // The tune sounds for two seconds and is then silent up to its eighth. Begun anew, it would be
    // heard one second after Play; silence shows that it went on from a later place.
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(AudioTest, music_that_is_asked_for_again_while_it_leaves_stays) {
    CancellationSource lobby;
    Sounds->Play("event:/music", lobby.Token());
    const double whole = Loudness();
    lobby.Cancel();
    Loudness();
    Sounds->Play("event:/music");
    // Neither a gap nor a fresh start may be heard: each tenth has to stay near the full loudness,
    // the first one included, although the fade had already begun.
    for (int i = 0; i < 10; ++i) EXPECT_NEAR(Loudness(), whole, 0.15 * whole);
}

TEST_F(AudioTest, a_comic_drives_out_the_music_before_it) {
    CancellationSource lobby;
    Sounds->Play("event:/music", lobby.Token());
    Loudness();
    lobby.Cancel();
    Sounds->Play("event:/comic");
    Run(0.3f);
    // The comic plays at a volume of 0.001 and so stays below this limit itself. Anything above it
    // would be the old music still fading.
    EXPECT_LT(Loudness(), 0.001);
}

TEST_F(AudioTest, many_of_the_same_at_one_moment_are_little_louder_than_one) {
    Sounds->Play("event:/ding");
    const double one = Loudness();
    // Lets the first ding end, so that it does not sound among the four.
    Run(1);
    for (int i = 0; i < 4; ++i) Sounds->Play("event:/ding");
    // Four equal waves begun together would add up to four times the loudness of one.
    EXPECT_LT(Loudness(), 2.2 * one);
}

TEST_F(AudioTest, what_another_sound_covers_is_heard_only_at_another_moment) {
    // Both orders, since a sound has to be silenced by one that is already there as well as by one
    // that comes after it at the same moment.
    for (const auto& [first, second] : {std::pair("event:/hum", "event:/shield"), {"event:/shield", "event:/hum"}}) {
        CancellationSource end;
        Sounds->Play(first, end.Token());
        Sounds->Play(second, end.Token());
        EXPECT_LT(Loudness(), 0.001) << first;
        end.Cancel();
        Run(1);
    }
    Sounds->Play("event:/shield");
    Run(0.1f);
    Sounds->Play("event:/hum");
    EXPECT_GT(Loudness(), 0.05);
}

TEST_F(AudioTest, a_stuck_device_keeps_nobody_waiting) {
    // Says that a device now asks for the samples, but nobody calls Mix here. Both the real clock
    // and the frames then pass the ding's 0.41 seconds, and its task has to end without a single
    // sample having been fetched.
    Sounds->SetDriven(true);
    const Task<> playing = Sounds->PlayAsync("event:/ding", {});
    std::this_thread::sleep_for(std::chrono::milliseconds(550));
    Run(0.6f);
    EXPECT_TRUE(playing.IsDone());
}

TEST_F(AudioTest, a_device_drives_the_time_of_the_sounds) {
    // Must be set before the Speaker is made, as the library chooses its driver when its audio is
    // started.
    setenv("SDL_AUDIODRIVER", "dummy", 1);   // plays in real time, into nothing
    {
        Speaker speaker(Sounds);
        constexpr SDL_AudioDeviceID kFirst = 2;   // the library's number for it
        const auto listen = [&] {
            while (SDL_GetAudioDeviceStatus(kFirst) != SDL_AUDIO_PLAYING) std::this_thread::yield();
            const Task<> playing = Sounds->PlayAsync("event:/ding", {});
            // Ten seconds of frame time at once must not end the sound: while a device plays, its
            // samples are the clock. The loop below then waits up to two seconds of real time.
            Frames.RunFrame(10);
            EXPECT_FALSE(playing.IsDone());
            for (int i = 0; i < 400 && !playing.IsDone(); ++i) {
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
                Frames.RunFrame(0);
            }
            EXPECT_TRUE(playing.IsDone());
        };
        listen();
        SDL_Event pulledOut{.type = SDL_AUDIODEVICEREMOVED};
        pulledOut.adevice.which = kFirst;
        // Closing the device frees its number, so the one the speaker opens next can get it again
        // and listen can wait for the same number.
        SDL_CloseAudioDevice(kFirst);
        speaker.Take(pulledOut);
        listen();
    }
    // Without the speaker the frames drive the time again, so running them is enough to end the
    // sound.
    const Task<> afterwards = Sounds->PlayAsync("event:/ding", {});
    Run(0.6f);
    EXPECT_TRUE(afterwards.IsDone());
}

TEST(Speaker, nobody_waits_for_a_sound_server_that_never_answers) {
    const TemporaryFolder folder;
    const auto play = [&] {
        const std::string path = folder / "server";
        sockaddr_un address{.sun_family = AF_UNIX};
        // One byte less than the field holds: the rest of the structure is zero, so the path
        // always ends in a zero.
        path.copy(address.sun_path, sizeof address.sun_path - 1);
        const int server = socket(AF_UNIX, SOCK_STREAM, 0);
        bind(server, reinterpret_cast<const sockaddr*>(&address), sizeof address);
        // Connections are taken into the queue but never accepted or answered, so a client
        // connects and then waits for a reply that does not come.
        listen(server, 1);
        setenv("SDL_AUDIODRIVER", "pulseaudio", 1);
        setenv("PULSE_SERVER", ("unix:" + path).c_str(), 1);
        const auto begin = std::chrono::steady_clock::now();
        FrameLoop frames;
        { Speaker speaker(New<Audio>(frames, platform::ContentPaths::Find())); }
        const bool isSoon = std::chrono::steady_clock::now() - begin < std::chrono::seconds(5);
        // Leaves without destructors or exit handlers, which could themselves wait for the silent
        // server. It ends only the child process of EXPECT_EXIT, so the changed environment does
        // not reach the other tests.
        std::_Exit(isSoon ? 0 : 1);
    };
    EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
}

TEST(Synth, faults_name_the_line_and_what_belongs_there) {
    // A fault in one line has to name the file and the line; for a fault of the whole sound only
    // the words are compared.
    const struct {
        const char *Patch, *Fault;
    } cases[] = {
        {"voice a\n  sinus 1", "x.txt:2: \"sinus\" says nothing in a voice"},
        {"voice a\n  notes 1/2 A3 H3", "x.txt:2: expected a note like A3"},
        {"voice a\n  lowpass 100>", "x.txt:2: expected a frequency"},
        {"length 900\n", "x.txt:1: a sound lasts at most 180 seconds"},
        {"loop\nvoice a\n  sine 1", "a loop needs a length"},
        {"", "the sound has no voice"},
        {"voice a\n  sine 1 0", "the sound is silent"},
    };
    for (const auto& c : cases)
        EXPECT_THAT(ErrorOf([&] { Synthesize("x.txt", c.Patch); }), testing::HasSubstr(c.Fault));
}

TEST(Synth, a_line_that_sounds_several_times_may_be_written_once) {
    const std::string head = "tempo 240\nbeats 5\nvoice a\n  string 1\n  notes 1/2 A3 . ";
    // Both forms fill the five beats: one for A3 and its rest, three for the repeated pair, one
    // for G4. Written in halves, G4 needs the dash to be held for its second half.
    const Wave once = Synthesize("x.txt", head + "\n  notes 1/2 C4! E4\n  times 3\n  notes 1 G4\n");
    const Wave written = Synthesize("x.txt", head + "C4! E4 C4! E4 C4! E4 G4 -\n");
    EXPECT_EQ(once.Samples, written.Samples);
}

TEST(Sounds, packing_adds_nothing_that_can_be_heard) {
    const Wave wave = Synthesize("x.txt",
                                 "length 1\nloop\nvoice a\n  pitch 300>900\n  triangle 1\n  noise 0.02\n"
                                 "  envelope 0.01 0.5 0.4\n  wide 8\n");
    const PackedWave packed = ReadWave(WriteWave(PackedWave(wave)));
    const Wave again = packed.Unpack();
    ASSERT_EQ(again.Samples.size(), wave.Samples.size());
    double sound = 0, fault = 0;
    for (std::size_t i = 0; i < wave.Samples.size(); ++i) {
        sound += std::pow(double(wave.Samples[i]), 2);
        fault += std::pow(double(wave.Samples[i] - again.Samples[i]), 2);
    }
    // In decibels: the energy of the difference must be less than about a three-thousandth of the
    // sound's own.
    EXPECT_LT(10 * std::log10(fault / sound), -35);

    // From anywhere, and over the seam.
    std::int16_t some[8];
    // A new reader starts two frames before the end, without having read what comes before. The
    // eight values are four frames of two sides: the last two of the loop, then its first two.
    PackedWave::Reader().Read(packed, wave.Frames() - 2, some);
    EXPECT_TRUE(std::equal(some, some + 4, again.Samples.end() - 4));
    EXPECT_TRUE(std::equal(some + 4, some + 8, again.Samples.begin()));
}

// Nobody can listen to each of them after each change, but these faults can be measured.
TEST(Sounds, the_games_sounds_are_clean_and_balanced) {
    const ContentPaths paths = ContentPaths::Find();
    for (const auto& [path, event] : ReadSoundTable(paths)) {
        for (const auto& layer : event.Layers) {
            SCOPED_TRACE(layer.Wave);
            const Wave wave = LoadWave(paths, layer.Wave).Unpack();
            const auto& samples = wave.Samples;
            int peak = 0;
            double sum = 0, squares = 0, loudest = 0;
            for (std::size_t i = 0; i < samples.size(); ++i) {
                peak = std::max(peak, std::abs(int{samples[i]}));
                sum += samples[i];
                squares += static_cast<double>(samples[i]) * samples[i];
                // Closes a block after 6400 samples and begins the next from zero. The rest at the
                // end is divided by 6400 as well, so a short last block counts as quieter than it
                // is.
                if (i % 6400 == 6399 || i + 1 == samples.size()) loudest = std::max(loudest, std::exchange(squares, 0));
            }
            // Measured against full scale, 32768: a steady value of a tenth of it gives -20. A
            // silent wave gives minus infinity and fails the lower limit.
            const double decibels = 10 * std::log10(loudest / 6400 / 32768 / 32768);
            EXPECT_LT(peak, 31000) << "it is cut off";
            EXPECT_LT(std::abs(sum / static_cast<double>(samples.size())), 60) << "it does not swing around silence";
            EXPECT_GT(decibels, -36);
            EXPECT_LT(decibels, -9);

            // A click is a jump that nothing around it prepares.
            const auto at = [&](int frame) {
                // Reads one side only and goes round the ends, so -1 is the last frame, and a
                // sound shorter than the 2000 frames below is not overrun.
                return int{samples[static_cast<std::size_t>(2 * ((frame + wave.Frames()) % wave.Frames()))]};
            };
            // The largest step from frame to frame near the beginning, but at least 50, so that a
            // soft start does not make the limit too strict. With 300 as the usual step, the seam
            // of a loop may jump by 600.
            int usual = 50;
            for (int i = 1; i < 2000; ++i) usual = std::max(usual, std::abs(at(i) - at(i - 1)));
            if (wave.Loops) EXPECT_LE(std::abs(at(0) - at(-1)), 2 * usual) << "its end does not join its beginning";
            else EXPECT_LT(std::abs(at(-1)), 50) << "it breaks off";
        }
    }
}

}   // namespace
