/*
 * Keeps a record for an exception on a list of its thread, so that tasks ending with the same
 * exception share its places and its taken mark. Of finds or creates the record, Raise marks it
 * and rethrows, PlacesOf reads the trail.
 */
#include "base/tasks/Failure.h"

#include <string_view>

namespace base {
namespace {

LinkList<Failure, AmongFailures>& Alive() {
    static thread_local LinkList<Failure, AmongFailures> list;
    return list;
}

/// The last one that was raised: while it passes through a routine no task holds it.
std::shared_ptr<Failure>& Raised() {
    static thread_local std::shared_ptr<Failure> failure;
    return failure;
}

// Equal pointers mean the same exception object; two errors with the same text have separate
// records.
Failure* Find(const std::exception_ptr& error) {
    for (Failure* at = Alive().First(); at; at = Alive().After(*at)) {
        if (at->Error == error) return at;
    }
    return nullptr;
}

}   // namespace

std::shared_ptr<Failure> Failure::Of(std::exception_ptr error) {
    if (Failure* known = Find(error)) {
        const auto failure = known->shared_from_this();
        // The caller holds the record now, so the thread need not.
        if (Raised() == failure) Raised() = nullptr;
        return failure;
    }
    auto failure = std::make_shared<Failure>(std::move(error));
    Alive().Append(*failure);
    return failure;
}

void Failure::Raise(const std::shared_ptr<Failure>& failure) {
    failure->IsTaken = true;
    Raised() = failure;
    std::rethrow_exception(failure->Error);
}

std::string Failure::PlacesOf(const std::exception_ptr& error) {
    std::string text;
    if (const Failure* failure = Find(error)) {
        for (const std::source_location& place : failure->Places) text += "\n  in " + NameOf(place);
    }
    return text;
}

std::string NameOf(const std::source_location& place) {
    std::string_view file = place.file_name();
    // The last match counts: /a/src/b/src/x.cpp becomes src/x.cpp, and a path without one stays
    // whole.
    if (const auto slash = file.rfind("/src/"); slash != file.npos) file.remove_prefix(slash + 1);
    return std::string(place.function_name()) + " (" + std::string(file) + ":" + std::to_string(place.line()) + ")";
}

}   // namespace base
