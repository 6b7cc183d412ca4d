#pragma once
#include <boost/describe/enum.hpp>
#include <string>

#include "base/Event.h"
#include "platform/render/SoftCopy.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Graphic.h"

namespace platform {

BOOST_DEFINE_ENUM_CLASS(PictureFit, Stretch, Inside, Cover)

/// A picture: an icon in any colour ("sword"), a sprite of the style sheet ("soft_icon"), a coloured file
/// ("pictures/Map.png") or one that the game makes ("card:FireBall"). Without a sprite it only takes the pointer.
class Image final : public Graphic {
public:
    using Graphic::Graphic;

    const std::string& Sprite() const noexcept { return _sprite; }
    void SetSprite(std::string sprite);
    const Colour& GetColour() const noexcept { return _colour; }
    void SetColour(const Colour& colour) noexcept { _colour = colour; }

    void Draw(Painter& painter, const Colour& label) override;

protected:
    void OnRestored() override;

private:
    PictureName _sprite;
    Colour _colour = kLabelColour;   // of icons; pictures are tinted with it if it is given
    PictureFit _fit = PictureFit::Inside;
    float _radius = 0, _grey = 0, _fadeFoot = 0;
    int _number = -1;
    bool _hasOwnColour = false;
    Colour _ownColour;
    RestingScale _scale;
    glm::ivec2 _shownPixels{0};   // of the picture that was drawn last

    BOOST_DESCRIBE_CLASS(Image, (Graphic), (), (), (_sprite, _colour, _fit, _radius, _grey, _fadeFoot))
};

/// The page as it looked when this appeared, blurred: the ground of a popup. It is drawn once, and as long as it covers
/// the screen nothing behind it costs anything. Give its rectangle <FitScreen fit="screen"/>.
class Backdrop final : public Graphic {
public:
    using Graphic::Graphic;
    void Draw(Painter& painter, const Colour& label) override;
    bool CoversScreen() const override { return _copy && !_isEarly; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    SoftCopy _copy;
    bool _isEarly = false;   // taken in the first frame of a window's new size
    base::Subscription _onResize, _onUncovered;
    Colour _colour{0xFFFFFF};

    BOOST_DESCRIBE_CLASS(Backdrop, (Graphic), (), (), (_colour))
};

}   // namespace platform
