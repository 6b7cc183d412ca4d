#pragma once
#include "base/TypeName.h"
#include "engine/precedents/IPrecedent.h"

namespace engine {

/// Opens a flow or screen by its class, which may be a mere forward declaration: lower folders open the screens of
/// higher ones this way.
template <class T>
Ref<IPrecedentBuilder> Build(IPrecedentNavigation& navigation, CancellationToken ct) {
    return navigation.Build(std::string(TypeName<T>()), std::move(ct));
}

/// Starts the precedent and gives it as the interface through which the caller goes on talking to it.
template <class T>
Ref<T> Entry(IPrecedentBuilder& builder) {
    return Value(builder.Entry()).As<Ref<T>>();
}

/// Waits until the entry has run.
template <class T>
Task<Ref<T>> GetEntryResultAsync(Ref<T> precedent) {
    co_await precedent->EntryTask();
    co_return precedent;
}

/// Waits for the end and gives the result. A precedent that was disposed cancels the caller; one that ended without a
/// result raises an error, unless the result is a reference.
template <class R>
Task<R> GetResultAsync(Ref<IPrecedent> precedent) {
    co_await precedent->EntryTask();
    const Value result = co_await precedent->ResultTask();
    co_return result.As<R>();
}

/// Waits for the end, whatever the result is.
template <class T>
Task<Ref<T>> WaitExitAsync(Ref<T> precedent) {
    co_await precedent->EntryTask();
    co_await precedent->ResultTask();
    co_return precedent;
}

}   // namespace engine
