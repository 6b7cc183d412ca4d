/*
 * Makes a text pulse in alpha and scale for as long as its object is enabled. Enabling creates a
 * cancellation source and starts an endless loop of forward and backward halves; disabling cancels
 * it and puts the text back to its look at rest.
 */
#include "stage/ui/hand/BuffIndicator.h"

#include "engine/runtime/AsyncUpdate.h"
#include "engine/runtime/Cancel.h"
#include "platform/ui/Text.h"

namespace battle {

void BuffIndicator::SetText(const std::string& text) { _text->SetText(text); }

void BuffIndicator::OnEnable() {
    _tokenSource.emplace(DestroyToken());
    ForgetCosmetic(PulseAsync(_tokenSource->Token()), "the pulse of a card's mark");
}

void BuffIndicator::OnDisable() {
    engine::TryCancelDisposeNull(_tokenSource);
    UpdateView(0, true);
}

Task<> BuffIndicator::PulseAsync(CancellationToken ct) {
    for (;;) {
        for (const bool forward : {true, false}) {
            co_await engine::AsyncUpdate::ProgressUpdateAsync(
                _frames, [this, forward](float value) { UpdateView(value, forward); }, _changingAlphaDuration, ct);
        }
    }
}

void BuffIndicator::UpdateView(float value, bool forward) {
    if (!_text) return;
    // On the way back `value` still rises, so it is turned round: at 0.25 the depth is 0.75, and
    // with a target alpha of 0.3 the alpha is 0.475.
    const float depth = forward ? value : 1 - value;
    platform::Colour colour = _targetColor;
    colour.a = 1 + depth * (_targetAlpha - 1);
    _text->SetColour(colour);
    _text->Owner().Place().SetLocalScale(glm::vec3(1 + depth * (_textScale - 1)));
}

}   // namespace battle
