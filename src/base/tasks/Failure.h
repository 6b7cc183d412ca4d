#pragma once
#include <exception>
#include <memory>
#include <source_location>
#include <string>
#include <utility>
#include <vector>

#include "base/tasks/Link.h"

namespace base {

struct AmongFailures;   // all that some task still holds

/// A failure on its way to whoever deals with it. All tasks that end with the same exception share it, so it is
/// reported once at most, and only if nobody took it.
class Failure : public Link<AmongFailures>, public std::enable_shared_from_this<Failure> {
public:
    explicit Failure(std::exception_ptr error) noexcept : Error(std::move(error)) {}

    static std::shared_ptr<Failure> Of(std::exception_ptr error);
    /// Hands the failure to whoever awaits the task. It is his until a routine passes it up again.
    [[noreturn]] static void Raise(const std::shared_ptr<Failure>& failure);
    /// The routines that an exception has passed, innermost first, a line for each.
    static std::string PlacesOf(const std::exception_ptr& error);

    const std::exception_ptr Error;
    std::vector<std::source_location> Places;
    bool IsTaken = false;   // by a handler or by the log
};

/// The whole head of the function and its place: "Task<> meta::Shop::BuyAsync(int) (src/meta/shop/Shop.cpp:41)"
std::string NameOf(const std::source_location& place);

}   // namespace base
