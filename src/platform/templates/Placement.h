#pragma once
#include <span>
#include <string_view>

namespace platform {

class SceneObject;
struct Element;

/// Places an object as the attributes of `<Object>`, `<Rect>` or `<Use>` say; the order in which they are written does
/// not matter. What is not written stays as it is.
///
/// Everywhere
///   name, active
///   rotation="30"            degrees about z; three numbers are turns about x, y and z
///   scale="1.2"              or three numbers
/// In the world
///   position="0 1 0"
/// In the user interface (units of a screen 1080 wide, y up)
///   anchor="top right"       where in the parent, and with which point of its own: top, middle, bottom; left, centre,
///                            right. `wide` and `tall` stretch: anchor="top wide" is a bar along the upper edge
///   size="244 368"           or one number for a square; width="..." and height="..." set one side
///   at="-36 -36"             away from the anchor
///   fill="36"                covers the parent but for a margin: all sides; "sides ends"; or left top right bottom.
///                            On a `wide` bar it is the margin at the left and right
///   pivot="0.5 0"            the point of its own that sits on the anchor, and about which it turns and grows
///   anchors="0 0.5 1 1"      any other shares of the parent: left bottom right top
///   depth="5"                z, for what is seen by a camera with perspective
void ReadPlacement(SceneObject& object, const Element& element);

/// All of these attributes.
std::span<const std::string_view> PlacementNames() noexcept;

}   // namespace platform
