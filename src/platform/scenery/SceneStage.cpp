/*
 * Puts a ScenePicture on stage and lists what is to be drawn of it. The constructor gives each
 * actor its model, clip and role and looks up the effects. Advance() and SetRoles() change time or
 * roles and then place the actors anew, while FrameFor() just collects the places and joints found
 * last. The frame points into the stage's own members, so it has to be used while the stage lives
 * and before its next change.
 */
#include "platform/scenery/SceneStage.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>

#include "platform/figures/Posing.h"
#include "platform/figures/Turns.h"

namespace platform {

namespace {

constexpr float kFootRadius = .42f;   // of the dark spot, for each tile of a figure

}   // namespace

// Gathers the place's lights, then the picture's, in a bare figure, as both light functions take
// one. The start of the place's name decides between room and scene.
SceneLight LightOf(const ScenePicture& picture, const Figure& place) {
    Figure lit;
    lit.Name = place.Name;
    lit.Lights = place.Lights;
    lit.Lights.insert(lit.Lights.end(), picture.Lights.begin(), picture.Lights.end());
    return picture.Place.starts_with("Room") ? LightOfRoom(lit) : LightOfScene(lit);
}

FigureClips ClipsOf(const ContentPaths& paths, const Figure& shape, const ScenePicture::Actor& actor, float seconds) {
    // The forms of a figure share one file, because the name is cut at its first blank.
    const std::string file = "clips/" + shape.Name.substr(0, shape.Name.find(' ')) + ".clips";
    FigureClips clips;
    if (std::filesystem::exists(paths.Content / file)) clips = ReadFigureClips(paths, shape);
    else clips.Stance = PoseOf(shape, "idle");

    FigureClip clip;
    if (!actor.Clip.empty()) {
        const FigureClips shared = ReadFigureClips(paths, shape, kSceneSet);
        // The scene set goes before the figure's own clips when both have the name. `found` points
        // into one of these lists, so the clip is copied before `shared` ends and `clips.Clips` is
        // replaced.
        const FigureClip* found = shared.Find(actor.Clip) ? shared.Find(actor.Clip) : clips.Find(actor.Clip);
        if (!found) actor.Where.Fail(fmt::format("{} has no clip {}", shape.Name, actor.Clip));
        clip = *found;
    }
    if (!actor.Lines.empty()) {
        // On the first line, which the file has for itself.
        const std::string head = fmt::format("clip Own {}", seconds);
        FigureClip own = ReadFigureClips(shape, *actor.Where.File, head + actor.Lines).Clips.front();
        if (actor.Clip.empty()) clip = std::move(own);
        for (auto& track : own.Tracks) {
            // A joint named in the picture's lines loses its whole track from the named clip;
            // joints not mentioned keep theirs.
            std::erase_if(clip.Tracks, [&](const auto& old) { return old.Joint == track.Joint; });
            clip.Tracks.push_back(std::move(track));
        }
        for (const auto& hidden : own.Hidden) {
            std::erase_if(clip.Hidden, [&](const auto& old) { return old.Joint == hidden.Joint; });
            clip.Hidden.push_back(hidden);
        }
    }
    clip.Name = "Own";
    clips.Clips = {std::move(clip)};
    return clips;
}

// The place, its joints and the light are made from members listed before them. Members are
// initialized in the order of their declaration, so the class has to declare them in this order.
SceneStage::SceneStage(ModelStore& models, ScenePicture picture, const SceneRoles& roles)
    : _models(models),
      _picture(std::move(picture)),
      _place(models.Get(_picture.Place)),
      _placeJoints(JointsOf(_place.Shape, "")),
      _light(LightOf(_picture, _place.Shape)) {
    for (const ScenePicture::Actor& text : _picture.Actors) {
        Actor& actor = _actors.emplace_back(Actor{.Text = text});
        if (text.Absent) actor.Role.Size = 0;
        // A given role replaces the whole default, including the size of 0 that hides an absent
        // figure.
        if (const auto role = roles.find(text.Role); role != roles.end()) actor.Role = role->second;
        Cast(actor);
    }
    if (!_picture.Effects.empty()) {
        _effects = ReadEffects(models.Paths(), kSceneSet);
        _pieces = models.LoadPieces(_effects);
        for (const ScenePicture::Effect& effect : _picture.Effects) {
            const auto found = _effects.ByName.find(effect.Name);
            if (found == _effects.ByName.end())
                effect.Where.Fail(fmt::format("effects/{}.fx has no effect {}", kSceneSet, effect.Name));
            // These are pointers into `_effects` and `_picture`, so neither list may change while
            // the stage lives.
            _playing.emplace_back(&found->second, &effect);
        }
    }
    PlaceActors();
}

void SceneStage::Cast(Actor& actor) {
    const std::string& name = actor.Role.Figure.empty() ? actor.Text.Figure : actor.Role.Figure;
    actor.Body = &_models.Get(name);
    // The old player goes before the new clips are read, so if that fails no player of the former
    // figure is left beside the new body.
    actor.Player.reset();
    actor.Joints = JointsOf(actor.Body->Shape, "idle");
    if (actor.Text.Clip.empty() && actor.Text.Lines.empty()) return;

    actor.Clips = ClipsOf(_models.Paths(), actor.Body->Shape, actor.Text, _picture.Seconds);
    actor.Player = std::make_unique<FigurePlayer>(actor.Body->Shape, actor.Clips);
    // `From` is in the picture's seconds and needs the same factor as the steps in Advance(). A
    // recast figure starts here again, whatever the stage's time is.
    actor.Player->Play("Own", 0, actor.Text.From * kBattlePace);
}

void SceneStage::SetRoles(const SceneRoles& roles) {
    for (Actor& actor : _actors) {
        const auto found = roles.find(actor.Text.Role);
        if (found == roles.end() || found->second == actor.Role) continue;
        // Another figure needs a new model and restarts its clip; a new size or turn is covered by
        // PlaceActors() below.
        const bool isOther = found->second.Figure != actor.Role.Figure;
        actor.Role = found->second;
        if (isOther) Cast(actor);
    }
    PlaceActors();
}

void SceneStage::Advance(float seconds) {
    _time += seconds;
    for (Actor& actor : _actors)
        if (actor.Player && !actor.Text.Still) actor.Player->Advance(seconds * kBattlePace);
    PlaceActors();
}

glm::mat4 SceneStage::PlaceOf(const Actor& actor, const Actor* holder) const {
    const ScenePicture::Actor& text = actor.Text;
    const float size = text.Size * actor.Role.Size * actor.Body->Shape.Stand;
    const glm::mat4 turned =
        Placed(glm::vec3(0), text.Turn + glm::vec3(0, actor.Role.Turn, 0)) * Scaled(glm::vec3(size));
    // With a drift of 2 over 4 seconds a figure has moved .5 after 1 second. From the picture's
    // end on it stays at the full distance.
    const glm::mat4 place = Moved(text.At + text.Drift * std::min(_time / _picture.Seconds, 1.f)) * turned;
    if (text.Joint.empty()) return place;

    const int joint = holder ? holder->Body->Shape.JointIndex(text.Joint) : -1;
    if (joint < 0) text.Where.Fail(fmt::format("the figure above has no joint \"{}\"", text.Joint));
    const glm::mat4 hand = holder->Place * holder->Joints[std::size_t(joint)];
    if (!text.Hangs) return hand * place;
    // Takes the point and the size from the hand but not its rotation, which keeps the thing
    // upright. The length of the hand's y axis is its scale, so a holder of size 0 shrinks it to
    // nothing too. Drift has no effect here.
    return Moved(glm::vec3(hand * glm::vec4(text.At, 1))) * Scaled(glm::vec3(glm::length(glm::vec3(hand[1])))) * turned;
}

void SceneStage::PlaceActors() {
    const Actor* holder = nullptr;   // the last figure that stands free
    for (Actor& actor : _actors) {
        actor.Place = PlaceOf(actor, holder);
        // The joints must be up to date before the next actor, which may be held by one of them.
        // Held things do not become holders, so several in a row share one figure.
        if (actor.Player) actor.Player->PlaceJoints(actor.Place, actor.Joints);
        if (actor.Text.Joint.empty()) holder = &actor;
    }
}

const SceneFrame& SceneStage::FrameFor(const Camera& camera) {
    _frame.Clear();
    _frame.Light = &_light;
    _frame.Time = _time;
    _frame.Pieces = _pieces;
    _frame.Still.push_back({.Mesh = &_place.Mesh, .Joints = &_placeJoints});
    for (const Actor& actor : _actors) {
        if (actor.Role.Size <= 0) continue;
        const bool isStill =
            actor.Text.Still || (_isFrozen && actor.Text.Tint.a == 0);   // what stands still has no tint
        DrawnFigure drawn{
            .Mesh = &actor.Body->Mesh, .Place = actor.Place, .Joints = &actor.Joints, .Flash = actor.Text.Tint};
        drawn.Lift = actor.Text.Lift;
        drawn.Floor = actor.Text.At.y;
        // Figures marked still and things on a joint get no dark spot. A figure of 2 tiles at size
        // 1 gets a radius of .84.
        if (!actor.Text.Still && actor.Text.Joint.empty())
            drawn.FootRadius = kFootRadius * actor.Text.Size * actor.Role.Size * actor.Body->Shape.Tiles;
        (isStill ? _frame.Still : _frame.Figures).push_back(drawn);
    }
    // An effect runs from `From` up to, but not including, `Until`, and is told the time since its
    // own start. The camera matters to effects alone; the figures listed above do not depend on
    // it.
    for (const auto& [effect, text] : _playing)
        if (_time >= text->From && _time < text->Until)
            AddEffect(*effect, {text->At, text->Turn, text->Seed}, _time - text->From, EffectView::Of(camera.View),
                      _frame.Effects);
    return _frame;
}

}   // namespace platform
