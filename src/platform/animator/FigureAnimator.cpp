/*
 * Plays clips on the joints of a figure and finds where a ray meets its body. A figure name and a
 * clip set together choose the clips, from which UseClips builds the player. Each advance or reset
 * moves the player first and then works out _joints, which drawing and Meet read. Until there is a
 * figure there is no player, and most steps do nothing.
 */
#include "platform/animator/FigureAnimator.h"

#include "platform/figures/Turns.h"
#include "platform/scene/SceneObject.h"

namespace platform {

void FigureAnimator::OnCreate() {
    // Covers a figure name that did not come through SetFigure. The player is built first, so that
    // FindClip and Clock can use it while the base class goes on.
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
    // Without a figure the set is only remembered, for a later SetFigure.
    if (_figure.empty()) return;
    const FigureClips& clips = _library->ClipsOf(_figure, set);
    // The same clips again leave the player and what it plays untouched. Otherwise it is replaced,
    // so a reference from Clock() must not be kept across this call.
    if (_clips == &clips) return;
    _clips = &clips;
    _player = std::make_unique<FigurePlayer>(_library->Shape(_figure), clips);
    PlaceJoints();
}

const ClipTimes* FigureAnimator::FindClip(std::string_view name) { return _clips ? _clips->Find(name) : nullptr; }
// Needs no check for a player: FindClip gives a clip only once _clips is set, and the player is
// made along with it.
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

std::optional<glm::vec3> FigureAnimator::Meet(const SceneRay& ray) const {
    if (!_player) return std::nullopt;
    const Figure& figure = _library->Shape(_figure);
    const glm::mat4 place = ToPicture(Owner().Place().ToWorld()) * Scaled(glm::vec3(figure.Stand));
    // Dividing by Stand cancels the scale in `place`: with Stand 2 the margin is 0.02 here and
    // 0.04 after scaling.
    const glm::vec3 finger(0.04f / figure.Stand);   // a finger is broad
    std::optional<float> nearest;
    for (std::size_t i = 0; i < figure.Joints.size(); ++i) {
        const Joint& joint = figure.Joints[i];
        const bool isHeld = joint.Parent >= 0 && figure.Joints[std::size_t(joint.Parent)].Name.starts_with("fore");
        // Bounds whose high x lies below the low x count as empty.
        if (isHeld || joint.High.x < joint.Low.x) continue;
        // Where the part is a ball around the origin.
        const glm::mat4 ball = place * _joints[i] * Moved((joint.Low + joint.High) * .5f) *
                               Scaled((joint.High - joint.Low) * .5f + finger);
        const glm::mat4 toBall = glm::inverse(ball);
        const glm::vec3 from(toBall * glm::vec4(ToPicture(ray.From), 1)),
            way(toBall * glm::vec4(ToPicture(ray.Direction), 0));
        // In the ball's space the part has radius 1, and `middle` is where the ray comes closest
        // to its centre. From (0, 0.5, -4) along (0, 0, 2) it is 8 / 4 = 2, the closest point is
        // (0, 0.5, 0), and 0.25 <= 1 is a hit. `way` is not normalised, so `middle` counts in
        // lengths of ray.Direction and can be compared between parts and used on the ray itself.
        const float middle = -glm::dot(from, way) / glm::dot(way, way);
        const glm::vec3 closest = from + way * middle;
        if (glm::dot(closest, closest) <= 1 && (!nearest || middle < *nearest)) nearest = middle;
    }
    return nearest ? std::optional(ray.From + ray.Direction * *nearest) : std::nullopt;
}

// Needs a player. The joints follow the owner's place at this moment; if it moves later, they stay
// behind until the next call.
void FigureAnimator::PlaceJoints() { _player->PlaceJoints(ToPicture(Owner().Place().ToWorld()), _joints); }

}   // namespace platform
