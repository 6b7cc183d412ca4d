#pragma once
#include <boost/describe/class.hpp>

#include "platform/templates/ContentName.h"
#include "platform/ui/Graphic.h"

namespace platform {

/// Glints, embers, sparks: small things that fly over the interface. They begin inside the object's rectangle. Each
/// one's place follows from its number and the time, so there is no state, and nothing is allocated. ui/Glints,
/// ui/Embers and ui/Burst are ready to be used.
class Particles final : public Graphic {
public:
    explicit Particles(UserInterface& ui) : Graphic(ui) { _takesPointer = false; }

    /// From the beginning.
    void Play() noexcept { _time = 0; }

    void Draw(Painter& painter, const Colour& label) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnTick() override;
    bool WantsTick() const override { return true; }
    void OnRestored() override { _picture = -1; }

private:
    struct One;
    One At(int number) const;
    float Begin(int number) const;   // seconds

    PictureName _sprite;   // without one they are sparks of light
    int _number = 8;
    glm::vec2 _life{1};         // seconds, least and most
    float _within = 0;          // the time in which they begin
    bool _loop = false;         // each begins again when its life is over
    bool _onShow = true;        // plays when it appears
    glm::vec2 _size{20};        // units, least and most
    bool _twinkle = false;      // grows and shrinks; else it only fades at its end
    glm::vec2 _speed{0};        // units a second, least and most
    glm::vec2 _angle{0, 360};   // the direction, degrees from the right, counting upwards
    float _fall = 0;            // units a second, each second
    glm::vec2 _spin{0};         // degrees a second, least and most
    float _flips = 0;           // turns over like a coin, so often a second
    float _light = 0;           // a glow around it, in its own sizes
    Colour _colour{0xFFF0C4}, _lastColour{0xFFF0C4};

    float _time = -1;   // below 0: nothing plays
    int _picture = -1;
    bool _hasOwnColour = false;
    Colour _ownColour;

    BOOST_DESCRIBE_CLASS(Particles, (Graphic), (), (),
                         (_sprite, _number, _life, _within, _loop, _onShow, _size, _twinkle, _speed, _angle, _fall,
                          _spin, _flips, _light, _colour, _lastColour))
};

}   // namespace platform
