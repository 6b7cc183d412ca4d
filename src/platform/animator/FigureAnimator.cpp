#include "platform/animator/FigureAnimator.h"

#include "platform/scene/SceneCamera.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void FigureAnimator::OnCreate() {
    if (!_player && !_figure.empty()) UseClips(_set);
    Animator::OnCreate();
}

void FigureAnimator::SetFigure(std::string name) {
    _figure = std::move(name);
    UseClips(_set);
    if (IsActiveAndEnabled()) Reset();
}

void FigureAnimator::UseClips(const std::string& set) {
    _set = set;
    if (_figure.empty()) return;
    const FigureClips& clips = _library->ClipsOf(_figure, set);
    if (_clips == &clips) return;
    _clips = &clips;
    _player = std::make_unique<FigurePlayer>(_library->Shape(_figure), clips);
    PlaceJoints();
}

const ClipTimes* FigureAnimator::FindClip(std::string_view name) { return _clips ? _clips->Find(name) : nullptr; }
void FigureAnimator::StartClip(const ClipTimes& clip) { _player->Play(clip.Name); }

void FigureAnimator::Advance(float seconds, float speed) {
    if (!_player) return;
    _player->Speed = speed;
    _player->Advance(seconds);
    PlaceJoints();
}

void FigureAnimator::ResetBody() {
    if (!_player) return;
    _player->Reset();
    PlaceJoints();
}

void FigureAnimator::PlaceJoints() { _player->PlaceJoints(ToPicture(Owner().Place().ToWorld()), _joints); }

}   // namespace platform
