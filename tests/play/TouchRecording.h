#pragma once
#include <filesystem>

#include "base/Collections.h"
#include "kit/maths/Vectors.h"

/// What fingers did in fights that were played in one go, so that they can be played again. A test that fails in such
/// fights leaves one beside its pictures, and says how to look at it.
struct TouchRecording {
    struct Touch {
        std::int32_t Frame = 0, Kind = 0, Finger = 0;   // the kind is that of SDL's event
        base::Vector2f Place;                           // as a part of the screen

        BOOST_DESCRIBE_CLASS(Touch, (), (Frame, Kind, Finger, Place), (), ())
        using StoredMembers = base::StoredMember<&Touch::Frame, &Touch::Kind, &Touch::Finger, &Touch::Place>;
    };
    std::int32_t Seed = 0;
    base::Vector2i Phone;
    std::int32_t Frames = 0;
    base::ZKList<Touch> Touches;

    static TouchRecording Read(const std::filesystem::path& file);
    void Write(const std::filesystem::path& file) const;

    BOOST_DESCRIBE_CLASS(TouchRecording, (), (Seed, Phone, Frames, Touches), (), ())
    using StoredMembers = base::StoredMember<&TouchRecording::Seed, &TouchRecording::Phone, &TouchRecording::Frames,
                                             &TouchRecording::Touches>;
};
