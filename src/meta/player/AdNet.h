#pragma once
#include <string_view>

#include "base/tasks/Task.h"
#include "meta/Fwd.h"

namespace meta {

/// What shows advertisements, each place of the game having an id of its own.
class IAdNetService : public virtual Object {
public:
    struct Showing {
        Task<> ShowTask;         // ends well when the player has earned the reward, and fails in every other case
        Task<> ImpressionTask;   // ends when the advertisement has been seen
    };
    virtual bool GetAdAvailability(std::string_view id) const = 0;   // one is loaded
    virtual Showing Show(std::string_view id) = 0;
};

/// There is nothing to watch.
class NoAds final : public virtual IAdNetService {
public:
    bool GetAdAvailability(std::string_view) const override { return false; }
    Showing Show(std::string_view) override {
        const auto none = std::make_exception_ptr(std::runtime_error("there are no advertisements"));
        return {Task<>::FromError(none), Task<>::FromError(none)};
    }
};

}   // namespace meta
