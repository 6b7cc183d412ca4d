/*
 * Draws a shower of pictures or points of light without storing any particle. At works each one
 * out from its number and the common _time, with Dice supplying repeatable chance, so a particle
 * keeps its path from frame to frame. OnTick moves _time on and sets it to -1 when all are gone;
 * below 0, nothing is drawn.
 */
#include "platform/ui/Particles.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "platform/scene/Scene.h"
#include "platform/ui/Painter.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"

namespace platform {

namespace {

/// 0 to 1, always the same for the same two numbers.
float Dice(int number, int throwOf) {
    // Unsigned arithmetic wraps, so overflow is harmless here and the result repeatable.
    std::uint32_t hash = std::uint32_t(number) * 0x9E3779B9u + std::uint32_t(throwOf) * 0x85EBCA6Bu;
    hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
    hash = (hash ^ hash >> 12) * 0x297A2D39u;
    // The lower 24 bits fit a float exactly, and the result stays below 1.
    return float((hash ^ hash >> 15) & 0xFFFFFF) / float(0x1000000);
}
float Between(glm::vec2 range, float share) { return glm::mix(range.x, range.y, share); }

}   // namespace

struct Particles::One {
    bool IsSeen = false;
    glm::vec2 Place{0};
    float Size = 0, Turn = 0, Width = 1, Alpha = 1, Share = 0;
};

// Spreads the starts evenly: five particles within 1 s begin at 0, 0.25, 0.5, 0.75 and 1. A single
// one begins at once, which also avoids dividing by zero.
float Particles::Begin(int number) const { return _number > 1 ? _within * float(number) / float(_number - 1) : 0; }

/// Where the particle of that number is now. Everything about it is thrown with its number, and anew in each round.
Particles::One Particles::At(int number) const {
    One one;
    // Never zero, since time is divided by it below.
    const float life = std::max(Between(_life, Dice(number, 0)), 0.01f);
    float time = _time - Begin(number);
    // In a loop, each starts somewhere within its life, so they do not all renew together.
    if (_loop) time += life * Dice(number, 1);
    if (time < 0) return one;
    int seed = number;
    if (_loop) {
        const float round = std::floor(time / life);
        // A new seed each round gives new throws, while the life stays bound to the number so that
        // rounds keep their length. At time 5 with a life of 2, it is round 2, 1 s in.
        seed += int(round) * 977;
        time -= round * life;
    }
    if (time >= life) return one;

    const RectArea area = Area();
    const float angle = glm::radians(Between(_angle, Dice(seed, 2)));
    const float way = Between(_speed, Dice(seed, 3)) * time;
    // Thrown places would crowd together; these multiples keep their distance.
    const glm::vec2 begin = glm::fract(float(seed % 1000) * glm::vec2(0.7548777f, 0.5698403f) + 0.37f);
    one.Place = glm::mix(area.Min, area.Max, begin) + glm::vec2(std::cos(angle), std::sin(angle)) * way -
                glm::vec2(0, _fall * time * time / 2);
    one.IsSeen = true;
    one.Share = time / life;
    one.Size = Between(_size, Dice(seed, 6));
    one.Turn = (Dice(seed, 7) > 0.5f ? 1 : -1) * glm::radians(Between(_spin, Dice(seed, 8))) * time;
    // Swings between 1 and -1 like a turning coin seen from the side.
    one.Width = _flips > 0 ? std::cos((time * _flips + Dice(seed, 9)) * glm::two_pi<float>()) : 1;
    // Twinkling swells from nothing to full size at half its life and back. Otherwise the last
    // third fades: at a share of 0.8, alpha is 0.6.
    if (_twinkle) one.Size *= std::sin(one.Share * glm::pi<float>());
    else one.Alpha = std::min(1.f, (1 - one.Share) * 3);
    return one;
}

void Particles::OnEnable() {
    Graphic::OnEnable();
    if (_onShow) Play();
}

void Particles::OnDisable() {
    Graphic::OnDisable();
    _time = -1;
}

void Particles::OnTick() {
    if (_time < 0) return;
    _time += GetScene().GetFrames().DeltaTime(base::TimeKind::Unscaled);
    if (_loop) return;
    // Uses the same throw for the life as At. All are asked, because the last to begin need not be
    // the last to end.
    for (int i = 0; i < _number; i++)
        if (_time < Begin(i) + Between(_life, Dice(i, 0))) return;
    _time = -1;
}

void Particles::Draw(Painter& painter, const Colour&) {
    if (_time < 0) return;
    Atlas& atlas = painter.GetAtlas();
    if (_picture < 0 && !_sprite.empty()) {
        const StyleSheet::Sprite* sprite = _ui.Styles().FindSprite(_sprite);
        _picture = atlas.NumberOf(sprite ? sprite->Picture : _sprite);
        _hasOwnColour = sprite && sprite->HasColour;
        if (_hasOwnColour) _ownColour = sprite->Own;
    }
    // One picture for all sizes.
    const Atlas::Picture* picture = nullptr;
    if (!_sprite.empty()) {
        // Made for the upper end of the size range, and at least one pixel: 24 units at 2 pixels
        // per unit ask for 48.
        const int pixels = std::max(1, int(std::lround(_size.y * _ui.PixelsPerUnit())));
        picture = &atlas.FindPicture(_picture, glm::ivec2(pixels));
        if (!picture->Exists) return;
    }
    const glm::mat4 place = Owner().Place().ToWorld();
    const float alpha = painter.Alpha();
    for (int i = 0; i < _number; i++) {
        const One one = At(i);
        if (!one.IsSeen || one.Size <= 0.5f) continue;
        const Colour colour(glm::mix(glm::vec4(_colour), glm::vec4(_lastColour), one.Share));
        painter.SetAlpha(alpha * one.Alpha);
        if (_light > 0 || !picture) {
            painter.SetPlace(place);
            // With no picture the light is the particle itself, so it reaches at least its full
            // size.
            const float reach = one.Size * (picture ? _light : std::max(_light, 1.f)) / 2;
            const Colour light(glm::vec4(glm::vec3(colour), colour.a * (picture ? 0.35f : 1)));
            painter.Light({one.Place - reach, one.Place + reach}, light);
            if (!picture) {
                const float core = one.Size * 0.16f;
                painter.Fill({one.Place - core, one.Place + core}, core, colour);
                continue;
            }
        }
        // The least width keeps a particle seen edge-on visible as a sliver.
        const float turn = std::cos(one.Turn), lean = std::sin(one.Turn), width = std::max(std::abs(one.Width), 0.08f);
        const glm::mat4 own(glm::vec4(turn * width, lean * width, 0, 0), glm::vec4(-lean, turn, 0, 0),
                            glm::vec4(0, 0, 1, 0), glm::vec4(one.Place, 0, 1));
        // The particle's turn and place go into the matrix, so its area lies around zero.
        painter.SetPlace(place * own);
        const RectArea area{glm::vec2(-one.Size / 2), glm::vec2(one.Size / 2)};
        if (picture->IsIcon) painter.Icon(area, picture->Part, _hasOwnColour ? _ownColour : colour);
        else painter.Picture(area, *picture, Colour(0xFFFFFF), {-1, 0, 0});
    }
    // Alpha and place were changed per particle; what is drawn next must not inherit them.
    painter.SetAlpha(alpha);
    painter.SetPlace(place);
}

}   // namespace platform
