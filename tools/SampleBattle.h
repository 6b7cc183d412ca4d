/*
 * Puts a battle scene together by hand in the public Light and Frame, which are ready to be drawn
 * after any call. The constructor lays down the room, then AddThing, AddUnit and AddLamp append
 * figures, marks, lamps and glows. Figures go through the private Add, which looks up the model,
 * stores the joints of its pose and computes its place. Frame holds pointers to Light, to the
 * joints and to the meshes of the models, so this object and the model store must outlive its use.
 */
#pragma once
#include <deque>

#include "platform/animation/FigurePlayer.h"
#include "platform/figures/Posing.h"
#include "platform/figures/Turns.h"
#include "platform/render/ModelStore.h"
#include "platform/render/SceneLight.h"
#include "platform/render/SceneRenderer.h"

/// A battle in mid-turn, put together by hand: for pictures while the look is worked on, and to measure what a frame
/// costs.
class SampleBattle {
public:
    SampleBattle(platform::ModelStore& models, std::string_view room)
        : _models(models), Light(platform::LightOfRoom(models.Get(room).Shape)) {
        Frame.Light = &Light;
        Add(Frame.Still, room, {0, 0}, 0);
        // The room does not stand on a tile: it casts no foot, and the identity replaces the lift
        // and scale that Add has put into its place.
        Frame.Still.back().FootRadius = 0;
        Frame.Still.back().Place = glm::mat4(1);
    }
    // Frame points into this very object, and a copy would go on pointing into the old one.
    SampleBattle(const SampleBattle&) = delete;

    /// What stays where it is: blocks, braziers.
    void AddThing(std::string_view name, glm::vec2 tile, float turn, std::string_view pose = "idle") {
        Add(Frame.Still, name, tile, turn, pose);
        Frame.Still.back().FootStrength = .45f;
    }
    // The reference leads into a vector and holds only until the next unit is added, so use it at
    // once, as FillWithFoes does for the outline.
    platform::DrawnFigure& AddUnit(std::string_view name, glm::vec2 tile, float turn, platform::MarkKind ring) {
        Add(Frame.Figures, name, tile, turn);
        Frame.Figures.back().Lift = platform::kUnitLift;
        // The fourth column of the matrix is the shift, so the ring also lies right under a figure
        // that Add has moved aside by half a tile.
        const glm::vec3 at = Frame.Figures.back().Place[3];
        Frame.Marks.push_back({{at.x, at.z}, ring});
        return Frame.Figures.back();
    }
    // The lamp keeps the strength of the colour, the glow only its hue: {5.6, 2, .45} becomes
    // about {.94, .34, .08}. A black colour has no length to divide by and must not come here.
    void AddLamp(glm::vec3 at, glm::vec3 colour, float reach, float glow) {
        Light.Lamps.push_back({at, colour, reach});
        Light.Glows.push_back({at, glm::vec2(glow), {glm::normalize(colour), .16f}});
    }

    /// The battle of the look's first picture.
    void FillWithFoes() {
        using platform::MarkKind;
        AddThing("Chest", {-3, -4}, 20);
        AddThing("Brazier", {3, 0}, 0);
        AddThing("Crystal", {-3, 0}, 20);
        AddThing("Block", {-2, 0}, 0);
        AddThing("Block", {3, -4}, 90);
        AddThing("Trap", {3, 2}, 0);
        AddThing("Trap", {-3, 3}, 0);
        AddLamp({3, 1.15f, .1f}, {5.6f, 2, .45f}, 4.4f, 1.3f);
        AddLamp({-3, .9f, .25f}, {1.5f, .75f, 4.6f}, 3.6f, 1.2f);

        constexpr glm::ivec2 kReach[] = {{0, 1}, {0, 0}, {-1, 2}, {-2, 2}, {1, 2},  {-1, 1}, {1, 1},  {-1, 3}, {1, 3},
                                         {0, 3}, {0, 4}, {0, 2},  {-2, 1}, {-2, 3}, {-1, 0}, {-1, 4}, {1, 4}};
        // A cross around {-1, -2}, the tile that gets AimMiddle below.
        constexpr glm::ivec2 kAim[] = {{-1, -2}, {-2, -2}, {0, -2}, {-1, -3}, {-1, -1}};
        constexpr glm::ivec2 kThreat[] = {{2, -2}, {2, -1}, {2, 0}, {2, 1}, {2, 2}, {2, 3}, {2, 4}};
        // Starts on the knight's tile, and each step is one of the reachable tiles.
        constexpr glm::ivec2 kPath[] = {{0, 2}, {0, 1}, {-1, 1}, {-1, 0}};
        MarkTiles(Frame.Marks, MarkKind::Reachable, kReach);
        MarkTiles(Frame.Marks, MarkKind::Aimed, kAim);
        MarkTiles(Frame.Marks, MarkKind::Threatened, kThreat);
        MarkPath(Frame.Marks, kPath);
        Frame.Marks.push_back({{-1, -2}, MarkKind::AimMiddle});

        AddUnit("Knight", {0, 2}, 200, MarkKind::HeroRing);
        AddUnit("GhoulFighter", {-2, -2}, 12, MarkKind::FoeRing).Outlined = true;
        AddUnit("SkeletonWarrior", {0, -2}, -6, MarkKind::FoeRing);
        AddUnit("SkeletonArcher", {2, -3}, -8, MarkKind::FoeRing);
        AddUnit("DemonImp", {1, 0}, -14, MarkKind::FoeRing);
    }

private:
    platform::ModelStore& _models;
    std::deque<platform::JointMatrices> _joints;   // never move

public:
    platform::SceneLight Light;
    platform::SceneFrame Frame;

private:
    void Add(std::vector<platform::DrawnFigure>& to, std::string_view name, glm::vec2 tile, float turn,
             std::string_view pose = "idle") {
        const platform::Model& model = _models.Get(name);
        // Growth at the end of a deque leaves its elements where they are, so the Joints pointers
        // of earlier figures stay good.
        _joints.push_back(JointsOf(model.Shape, pose));
        // A figure of two tiles has its middle on the corner between them: given tile {1, 0}, it
        // stands at {1.5, .5} with a foot radius of 1.12.
        const float aside = model.Shape.Tiles > 1 ? .5f : 0;
        to.push_back({.Mesh = &model.Mesh,
                      .Place = platform::Moved({tile.x + aside, .005f, tile.y + aside}) * platform::TurnedY(turn) *
                               platform::Scaled(glm::vec3(model.Shape.Stand)),
                      .Joints = &_joints.back(),
                      .FootRadius = .56f * model.Shape.Tiles});
    }
};
