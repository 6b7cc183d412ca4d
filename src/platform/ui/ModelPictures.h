#pragma once
#include <string>
#include <string_view>

namespace platform {

class Atlas;
class PictureStudio;

/// The model that such a picture shows, or the scene: "cards/FireBall" for "card:FireBall". Empty if it is of no known
/// kind.
std::string ModelOf(std::string_view picture);

/// Lets images show models: "card:FireBall" over its two colours, "item:Gems1" cut out, "portrait:Knight",
/// "scene:Panels/Trap". Each is drawn once in the size in which it is seen. The studio must outlive the atlas.
void AddModelPictures(Atlas& atlas, PictureStudio& studio);

}   // namespace platform
