#include "platform/render/SoftCopy.h"

#include <epoxy/gl.h>

namespace platform {

namespace {
constexpr int kSteps = 5;   // each halves the size, and doubles how far a pixel spreads

void Stretch(const RenderTarget& from, const RenderTarget& to) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from.Name());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.Name());
    glBlitFramebuffer(0, 0, from.Size().x, from.Size().y, 0, 0, to.Size().x, to.Size().y, GL_COLOR_BUFFER_BIT,
                      GL_LINEAR);
}
}   // namespace

void SoftCopy::Take(const RenderTarget& from) {
    RenderTarget smaller[kSteps];
    glm::ivec2 size = from.Size();
    for (int i = 0; i < kSteps; i++) {
        size = (size + 1) / 2;
        smaller[i] = RenderTarget(size, TextureFormat::Rgba);
        Stretch(i == 0 ? from : smaller[i - 1], smaller[i]);
    }
    // Up again step by step, or the large pixels would show. Half the size is more than the blur can fill.
    for (int i = kSteps - 1; i > 0; i--) Stretch(smaller[i], smaller[i - 1]);
    _picture = std::move(smaller[0]);
}

}   // namespace platform
