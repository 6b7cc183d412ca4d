#pragma once
#include <string>

#include "platform/audio/Wave.h"

namespace platform {

/// Makes a sound from its patch, a small text. Chance in it (noise, touch) is the same each time. Faults are
/// ContentErrors.
///
/// The lines before the first voice describe the whole:
///
///     length 1.5            seconds; without it the sound ends when it has faded
///     tempo 84              beats per minute, for `beats` and `notes`
///     beats 32              the length in beats
///     loop                  what rings beyond the end is laid over the beginning, so that there is no seam
///     loudness -20          of the loudest moment, in decibels; -20 is the usual one
///     room 1.4              how long the room rings, in seconds
///     echo 0.3 0.4          its time in seconds and how much of it returns
///
/// Each voice then says what swings, how it swells and fades, and when:
///
///     voice blade
///       pitch 880>440       in hertz; many numbers may glide like this one through several values, spread evenly over
///                           the note, or reached at a time: 880>440@0.05>400
///       sine 1 0.5          at that multiple of the pitch and that volume; also: triangle, saw, square, string
///       sine 2.76 0.4 0.1   this one dies in 0.1 s: what is struck loses its high notes first
///       noise 0.3           and noise 0.3 0.02
///       bell 3.5 4>0        bends the sines: a second pitch as a multiple of the first, and how much it bends
///       envelope 0.01 0 0.3 seconds to swell, to hold (longer if the note is) and to fade
///       vibrato 5 0.2       times a second, half-tones; 0@0.2>0.3@0.6 sets in late, as hands do
///       scatter 3 0.5       each stroke is up to three half-tones higher or lower, and up to that share softer
///       lowpass 900>300 2   hertz and resonance (0.7 is none); also: highpass, bandpass
///       drive 2             warm distortion
///       volume 0.5          and  pan -0.3, from left to right;  wide 8, the two sides apart by that many cents
///       wet 0.3             how much of it goes into the room, and  far 0.2, into the echo
///       at 0 0.12           when it sounds, in seconds; 0 without this line
///       notes 1/2 A3! . C4+E4 - X x     every half beat a note or chord; `!` stresses it, `.` is a rest, `-` holds on,
///                           x and X are soft and strong strokes at the voice's own pitch. Several such lines follow
///                           one another, and all start again until the sound ends.
///       times 4             the line above sounds four times
Wave Synthesize(const std::string& shown, std::string patch);
/// Raises what Synthesize would while it reads, in no time: not that a sound turns out silent or too long.
void CheckPatch(const std::string& shown, std::string patch);

}   // namespace platform
