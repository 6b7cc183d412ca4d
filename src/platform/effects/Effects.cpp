/*
 * Turns an effect's layers and a moment in time into vertices, solids and lights appended to an
 * EffectPicture. AddEffect makes one Shower for a place and a view and hands it the layers in
 * order; AddLayer draws each particle's lot, skips those not alive, and sends the rest through
 * Move to a quad or a piece, while lights, bolts and ribbons build their own output. No particle
 * is stored between calls. The picture gathers whatever is added until Clear, and TintOf answers
 * separately for the layers that AddLayer passes over.
 */
#include "platform/effects/Effects.h"

#include <algorithm>
#include <cmath>

#include "platform/figures/Scatter.h"
#include "platform/figures/Turns.h"

namespace platform {

using glm::vec2;
using glm::vec3;
using glm::vec4;

namespace {

constexpr vec3 kWhiteHot{1, .95f, .8f};

// Needs at least one colour and an age from 0 to 1. Of three colours, age .75 gives place 1.5, so
// the second and third are mixed half and half. The clamps make age 1 land on the last colour
// instead of beyond it.
vec3 ColourAt(std::span<const vec3> colours, float age) noexcept {
    const float place = age * static_cast<float>(colours.size() - 1);
    const std::size_t from = std::min(static_cast<std::size_t>(place), colours.size() - 1),
                      to = std::min(from + 1, colours.size() - 1);
    return glm::mix(colours[from], colours[to], place - static_cast<float>(from));
}

// `right` and `up` reach from the middle to the edges, so the quad is twice as wide and high as
// they are long. The corner goes along at -1 to 1 whatever the size.
void AddQuad(std::vector<EffectVertex>& to, vec3 middle, vec3 right, vec3 up, EffectShape shape, vec4 colour, vec3 core,
             float number = 0) {
    for (const vec2 corner : {vec2(-1, -1), vec2(1, -1), vec2(1, 1), vec2(-1, -1), vec2(1, 1), vec2(-1, 1)})
        to.push_back(
            {middle + right * corner.x + up * corner.y, corner, static_cast<float>(shape), colour, core, number});
}

/// One effect at one moment.
class Shower {
public:
    Shower(const EffectPlace& place, const EffectView& view, EffectPicture& picture)
        : _place(place), _view(view), _picture(picture), _facing(TurnedY(place.Turn)) {}

    void AddLayer(const EffectLayer& layer, int number, float seconds, bool endless);

private:
    /// What a particle draws from its sequence; every one draws, whether it is alive or not.
    struct Lot {
        float Aside, Rise, Speed, Size, Spin, Turn;
    };
    struct Particle {
        const EffectLayer& Layer;
        Lot Own;
        int Number;           // within the layer
        float Seconds, Age;   // since it began, and as a share of its life
        float Left;           // 1, then down to 0 while it goes
        vec3 Place, Velocity, Way;
        float Size;
    };

    static Lot Draw(const EffectLayer& layer, int number, Scatter& random) noexcept;
    void Move(Particle& particle) const noexcept;
    void AddQuadOf(const Particle& particle, int layer);
    void AddPieceOf(const Particle& particle);
    void AddLight(const EffectLayer& layer, float age);
    void AddBolt(const EffectLayer& layer, int number, float seconds, vec4 colour, vec3 core);
    void AddSlash(const EffectLayer& layer, float age, vec4 colour, vec3 core);

    // These are references, so a Shower must not outlive the place, view and picture it was made
    // with.
    const EffectPlace& _place;
    const EffectView& _view;
    EffectPicture& _picture;
    glm::mat3 _facing;
};

// The order and number of draws are part of an effect's look: one more draw here shifts all that
// follows for this particle and the later ones of its layer.
Shower::Lot Shower::Draw(const EffectLayer& layer, int number, Scatter& random) noexcept {
    const float i = static_cast<float>(number), count = static_cast<float>(layer.Count);
    Lot lot;
    // Each particle gets its own slice of the fan and strays within it. With 4 particles and a fan
    // of 360, number 1 lands between -81 and -9 degrees. A single one may point anywhere in the
    // fan.
    lot.Aside = (layer.Count > 1 ? (i + random.Between(.1f, .9f)) / count - .5f : random.Around0(.5f)) * layer.Fan;
    // Golden steps spread few particles evenly over a range, whatever their number is.
    lot.Rise = glm::mix(layer.Rise.x, layer.Rise.y, glm::fract(i * .618f + random.Between(0, .15f)));
    // .382 is 1 - .618, so speeds step through their range against the direction of the rises.
    lot.Speed = glm::mix(layer.Speed.x, layer.Speed.y, glm::fract(i * .382f + .3f + random.Between(0, .2f)));
    lot.Size = random.Between(.78f, 1.22f);
    lot.Spin = random.Around0(1);
    lot.Turn = random.Between(0, 360);
    return lot;
}

void Shower::AddLayer(const EffectLayer& layer, int number, float seconds, bool endless) {
    if (layer.Shape == EffectShape::Tint || layer.Life <= 0) return;   // a flame that flies nowhere has no life
    // Each layer has a sequence of its own, so changing the count of one leaves the others as they
    // were. The layer's position is in the seed: inserting a layer reshuffles those behind it.
    Scatter random(_place.Seed * 7919 + static_cast<std::uint32_t>(number) * 104729 + 17, 5);
    for (int i = 0; i < layer.Count; i++) {
        const Lot lot = Draw(layer, i, random);
        const float since = seconds - layer.Start - layer.Stagger * static_cast<float>(i);
        // An endless layer is held at half its life in colour, size and fading, while `since` runs
        // on and keeps it moving.
        const float age = endless ? .5f : since / layer.Life;
        if (age < 0 || age >= 1) continue;
        // Stays 1 until the last `Out` of its life: with .4, age .6 still gives 1 and age .8 gives
        // .5. An `Out` of 0 divides to infinity, which the minimum turns into 1, so it stays full
        // to the end.
        const float left = std::min(1.f, (1 - age) / layer.Out);
        if (layer.Shape == EffectShape::Light) {
            AddLight(layer, age);
            continue;
        }
        // These two are shaped from the layer itself and skip Move; their lot is drawn but not
        // used.
        if (layer.Shape == EffectShape::Bolt || layer.Shape == EffectShape::Ribbon) {
            const vec4 colour(Linear(ColourAt(layer.Colours, age)), left);
            const vec3 core = Linear(layer.Core.value_or(glm::mix(layer.Colours[0], kWhiteHot, .5f)));
            if (layer.Shape == EffectShape::Bolt) AddBolt(layer, i, since, colour, core);
            else AddSlash(layer, age, colour * vec4(1, 1, 1, layer.Alpha), core);
            continue;
        }
        // Place, velocity, way and size are blank until Move fills them, so Move has to come
        // before either Add call.
        Particle particle{layer, lot, i, since, age, left, {}, {}, {}, 0};
        Move(particle);
        if (layer.Shape == EffectShape::Piece) AddPieceOf(particle);
        else AddQuadOf(particle, number);
    }
}

// Solves the flight for time t directly instead of stepping it, which is what lets an effect be
// shown at any moment without the ones before.
void Shower::Move(Particle& p) const noexcept {
    const EffectLayer& layer = p.Layer;
    const float t = p.Seconds, speed = p.Own.Speed, aside = glm::radians(p.Own.Aside), rise = glm::radians(p.Own.Rise);
    const vec3 from = _place.At + _facing * layer.From;
    const vec3 out = _facing * vec3(std::sin(aside), 0, std::cos(aside));
    p.Way = out * std::cos(rise) + vec3(0, std::sin(rise), 0);

    // The distance under drag is the integral of speed * exp(-Drag * t). Speed 4 with drag 2 has
    // gone about 1.26 after half a second and approaches 2. Drag 0 would divide by zero, hence the
    // plain product.
    const float way = layer.Drag > 0 ? speed * (1 - std::exp(-layer.Drag * t)) / layer.Drag : speed * t;
    p.Place = from + out * layer.Around + p.Way * way - vec3(0, .5f * layer.Fall * t * t, 0);
    // The derivative of the place above; AddQuadOf stretches quads along it.
    p.Velocity = p.Way * speed * std::exp(-layer.Drag * t) - vec3(0, layer.Fall * t, 0);

    // An orbit replaces the place just found: sideways flight and fall drop out, and the rise
    // stays. With 4 particles and Orbit (.5, 0) they are a quarter turn apart and go round once in
    // two seconds. The circle lies along the world's axes, not the blow's.
    if (layer.Orbit.x != 0) {
        const float i = static_cast<float>(p.Number);
        const float turn =
            glm::radians(360.f) * (layer.Orbit.x * t + i / static_cast<float>(layer.Count) + layer.Orbit.y * i);
        p.Place = from + vec3(std::sin(turn) * layer.Around, p.Way.y * way, std::cos(turn) * layer.Around);
    }
    // Growth is quick at first: at half its life a particle is three quarters of the way to its
    // last size. A lone particle keeps the written size without the random factor.
    p.Size = glm::mix(layer.Size.x, layer.Size.y, 1 - (1 - p.Age) * (1 - p.Age)) * (layer.Count > 1 ? p.Own.Size : 1);
}

void Shower::AddPieceOf(const Particle& p) {
    const EffectLayer& layer = p.Layer;
    const float t = p.Seconds;
    if (layer.Stuck) {
        // Starts at 0, swings by a few degrees and dies down to about a third of its strength
        // every ninth of a second.
        const float tremble = 9 * std::exp(-t * 9) * std::sin(t * 90);
        // Times 3: the piece keeps its full size until `Left` falls below a third, then shrinks to
        // nothing.
        _picture.Solids.push_back({layer.Piece, Moved(p.Place) * TurnedY(_place.Turn) * TurnedX(layer.Turn + tremble) *
                                                    Scaled(vec3(p.Size * std::min(1.f, p.Left * 3)))});
        return;
    }
    // The tumble has between half and all of the layer's spin, so no piece flies without turning
    // over; the turn about y below may go either way.
    const float tumble = layer.Spin * t * (.5f + .5f * std::abs(p.Own.Spin));
    _picture.Solids.push_back({layer.Piece, Moved(p.Place) * TurnedY(p.Own.Turn + layer.Spin * t * p.Own.Spin) *
                                                TurnedX(layer.Turn + tumble) *
                                                Scaled(vec3(p.Size * std::min(1.f, p.Left * 1.5f)))});
}

// Picks the two half axes of the quad by one of four rules, then moves it towards the eye and
// chooses what the shader is told. Floor wins over Pane, and Pane over Stretch.
void Shower::AddQuadOf(const Particle& p, int layerNumber) {
    const EffectLayer& layer = p.Layer;
    const EffectShape shape = layer.Shape;
    const float t = p.Seconds;
    const bool stone =
        shape == EffectShape::Lump || shape == EffectShape::Flame;   // of smoke and fire: they shrink and never fade
    // The square root makes the area shrink evenly with `Left`: at .25 the quad is half as wide
    // and half as high.
    const float size = p.Size * (stone || shape == EffectShape::Splinter ? std::sqrt(p.Left) : 1);
    vec3 place = p.Place, right, up;
    if (layer.Floor) {
        const float turn = glm::radians(layer.Turn + layer.Spin * t);
        right = vec3(std::cos(turn), 0, std::sin(turn)) * size;
        up = vec3(std::sin(turn), 0, -std::cos(turn)) * size;
        // Height counts from the effect's place, not the particle's, so rise and fall have no
        // effect here. Layer 3 lies at .044; without the step between layers, quads in one plane
        // would flicker through each other.
        place.y =
            _place.At.y + .035f + .003f * static_cast<float>(layerNumber);   // layers on the floor lie on each other
    } else if (shape == EffectShape::Pane) {                                 // faces outwards, as a piece of a sphere
        const vec3 normal = glm::normalize(p.Way + vec3(0, .15f, 0));
        right = glm::normalize(glm::cross(vec3(0, 1, 0), normal)) * size;
        // Both are perpendicular and `right` already has the length `size`, so `up` has it too.
        up = glm::cross(normal, right);
    } else if (layer.Stretch > 0) {   // along its flight, as the viewer sees it
        vec2 flight(glm::dot(p.Velocity, _view.Right), glm::dot(p.Velocity, _view.Up));
        const float speed = glm::length(flight);
        // Flying straight at the viewer leaves no direction on the screen; it then stands upright
        // and is hardly stretched.
        flight = speed > 1e-4f ? flight / speed : vec2(0, 1);
        // A stretch of .5 at speed 4 makes it three times as long.
        up = (_view.Right * flight.x + _view.Up * flight.y) * size * (1 + layer.Stretch * speed);
        right = (_view.Right * flight.y - _view.Up * flight.x) * size;
        // Most of the streak trails: at Tall 1 it reaches .6 of `up` ahead of the particle and 1.4
        // behind.
        place -= up * .4f;
    } else {
        // Without spin all particles stand at the layer's turn; with it each starts at its own
        // angle and turns at its own rate.
        const float turn = glm::radians(layer.Turn + (layer.Spin != 0 ? p.Own.Turn + layer.Spin * p.Own.Spin * t : 0));
        right = (_view.Right * std::cos(turn) + _view.Up * std::sin(turn)) * size;
        up = (_view.Up * std::cos(turn) - _view.Right * std::sin(turn)) * size;
    }
    // Larger quads are pulled further, as they would cut deeper into a body. Floor quads stay,
    // since a pull would lift them off the ground.
    if (!layer.Floor)
        place += glm::normalize(_view.Eye - place) * (size * .6f + layer.Near);   // off the body it comes from

    const vec3 colour = ColourAt(layer.Colours, p.Age);
    const float heat = shape == EffectShape::Lump ? (layer.Dark ? .10f : .30f) : .5f;
    // One float serves several shapes. A ring of width .12 narrows to .0144 by the end of its
    // life; a whirl's number grows with time; the rays' is at least 3; a flame's lies in 0 to 1;
    // the rest get their own angle in radians.
    const float number = shape == EffectShape::Ring    ? glm::mix(layer.Width, layer.Width * .12f, p.Age)
                         : shape == EffectShape::Whirl ? t * 1.4f
                         : shape == EffectShape::Rays  ? std::max(3.f, layer.Width)
                         : shape == EffectShape::Flame ? p.Own.Turn / 360
                                                       : glm::radians(p.Own.Turn);
    // `Tall` lengthens `up` after the quad was placed, so it grows evenly about its middle.
    AddQuad(layer.Dark ? _picture.Smoke : _picture.Bright, place, right, up * layer.Tall, shape,
            vec4(Linear(colour), layer.Alpha * (stone ? 1 : p.Left)),
            Linear(layer.Core.value_or(glm::mix(colour, kWhiteHot, heat))), number);
}

void Shower::AddLight(const EffectLayer& layer, float age) {
    // Rises to full in the first eighth of its life, holds to a quarter, then falls: at age .625
    // it is .5 to the power 1.5, about .35. The division by .75 makes the fall start at exactly 1.
    const float on = std::min(1.f, age * 8) * (age > .25f ? std::pow((1 - age) / .75f, 1.5f) : 1);
    _picture.Lights.push_back(
        {_place.At + _facing * layer.From, ColourAt(layer.Colours, age) * layer.Power * on, layer.Size.x});
}

/// Lightning: redrawn every 60 ms, and dark for the last 15 of them.
void Shower::AddBolt(const EffectLayer& layer, int number, float seconds, vec4 colour, vec3 core) {
    constexpr float kFlicker = .06f, kLit = .045f;
    constexpr int kPieces = 9;
    if (std::fmod(seconds, kFlicker) > kLit) return;
    // Counts the redrawings and goes into the seed, so the bolt keeps one shape for 60 ms and then
    // jumps to another.
    const auto redrawn = static_cast<std::uint32_t>(seconds / kFlicker);
    Scatter random(_place.Seed * 31 + static_cast<std::uint32_t>(number) * 977 + redrawn * 7717 + 5, 4);
    const bool branch = number > 0;   // the first one is the trunk
    vec3 foot(0, .02f, 0), top = _place.At + _facing * layer.From;
    if (branch) {
        foot.x = random.Around0(.5f);
        foot.z = random.Around0(.3f);
        // A branch leaves the straight line of the trunk 35 to 70 percent of the way down.
        top = glm::mix(top, _place.At, random.Between(.35f, .7f));
    }
    foot = _place.At + _facing * foot;
    const float width = layer.Width * (branch ? .55f : 1), strays = layer.Size.x * (branch ? .8f : 1);
    vec3 from = top;
    for (int i = 1; i <= kPieces; i++) {
        // The last piece does not stray, so the bolt meets its foot exactly.
        const float share = static_cast<float>(i) / kPieces, loose = i == kPieces ? 0 : strays;
        // Braces evaluate from left to right, which fixes the order of the draws; with parentheses
        // it would be up to the compiler.
        const vec3 astray{random.Around0(loose), random.Around0(loose) * .4f, random.Around0(loose) * .5f};
        const vec3 to = glm::mix(top, foot, share) + astray, along = to - from;
        // Thins from 1 at the top to .6 in the ninth piece.
        const float thin = .55f + .45f * (1 - static_cast<float>(i - 1) / kPieces);
        // Perpendicular to both the piece and the line of sight, so the flat strip shows its full
        // width to the viewer.
        const vec3 side = glm::normalize(glm::cross(along, _view.Eye - from)) * width * thin;
        // The pieces are 7 percent too long on purpose, to overlap where the bolt bends.
        AddQuad(_picture.Bright, (from + to) * .5f, along * .5f * 1.07f, side, EffectShape::Bolt, colour, core);
        from = to;
    }
}

/// A blade's sweep without a blade: its head runs ahead, its tail follows.
void Shower::AddSlash(const EffectLayer& layer, float age, vec4 colour, vec3 core) {
    // The head arrives at .42 of the life and the tail sets off at .25, so the sweep first grows
    // and then closes up. The tail stops at .86 of the arc; the rest goes by fading.
    const float head = std::min(1.f, age / .42f), tail = glm::clamp((age - .25f) / .75f, 0.f, 1.f) * .86f;
    const glm::mat3 tilt(TurnedZ(layer.Tilt));
    const vec3 at = _place.At + glm::normalize(_view.Eye - _place.At) * layer.Near;
    std::array<EdgePoint, 23> edge;
    // Runs from tail to head, the order in which AddRibbon widens the strip.
    for (std::size_t i = 0; i < edge.size(); i++) {
        const float share = static_cast<float>(i) / static_cast<float>(edge.size() - 1);
        const float angle = glm::radians(glm::mix(layer.Arc.x, layer.Arc.y, glm::mix(tail, head, share)));
        const vec3 out = tilt * vec3(std::sin(angle), 0, std::cos(angle));
        edge[i] = {at + _facing * (layer.From + out * layer.Size.x), at + _facing * (layer.From + out * layer.Size.y)};
    }
    AddRibbon(edge, colour, core, _picture);
}

}   // namespace

void EffectPicture::Clear() noexcept {
    Smoke.clear();
    Bright.clear();
    Solids.clear();
    Lights.clear();
}

// The inverse's last column is the camera's place. Its right and up are the first two rows of the
// turning part, read across the columns since glm stores by column; this needs a matrix without
// scale.
EffectView EffectView::Of(const glm::mat4& v) {
    return {vec3(glm::inverse(v)[3]), vec3(v[0][0], v[1][0], v[2][0]), vec3(v[0][1], v[1][1], v[2][1])};
}

void AddEffect(const Effect& effect, const EffectPlace& place, float seconds, const EffectView& view,
               EffectPicture& picture) {
    Shower shower(place, view, picture);
    int number = 0;
    for (const EffectLayer& layer : effect.Layers) {
        // A looping layer that fills the whole length runs on unwrapped, so its spin and orbit do
        // not jump. Others start over: in a loop of 2 seconds, second 5 shows second 1, and what
        // would outlast the length is cut off there.
        const bool endless = effect.Loops && layer.Start == 0 && layer.Life >= effect.Length;
        shower.AddLayer(layer, ++number, effect.Loops && !endless ? std::fmod(seconds, effect.Length) : seconds,
                        endless);
    }
}

vec4 TintOf(const Effect& effect, float seconds) noexcept {
    for (const EffectLayer& layer : effect.Layers) {
        // With a life of 0 this is infinite or no number, and both fail the range test below. The
        // first tint alive wins; tints are not mixed.
        const float age = (seconds - layer.Start) / layer.Life;
        if (layer.Shape == EffectShape::Tint && age >= 0 && age < 1)
            return vec4(Linear(layer.Colours[0]), layer.Alpha * std::min(1.f, (1 - age) / layer.Out));
    }
    return vec4(0);
}

void AddRibbon(std::span<const EdgePoint> edge, const vec4& colour, vec3 core, EffectPicture& picture) {
    // One point spans no piece, and `last` would be 0 and divide below.
    if (edge.size() < 2) return;
    const float last = static_cast<float>(edge.size() - 1);
    // The tail runs thin: there the inner side comes close to the outer one.
    const auto inner = [&](std::size_t i) {
        // At the tail this is the tip itself, so the strip starts at no width; at the head it is
        // 92 percent of the way to the hilt.
        return glm::mix(edge[i].Tip, edge[i].Hilt, std::pow(static_cast<float>(i) / last, .8f) * .92f);
    };
    for (std::size_t i = 0; i + 1 < edge.size(); i++) {
        // Along the strip the corner runs from -1 at the tail to 1 at the head, over all pieces
        // together; across it is -1 inside and 1 outside.
        const float from = static_cast<float>(i) / last * 2 - 1, to = static_cast<float>(i + 1) / last * 2 - 1;
        const auto add = [&](vec3 place, float along, float across) {
            picture.Bright.push_back(
                {place, {along, across}, static_cast<float>(EffectShape::Ribbon), colour, core, 0});
        };
        const vec3 a = inner(i), b = inner(i + 1);
        add(a, from, -1), add(b, to, -1), add(edge[i + 1].Tip, to, 1);
        add(a, from, -1), add(edge[i + 1].Tip, to, 1), add(edge[i].Tip, from, 1);
    }
}

}   // namespace platform
