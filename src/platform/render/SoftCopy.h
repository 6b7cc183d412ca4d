#pragma once
#include "platform/render/Gl.h"

namespace platform {

/// A blurred copy of what a target shows at one moment: the page behind a popup.
class SoftCopy {
public:
    void Take(const RenderTarget& from);
    void Drop() { _picture = {}; }
    /// Draw it with RenderTarget::kWhole.
    const Texture& Picture() const { return _picture.Picture(); }
    explicit operator bool() const { return bool(_picture.Picture()); }

private:
    RenderTarget _picture;
};

}   // namespace platform
