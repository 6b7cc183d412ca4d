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
/// ("pictures/Map.png") or one that the game makes ("card:FireBall").
class Image final : public Graphic {
public:
    using Graphic::Graphic;

    const std::string& Sprite() const noexcept { return _sprite; }
    void SetSprite(std::string sprite);
    const Colour& GetColour() const noexcept { return _colour; }
    void SetColour(const Colour& colour) noexcept { _colour = colour; }
    void SetGrey(float grey) noexcept { _grey = grey; }
    /// The share of a picture that is shown, from the left.
    void SetFill(float share) noexcept { _fill = share; }

    void Draw(Painter& painter, const Colour& label) override;

protected:
    void OnRestored() override;

private:
    PictureName _sprite;
    Colour _colour = kLabelColour;   // of icons; pictures are tinted with it if it is given
    PictureFit _fit = PictureFit::Inside;
    float _radius = 0, _grey = 0, _fadeFoot = 0;
    glm::vec4 _slices{0};   // left, top, right, bottom: margins in units that keep their size when it grows
    float _fill = 1;
    int _number = -1;
    bool _hasOwnColour = false;
    Colour _ownColour;
    RestingScale _scale;

    BOOST_DESCRIBE_CLASS(Image, (Graphic), (), (), (_sprite, _colour, _fit, _radius, _grey, _fadeFoot, _slices, _fill))
};

/// What a camera has drawn, or any texture that the program holds. Empty until it gets one.
class RawImage final : public Graphic {
public:
    using Graphic::Graphic;
    /// The texture must live until it is replaced. `part` is left, top, right, bottom.
    void SetTexture(const Texture* texture, glm::vec4 part = {0, 0, 1, 1}) noexcept {
        _texture = texture, _part = part;
    }
    void SetColour(const Colour& colour) noexcept { _colour = colour; }
    void Draw(Painter& painter, const Colour& label) override;

private:
    const Texture* _texture = nullptr;
    glm::vec4 _part{0, 0, 1, 1};
    Colour _colour{0xFFFFFF};
    float _radius = 0;

    BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (), (), (_colour, _radius))
};

/// The page as it looked when this appeared, blurred: the ground of a popup. It is drawn once, and as long as it covers
/// the screen nothing behind it costs anything. Give its rectangle <FitScreen fit="screen"/>.
class Backdrop final : public Graphic {
public:
    using Graphic::Graphic;
    void Draw(Painter& painter, const Colour& label) override;
    bool CoversScreen() const override { return bool(_copy); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    SoftCopy _copy;
    base::Subscription _onResize;
    Colour _colour{0xFFFFFF};

    BOOST_DESCRIBE_CLASS(Backdrop, (Graphic), (), (), (_colour))
};

}   // namespace platform
