#pragma once
#include <glm/glm.hpp>
#include <vector>

#include "base/Event.h"
#include "platform/input/IPointerSurface.h"
#include "platform/scene/Handle.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Colour.h"

namespace platform {

class Canvas;
class CanvasGroup;
class Fonts;
class Graphic;
class ILayout;
class Mask;
class Painter;
class RenderTarget;
class StyleSheet;

/// Everything flat on the screen: arranges it, draws it, and tells what a finger meets. All views stand below `Root`.
///
/// The screen is 1080 units wide; the middle is {0, 0} and y is up. On screens wider than 9:16 a column of that shape
/// stands in the middle (see FitScreen).
class UserInterface final : public virtual base::Object, public IPointerSurface {
public:
    static constexpr bool kIsRegistered = true;

    UserInterface(Scene& scene, Fonts& fonts, StyleSheet& styles);
    ~UserInterface() override;

    SceneObject& Root() const { return *_root; }
    Fonts& GetFonts() const { return _fonts; }
    const StyleSheet& Styles() const { return _styles; }

    /// The window's size in pixels, and how much of its upper and lower edge a phone keeps for itself. Everything
    /// follows at once.
    void SetScreen(glm::ivec2 pixels, float coveredAbove = 0, float coveredBelow = 0);
    base::Event<> Resized;
    /// Something has gone that covered the pages. Popups take a new picture of what lies behind them.
    base::Event<> Uncovered;
    glm::ivec2 ScreenPixels() const { return _pixels; }
    float PixelsPerUnit() const { return _pixelsPerUnit; }
    /// Where the first row may begin and the last one must end, away from the upper and the lower edge.
    float RoomAbove() const { return _roomAbove; }
    float RoomBelow() const { return _roomBelow; }

    glm::vec2 ToWorld(glm::vec2 pixel) const;
    glm::vec2 ToPixel(glm::vec2 world) const;

    /// Brings all layouts up to date. Drawing does it too; call it where positions are needed earlier.
    void Arrange();
    /// Draws over what the target holds. Nothing is allocated while the same things stay on the screen.
    void Draw(Painter& painter, const RenderTarget& target);

    /// A popup's backdrop hides everything behind the user interface: the scene needs no drawing in this frame.
    bool HidesScene();

    PointerHit HitTest(glm::vec2 pixel) const override;

    /// The parts call it when they come, go or change their order.
    void Changed() noexcept { _isStale = true; }

private:
    /// An object that shows or changes something. Parents stand before their children.
    struct Node {
        SceneObject* Object;
        int Parent, End;   // -1: none; the first node that is no longer below
        int FirstGraphic, LastGraphic;
        CanvasGroup* Group = nullptr;
        Mask* Clip = nullptr;   // of what stands below
        int MaskNode = -1;      // the nearest one above that clips

        float Alpha = 1, Sink = 0, Grey = 0;   // what it hands down, computed for each frame
        glm::vec3 Tint{1};
        Colour Label;
    };
    /// What one canvas with an order of its own holds.
    struct Block {
        int Order, First, End;
    };

    void Refresh();
    void Fade();
    const Graphic* Cover() const;
    void Add(SceneObject& object, int parent, int maskNode, bool isBlock);
    bool IsOpen(const Node& node, glm::vec2 world) const;

    Fonts& _fonts;
    StyleSheet& _styles;
    Handle<SceneObject> _root;
    std::vector<Node> _nodes;
    std::vector<Graphic*> _graphics;
    std::vector<ILayout*> _layouts;
    std::vector<Block> _blocks;
    std::vector<std::pair<SceneObject*, int>> _later;   // canvases with their own order, and the node above them
    std::vector<int> _openMasks;
    std::uint64_t _fingerprint = 0;
    bool _isStale = true;
    glm::ivec2 _pixels{540, 1170};
    float _pixelsPerUnit = 0.5f, _roomAbove = 84, _roomBelow = 70;
};

}   // namespace platform
