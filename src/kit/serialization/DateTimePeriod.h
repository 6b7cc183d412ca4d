#pragma once
#include "base/serialization/BinaryReader.h"
#include "kit/serialization/StoredMember.h"

namespace base {

/// Two moments. Nothing says that the first comes first.
class DateTimePeriod {
public:
    DateTimePeriod() = default;
    DateTimePeriod(StampedTime start, StampedTime finish) : _start(start), _finish(finish) {}

    StampedTime Start() const { return _start; }
    StampedTime Finish() const { return _finish; }
    bool operator==(const DateTimePeriod&) const = default;

    /// 16 bytes, which know whether they tell local time.
    void WriteTo(BinaryWriter& writer) const { writer.WriteAll(_start, _finish); }
    void ReadFrom(BinaryReader& reader) { reader.ReadAll(_start, _finish); }

private:
    void SetStart(StampedTime start) { _start = start; }
    void SetFinish(StampedTime finish) { _finish = finish; }
    StampedTime _start, _finish;
    BOOST_DESCRIBE_CLASS(DateTimePeriod, (), (), (), (_start, _finish))

public:
    using StoredMembers = StoredMember<Property<"Start", &DateTimePeriod::Start, &DateTimePeriod::SetStart>{},
                                       Property<"Finish", &DateTimePeriod::Finish, &DateTimePeriod::SetFinish>{}>;
};

}   // namespace base
