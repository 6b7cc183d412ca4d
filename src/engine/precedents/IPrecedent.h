#pragma once
#include <exception>
#include <string>

#include "base/tasks/Task.h"
#include "engine/precedents/Value.h"

namespace engine {

/// A running flow or screen. It is entered once, lives until it has a result, and is never used again.
class IPrecedent : public virtual Object {
public:
    /// Ends when the entry has run, with what the entry returned.
    virtual Task<Value> EntryTask() = 0;
    /// Ends with the precedent, after it has cleaned up.
    virtual Task<Value> ResultTask() = 0;
    /// Cancelled right after the end.
    virtual CancellationToken Ct() const = 0;

    /// Ends the precedent without a result; whoever awaits it is cancelled. Harmless when it has ended already.
    virtual void Dispose() = 0;
    /// The same, but lets a screen play its way out first.
    virtual Task<> DisposeAsync() = 0;
};

/// How a precedent ends itself. The first completion wins; a later one answers false and changes nothing.
class IPrecedentCompletionSource : public virtual Object {
public:
    virtual bool TrySetResult(Value result) = 0;
    virtual bool TryComplete() = 0;
    virtual bool TrySetException(std::exception_ptr error) = 0;
};

/// The one way to open flows and screens.
class IPrecedentNavigation : public virtual Object {
public:
    /// `id` is the full name of the class. It is looked up by `Entry`, not here. Cancelling `ct` ends the precedent.
    virtual Ref<IPrecedentBuilder> Build(std::string id, CancellationToken ct) = 0;
};

/// Collects what a precedent is started with. `Entry` may be called again: that starts another one with the same
/// arguments, and both share the data.
class IPrecedentBuilder : public virtual Object {
public:
    /// Starts the precedent and returns it; its entry may still be running.
    virtual Ref<IPrecedent> Entry() = 0;
    /// A builder that was never given an argument starts the entry without parameters; the log tells if the class has
    /// only others. After an empty list it stays silent.
    virtual IPrecedentBuilder& AddEntryArgs(std::vector<Value> args) = 0;
    virtual IPrecedentBuilder& AddEntryArg(Value arg) = 0;
    /// For the installer that makes the precedent's own container, if it has one.
    virtual IPrecedentBuilder& AddInstallArgs(std::vector<Value> args) = 0;
    virtual IPrecedentBuilder& AddInstallArg(Value arg) = 0;
    virtual IPrecedentBuilder& SetData(const std::string& name, Value data) = 0;
};

}   // namespace engine
