#include "rules/input/Inputs.h"

#include <utility>

namespace battle {

CancellationToken InputsController::SetInput(Ref<IInput> input) {
    Reset();
    _input = std::move(input);
    return _cts.emplace(_battle).Token();
}

void InputsController::Reset() {
    // Taken out first: who is cancelled may choose the next mode.
    auto source = std::exchange(_cts, std::nullopt);
    _input = nullptr;
    if (source) source->Cancel();
}

}   // namespace battle
