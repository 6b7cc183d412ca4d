#pragma once

namespace platform {

class Atlas;
class PictureStudio;

/// Lets images show models: "card:FireBall" over its two colours, "item:Gems1" cut out, "portrait:Knight". Each is
/// drawn once in the size in which it is seen. The studio must outlive the atlas.
void AddModelPictures(Atlas& atlas, PictureStudio& studio);

}   // namespace platform
