#include "looks/ImageAreaMask.h"

namespace battle {

void ImageAreaMask::ShowMask(const platform::RectArea& rect) {
    _mask->Rect()->SetSize(rect.Size());
    _mask->Place().SetLocalPosition({rect.Middle(), 0});
    _mask->SetActive(true);
}

void ImageAreaMask::ShowMaskAround(const platform::SceneObject& object, float margin) {
    const platform::RectArea area = object.Rect()->Area();
    const auto toMask = [&](glm::vec2 point) {
        return glm::vec2(_mask->Parent()->Place().PointToLocal(object.Place().PointToWorld({point, 0})));
    };
    ShowMask({toMask(area.Min) - margin, toMask(area.Max) + margin});
}

void ImageAreaMask::HideMask() { _mask->SetActive(false); }

}   // namespace battle
