/*
 * Colours, dissolves and outlines the figure of a unit and moves the spikes of a trap. While
 * enabled, UnitFigure listens to the world's Collecting event and tints its view with what the
 * particle stage has for the unit. The two effect players are driven from outside through
 * ShowAsync and Hide.
 */
#include "stage/view/units/UnitFigure.h"

#include "platform/animator/FigureAnimator.h"
#include "platform/audio/Audio.h"
#include "platform/world/FigureView.h"
#include "platform/world/World.h"
#include "stage/view/effects/ParticleSystem.h"

namespace battle {

void UnitFigure::OnCreate() { _view = Owner().Get<platform::FigureView>(); }

platform::FigureView& UnitFigure::View() const noexcept { return *_view; }

void UnitFigure::OnEnable() {
    _onCollecting = _world.Collecting.Subscribe([this](platform::SceneFrame&, const platform::Camera&) {
        // Both handles are tested at each event, as either object may be gone by then. The tint is
        // set anew each time.
        if (_unit && _view) _view->Tint(_particles.TintOn(*_unit));
    });
}

void UnitFigure::SetFigure(const std::string& name) {
    if (auto* animator = Owner().Get<platform::FigureAnimator>()) animator->SetFigure(name);
    else _view->SetFigure(name);
}

void UnitFigure::SetDissolve(std::optional<DissolveState> state) {
    using Dissolve = platform::FigureView::Dissolve;
    // An empty state is passed on as empty, not as a dissolve with zeros.
    _view->SetDissolve(state ? std::optional(Dissolve{state->CutoffHeight, state->NoiseStrength}) : std::nullopt);
}

Task<> OutlineEffectPlayer::ShowAsync(EffectContext context, CancellationToken ct) {
    // This is no coroutine, so the line appears at the call, before anybody awaits the task.
    Named(_figure, "figure").SetOutlined(true);
    return EffectPlayer::ShowAsync(std::move(context), std::move(ct));
}

void OutlineEffectPlayer::Hide() {
    if (_figure) _figure->SetOutlined(false);
    EffectPlayer::Hide();
}

// Up, pause, down, strictly in turn. The token goes into each step.
Task<> TrapMoveEffectPlayer::ShowAsync(EffectContext, CancellationToken ct) {
    co_await MoveAsync(_upClip, _spikesSound, ct);
    co_await GetFrames().DelayAsync(_pauseDuration, ct);
    co_await MoveAsync(_downClip, _spikesOutSound, ct);
}

Task<> TrapMoveEffectPlayer::MoveAsync(const std::string& clip, const platform::SoundName& sound,
                                       const CancellationToken& ct) {
    // The sound runs beside the clip; the returned task is that of the clip.
    _audio.Play(sound, ct);
    return Named(_animator, "animator").PlayAsync(clip, ct);
}

void TrapMoveEffectPlayer::Hide() {
    if (_animator) _animator->Reset();
}

}   // namespace battle
