#pragma once
#include <deque>
#include <map>

#include "platform/animation/FigurePlayer.h"
#include "platform/effects/Effects.h"
#include "platform/render/ModelStore.h"
#include "platform/render/SceneLight.h"
#include "platform/scenery/ScenePicture.h"

namespace platform {

/// What the program changes of the figures that a scene names with `as`.
struct SceneRole {
    std::string Figure;   // empty: the scene's own
    float Turn = 0;       // degrees, beyond the scene's
    float Size = 1;       // 0: it is not there
    bool operator==(const SceneRole&) const = default;
};
using SceneRoles = std::map<std::string, SceneRole, std::less<>>;

/// The clips and the effects that all scenes know: clips/Scenes.clips, effects/Scenes.fx.
inline constexpr std::string_view kSceneSet = "Scenes";

/// The place's own light with what the picture changes.
SceneLight LightOf(const ScenePicture& picture, const Figure& place);

/// The one clip that a figure plays in a picture, and what its loose parts do meanwhile.
FigureClips ClipsOf(const ContentPaths& paths, const Figure& shape, const ScenePicture::Actor& actor, float seconds);

/// A picture of a scene with its figures in motion, ready to be drawn. Allocates nothing while only time passes.
class SceneStage {
public:
    /// The models must outlive it. Faults, such as a clip that a figure lacks, are ContentErrors.
    SceneStage(ModelStore& models, ScenePicture picture, const SceneRoles& roles = {});
    SceneStage(const SceneStage&) = delete;

    const ScenePicture& Picture() const { return _picture; }
    /// Roles that the picture does not have are ignored.
    void SetRoles(const SceneRoles& roles);

    void Advance(float seconds);
    float Time() const { return _time; }   // since the picture began
    /// Nothing will move any more: all of it is drawn as finely as what stands still.
    void Freeze() { _isFrozen = true; }

    /// Stands until the next call.
    const SceneFrame& FrameFor(const Camera& camera);

private:
    struct Actor {
        ScenePicture::Actor Text;
        SceneRole Role;
        const Model* Body = nullptr;
        FigureClips Clips;
        std::unique_ptr<FigurePlayer> Player;   // none: it keeps its pose
        JointMatrices Joints;
        glm::mat4 Place{1};
    };
    void Cast(Actor& actor);
    void PlaceActors();
    glm::mat4 PlaceOf(const Actor& actor, const Actor* holder) const;

    ModelStore& _models;
    ScenePicture _picture;
    const Model& _place;
    JointMatrices _placeJoints;
    SceneLight _light;
    std::deque<Actor> _actors;   // players point into them
    Effects _effects;
    std::vector<std::pair<const Effect*, const ScenePicture::Effect*>> _playing;
    std::vector<FigureMesh> _pieces;
    SceneFrame _frame;
    float _time = 0;
    bool _isFrozen = false;
};

}   // namespace platform
