/*
 * Picks a method by the run-time types of the arguments and calls it. Each public call turns the
 * argument list into a span, lets Choose search the plain or asynchronous candidates, and reports
 * when nothing fits. They differ in which kind is asked first and in whether a misfit is just
 * logged or also raised.
 */
#include "engine/precedents/Lifecycle.h"

#include <algorithm>
#include <stdexcept>

#include "base/log/EngineLog.h"

namespace engine {
namespace {

std::span<const Value> AsSpan(const Arguments* arguments) {
    // No list and an empty list look alike from here on, so callers keep the pointer for deciding
    // whether to complain.
    return arguments ? std::span<const Value>(*arguments) : std::span<const Value>();
}

}   // namespace

const LifecycleMethods::Method* LifecycleMethods::Choose(const std::vector<Method>& candidates,
                                                         std::span<const Value> arguments) const {
    std::vector<const Method*> fitting;
    for (const Method& method : candidates) {
        if (method.Fits(arguments)) fitting.push_back(&method);
    }
    if (fitting.empty()) return nullptr;
    for (const Method* best : fitting) {
        // Bit n of the mask is set if this signature converts to signature n, itself included, so
        // a lone candidate wins. Say signature 1 converts to signature 0 but not back: the masks
        // are 3 and 1. If both fit, 3 has bits 0 and 1 and wins, while 1 lacks bit 1.
        if (std::all_of(fitting.begin(), fitting.end(),
                        [&](const Method* other) { return best->NarrowerThan >> other->Signature & 1; })) {
            return best;
        }
    }
    throw std::runtime_error(std::string(_className) + " has several methods " + std::string(_name) +
                             " that fit the arguments equally well; give it arguments of more specific types");
}

std::string LifecycleMethods::Complaint(std::string_view ending, const Arguments* arguments) const {
    std::string text =
        "event " + std::string(_name) + " " + std::string(_className) + " doesnt exist for args" + std::string(ending);
    for (const Value& argument : AsSpan(arguments)) text += "\n" + argument.NameOfType();
    return text;
}

Task<Value> LifecycleMethods::InvokeAsync(Object& target, const Arguments* arguments) const {
    const auto given = AsSpan(arguments);
    try {
        if (const Method* method = Choose(_async, given)) return method->Start(target, given);
        if (const Method* method = Choose(_plain, given)) return Task<Value>::FromResult(method->Call(target, given));
    } catch (...) {
        // An ambiguous choice or a throwing plain method reaches the caller through the task, not
        // as a direct exception.
        return Task<Value>::FromError(std::current_exception());
    }
    // Without a list, silence needs a class with no method of either kind; an empty list is fine
    // in any case.
    const bool isFine = arguments ? arguments->empty() : _async.empty() && _plain.empty();
    if (!isFine) EngineLog::Error(Complaint("[" + std::to_string(given.size()) + "]:", arguments));
    return Task<Value>::FromResult(Value());
}

Task<Value> LifecycleMethods::InvokeNow(Object& target, const Arguments* arguments) const {
    const auto given = AsSpan(arguments);
    // An asynchronous method gets its turn only if no plain one fits. If neither does,
    // InvokePlainNow below decides whether that is an error.
    if (!Choose(_plain, given)) {
        if (const Method* method = Choose(_async, given)) return method->Start(target, given);
    }
    InvokePlainNow(target, arguments);
    return Task<Value>::FromResult(Value());
}

void LifecycleMethods::InvokePlainNow(Object& target, const Arguments* arguments) const {
    const auto given = AsSpan(arguments);
    if (const Method* method = Choose(_plain, given)) method->Call(target, given);
    else FailIfPromised(_plain, arguments);
}

Task<Value> LifecycleMethods::InvokeAsyncEventAsync(Object& target, const Arguments* arguments) const {
    const auto given = AsSpan(arguments);
    try {
        if (const Method* method = Choose(_async, given)) return method->Start(target, given);
        FailIfPromised(_async, arguments);
    } catch (...) {
        return Task<Value>::FromError(std::current_exception());
    }
    return Task<Value>::FromResult(Value());
}

void LifecycleMethods::FailIfPromised(const std::vector<Method>& candidates, const Arguments* arguments) const {
    // Looks at one kind only: without a list, a class that has just asynchronous methods passes
    // InvokePlainNow silently.
    if (arguments ? arguments->empty() : candidates.empty()) return;
    const std::string complaint = Complaint(" count " + std::to_string(AsSpan(arguments).size()) + ":", arguments);
    EngineLog::Error(complaint);
    throw std::runtime_error(complaint);
}

}   // namespace engine
