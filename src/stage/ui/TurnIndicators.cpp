/*
 * Two effects that come and go either at once or with a motion. Each keeps its running tween in a
 * member, and a new show or hide kills that tween before it changes anything, so the latest call
 * wins. A hide with a motion switches the object off only after it has checked that no later show
 * took over while it waited.
 */
#include "stage/ui/TurnIndicators.h"

#include "platform/ui/Canvas.h"

namespace battle {

Task<> EnemyTurnEffect::ShowAsync(CancellationToken token) {
    _fade.Kill();
    _canvasGroup->SetAlpha(0);
    Owner().SetActive(true);
    _fade = _tweens.Change(
        0.0f, 1.0f, _translateDuration, [this](float alpha) { _canvasGroup->SetAlpha(alpha); }, std::move(token));
    co_await _fade;
}

Task<> EnemyTurnEffect::HideAsync(CancellationToken token) {
    if (!Owner().IsActive()) co_return;
    _fade.Kill();
    // The copy is what this call waits for, since a later show puts another tween into `_fade`.
    const platform::Tween fade = _fade = _tweens.Change(
        1.0f, 0.0f, _translateDuration, [this](float alpha) { _canvasGroup->SetAlpha(alpha); }, std::move(token));
    co_await fade;
    if (_canvasGroup->Alpha() == 0) Hide();   // else the next enemy turn has begun
}

void EnemyTurnEffect::Show() {
    _fade.Kill();
    Owner().SetActive(true);
    _canvasGroup->SetAlpha(1);
}

void EnemyTurnEffect::Hide() {
    _fade.Kill();
    Owner().SetActive(false);
}

// Read once, before a slide has moved the object; later its position may be anywhere on the way.
void ShowFromViewportAnimation::OnCreate() { _showPosition = _rect->Place().LocalPosition(); }

glm::vec3 ShowFromViewportAnimation::HidePosition() const {
    const glm::vec2 edge = {_viewport->Rect()->Area().Max.x, 0};
    const glm::vec3 edgeHere = _rect->Parent()->Place().PointToLocal(_viewport->Place().PointToWorld({edge, 0}));
    // Subtracting the left side of the area puts that side on the edge: with the edge at 960 and
    // `Min.x` at -100, x becomes 1060.
    return {edgeHere.x - _rect->Rect()->Area().Min.x, _showPosition.y, _showPosition.z};
}

Task<> ShowFromViewportAnimation::ShowAsync(CancellationToken token) {
    _slide.Kill();
    _rect->SetActive(true);
    _rect->Place().SetLocalPosition(HidePosition());
    _slide = _tweens.MoveLocal(*_rect, _showPosition, _translateDuration, std::move(token));
    co_await _slide;
}

Task<> ShowFromViewportAnimation::HideAsync(CancellationToken token) {
    _slide.Kill();
    _slide = _tweens.MoveLocal(*_rect, HidePosition(), _translateDuration, std::move(token));
    co_await _slide;
    if (_rect && !_slide.IsRunning()) Hide();   // the window may grow
}

void ShowFromViewportAnimation::Show() {
    _slide.Kill();
    _rect->Place().SetLocalPosition(_showPosition);
    _rect->SetActive(true);
}

void ShowFromViewportAnimation::Hide() {
    _slide.Kill();
    _rect->SetActive(false);
}

}   // namespace battle
