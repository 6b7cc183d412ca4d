/*
 * Carries one start of a precedent from its entry to its end. The entry is a task inside a
 * completion source, so it can be awaited before it exists. The TrySet methods all end the run
 * through TryDispose, where the first call wins and later ones return false.
 */
#include "engine/precedents/PrecedentContext.h"

#include "base/log/EngineLog.h"
#include "engine/precedents/PrecedentBuilder.h"
#include "engine/precedents/PrecedentModule.h"

namespace engine {

PrecedentContext::PrecedentContext(PrecedentModule& module, Ref<base::Container> container, const PrecedentInfo& info,
                                   Ref<NamedDataStorage> data, const CancellationToken& ct)
    : _module(module), _container(std::move(container)), _info(info), _data(std::move(data)), _cts(ct) {}

void PrecedentContext::FollowCaller(const CancellationToken& ct) {
    // Registered after the source was linked, so it runs first: a screen hides while its own tokens still live.
    _callerCancelled = ct.Register([this] { TrySetCanceled(); });
}

// The callback holds a bare this, so it must be removed before the object is gone.
PrecedentContext::~PrecedentContext() { _callerCancelled.Remove(); }

void PrecedentContext::SetContainer(Ref<base::Container> container) {
    // Dispose ends only _ownContainer; the container given to the constructor may serve others and
    // is left alone.
    _container = _ownContainer = std::move(container);
}

Task<Value> PrecedentContext::EntryTask() {
    const Task<Value> entry = co_await _entry.WaitAsync();
    co_return co_await entry;
}

Task<bool> PrecedentContext::EnteredAsync() {
    const Task<Value> entry = co_await _entry.WaitAsync();
    co_await entry.EndAsync();
    co_return entry.Status() == TaskStatus::Succeeded;
}

bool PrecedentContext::IsOpen() const noexcept { return !_disposing && !_module.IsClosing(); }

void PrecedentContext::EndWith(std::exception_ptr error, bool isTaken) {
    TrySetException(std::move(error));
    if (isTaken) ResultTask().Shared()->GiveUp();
}

bool PrecedentContext::TrySetResult(Value result) {
    return TryDispose([&] { return _result.TrySetResult(std::move(result)); });
}
bool PrecedentContext::TrySetException(std::exception_ptr error) {
    return TryDispose([&] { return _result.TrySetException(std::move(error)); });
}
bool PrecedentContext::TrySetCanceled() {
    return TryDispose([&] { return _result.TrySetCancelled(); });
}

bool PrecedentContext::TryDispose(const std::function<bool()>& complete) {
    // A handler of EventDispose that tries to set a result comes back here and gets false. The
    // second test covers a result that a direct call of Dispose has already cancelled.
    if (_disposing || _result.GetTask().IsDone()) return false;
    _disposing = true;
    // Handlers and awaiting code may drop the last other reference while this still runs.
    const Ref<PrecedentContext> keep(this);
    _callerCancelled.Remove();
    // In this case EventDispose is not raised and the token is not cancelled here, yet _disposing
    // is set, so IsOpen is false from now on.
    if (!AutoDispose) return complete();
    // A "Hide" that fails must not leave the caller waiting for ever: the failure is reported, the end goes on.
    try {
        EventDispose.Raise();
    } catch (...) {
        MakeUnhandled(std::current_exception(), "the clean-up of a precedent");
    }
    // Must come before Dispose, which cancels a result that is not set yet and would turn a
    // success into a cancellation.
    const bool completed = complete();
    Dispose();
    return completed;
}

void PrecedentContext::Dispose() {
    const Ref<PrecedentContext> keep(this);
    if (!_cts.IsCancelled()) _cts.Cancel();
    _cts.Dispose();
    _result.TrySetCancelled();
    if (_ownContainer) _ownContainer->Dispose();
}

Ref<IPrecedentBuilder> PrecedentContext::Build(std::string id, CancellationToken ct) {
    const auto builder = New<PrecedentBuilder>(_module, _container, std::move(ct), std::move(id));
    builder->SetData(kOpener, Value(std::string(_info.Id)));
    return builder;
}

}   // namespace engine
