/*
 * Keeps track of the particle effects in sight and adds them to the picture. A ParticleSystem
 * enters the shared stage on Play and leaves it on Stop; it stores only a start time and a seed,
 * and each picture is worked out from these, the effect and its place. Release copies a running
 * effect into the stage's afterglows, which go on without their object.
 */
#include "stage/view/effects/ParticleSystem.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "platform/scene/Scene.h"
#include "platform/scene/SceneCamera.h"

namespace battle {

namespace {

/// Where the object points, as effects count it. What lies on its back or stands on its head points to the viewer.
float TurnOf(const platform::Transform& place) {
    const glm::vec3 forward = platform::ToPicture(place.Forward());
    constexpr float kLeastSlope = 0.1f;
    // A nearly upright direction has no usable heading. Otherwise (0, 0, 1) gives 0 degrees and
    // (1, 0, 0) gives 90.
    if (std::abs(forward.x) + std::abs(forward.z) < kLeastSlope) return 0;
    return glm::degrees(std::atan2(forward.x, forward.z));
}

/// Grows what an effect has added to the picture.
template <class List, class Grow>
void Scale(List& list, std::size_t from, Grow grow) {
    for (auto item = list.begin() + static_cast<std::ptrdiff_t>(from); item != list.end(); ++item) grow(*item);
}

void AddSized(const platform::Effect& effect, const platform::EffectPlace& place, float size, float seconds,
              const platform::EffectView& view, platform::EffectPicture& picture) {
    // The sizes before the call mark where this effect's own items begin, so what others added is
    // not scaled. Indices stay valid when the lists grow, iterators might not.
    const std::size_t smoke = picture.Smoke.size(), bright = picture.Bright.size(), solids = picture.Solids.size(),
                      lights = picture.Lights.size();
    AddEffect(effect, place, seconds, view, picture);
    if (size == 1) return;
    // Scales around the effect's place: with that at 10 and a size of 2, a point at 13 goes to 16.
    const auto away = [&](const glm::vec3& point) { return place.At + (point - place.At) * size; };
    Scale(picture.Smoke, smoke, [&](auto& vertex) { vertex.Place = away(vertex.Place); });
    Scale(picture.Bright, bright, [&](auto& vertex) { vertex.Place = away(vertex.Place); });
    Scale(picture.Lights, lights, [&](auto& light) { light.Place = away(light.Place), light.Reach *= size; });
    Scale(picture.Solids, solids, [&](auto& solid) {
        // The first three columns are the axes and grow in length; the fourth is the position and
        // moves like any point.
        for (int i = 0; i < 3; ++i) solid.Place[i] *= size;
        solid.Place[3] = glm::vec4(away(solid.Place[3]), 1);
    });
}

}   // namespace

ParticleStage::ParticleStage(const platform::ContentPaths& paths) : _known(platform::ReadEffects(paths, "battle")) {}

const platform::Effect& ParticleStage::Find(std::string_view name) const {
    const auto found = _known.ByName.find(name);
    if (found != _known.ByName.end()) return found->second;
    throw std::out_of_range(fmt::format("effects/battle.fx has no effect \"{}\".", name));
}

void ParticleStage::AddTo(platform::EffectPicture& picture, const platform::EffectView& view) const {
    for (const Afterglow& glow : _afterglows) {
        // Finished ones are only skipped here; the next Release removes them.
        if (!glow.IsOver()) AddSized(glow.Effect, glow.Place, glow.Size, glow.Seconds(), view, picture);
    }
    for (const ParticleSystem* system : _playing) {
        AddSized(system->Shown(), system->Where(), system->Owner().Place().LossyScale().x, system->Seconds(), view,
                 picture);
    }
}

glm::vec4 ParticleStage::TintOn(const platform::SceneObject& unit) const {
    glm::vec4 strongest(0);
    for (const ParticleSystem* system : _playing) {
        // Counts a system on the unit itself or anywhere below it.
        const platform::SceneObject* above = &system->Owner();
        while (above && above != &unit) above = above->Parent();
        if (!above) continue;
        const glm::vec4 tint = platform::TintOf(system->Shown(), system->Seconds());
        // On equal alpha the one that began earlier stays.
        if (tint.a > strongest.a) strongest = tint;
    }
    return strongest;
}

void ParticleSystem::Play() {
    // Leaves the list first, so that a restart does not enter the system twice.
    Stop();
    _stage.Find(_effect);   // so that a wrong name fails here and not while the picture is drawn
    _began = GetScene().GetFrames().Time();
    _seed = ++_stage._lastSeed;
    _stage._playing.push_back(this);
}

void ParticleSystem::Stop() {
    _goesOn = false;
    // The stage holds bare pointers, so a system has to leave before it is destroyed.
    std::erase(_stage._playing, this);
}

bool ParticleSystem::IsPlaying() const { return std::ranges::find(_stage._playing, this) != _stage._playing.end(); }

void ParticleSystem::OnEnable() {
    if (_goesOn) Play();
}
void ParticleSystem::OnDisable() {
    // Read before Stop, which takes the system off the list, and stored after it, because Stop
    // clears the flag.
    const bool lasts = IsPlaying() && Shown().Loops;
    Stop();
    _goesOn = lasts;
}
void ParticleSystem::OnRestored() {
    // Drops what SetLife changed, so the next use begins with the authored effect.
    _own.reset();
    _goesOn = false;
}

void ParticleSystem::Release() {
    auto& glows = _stage._afterglows;
    std::erase_if(glows, [](const auto& glow) { return glow.IsOver(); });
    if (IsPlaying() && !Shown().Loops) {
        // The effect is copied, since an own version dies with this component. The clock is only
        // pointed to and has to outlive the glow.
        glows.push_back({Shown(), Where(), Owner().Place().LossyScale().x, &GetScene().GetFrames(), _began});
    }
    Stop();
}

platform::EffectPlace ParticleSystem::Where() const {
    const platform::Transform& place = Owner().Place();
    return {platform::ToPicture(place.Position()), TurnOf(place), _seed};
}

float ParticleSystem::Duration() const { return Shown().Loops ? 0 : Shown().Length; }

void ParticleSystem::SetLife(float seconds) {
    // Starts from the authored effect each time, so repeated calls do not add up.
    _own = _stage.Find(_effect);
    _own->Length = 0;
    for (platform::EffectLayer& layer : _own->Layers) {
        layer.Life = seconds;
        // The last particle sets the length: with a start of 0.2, a stagger of 0.1, 5 particles
        // and a life of 1, it is 0.2 + 0.4 + 1 = 1.6 seconds.
        const float last = layer.Stagger * static_cast<float>(layer.Count - 1);
        _own->Length = std::max(_own->Length, layer.Start + last + seconds);
    }
}

// Subtracted as doubles and narrowed afterwards, so a clock that has run for long costs no
// precision.
float ParticleSystem::Seconds() const { return static_cast<float>(GetScene().GetFrames().Time() - _began); }

}   // namespace battle
