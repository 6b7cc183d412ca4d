#include "base/UsingSyncGate.h"

namespace base {

UsingToken::UsingToken(UsingSyncGate& gate) : _gate(&gate) {}

void UsingToken::Dispose() {
    if (const auto gate = std::exchange(_gate, nullptr)) Forget(gate->ReleaseAsync(), "the release of a gate");
}

UsingToken UsingSyncGate::Use() {
    if (_useCount < 1) UseAction();
    ++_useCount;
    return UsingToken(*this);
}

Task<> UsingSyncGate::ReleaseAsync() {
    if (_delay) co_await _delay();
    if (--_useCount <= 0) FreeAction();
}

void UsingSyncGate::UseAction() {
    if (_use) _use();
}
void UsingSyncGate::FreeAction() {
    if (_free) _free();
}

}   // namespace base
