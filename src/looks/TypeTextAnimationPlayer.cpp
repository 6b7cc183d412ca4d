/*
 * Raises the number of visible characters frame by frame while a sound plays, then shows the whole
 * text. A new StartAnimation takes over by raising _run; the older one notices after its wait and
 * leaves text, flag and sound to it.
 */
#include "looks/TypeTextAnimationPlayer.h"

#include <algorithm>

#include "base/Text.h"
#include "platform/ui/Text.h"

namespace battle {

Task<> TypeTextAnimationPlayer::StartAnimation(std::string text, CancellationToken token) {
    const int run = ++_run;
    _delay = _config.Delay;
    _completed = false;
    const int counted = _text->CharacterCount();
    const int total = counted > 0 ? counted : static_cast<int>(CharacterCount(text));   // nothing but tags
    if (!_textSoundInstance.IsValid() && !_textSoundEvent.empty()) _textSoundInstance = _audio.Create(_textSoundEvent);
    _textSoundInstance.Start();
    try {
        // Seven characters in steps of three: 0, 3 and 6 are shown, then the loop ends and -1
        // shows everything.
        for (int shown = 0; shown < total; shown = std::min(shown + _config.NumberOfSymbols, total)) {
            _text->SetVisibleCharacters(shown);
            co_await _frames.NextAsync(token);
            if (run != _run) co_return;
        }
    } catch (const OperationCancelled&) {
        if (run != _run) co_return;
    }
    // The text may have gone during a wait, so its handle is tested again.
    if (_text) _text->SetVisibleCharacters(-1);
    _completed = true;
    _textSoundInstance.Stop();
}

void TypeTextAnimationPlayer::OnDestroy() {
    _textSoundInstance.Stop();
    _textSoundInstance.Release();
}

}   // namespace battle
