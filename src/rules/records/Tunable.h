#pragma once
#include "rules/records/Status.h"

namespace battle {

/// A record that lasts `Duration` turns.
template <class Self, class... Interfaces>
class TunableRecord : public StatusRecord<Self, ITunableStatus, Interfaces...> {
public:
    TunableRecord() = default;
    explicit TunableRecord(int duration) noexcept : Duration(duration) {}
    int GetDuration() const override { return Duration; }
    int Duration = 0;
};

}   // namespace battle
