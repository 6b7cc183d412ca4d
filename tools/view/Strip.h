#pragma once
#include <functional>

#include "Kinds.h"
#include "platform/render/Canvas2D.h"

namespace view {

inline constexpr glm::ivec2 kPhone{1080, 2340};   // letters have their true size

/// Moments of one scene, side by side on the device's screen: each is drawn as on a phone, then the part around
/// `middle` (a pixel of the phone) is cut out.
class Strip {
public:
    Strip(const Desk& desk, std::size_t moments, glm::vec2 middle);

    /// Draw the next moment here, then `Add` it.
    const platform::RenderTarget& Phone() const noexcept { return _phone; }
    void Add();

private:
    const platform::GraphicsDevice& _device;
    platform::Canvas2D _canvas;
    platform::RenderTarget _phone;
    glm::vec2 _half, _middle;   // of a cut
    float _left = 0;
};

/// Follows the word "film:20x50:blow": 20 times 50 ms pass, and each is drawn as blow-00 and so on.
void Film(const std::string& word, const std::function<void(float seconds)>& pass,
          const std::function<void(const std::string& name, int index)>& draw);

}   // namespace view
