/*
 * Builds the light of a scene from a base and the `light` lines of a figure, and works out the
 * glows and specks of each moment. The LightOf functions set up their base first and then let
 * Apply change it line by line, so that a line wins over the base and a later line over an earlier
 * one, while lamps and glows add up. Flicker and AddGlows keep no state: the same light and time
 * give the same result.
 */
#include "platform/render/SceneLight.h"

#include <cmath>
#include <random>
#include <stdexcept>

#include "platform/figures/Figure.h"

namespace platform {

namespace {

/// The numbers of one `light` line.
class Numbers {
public:
    // Holds references only, so figure, word and numbers must outlive it.
    Numbers(const Figure& figure, const std::string& word, const std::vector<float>& numbers)
        : _figure(figure), _word(word), _numbers(numbers) {}
    std::size_t Count() const { return _numbers.size(); }
    // Throws for a missing number, so Apply needs no checks of its own. Numbers beyond those a
    // word reads are passed over.
    float operator[](std::size_t i) const {
        if (i < _numbers.size()) return _numbers[i];
        throw std::runtime_error(_figure.Name + ": `light " + _word + "` has " + std::to_string(_numbers.size()) +
                                 " numbers, which is too few");
    }
    float Or(std::size_t i, float otherwise) const { return i < _numbers.size() ? _numbers[i] : otherwise; }
    glm::vec3 Three(std::size_t i) const { return {(*this)[i], (*this)[i + 1], (*this)[i + 2]}; }
    glm::vec4 Four(std::size_t i) const { return {Three(i), (*this)[i + 3]}; }

private:
    const Figure& _figure;
    const std::string& _word;
    const std::vector<float>& _numbers;
};

/// Rooms, scenes and pictures use the same words. Where a word has several forms, the count of its numbers tells them
/// apart.
void Apply(SceneLight& light, const Figure& figure) {
    for (const auto& [word, values] : figure.Lights) {
        const Numbers n(figure, word, values);
        // The longer form of a word must be asked for first, or the short one would catch it. Four
        // or five numbers come in here too and then throw, since this form reads six.
        if (word == "key" && n.Count() > 3) {
            light.KeyDirection = n.Three(0);
            light.Key = n.Three(3);
        } else if (word == "key") {
            light.Key = n.Three(0);
        } else if (word == "sky") {
            light.Sky = n.Three(0);
        } else if (word == "ground") {
            light.Ground = n.Three(0);
        } else if (word == "rim") {
            light.Rim = n.Three(0);
        } else if (word == "fog") {
            light.FogNear = n.Three(0);
            // Three numbers give near and deep fog the same colour.
            light.FogDeep = n.Count() > 3 ? n.Three(3) : n.Three(0);
        } else if (word == "reach" && n.Count() > 2) {
            light.FogReach = n.Four(0);
        } else if (word == "reach") {
            light.FogReach = {0, .2f, n[0], n[1]};
        } else if (word == "down") {
            light.FogDown = n[0];
        } else if (word == "top" && n.Count() > 2) {
            // Takes a colour in numbers from 0 to 255, unlike the amounts of light in the words
            // before.
            light.Above = Linear(n.Three(0) / 255.f);
        } else if (word == "top") {
            light.FogAbove = {n[0], n[1]};
        } else if (word == "foot") {
            light.Below = Linear(n.Three(0) / 255.f);
        } else if (word == "pool" && n.Count() > 2) {
            light.Pool = n.Four(0);
        } else if (word == "pool") {
            light.Pool = {0, .1f, n[0], n[1]};
        } else if (word == "lamp") {
            light.Lamps.push_back({n.Three(0), n.Three(3), n[6]});
        } else if (word == "glow") {
            // The ninth number is half the height; without it the glow is as high as it is wide.
            light.Glows.push_back({n.Three(0), {n[3], n.Or(8, n[3])}, n.Four(4)});
        } else if (word == "mist") {
            light.Glows.push_back({n.Three(0), {n[3], n[4]}, n.Four(5)});
        } else if (word == "shaft") {
            light.Glows.push_back({n.Three(0), {n[3], n[4]}, n.Four(5), GlowKind::Shaft, n.Or(9, .42f)});
        } else if (word == "dust" && n.Count() > 4) {
            // The box is given by half its width, its height and half its depth: 2, 1.5 and 3
            // reach from (-2, 0, -3) to (2, 1.5, 3).
            light.Dust = {int(n[0]), {-n[1], 0, -n[3]}, {n[1], n[2], n[3]}, {.006f, .018f}, n.Three(4)};
        } else if (word == "dust") {
            light.Dust.Count = int(n[0]);
            light.Dust.Colour = n.Three(1);
        } else if (word == "snow") {
            light.Dust = {int(n[0]), {-4.2f, 0, -4.4f}, {4.2f, 4, 5}, {.014f, .034f}, n.Three(1), true};
        } else if (word == "shade") {
            light.ShadowMiddle = n.Three(0);
            light.ShadowReach = n[3];
        } else if (word == "vignette") {
            light.Vignette = n[0];
        } else if (word == "bloom") {
            light.Bloom = n[0];
        } else {
            throw std::runtime_error(figure.Name + ": `light " + word +
                                     "` is not known; see SceneLight.cpp for the words");
        }
    }
    // Comes last, so that a line may give the direction in any length but zero.
    light.KeyDirection = glm::normalize(light.KeyDirection);
}

/// Without the battle's fog and dark corners: the key light reaches everywhere.
SceneLight ClearLight() {
    SceneLight light;
    // Fog begins 90 tiles from the middle and the key light stays full for 50, until a `reach` or
    // `pool` line says otherwise.
    light.FogReach = {0, 0, 90, 5};
    light.FogDown = 0;
    light.FogAbove = {90, 91};
    light.Pool = {0, 0, 50, 60};
    light.ShadowMiddle = glm::vec3(0);
    return light;
}

}   // namespace

SceneLight LightOfRoom(const Figure& room) {
    SceneLight light;
    Apply(light, room);
    return light;
}

SceneLight LightOfScene(const Figure& scene) {
    SceneLight light = ClearLight();
    light.Key = {1.72f, 1.24f, .78f};
    light.Sky = {.17f, .26f, .50f};
    light.ShadowReach = 4;
    Apply(light, scene);
    return light;
}

SceneLight LightOfPicture(const Figure& model) {
    SceneLight light = ClearLight();
    light.KeyDirection = {-.55f, .75f, .65f};
    light.Key = {1.9f, 1.5f, 1.1f};
    light.Sky = {.24f, .30f, .52f};
    light.Ground = {.16f, .10f, .2f};
    light.Rim = {.8f, .9f, 1.3f};
    light.ShadowReach = 2.2f;
    light.Vignette = .5f;
    light.Bloom = 1.1f;
    Apply(light, model);
    return light;
}

float Flicker(float seconds, std::size_t lamp, const glm::vec3& colour) {
    // Plain white counts as cold, too, as its blue is no less than its red.
    if (colour.b >= colour.r) return 1;
    const float own = float(lamp % 3);   // neighbours do not flicker together
    // The two waves add up to .10 + .06 = .16 at most. That is kUnrest, which must change with
    // them.
    return 1 + .10f * std::sin(seconds * (11 - 1.9f * own) + 2 * own) + .06f * std::sin(seconds * (23.7f - 4.4f * own));
}

void AddGlows(const SceneLight& light, float seconds, std::vector<Glow>& glows) {
    for (std::size_t i = 0; i < light.Glows.size(); i++) {
        glows.push_back(light.Glows[i]);
        Glow& glow = glows.back();
        if (glow.Kind == GlowKind::Soft) glow.Colour.a *= Flicker(seconds, i, glow.Colour);
    }
    // Each speck draws the same numbers in every frame, so its way follows from the time alone.
    const SceneLight::Air& air = light.Dust;
    // The order of the draws is part of the picture: one more or one fewer for a speck would shift
    // all that come after it.
    std::minstd_rand random(7);
    const auto between = [&random](float low, float high) {
        return low + (high - low) * (float(random() % 65536) / 65536);
    };
    const float height = air.High.y - air.Low.y;
    for (int i = 0; i < air.Count; i++) {
        const float speed = air.Falls ? -between(.35f, .7f) : between(-.03f, .05f), phase = between(0, 6.3f);
        const float x = between(air.Low.x, air.High.x), z = between(air.Low.z, air.High.z);
        // What leaves the box at one end comes in at the other. In a box 4 high, a speck that
        // starts at .1 and falls by .5 a second is at .1 - .25 = -.15 after two seconds, which
        // fract turns into .85, or 3.4 above the foot.
        const float y = air.Low.y + height * glm::fract(between(0, 1) + speed * seconds / height);
        const float size = between(air.Size.x, air.Size.y), strength = between(.25f, .8f);
        glows.push_back({{x + .12f * std::sin(seconds * .5f + phase), y, z},
                         glm::vec2(size),
                         {air.Colour, strength},
                         GlowKind::Speck});
    }
}

}   // namespace platform
