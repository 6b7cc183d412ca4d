/*
 * Fits one scene object to a rectangle before switching it on; hiding leaves its size and place as
 * they are.
 */
#include "looks/ImageAreaMask.h"

namespace battle {

void ImageAreaMask::ShowMask(const platform::RectArea& rect) {
    _mask->Rect()->SetSize(rect.Size());
    _mask->Place().SetLocalPosition({rect.Middle(), 0});
    _mask->SetActive(true);
}

void ImageAreaMask::ShowUpdateFillerOnly() { _mask->SetActive(true); }
void ImageAreaMask::HideMask() { _mask->SetActive(false); }

}   // namespace battle
