/*
 * Turns the text of a patch into a finished 16-bit stereo wave. Read builds a Patch from the
 * lines: the settings of the whole sound first, then voices, where each line changes the voice
 * opened last. Arrange must run before Play, because it gives a voice without notes its one note,
 * repeats the patterns and tells how long the buffers have to be. Play renders the notes one by
 * one with Sound and mixes them into a dry, a room and an echo bus, and Synthesize then loops or
 * trims the result and sets its loudness. All chance comes from generators with fixed seeds, so
 * the same patch gives the same notes each time.
 */
#include "platform/audio/Synth.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <numeric>
#include <optional>
#include <random>
#include <utility>
#include <vector>

#include "base/Text.h"
#include "platform/assets/TextLines.h"
#include "platform/audio/Limiter.h"

namespace platform {
namespace {

constexpr float kRate = Wave::kRate;
constexpr float kTurn = 2 * std::numbers::pi_v<float>;
constexpr float kLongest = 180;   // seconds; more is a slip of the pen
// Compared after the gain, so it is a level in the finished wave: about 64 decibels below full
// scale.
constexpr float kSilence = 0.0006f;
constexpr float kAccent = 1.5f;
constexpr float kLoose = 0.007f;   // seconds; how late a hand may be, so that a chord is not a machine's

/// A number that may glide through several values while a note sounds.
struct Glide {
    // Time is in seconds from the start of the note. It is empty until Over fills it in, if the
    // patch gave none.
    struct Point {
        float Value;
        std::optional<float> Time;
    };
    std::vector<Point> Points;

    /// Points without a time of their own stand evenly between those that have one.
    Glide Over(float seconds) const {
        Glide timed = *this;
        auto& points = timed.Points;
        if (!points.front().Time) points.front().Time = 0.0f;
        // An untimed last point lands at the end of the note, so one glide stretches with notes of
        // different lengths. The max keeps it from standing before a first point that has a later
        // time.
        if (!points.back().Time) points.back().Time = std::max(seconds, *points.front().Time);
        for (std::size_t known = 0, i = 1; i < points.size(); ++i) {
            if (!points[i].Time) continue;
            for (std::size_t j = known + 1; j < i; ++j) {
                points[j].Time = *points[known].Time + (*points[i].Time - *points[known].Time) *
                                                           static_cast<float>(j - known) /
                                                           static_cast<float>(i - known);
            }
            known = i;
        }
        return timed;
    }
    /// Positive values glide by equal ratios, as ears hear pitches.
    float At(float time) const {
        // Works only on the result of Over, since it reads each time without asking whether there
        // is one. Before the first point and after the last, their values hold.
        std::size_t next = 0;
        while (next < Points.size() && *Points[next].Time <= time) ++next;
        if (next == 0) return Points.front().Value;
        if (next == Points.size()) return Points.back().Value;
        const Point &a = Points[next - 1], &b = Points[next];
        // The search stopped at a point later than `time`, and the point before it is not later,
        // so the divisor is above 0 even when two points share a time.
        const float part = (time - *a.Time) / (*b.Time - *a.Time);
        // Halfway from 880 to 440 this gives 880 * 0.5^0.5, about 622, and not 660. Values at or
        // below 0 have no usable ratio and glide in a straight line.
        if (a.Value > 0 && b.Value > 0) return a.Value * std::pow(b.Value / a.Value, part);
        return a.Value + (b.Value - a.Value) * part;
    }
};

enum class Shape { Sine, Triangle, Saw, Square, String, Noise };
constexpr std::pair<std::string_view, Shape> kShapes[] = {{"sine", Shape::Sine},     {"triangle", Shape::Triangle},
                                                          {"saw", Shape::Saw},       {"square", Shape::Square},
                                                          {"string", Shape::String}, {"noise", Shape::Noise}};
struct Source {
    Shape Kind;
    float Ratio = 1, Volume = 1;
    float Fade = 0;   // seconds, if it dies before the rest of the voice
};

enum class Pass { Low, High, Band };
constexpr std::pair<std::string_view, Pass> kFilters[] = {
    {"lowpass", Pass::Low}, {"highpass", Pass::High}, {"bandpass", Pass::Band}};
struct Filter {
    Pass Kind;
    Glide Cutoff;
    float Resonance = 0.7f;
};

struct Note {
    // A stroke has length 0 and lasts as long as the voice's own Hold says; see Sound.
    float Start = 0, Length = 0;      // seconds
    std::optional<float> Frequency;   // none: the voice's own pitch
    float Strength = 1;
    float Shift = 0;   // half-tones, for its filters too
};

struct Voice {
    Glide Pitch{{{440, {}}}};
    std::vector<Source> Sources;
    std::vector<Filter> Filters;
    float BellRatio = 0;
    Glide BellDepth{{{0, {}}}};
    float Attack = 0.002f, Hold = 0, Fade = 0.3f;
    float VibratoRate = 0;
    Glide VibratoDepth{{{0, {}}}};
    float ScatterPitch = 0, ScatterStrength = 0;
    float Drive = 0, Volume = 1, Pan = 0, Wide = 0, Wet = 0, Far = 0;
    std::vector<Note> Notes;   // one pass of the pattern, or the strokes of `at`
    float PatternLength = 0;   // seconds; 0 if nothing repeats
    struct {
        std::size_t Note = 0;
        float Time = 0;
    } LastLine;   // where its notes begin, which `times` repeats
};

// Loudness is in decibels and applies to the loudest moment of the whole mix, so the volumes of
// the voices only matter relative to each other.
struct Patch {
    float Length = 0;   // seconds; 0: until it has faded
    float Tempo = 60, Loudness = -20, Room = 1.2f, EchoTime = 0.3f, EchoReturn = 0.35f;
    bool Loops = false;
    std::vector<Voice> Voices;
};

// ---- reading ----

Glide ReadGlide(TextLines& lines, std::string_view expected) {
    std::string_view word = lines.Word(expected);
    // `word` is eaten from the front below; the message needs it whole.
    const std::string whole(word);
    Glide glide;
    for (;;) {
        const auto end = std::min(word.find('>'), word.size());
        const std::string_view part = word.substr(0, end);
        const auto at = std::min(part.find('@'), part.size());
        const auto value = base::ParseNumber<float>(part.substr(0, at));
        // The 0 only says that nothing was wrong with a point that has no time. An empty optional
        // here means a time that is not a number; the point itself is stored without a time
        // further down.
        const auto time = at < part.size() ? base::ParseNumber<float>(part.substr(at + 1)) : std::optional(0.0f);
        // A time must be later than that of the point before. A point without a time counts as 0
        // here, so 880>440@0 is refused.
        const bool inOrder =
            glide.Points.empty() || at == part.size() || !time || *time > glide.Points.back().Time.value_or(0);
        if (!value || !time || !inOrder)
            lines.Fail(fmt::format("expected {}, like 440 or 880>440@0.05>400, and found \"{}\"", expected, whole));
        glide.Points.push_back({*value, at < part.size() ? time : std::nullopt});
        if (end == word.size()) return glide;
        word.remove_prefix(end + 1);
    }
}

float ReadBeats(TextLines& lines) {
    const std::string_view word = lines.Word("the length of a step in beats, like 1/2");
    const auto slash = std::min(word.find('/'), word.size());
    const auto above = base::ParseNumber<float>(word.substr(0, slash));
    // A number without a slash is divided by 1: "3/4" gives 0.75 and "2" gives 2.
    const auto below = slash < word.size() ? base::ParseNumber<float>(word.substr(slash + 1)) : std::optional(1.0f);
    if (!above || !below || *above <= 0 || *below <= 0)
        lines.Fail(fmt::format("expected the length of a step in beats, like 1/2, and found \"{}\"", word));
    return *above / *below;
}

float ReadNoteName(const TextLines& lines, std::string_view name) {
    // Octaves begin at C, and A4 is 440 Hz. Bb2 is 11 - 1 = 10 half-tones above its C; 10 + 12 *
    // (2 - 4) - 9 = -23, and 440 * 2^(-23/12) is about 116.5 Hz. Cb4 gets -1 and so sounds like
    // B3.
    constexpr int halfTones[] = {9, 11, 0, 2, 4, 5, 7};   // of A to G above C
    std::string_view rest = name;
    if (!rest.empty() && rest[0] >= 'A' && rest[0] <= 'G') {
        int tone = halfTones[rest[0] - 'A'];
        rest.remove_prefix(1);
        if (!rest.empty() && (rest[0] == '#' || rest[0] == 'b')) {
            tone += rest[0] == '#' ? 1 : -1;
            rest.remove_prefix(1);
        }
        if (rest.size() == 1 && rest[0] >= '0' && rest[0] <= '8')
            return 440 * std::exp2(static_cast<float>(tone + 12 * (rest[0] - '4') - 9) / 12);
    }
    lines.Fail(fmt::format(
        "expected a note like A3, C#4 or Bb2, a rest \".\", a hold \"-\" or a stroke x, and found \"{}\"", name));
}

void RepeatLine(TextLines& lines, Voice& voice) {
    const int times = static_cast<int>(lines.Number("how many times the line above sounds"));
    // A copy, because the loop below appends to the vector it was taken from.
    const std::vector<Note> once(voice.Notes.begin() + static_cast<std::ptrdiff_t>(voice.LastLine.Note),
                                 voice.Notes.end());
    const float length = voice.PatternLength - voice.LastLine.Time;
    // The length is 0 when no `notes` line stands above. The number includes the line that is
    // already there, so `times 4` adds three copies.
    if (times < 1 || length == 0 || static_cast<float>(times) * length > kLongest)
        lines.Fail("expected notes above, and a number above 0 that does not make the sound too long");
    for (int i = 1; i < times; ++i) {
        for (Note note : once) {
            note.Start += static_cast<float>(i) * length;
            voice.Notes.push_back(note);
        }
        // LastLine stays where it was, so a second `times` repeats what the first one made: 2 and
        // then 3 give the line six times.
        voice.PatternLength += length;
    }
}

void ReadNotes(TextLines& lines, Voice& voice, float beat) {
    // `beat` is in seconds. At tempo 120 it is 0.5, so a step of 1/2 lasts 0.25 seconds.
    const float step = ReadBeats(lines) * beat;
    voice.LastLine = {voice.Notes.size(), voice.PatternLength};
    // It starts behind all earlier notes, so a "-" at the beginning of a line does not reach back
    // into the line above and passes like a rest.
    std::size_t last = voice.Notes.size();   // the notes of the last chord, which "-" holds
    do {
        std::string_view word = lines.Word("a note");
        // A "!" that stands alone is left as it is and then fails as a note name.
        const bool isAccented = word.size() > 1 && word.back() == '!';
        if (isAccented) word.remove_suffix(1);
        if (word == "-") {
            // Every note of the chord grows by one step: "A3 - -" with steps of 0.25 seconds gives
            // a single note of 0.75.
            for (std::size_t i = last; i < voice.Notes.size(); ++i) voice.Notes[i].Length += step;
        } else {
            // A rest moves this too, so a "-" after a rest lengthens nothing.
            last = voice.Notes.size();
            if (word == "x" || word == "X") {
                voice.Notes.push_back({voice.PatternLength, 0, {}, word == "X" ? 1.0f : 0.6f});
            } else if (word != ".") {
                // The notes of A3+C#4+E4 get the same start and length. The min below keeps the
                // last name, which has no "+" behind it, from removing more than is there.
                while (!word.empty()) {
                    const auto end = std::min(word.find('+'), word.size());
                    voice.Notes.push_back({voice.PatternLength, step, ReadNoteName(lines, word.substr(0, end)),
                                           isAccented ? kAccent : 1});
                    word.remove_prefix(std::min(end + 1, word.size()));
                }
            }
        }
        voice.PatternLength += step;
    } while (!lines.Done());
}

// Returns false for a word it does not know and leaves the error to Read.
bool ReadVoiceLine(TextLines& lines, std::string_view word, Voice& voice, float beat) {
    for (const auto& [name, shape] : kShapes) {
        if (word != name) continue;
        Source source{shape};
        // Noise has no pitch to multiply, so its first number is already the volume: `noise 0.5`,
        // but `sine 2 0.5`.
        if (shape != Shape::Noise) source.Ratio = lines.Number("a multiple of the pitch");
        if (!lines.Done()) source.Volume = lines.Number("a volume");
        if (!lines.Done()) source.Fade = lines.Number("the seconds in which it dies");
        voice.Sources.push_back(source);
        return true;
    }
    for (const auto& [name, pass] : kFilters) {
        if (word != name) continue;
        Filter filter{pass, ReadGlide(lines, "a frequency")};
        // MovingFilter divides by the resonance, so it must stay above 0.
        if (!lines.Done()) filter.Resonance = std::max(0.1f, lines.Number("a resonance"));
        voice.Filters.push_back(std::move(filter));
        return true;
    }
    const std::pair<std::string_view, float*> numbers[] = {{"drive", &voice.Drive}, {"volume", &voice.Volume},
                                                           {"pan", &voice.Pan},     {"wide", &voice.Wide},
                                                           {"wet", &voice.Wet},     {"far", &voice.Far}};
    for (const auto& [name, number] : numbers) {
        if (word != name) continue;
        *number = lines.Number("a number");
        return true;
    }
    if (word == "pitch") {
        voice.Pitch = ReadGlide(lines, "a frequency");
    } else if (word == "bell") {
        voice.BellRatio = lines.Number("a multiple of the pitch");
        voice.BellDepth = ReadGlide(lines, "how much it bends");
    } else if (word == "envelope") {
        voice.Attack = lines.Number("the seconds it swells");
        voice.Hold = lines.Number("the seconds it holds");
        voice.Fade = lines.Number("the seconds it fades");
    } else if (word == "vibrato") {
        voice.VibratoRate = lines.Number("the number of swings a second");
        voice.VibratoDepth = ReadGlide(lines, "the depth in half-tones");
    } else if (word == "scatter") {
        voice.ScatterPitch = lines.Number("how many half-tones the strokes differ");
        // Play multiplies the strength by 1 minus a part of this. Above 1 that factor could become
        // negative.
        voice.ScatterStrength = std::clamp(lines.Number("how much softer some are"), 0.0f, 1.0f);
    } else if (word == "at") {
        // These strokes leave PatternLength alone, so a voice with no `notes` line plays them once
        // and does not start again.
        do voice.Notes.push_back({lines.Number("a time in seconds")});
        while (!lines.Done());
    } else if (word == "notes") {
        ReadNotes(lines, voice, beat);
    } else if (word == "times") {
        RepeatLine(lines, voice);
    } else {
        return false;
    }
    return true;
}

bool ReadHeadLine(TextLines& lines, std::string_view word, Patch& patch) {
    const auto above0 = [&](std::string_view what) {
        const float value = lines.Number(what);
        if (value <= 0) lines.Fail(fmt::format("expected {} above 0", what));
        return value;
    };
    // `beats` is turned into seconds with the tempo known so far, so `tempo` has to stand above
    // it: at tempo 120, 8 beats are 8 * 60 / 120 = 4 seconds.
    if (word == "length") patch.Length = above0("a length in seconds");
    else if (word == "tempo") patch.Tempo = above0("the beats per minute");
    else if (word == "beats") patch.Length = above0("a number of beats") * 60 / patch.Tempo;
    else if (word == "loop") patch.Loops = true;
    else if (word == "loudness") patch.Loudness = lines.Number("a number of decibels below 0");
    else if (word == "room") patch.Room = above0("how many seconds the room rings");
    else if (word == "echo")
        patch.EchoTime = above0("the time of the echo"),
        patch.EchoReturn = std::clamp(lines.Number("how much of it returns"), 0.0f, 0.9f);
    else return false;
    return true;
}

Patch Read(std::string shown, std::string text) {
    Patch patch;
    TextLines lines(std::move(shown), std::move(text));
    while (lines.NextLine()) {
        const std::string_view word = lines.Word("a word");
        if (word == "voice") {
            if (!lines.Done()) lines.Word("a name");   // for people
            // From here on the words of the head are refused, so the tempo is settled before the
            // first `notes` line is read.
            patch.Voices.emplace_back();
        } else if (patch.Voices.empty() ? !ReadHeadLine(lines, word, patch)
                                        : !ReadVoiceLine(lines, word, patch.Voices.back(), 60 / patch.Tempo)) {
            lines.Fail(fmt::format(
                "\"{}\" says nothing {}", word,
                patch.Voices.empty()
                    ? "before the first voice; use length, tempo, beats, loop, loudness, room, echo or voice"
                    : "in a voice; use sine, triangle, saw, square, string, noise, pitch, bell, envelope, "
                      "vibrato, scatter, lowpass, highpass, bandpass, drive, volume, pan, wide, wet, far, at, notes or "
                      "times"));
        }
        lines.End();
        if (patch.Length > kLongest) lines.Fail(fmt::format("a sound lasts at most {} seconds", kLongest));
        // A length of exactly 0 passes, because it means that none was given.
        if (patch.Length > 0 && patch.Length < 0.01f) lines.Fail("nothing can be heard in less than 0.01 seconds");
    }
    if (patch.Voices.empty()) lines.Fail("the sound has no voice");
    // LayEndOverBeginning folds the sound at this length and takes a remainder by it, so it cannot
    // be 0.
    if (patch.Loops && patch.Length == 0) lines.Fail("a loop needs a length or a number of beats");
    return patch;
}

// ---- sounding ----

using Samples = std::vector<float>;
// Rounds down. A negative float must not be cast to an unsigned type, so it becomes 0 first.
std::size_t FramesOf(float seconds) { return static_cast<std::size_t>(std::max(0.0f, seconds) * kRate); }

// The generator gives 32 bits. Without the lowest 8 they fit a float exactly: 0 to 2^24 - 1,
// divided by 2^23, less 1, runs from -1 to just below 1.
class Noise {
public:
    explicit Noise(std::uint32_t seed) : _generator(seed) {}
    /// From -1 to 1.
    float Next() { return static_cast<float>(_generator() >> 8) / (1 << 23) - 1; }

private:
    std::mt19937 _generator;
};

/// Rounds off the jump of a saw or square, which would otherwise sound harsh.
float Smoothed(float phase, float step) {
    // `step` is how far the phase moves in a frame, so only the frames right beside the jump
    // change. For a saw at phase 0 the correction is -1 and 2 * 0 - 1 - (-1) = 0; just before
    // phase 1 it is nearly +1 and the saw comes near 0 too, so both sides meet in the middle.
    // Needs a step below one half, or the two ranges would overlap.
    if (phase < step) {
        const float t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        const float t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}

/// A string keeps the kink that the finger gave it, which runs round and round and loses its edge.
class PluckedString {
public:
    /// The first frequency is its own for good.
    float Next(float frequency, Noise& noise) {
        // The length of the loop sets the pitch and is chosen on the first call, so later
        // frequencies change nothing. The upper limit leaves a loop of at least seven samples.
        if (_loop.empty()) Pluck(std::clamp(frequency, 20.0f, kRate / 8), noise);
        const float out = _loop[_at];
        const float now = _tuning * (out - _nowBefore) + _outBefore;   // later by a part of a frame
        // Mixing in the sample before dulls the string a little on every round, and delays it by
        // about _soft of a frame, which Pluck takes off the length.
        const float value = _keep * (now + _soft * (_nowBefore - now));
        _outBefore = out, _nowBefore = now;
        _loop[_at] = value;
        _at = (_at + 1) % _loop.size();
        return 2 * value;
    }

private:
    void Pluck(float frequency, Noise& noise) {
        constexpr float rings = 5;   // seconds
        // The loop is passed once per period, so `rings * frequency` rounds bring it down to a
        // thousandth. At 100 Hz that is 500 rounds and a factor of about 0.986.
        _keep = std::pow(0.001f, 1 / (rings * frequency));
        _soft = std::clamp(0.5f * std::sqrt(160 / frequency), 0.12f, 0.5f);   // thin strings stay bright for longer
        // A loop has whole samples, and a pitch rarely fits them. Here `length` is what remains
        // after the delay of _soft; `whole` goes into the loop and the rest, from 0.3 to 1.3
        // frames, is left to _tuning. With a period of 100.5 frames and _soft at 0.5, length is
        // 100, whole 99, the rest 1 and _tuning 0, which is a delay of exactly one frame.
        const float length = kRate / frequency - _soft, whole = std::floor(length - 0.3f);
        _tuning = (1 - (length - whole)) / (1 + (length - whole));
        _loop.resize(static_cast<std::size_t>(whole));

        constexpr float finger = 0.13f;   // where on the string; nearer to the end is sharper
        float edge = 0;
        for (std::size_t i = 0; i < _loop.size(); ++i) {
            // 0.87 over the first 13 percent and -0.13 over the others, which add up to nearly
            // nothing. The line below softens the edges and roughens them with noise from the
            // note's own generator.
            const float kink = static_cast<float>(i) < finger * whole ? 1 - finger : -finger;
            _loop[i] = edge += 0.85f * (0.5f * kink + 0.15f * noise.Next() - edge);
        }
        // What does not swing would stay in the string as a thump.
        const float mean = std::accumulate(_loop.begin(), _loop.end(), 0.0f) / whole;
        for (float& sample : _loop) sample -= mean;
    }

    Samples _loop;
    std::size_t _at = 0;
    float _keep = 0, _soft = 0, _tuning = 0, _outBefore = 0, _nowBefore = 0;
};

/// What is left of a fading sound after each sample: a thousandth at the end.
float FadeStep(float seconds) { return std::pow(0.001f, 1 / std::max(1.0f, seconds * kRate)); }

class Oscillator {
public:
    // The source is copied because Next wears down its Volume. The noise is shared by all
    // oscillators of a note and must outlive them; their order decides who gets which numbers.
    Oscillator(const Source& source, Noise& noise) : _source(source), _noise(noise) {
        // Saws and squares that begin together sound like one thin one.
        if (source.Kind == Shape::Saw || source.Kind == Shape::Square) _phase = (noise.Next() + 1) / 2;
        if (source.Fade > 0) _fadeStep = FadeStep(source.Fade);
    }
    /// `bend` shifts the phase by that many radians.
    float Next(float frequency, float bend) {
        _source.Volume *= _fadeStep;
        if (_source.Kind == Shape::Noise) return _source.Volume * _noise.Next();
        if (_source.Kind == Shape::String) return _source.Volume * _string.Next(frequency * _source.Ratio, _noise);
        // The limit keeps the step below one half, as Smoothed needs. Higher pitches stay at 0.45
        // of the sample rate.
        const float step = std::min(frequency * _source.Ratio / kRate, 0.45f);
        const float phase = _phase;
        _phase += step;
        _phase -= std::floor(_phase);
        switch (_source.Kind) {
            case Shape::Sine:
                return _source.Volume * std::sin(kTurn * phase + bend);
            case Shape::Triangle:
                return _source.Volume * (1 - 4 * std::abs(phase - 0.5f));
            case Shape::Saw:
                return _source.Volume * (2 * phase - 1 - Smoothed(phase, step));
            default: {
                // The square also jumps at phase 0.5. Turned by half, that jump lies at 0, where
                // Smoothed expects it, and it is subtracted because it goes down.
                const float half = phase < 0.5f ? phase + 0.5f : phase - 0.5f;
                return _source.Volume * ((phase < 0.5f ? 1.0f : -1.0f) + Smoothed(phase, step) - Smoothed(half, step));
            }
        }
    }

private:
    Source _source;
    Noise& _noise;
    float _phase = 0, _fadeStep = 1;
    PluckedString _string;
};

/// State-variable filter; stays stable while its cutoff moves.
class MovingFilter {
public:
    explicit MovingFilter(Pass kind) : _kind(kind) {}
    // Has to be called before the first Next: with _g at 0 the low and band outputs stay 0. The
    // tangent runs off to infinity at half the sample rate, so the cutoff stops at 0.45 of it.
    void Tune(float cutoff, float resonance) {
        _g = std::tan(kTurn / 2 * std::clamp(cutoff, 10.0f, 0.45f * kRate) / kRate);
        _k = 1 / resonance;
    }
    float Next(float in) {
        const float high = (in - (_k + _g) * _band - _low) / (1 + _g * (_g + _k));
        const float band = _g * high + _band;
        const float low = _g * band + _low;
        // _band and _low carry state into the next sample, so they change only after all three
        // outputs have been worked out from the old ones.
        _band = _g * high + band;
        _low = _g * band + low;
        // The factor _k takes the resonance out of the band's height: it makes the band narrower
        // but not louder at its middle.
        return _kind == Pass::Low ? low : _kind == Pass::High ? high : band * _k;
    }

private:
    Pass _kind;
    float _g = 0, _k = 1, _band = 0, _low = 0;
};

/// One note of a voice in one channel.
Samples Sound(const Voice& voice, const Note& note, float detune, std::uint32_t seed) {
    // The swelling counts as part of the note. With a length of 0.25, an attack of 0.002 and no
    // Hold, this is 0.248, so the fade begins at 0.25 and comes after the written length. Arrange
    // works out the end in the same way, and the two must agree.
    const float hold = std::max(voice.Hold, note.Length - voice.Attack);
    const float seconds = voice.Attack + hold + voice.Fade;
    Noise noise(seed);
    std::vector<Oscillator> oscillators;
    for (const Source& source : voice.Sources) oscillators.emplace_back(source, noise);
    std::vector<std::pair<MovingFilter, Glide>> filters;
    for (const Filter& filter : voice.Filters) filters.emplace_back(filter.Kind, filter.Cutoff.Over(seconds));
    const Glide pitch = voice.Pitch.Over(seconds), depth = voice.BellDepth.Over(seconds),
                vibrato = voice.VibratoDepth.Over(seconds);

    constexpr std::size_t glideEvery = 8;   // frames; finer steps cannot be heard
    // Scattered strokes move their filters along with the pitch. Noise ignores the frequency, so
    // this is the only way it can sound higher or lower.
    const float shift = std::exp2(note.Shift / 12);
    // This moves the lowpass filters only: strength 0.25 halves their cutoff, and an accent of 1.5
    // raises it by about 22 percent.
    const float bright = std::sqrt(note.Strength);   // whoever strikes harder wakes more high notes
    const float fadeStep = FadeStep(voice.Fade);
    float frequency = 0, bendDepth = 0, bellPhase = 0, fade = 1;
    Samples samples(FramesOf(seconds));
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const float time = static_cast<float>(i) / kRate;
        // Frame 0 is among these, so every filter is tuned before its first sample.
        if (i % glideEvery == 0) {
            const float halfTones = vibrato.At(time) * std::sin(kTurn * voice.VibratoRate * time) + detune + note.Shift;
            // A note with a frequency of its own ignores the voice's pitch glide, but vibrato,
            // detuning and shift still bend it.
            frequency = (note.Frequency ? *note.Frequency : pitch.At(time)) * std::exp2(halfTones / 12);
            bendDepth = depth.At(time);
            for (std::size_t f = 0; f < filters.size(); ++f)
                filters[f].first.Tune(
                    filters[f].second.At(time) * shift * (voice.Filters[f].Kind == Pass::Low ? bright : 1),
                    voice.Filters[f].Resonance);
        }
        // Counted in turns and kept below 1, so that it stays exact in long notes. It swings at
        // BellRatio times the pitch and pushes the phase of the sines, which gives them overtones.
        bellPhase += frequency * voice.BellRatio / kRate;
        bellPhase -= std::floor(bellPhase);
        const float bend = bendDepth == 0 ? 0 : bendDepth * std::sin(kTurn * bellPhase);

        float value = 0;
        for (Oscillator& oscillator : oscillators) value += oscillator.Next(frequency, bend);
        for (auto& [filter, cutoff] : filters) value = filter.Next(value);
        // With an attack of 0 this branch is not taken, so nothing is divided by 0. In the fade,
        // `fade` shrinks by one factor per sample and saves a power for each.
        if (time < voice.Attack) value *= time / voice.Attack;
        else if (time > voice.Attack + hold) value *= fade *= fadeStep;
        // After the envelope: a blow is harsh while it is loud, and dies clean.
        if (voice.Drive > 0) value = std::tanh(value * (1 + voice.Drive)) / std::tanh(1 + voice.Drive);
        samples[i] = value * note.Strength * voice.Volume;
    }
    // The fade ends a thousand times softer, not at nothing.
    const std::size_t last = std::min<std::size_t>(samples.size(), 64);
    // Counts from the end: the last sample is multiplied by 0, the one before it by 1/64 in a note
    // of 64 samples or more.
    for (std::size_t i = 0; i < last; ++i)
        samples[samples.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(last);
    return samples;
}

struct Stereo {
    Samples Left, Right;
    explicit Stereo(std::size_t frames) : Left(frames), Right(frames) {}
};

// What would run past the end of `to` is dropped. A volume of 0 returns at once, so voices without
// room or echo cost nothing there.
void Add(Samples& to, const Samples& from, std::size_t at, float volume) {
    if (volume == 0) return;
    for (std::size_t i = 0; i < from.size() && at + i < to.size(); ++i) to[at + i] += from[i] * volume;
}

/// Smears a stroke over 50 ms: without it, a room answers a drum with single echoes.
void Diffuse(Samples& samples, const std::array<std::size_t, 4>& lengths) {
    constexpr float turns = 0.62f;
    for (const std::size_t length : lengths) {
        Samples line(length);
        for (std::size_t i = 0; i < samples.size(); ++i) {
            // The slot holds what was put in `length` frames ago and is overwritten below, so the
            // line needs no separate read and write positions.
            float& late = line[i % length];
            const float in = samples[i] - turns * late;
            // With `turns` used both here and in the line above, all frequencies pass equally loud
            // and are only spread out in time.
            samples[i] = late + turns * in;
            late = in;
        }
    }
}

/// Eight delays that feed each other: a small stone room. Its high notes die first.
void Reverberate(Stereo& in, float seconds, Stereo& out) {
    // Works on the bus itself, so `in` is changed afterwards. The two sides have different
    // lengths, which keeps their echoes apart.
    Diffuse(in.Left, {149, 211, 367, 557});
    Diffuse(in.Right, {157, 227, 349, 541});
    constexpr std::array<int, 8> lengths = {887, 1013, 1181, 1327, 1493, 1637, 1789, 1951};   // without a common rhythm
    std::array<Samples, 8> lines;
    std::array<float, 8> keep{}, soft{};
    for (std::size_t i = 0; i < 8; ++i) {
        lines[i].resize(static_cast<std::size_t>(lengths[i]));
        // A longer delay is passed less often, so it loses more each time. All eight reach a
        // thousandth after about `seconds`; the softening below takes the high notes down sooner.
        keep[i] = std::pow(0.001f, static_cast<float>(lengths[i]) / (seconds * kRate));
    }
    for (std::size_t frame = 0; frame < in.Left.size(); ++frame) {
        // All delays are read before one is written, because each gets a share of the sum of all.
        std::array<float, 8> heard{};
        float sum = 0;
        for (std::size_t i = 0; i < 8; ++i) {
            soft[i] += 0.6f * (lines[i][frame % lines[i].size()] - soft[i]);
            sum += heard[i] = soft[i] * keep[i];
        }
        for (std::size_t i = 0; i < 8; ++i) {
            const float entering = i % 2 == 0 ? in.Left[frame] : in.Right[frame];
            // Taking a quarter of the sum from each of eight mixes them without adding or losing
            // energy: eight times 1 gives a sum of 8, and each becomes 1 - 2 = -1. Only `keep` and
            // `soft` make the room fade.
            lines[i][frame % lines[i].size()] = entering + heard[i] - sum / 4;
        }
        // Every delay is heard on both sides, with other signs, so that no note leans to one of them.
        const auto& h = heard;
        out.Left[frame] += 0.35f * (h[0] + h[1] - h[2] - h[3] + h[4] + h[5] - h[6] - h[7]);
        out.Right[frame] += 0.35f * (h[0] - h[1] - h[2] + h[3] + h[4] - h[5] - h[6] + h[7]);
    }
}

/// Goes from side to side.
void AddEcho(const Stereo& in, float time, float returns, Stereo& out) {
    // At least one frame, since the loop reads what it wrote `delay` frames earlier. Starting
    // there also keeps `i - delay` from going below 0.
    const std::size_t delay = std::max<std::size_t>(1, FramesOf(time));
    Stereo line(in.Left.size());
    float softLeft = 0, softRight = 0;
    for (std::size_t i = delay; i < in.Left.size(); ++i) {
        softLeft += 0.5f * (line.Right[i - delay] - softLeft);
        softRight += 0.5f * (line.Left[i - delay] - softRight);
        // Both sides of the input are joined and come back first on the left; the right side
        // repeats the left one a delay later. The soft values make the repeats duller.
        line.Left[i] = (in.Left[i - delay] + in.Right[i - delay]) / 2 + returns * softLeft;
        line.Right[i] = returns * softRight + returns * line.Left[i - delay];
        out.Left[i] += line.Left[i];
        out.Right[i] += line.Right[i];
    }
}

void RemoveRumble(Samples& samples) {
    // `slow` follows what moves slower than about 20 Hz, and taking it away leaves the rest. This
    // also removes a constant offset.
    const float follow = kTurn * 20 / kRate;
    float slow = 0;
    for (float& sample : samples) {
        slow += follow * (sample - slow);
        sample -= slow;
    }
}

/// The loudest tenth of a second, with the low notes counted less, as ears do.
float LoudestMoment(const Stereo& sound) {
    // Energy is gathered in quarters of the window, and four neighbours make one window, so a loud
    // moment is also found when it lies across two tenths of a second.
    constexpr int window = Wave::kRate / 10, hop = window / 4;
    const float follow = kTurn * 200 / kRate;
    std::vector<double> energies{0};
    float slowLeft = 0, slowRight = 0;
    for (std::size_t i = 0; i < sound.Left.size(); ++i) {
        slowLeft += follow * (sound.Left[i] - slowLeft);
        slowRight += follow * (sound.Right[i] - slowRight);
        // Very low notes are almost all in the slow part, so about a fifth of them remains.
        const float left = sound.Left[i] - 0.8f * slowLeft, right = sound.Right[i] - 0.8f * slowRight;
        if (i % hop == 0) energies.push_back(0);
        energies.back() += left * left + right * right;
    }
    double loudest = 0;
    for (std::size_t i = 0; i < energies.size(); ++i) {
        double sum = 0;
        for (std::size_t j = i; j < std::min(i + 4, energies.size()); ++j) sum += energies[j];
        loudest = std::max(loudest, sum);
    }
    // The divisor is the number of samples in a window on both sides, so this is a root of the
    // mean square and not a peak.
    return static_cast<float>(std::sqrt(loudest / (2 * window)));
}

/// Writes out all notes and says when the last one, with its room and echo, has faded.
float Arrange(Patch& patch) {
    float end = patch.Length;
    for (Voice& voice : patch.Voices) {
        // The empty note starts at 0 and uses the voice's own pitch and Hold, so a voice needs no
        // `at` or `notes` to be heard.
        if (voice.Notes.empty()) voice.Notes.push_back({});
        if (voice.PatternLength > 0 && patch.Length > 0) {
            // A pattern starts again until the sound ends.
            const std::vector<Note> once = std::exchange(voice.Notes, {});
            // Added-up steps are not exact. With a length of 4 seconds and a pattern of 2, the
            // third pass would start at about 4 and must not slip in as a click at the end.
            constexpr float rounding = 0.01f;
            for (int pass = 0; static_cast<float>(pass) * voice.PatternLength < patch.Length - rounding; ++pass) {
                for (Note note : once) {
                    note.Start += static_cast<float>(pass) * voice.PatternLength;
                    if (note.Start < patch.Length - rounding) voice.Notes.push_back(note);
                }
            }
        }
        // The tail that belongs to the voice: its fade, one ringing of the room and eight echoes,
        // each only if the voice uses it.
        const float after = voice.Fade + (voice.Wet > 0 ? patch.Room : 0) + (voice.Far > 0 ? 8 * patch.EchoTime : 0);
        for (const Note& note : voice.Notes)
            end = std::max(end, note.Start + voice.Attack + std::max(voice.Hold, note.Length - voice.Attack) + after);
    }
    return end;
}

Stereo Play(const Patch& patch, std::size_t frames) {
    Stereo sound(frames), room(frames), echo(frames);
    std::uint32_t seed = 1;
    for (const Voice& voice : patch.Voices) {
        // Seeds are handed out in order, so another voice or note changes the chance of everything
        // after it.
        Noise touch(++seed);   // no two notes are played quite alike
        const float pan = std::clamp(voice.Pan, -1.0f, 1.0f);
        // The squares of both sides add up to 1, so a voice keeps its power wherever it stands; in
        // the middle each side gets about 0.71.
        const float left = std::sqrt((1 - pan) / 2), right = std::sqrt((1 + pan) / 2);
        for (Note note : voice.Notes) {
            // Up to 8 percent louder or softer. A voice with a single note is left exact.
            const float strength = voice.Notes.size() > 1 ? 1 + 0.08f * touch.Next() : 1;
            if (voice.ScatterPitch > 0) note.Shift = voice.ScatterPitch * touch.Next();
            if (voice.ScatterStrength > 0) note.Strength *= 1 - voice.ScatterStrength * (1 + touch.Next()) / 2;
            // Wide is in hundredths of a half-tone between the sides: 10 tunes one up by 0.05 and
            // the other down by 0.05. The second rendering has its own seed, so its noise differs
            // too.
            const Samples a = Sound(voice, note, voice.Wide / 200, ++seed);
            const Samples b = voice.Wide > 0 ? Sound(voice, note, -voice.Wide / 200, ++seed) : Samples();
            const Samples& other = voice.Wide > 0 ? b : a;
            // Notes with a frequency come up to 7 ms late; strokes stay exactly in time.
            const std::size_t at = FramesOf(note.Start + (note.Frequency ? kLoose * (1 + touch.Next()) / 2 : 0));
            for (const auto& [bus, amount] : {std::pair(&sound, 1.0f), {&room, voice.Wet}, {&echo, voice.Far}}) {
                Add(bus->Left, a, at, strength * left * amount);
                Add(bus->Right, other, at, strength * right * amount);
            }
        }
    }
    // Echo and room are worked out once for the whole mix, after all notes are in. Both go
    // straight into `sound`, so the echo does not ring in the room.
    AddEcho(echo, patch.EchoTime, patch.EchoReturn, sound);
    Reverberate(room, patch.Room, sound);
    RemoveRumble(sound.Left);
    RemoveRumble(sound.Right);
    return sound;
}

void LayEndOverBeginning(Samples& samples, std::size_t length) {
    // The tail sounds on over the start, as it would if the loop had already gone round: with a
    // length of 100, sample 230 is added to sample 30. Needs at least `length` samples, which
    // holds because Arrange never ends before the given length.
    for (std::size_t i = length; i < samples.size(); ++i) samples[i % length] += samples[i];
    samples.resize(length);
}

/// Cuts off the silence at the end and fades what a given length cuts short.
void Trim(Stereo& sound, float length, float gain) {
    std::size_t frames = sound.Left.size();
    if (length > 0) frames = std::min(frames, FramesOf(length));
    // The samples are not scaled yet, so the gain is applied here to compare them with kSilence.
    const auto loudness = [&](std::size_t i) {
        return gain * std::max(std::abs(sound.Left[i]), std::abs(sound.Right[i]));
    };
    while (frames > 1 && loudness(frames - 1) < kSilence) --frames;
    // A fiftieth of a second, or the whole sound if that is shorter. The last sample becomes 0, so
    // the end does not click.
    const std::size_t fade = std::min<std::size_t>(frames, Wave::kRate / 50);
    for (Samples* side : {&sound.Left, &sound.Right}) {
        side->resize(frames);
        for (std::size_t i = 0; i < fade; ++i)
            (*side)[frames - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
    }
}

}   // namespace

// Reads the text and drops the result. Without rendering, it does not notice a sound that is
// silent or whose tail runs too long; Synthesize reports those.
void CheckPatch(const std::string& shown, std::string text) { Read(shown, std::move(text)); }

Wave Synthesize(const std::string& shown, std::string text) {
    Patch patch = Read(shown, std::move(text));
    const float end = Arrange(patch);
    // The 20 seconds leave space for fades, room and echo after the longest length. This stands
    // before Play because the buffers are sized from `end`.
    if (end > kLongest + 20) throw ContentError(fmt::format("{}: a sound lasts at most {} seconds", shown, kLongest));
    Stereo sound = Play(patch, FramesOf(end) + 1);
    // Folding comes before the measuring, so the loudness includes the tail that now lies over the
    // beginning.
    if (patch.Loops) {
        for (Samples* side : {&sound.Left, &sound.Right}) LayEndOverBeginning(*side, FramesOf(patch.Length));
    }

    const float loudest = LoudestMoment(sound);
    if (loudest <= 0) throw ContentError(shown + ": the sound is silent");
    // The default of -20 decibels is a level of 0.1; a loudest moment of 0.05 then gives a gain of
    // 2. The check above keeps this from dividing by 0.
    const float gain = std::pow(10.0f, patch.Loudness / 20) / loudest;
    // A loop must keep its exact length, and a fade at its end would be heard as a gap on every
    // round.
    if (!patch.Loops) Trim(sound, patch.Length, gain);

    Wave wave;
    wave.Loops = patch.Loops;
    wave.Samples.reserve(2 * sound.Left.size());
    for (std::size_t i = 0; i < sound.Left.size(); ++i) {
        // Left and right take turns in the finished wave. The cast to 16 bits relies on Limited
        // staying between -1 and 1.
        for (const float value : {sound.Left[i], sound.Right[i]})
            wave.Samples.push_back(static_cast<std::int16_t>(std::lround(32767 * Limited(value * gain))));
    }
    return wave;
}

}   // namespace platform
