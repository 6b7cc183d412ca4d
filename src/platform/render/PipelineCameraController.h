#pragma once
#include <functional>
#include <string>
#include <vector>

namespace platform {

class RenderTarget;

/// Draws one layer of what the screen shows: the scene, or the user interface over it.
struct PipelineCamera {
    std::string Name;
    std::function<void(const RenderTarget& to)> Draw;
    /// Whether it leaves nothing to be seen of what lies below it, which then is not drawn.
    std::function<bool()> CoversScreen;
};

struct PipelineCameraInfo {
    const PipelineCamera* Camera = nullptr;
    int Order = 0;

    std::string ToString() const;   // "Camera: Scene, Order: 0"
};

/// All layers of the screen's picture. The camera with the lowest order is the base, which begins a new picture; the
/// others draw over it, in their order.
class PipelineCameraController {
public:
    /// The camera must exist until it is taken out again.
    void RegisterCamera(const PipelineCamera& camera, int order);
    void UnregisterCamera(const PipelineCamera& camera);

    const std::vector<PipelineCameraInfo>& Cameras() const noexcept { return _cameraInfos; }   // the base first
    void Draw(const RenderTarget& to) const;

private:
    std::vector<PipelineCameraInfo> _cameraInfos;
};

}   // namespace platform
