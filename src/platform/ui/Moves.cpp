/*
 * Plays a named clip on an object and on objects below it, laid over the state they had before.
 * Play finds the clip and starts the player, which reaches its targets through FindPart, and
 * OnTick advances it by unscaled time once the wait is over. A Part remembers turn, scale and
 * alpha at its first change, and Rest brings them back. A move that ends, is replaced or is
 * stopped goes through Finish, which releases whoever awaits PlayAsync.
 */
#include "platform/ui/Moves.h"

#include <fmt/format.h>

#include <algorithm>
#include <glm/gtc/quaternion.hpp>

#include "base/log/EngineLog.h"
#include "platform/animator/AnimationLibrary.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"

namespace platform {

namespace {
constexpr float kLongestStep = 0.05f;   // a page that took long to build must not skip its way in
constexpr int kMostApart = 10;          // of a long list nobody sees the rest
}   // namespace

/// What a move changes: its own object, called `It` in the clips, or one below it.
class Moves::Part final : public IClipTarget {
public:
    Part(SceneObject& object, UserInterface& ui) : _object(object), _ui(ui) {}
    bool IsAlive() const { return bool(_object); }

    void Set(ClipProperty property, const glm::vec3& value) override {
        if (!_object) return;
        // Remembered before the first change and not again while away, or a half-done move would
        // become the new rest and scales would pile up.
        if (!_isAway) Remember();
        Transform& place = _object->Place();
        switch (property) {
            case ClipProperty::Position:
                ShiftTo(value);
                break;
            case ClipProperty::Rotation: {
                const glm::vec3 turn = glm::radians(value);
                // Degrees about the object's own axes on top of its rest turn: z applies first,
                // then x, then y.
                place.SetLocalRotation(_rotation * glm::angleAxis(turn.y, glm::vec3(0, 1, 0)) *
                                       glm::angleAxis(turn.x, glm::vec3(1, 0, 0)) *
                                       glm::angleAxis(turn.z, glm::vec3(0, 0, 1)));
                break;
            }
            case ClipProperty::Scale:
                // Relative to rest: with a rest scale of 2, a clip value of 0.5 gives 1.
                place.SetLocalScale(_scale * value);
                break;
            case ClipProperty::Alpha:
                if (!_group) _group = _object->AddComponent<CanvasGroup>(_ui);
                _group->SetAlpha(_alpha * value.x);
                break;
            case ClipProperty::Active:
                _object->SetActive(value.x > 0.5f);
                break;
            case ClipProperty::Colour:
            case ClipProperty::Sprite:
                break;   // a move knows nothing of what its object looks like
        }
    }
    void SetSprite(const std::string&) override {}

    void Rest() {
        // Clearing the flag makes a second call do nothing and lets the next Set remember afresh.
        if (!_object || !std::exchange(_isAway, false)) return;
        ShiftTo({});
        _object->Place().SetLocalRotation(_rotation);
        _object->Place().SetLocalScale(_scale);
        if (_group) _group->SetAlpha(_alpha);
    }
    /// Most moves end at rest. Then others may change the object again, and the next move begins from there.
    void Settle() {
        if (!_object || !_isAway) return;
        const Transform& place = _object->Place();
        const bool isShifted = _object->Rect() && _object->Rect()->Shift != glm::vec2(0);
        // The dot product is the cosine of half the angle between the turns, so less than about
        // half a degree counts as rest. Its sign is dropped because q and -q are the same turn.
        _isAway = isShifted || place.LocalScale() != _scale ||
                  std::abs(glm::dot(place.LocalRotation(), _rotation)) < 0.99999f ||
                  (_group && _group->Alpha() != _alpha);
    }

private:
    void Remember() {
        _isAway = true;
        _rotation = _object->Place().LocalRotation();
        _scale = _object->Place().LocalScale();
        if (!_group) _group = _object->Get<CanvasGroup>();
        _alpha = _group ? _group->Alpha() : 1;
    }
    void ShiftTo(glm::vec3 way) {
        RectTransform* rect = _object->Rect();
        // The shift is kept apart from the layout's own place, so rest is simply zero and needs no
        // remembering.
        if (!rect || rect->Shift == glm::vec2(way)) return;
        rect->Shift = way;
        rect->Changed();
    }

    Handle<SceneObject> _object;
    UserInterface& _ui;
    Handle<CanvasGroup> _group;
    bool _isAway = false;   // from what follows
    glm::quat _rotation{1, 0, 0, 0};
    glm::vec3 _scale{1};
    float _alpha = 1;
};

Moves::Moves(AnimationLibrary& library, UserInterface& ui)
    : _library(&library), _ui(ui), _player([this](std::string_view name) { return FindPart(name); }) {}
Moves::~Moves() = default;

IClipTarget* Moves::FindPart(std::string_view name) {
    const auto found = _parts.find(name);
    // A name that was not found, or whose object has died, is searched again, so objects made
    // later are still reached.
    if (found != _parts.end() && found->second && found->second->IsAlive()) return found->second.get();
    SceneObject* object = name == "It" ? &Owner() : Owner().Find(name);
    return (_parts[std::string(name)] = object ? std::make_unique<Part>(*object, _ui) : nullptr).get();
}

void Moves::OnEnable() {
    if (_onShow.empty()) return;
    Play(_onShow);
    // Set after Play, which resets the wait. With apart 0.04, sibling 3 waits 0.12 s longer, and
    // siblings from 10 on wait 0.4 s.
    _wait = _after;
    if (_apart > 0) _wait += _apart * float(std::min(Owner().SiblingIndex(), kMostApart));
}

void Moves::Play(std::string_view move) {
    // Releases those who wait for the previous move before _end is replaced by a fresh source.
    Finish();
    _end = {};
    _wait = 0;
    const std::vector<Clip>& clips = _library->Clips("Moves");
    const auto clip = std::find_if(clips.begin(), clips.end(), [&](const Clip& one) { return one.Name == move; });
    if (clip == clips.end()) {
        base::EngineLog::Warning("content/clips/Moves.clips has no move \"" + std::string(move) + "\"");
        return;
    }
    // What the last move has changed and this one does not is at rest again.
    for (const auto& [name, part] : _parts)
        if (part) part->Rest();
    _isPlaying = true;
    _move = move;
    _player.Play(*clip);
}

void Moves::ShowDebugInfo() {
    if (!_isPlaying) return;
    const std::string place = Owner().Parent() ? Owner().Parent()->Name() + "/" : "";
    base::EngineLog::Info(
        fmt::format("{}{} plays {}, at {:.2f} s", place, Owner().Name(), _move, _player.Clock().Time()));
}

base::Task<> Moves::PlayAsync(std::string move, base::CancellationToken ct) {
    Play(move);
    if (!_isPlaying) co_return;
    // A copy, because the next Play replaces _end while this caller still waits for its own move.
    const base::CompletionSource<> end = _end;
    co_await end.WaitAsync(ct);
}

void Moves::Stop() {
    _player.Stop();
    for (const auto& [name, part] : _parts)
        if (part) part->Rest();
    // Last, so that whoever waited finds the parts at rest.
    Finish();
}

void Moves::Finish() {
    // The flag falls first and the source is copied, so a waiter that resumes here can start
    // another move and replace _end.
    if (std::exchange(_isPlaying, false)) base::CompletionSource<>(_end).TrySetResult();
}

void Moves::OnTick() {
    if (!_isPlaying) return;
    float seconds = std::min(GetScene().GetFrames().DeltaTime(base::TimeKind::Unscaled), kLongestStep);
    if (_wait > 0) {
        _wait -= seconds;
        if (_wait > 0) return;
        // What the step has beyond the wait goes to the clip: 0.02 s left and a step of 0.05 s
        // begin it at 0.03 s.
        seconds = -_wait;
    }
    _player.Advance(seconds);
    if (!_player.Clock().IsOver()) return;
    for (const auto& [name, part] : _parts)
        if (part) part->Settle();
    Finish();
}

}   // namespace platform
