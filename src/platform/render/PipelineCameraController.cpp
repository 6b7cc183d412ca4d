/*
 * Keeps the screen's layers sorted by order and draws them upwards from the topmost one that
 * covers the screen.
 */
#include "platform/render/PipelineCameraController.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/render/Gl.h"

namespace platform {

std::string PipelineCameraInfo::ToString() const { return fmt::format("Camera: {}, Order: {}", Camera->Name, Order); }

void PipelineCameraController::RegisterCamera(const PipelineCamera& camera, int order) {
    // The upper bound puts a camera behind those of equal order, so of two equals the one
    // registered later is drawn on top.
    const auto above = std::ranges::upper_bound(_cameraInfos, order, {}, &PipelineCameraInfo::Order);
    _cameraInfos.insert(above, {&camera, order});
}

void PipelineCameraController::UnregisterCamera(const PipelineCamera& camera) {
    const auto found = std::ranges::find(_cameraInfos, &camera, &PipelineCameraInfo::Camera);
    if (found != _cameraInfos.end()) _cameraInfos.erase(found);
}

void PipelineCameraController::Draw(const RenderTarget& to) const {
    std::size_t lowest = _cameraInfos.size();
    // With three layers of which the middle one covers the screen, the lowest is left out. If none
    // covers it, or the list is empty, black comes first.
    bool isCovered = false;
    while (lowest > 0 && !isCovered) isCovered = _cameraInfos[--lowest].Camera->CoversScreen();
    if (!isCovered) to.Clear({0, 0, 0, 1});
    for (std::size_t i = lowest; i < _cameraInfos.size(); i++) _cameraInfos[i].Camera->Draw(to);
}

}   // namespace platform
