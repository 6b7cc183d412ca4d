/*
 * Lets clips move, turn, colour and hide scene objects that are found by name. FindClip looks a
 * clip up in the library under the name in _clips, StartClip hands it to the player, and Advance
 * moves the player on. The player asks FindTarget for its objects and gets a Target, which turns
 * plain values into changes of the object's transform or components. Targets are kept by name and
 * made anew when their object is gone.
 */
#include "platform/animator/ClipAnimator.h"

#include <glm/gtc/quaternion.hpp>

#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace platform {

class ClipAnimator::Target final : public IClipTarget {
public:
    Target(SceneObject& object, UserInterface& ui) : _object(object), _ui(ui) {}

    void Set(ClipProperty property, const glm::vec3& value) override {
        // The object may end while its clip goes on; its values are then dropped.
        if (!_object) return;
        Transform& place = _object->Place();
        switch (property) {
            case ClipProperty::Position:
                // An object with a rect is placed by its anchored position: z is dropped, and
                // Changed has to follow the direct write to the field.
                if (RectTransform* rect = _object->Rect()) {
                    rect->AnchoredPosition = glm::vec2(value);
                    rect->Changed();
                } else {
                    place.SetLocalPosition(value);
                }
                break;
            case ClipProperty::Rotation: {
                // Clips give degrees. The product turns about z first, then x, then y; another
                // order would give another pose.
                const glm::vec3 turn = glm::radians(value);
                place.SetLocalRotation(glm::angleAxis(turn.y, glm::vec3(0, 1, 0)) *
                                       glm::angleAxis(turn.x, glm::vec3(1, 0, 0)) *
                                       glm::angleAxis(turn.z, glm::vec3(0, 0, 1)));
                break;
            }
            case ClipProperty::Scale:
                place.SetLocalScale(value);
                break;
            case ClipProperty::Colour:
                // An object may have both an image and a text. Alpha is written as 1 here, since
                // fading goes through the CanvasGroup below.
                if (auto* image = _object->Get<Image>()) image->SetColour(Colour(glm::vec4(value, 1)));
                if (auto* text = _object->Get<Text>()) text->SetColour(Colour(glm::vec4(value, 1)));
                break;
            case ClipProperty::Alpha: {
                auto* group = _object->Get<CanvasGroup>();
                (group ? *group : _object->AddComponent<CanvasGroup>(_ui)).SetAlpha(value.x);
                break;
            }
            case ClipProperty::Active:
                _object->SetActive(value.x > 0.5f);
                break;
            case ClipProperty::Sprite:
                break;   // comes as a name
        }
    }
    void SetSprite(const std::string& name) override {
        if (auto* image = _object ? _object->Get<Image>() : nullptr; image && image->Sprite() != name)
            image->SetSprite(name);
    }
    bool IsAlive() const { return bool(_object); }

private:
    Handle<SceneObject> _object;
    UserInterface& _ui;
};

ClipAnimator::ClipAnimator(AnimationLibrary& library, UserInterface& ui)
    : Animator(library), _ui(ui), _player([this](std::string_view name) { return FindTarget(name); }) {}
// Stands here because the header only declares Target, and deleting the map's pointers needs the
// whole class.
ClipAnimator::~ClipAnimator() = default;

IClipTarget* ClipAnimator::FindTarget(std::string_view name) {
    // A name without an object leaves a null entry, which is looked for again at the next call, so
    // an object added later is found. The map owns what is returned.
    auto& target = _targets[std::string(name)];
    if (target && target->IsAlive()) return target.get();
    SceneObject* object = name == Owner().Name() ? &Owner() : Owner().Find(name);
    target = object ? std::make_unique<Target>(*object, _ui) : nullptr;
    return target.get();
}

const ClipTimes* ClipAnimator::FindClip(std::string_view name) {
    if (_clips.empty()) return nullptr;
    for (const Clip& clip : _library->Clips(_clips)) {
        if (clip.Name == name) return &clip;
    }
    return nullptr;
}

// The cast holds because FindClip gives out nothing but Clips; a bare ClipTimes must not come
// here.
void ClipAnimator::StartClip(const ClipTimes& clip) { _player.Play(static_cast<const Clip&>(clip)); }
void ClipAnimator::Advance(float seconds, float speed) {
    _player.Speed = speed;
    _player.Advance(seconds);
}
void ClipAnimator::ResetBody() { _player.Stop(); }
void ClipAnimator::UseClips(const std::string& set) {
    // An empty name keeps the file chosen before.
    if (!set.empty()) _clips = set;
}

}   // namespace platform
