#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Object.h"
#include "platform/assets/ContentPaths.h"
#include "platform/scene/Transform.h"
#include "platform/ui/Colour.h"

namespace platform {

class Painter;

/// The look of a panel, a button, a chip: shapes that lie on top of each other, for each of its states.
/// content/ui/styles.json holds them.
struct PanelStyle {
    enum class Shape { Fill, Frame, Dashes, Shadow, Light, Shade, Hexagon, Door, Rays, Ring };
    struct Layer {
        Shape Kind = Shape::Fill;
        glm::vec4 Inset{
            0};            // left, top, right, bottom; below 0 it stands out. The left one also takes from the radius
        float Width = 0;   // of a frame's or ring's line; how soft a shadow is; how many rays
        Ink Colours;
        bool IsAccent = false;   // red, green and blue come from the panel's own accent
    };
    struct Face {
        std::vector<Layer> Layers;
        Colour Label{0xFFF3DC};   // of texts and icons on it that have no colour of their own
        float Sink = 0;           // by how much everything on it moves down
    };
    Face Normal, Pressed, Off;
    float Radius = 0;
};

class StyleSheet final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    /// Throws a sentence with file and line if the text is malformed.
    explicit StyleSheet(const ContentPaths& paths);

    /// A name that does not exist gives an empty style and a warning.
    const PanelStyle& Find(std::string_view name) const;
    bool Has(std::string_view name) const { return _styles.contains(name); }

    /// The look of `<sprite name=...>` inside texts, and of images: which picture, and the colour that it has by
    /// itself.
    struct Sprite {
        std::string Picture;
        Colour Own;
        bool HasColour = false;
    };
    const Sprite* FindSprite(std::string_view name) const;

private:
    std::map<std::string, PanelStyle, std::less<>> _styles;
    std::map<std::string, Sprite, std::less<>> _sprites;
};

/// Between two faces: 0 is `from`, 1 is `to`.
void DrawFace(Painter& painter, const RectArea& area, float radius, const PanelStyle::Face& from,
              const PanelStyle::Face& to, float share, const Colour& accent);

}   // namespace platform
