#pragma once
#include <boost/describe/class.hpp>

#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"

namespace battle {

/// Darkens everything but one rectangle, to draw the eye to it. The template's panel does the darkening: the endless
/// frame around the clear part.
class ImageAreaMask final : public platform::Component {
public:
    /// In the space of the mask's parent.
    void ShowMask(const platform::RectArea& rect);
    /// Around the place that the template gives it.
    void ShowUpdateFillerOnly();
    void HideMask();

private:
    platform::Handle<platform::SceneObject> _mask;
    BOOST_DESCRIBE_CLASS(ImageAreaMask, (), (), (), (_mask))
};

}   // namespace battle
