#pragma once
#include "base/tasks/Sources.h"
#include "engine/Fwd.h"

namespace engine {

/// Where a list of buttons or an animation tells what happens to whoever listens at that moment: each waiting reader
/// gets what is pushed, and nothing that was pushed before it began. Read it with `NextAsync` or `ForEachChange`.
template <class T>
class AsyncBus : public Bus<T> {
public:
    void Push(T value) { this->Publish(std::move(value)); }
};

/// Hands on what another source tells, until the token ends it.
template <class Source, class T>
void Bind(Source& source, AsyncBus<T>& bus, CancellationToken ct) {
    Forget(ForEachChange(
               source, [&bus](T value) { bus.Push(std::move(value)); }, std::move(ct)),
           "a bus that follows another");
}

}   // namespace engine
