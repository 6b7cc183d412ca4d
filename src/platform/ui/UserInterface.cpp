/*
 * Turns the tree of interface objects into flat lists in depth-first order and lays out, fades,
 * draws and hit-tests from them. Refresh rebuilds the lists when the tree's fingerprint changes or
 * they are marked stale, and Arrange calls it before each pass of the layouts. Fade must follow,
 * since Cover and the painting read its alphas. A canvas with its own order becomes a separate
 * block of nodes; Draw goes forwards through the sorted blocks and HitTest backwards, so the
 * topmost graphic answers first.
 */
#include "platform/ui/UserInterface.h"

#include <algorithm>

#include "platform/ui/Canvas.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Painter.h"
#include "platform/ui/StyleSheet.h"

namespace platform {

namespace {

constexpr float kColumnWidth = 1080, kColumnHeight = 1920;
// Tall screens have a camera and a clock in the first row's place.
constexpr float kTallScreen = 2100, kAboveOnTall = 84, kAboveOnShort = 40, kBelow = 70;
constexpr int kMostPasses = 4;   // layouts inside layouts settle in two; more would be a circle

/// Changes when a visible object comes, goes or moves among its siblings.
std::uint64_t Mix(std::uint64_t hash, const SceneObject& object) {
    hash = (hash ^ std::uint64_t(object.Id())) * 0x100000001B3ull;
    for (const auto& child : object.Children())
        if (child->IsActive() && child->Rect()) hash = Mix(hash, *child);
    return hash * 31 + 1;   // tells a child from a next sibling
}

}   // namespace

bool Graphic::Contains(glm::vec2 point) const { return Area().Contains(point); }
// The fingerprint covers objects but not their components, so a graphic that is switched on or off
// has to report it.
void Graphic::OnEnable() { _ui.Changed(); }
void Graphic::OnDisable() { _ui.Changed(); }

UserInterface::UserInterface(Scene& scene, Fonts& fonts, StyleSheet& styles)
    : _fonts(fonts), _styles(styles), _root(scene.CreateRectangle("UserInterface")) {
    SetScreen(_pixels);
}

UserInterface::~UserInterface() {
    if (_root) _root->Destroy();
}

void UserInterface::SetScreen(glm::ivec2 pixels, float coveredAbove, float coveredBelow) {
    // A window of size 0 would make the scale 0, by which the lines below divide.
    _pixels = glm::max(pixels, glm::ivec2(1));
    const glm::vec2 size(_pixels);
    // The smaller ratio lets the whole column fit: 1440 x 1920 gives 1.33 and 1, so one pixel per
    // unit and a room of 1440 x 1920 units.
    _pixelsPerUnit = std::min(size.x / kColumnWidth, size.y / kColumnHeight);
    const glm::vec2 units = size / _pixelsPerUnit;
    // What is covered comes in pixels: 120 of them at 1.5 per unit are 80 units, and 12 more keep
    // a gap, so 92 wins over 84.
    _roomAbove = std::max(units.y < kTallScreen ? kAboveOnShort : kAboveOnTall, coveredAbove / _pixelsPerUnit + 12);
    _roomBelow = std::max(kBelow, coveredBelow / _pixelsPerUnit + 12);
    _root->Rect()->SetSize(units);
    Arrange();
    Resized.Raise();
}

glm::vec2 UserInterface::ToWorld(glm::vec2 pixel) const {
    // World 0 is the middle of the screen, with y up: at 1080 x 1920 and one pixel per unit, pixel
    // (0, 0) becomes (-540, 960).
    const glm::vec2 fromMiddle = (pixel - glm::vec2(_pixels) * 0.5f) / _pixelsPerUnit;
    return {fromMiddle.x, -fromMiddle.y};
}
glm::vec2 UserInterface::ToPixel(glm::vec2 world) const {
    return glm::vec2(_pixels) * 0.5f + glm::vec2(world.x, -world.y) * _pixelsPerUnit;
}

void UserInterface::Refresh() {
    const std::uint64_t fingerprint = Mix(0, *_root);
    if (!_isStale && fingerprint == _fingerprint) return;
    _isStale = false;
    _fingerprint = fingerprint;
    _nodes.clear(), _graphics.clear(), _layouts.clear(), _blocks.clear(), _later.clear();

    _later.emplace_back(_root.Get(), -1);
    for (std::size_t i = 0; i < _later.size(); i++) {   // grows while canvases with their own order are found
        // Copied, since Add may append to _later and move its storage.
        const auto [object, above] = _later[i];
        const Canvas* canvas = object->Get<Canvas>();
        const int order = canvas && canvas->IsEnabled() && canvas->HasOwnOrder() ? canvas->Order() : 0;
        const int first = int(_nodes.size());
        // The block keeps its parent for fading but gets no mask: those around it do not clip it,
        // in Draw or in HitTest.
        Add(*object, above, -1, true);
        _blocks.push_back({order, first, int(_nodes.size())});
    }
    std::stable_sort(_blocks.begin(), _blocks.end(), [](const Block& a, const Block& b) { return a.Order < b.Order; });
}

void UserInterface::Add(SceneObject& object, int parent, int maskNode, bool isBlock) {
    if (!object.IsActive() || !object.Rect()) return;
    Node node{&object, parent, 0, int(_graphics.size()), 0};
    node.MaskNode = maskNode;
    for (const auto& component : object.Components()) {
        if (!component->IsEnabled()) continue;
        Component* part = component.Get();
        if (auto* graphic = dynamic_cast<Graphic*>(part)) _graphics.push_back(graphic);
        else if (auto* group = dynamic_cast<CanvasGroup*>(part)) node.Group = group;
        else if (auto* mask = dynamic_cast<Mask*>(part)) node.Clip = mask;
        else if (auto* canvas = dynamic_cast<Canvas*>(part); canvas && canvas->HasOwnOrder() && !isBlock) {
            // Takes back the graphics already collected here; the object comes again as a block of
            // its own, where isBlock keeps it from being put off once more.
            _graphics.resize(std::size_t(node.FirstGraphic));
            _later.emplace_back(&object, parent);
            return;
        }
        if (auto* layout = dynamic_cast<ILayout*>(part)) _layouts.push_back(layout);
    }
    node.LastGraphic = int(_graphics.size());

    int own = parent;
    // Objects that only group others get no node; their children hang on the nearest ancestor that
    // has one.
    const bool counts = node.LastGraphic > node.FirstGraphic || node.Group || node.Clip;
    if (counts) {
        own = int(_nodes.size());
        _nodes.push_back(node);
        if (node.Clip) maskNode = own;
    }
    for (const auto& child : object.Children()) Add(*child, own, maskNode, false);
    // By index, because adding the children may have moved the vector. End is one past the last
    // descendant in this block, which lets Draw skip or clip the lot.
    if (counts) _nodes[std::size_t(own)].End = int(_nodes.size());
}

void UserInterface::Arrange() {
    for (int pass = 0; pass < kMostPasses; pass++) {
        Refresh();
        bool moved = false;
        // Inner layouts are listed after those around them, so going backwards settles them first.
        // The |= runs each layout even after one has moved.
        for (std::size_t i = _layouts.size(); i-- > 0;) moved |= _layouts[i]->Arrange();
        if (!moved) return;
    }
}

void UserInterface::Fade() {
    // Parents stand before their children in _nodes, so one pass is enough. Alpha multiplies, 0.5
    // inside 0.5 giving 0.25, while the strongest grey wins.
    for (Node& node : _nodes) {
        const float above = node.Parent < 0 ? 1 : _nodes[std::size_t(node.Parent)].Alpha;
        node.Alpha = node.Group ? above * node.Group->Alpha() : above;
        node.Tint = node.Parent < 0 ? glm::vec3(1) : _nodes[std::size_t(node.Parent)].Tint;
        node.Grey = node.Parent < 0 ? 0 : _nodes[std::size_t(node.Parent)].Grey;
        if (!node.Group) continue;
        node.Tint *= glm::vec3(node.Group->Tint());
        node.Grey = std::max(node.Grey, node.Group->Grey());
    }
}

/// The last one in the order of drawing that hides all before it.
const Graphic* UserInterface::Cover() const {
    const Graphic* cover = nullptr;
    for (const Block& block : _blocks)
        for (int i = block.First; i < block.End; i++) {
            const Node& node = _nodes[std::size_t(i)];
            for (int g = node.FirstGraphic; g < node.LastGraphic && node.Alpha >= 1; g++)
                if (_graphics[std::size_t(g)]->CoversScreen()) cover = _graphics[std::size_t(g)];
        }
    return cover;
}

bool UserInterface::HidesScene() {
    Refresh();
    Fade();
    return Cover() != nullptr;
}

void UserInterface::Draw(Painter& painter, const RenderTarget& target) {
    if (target.Size() != _pixels) SetScreen(target.Size());
    Arrange();
    Fade();
    const Graphic* const cover = Cover();
    bool isHidden = cover != nullptr;

    painter.Begin(target, _pixelsPerUnit);
    for (const Block& block : _blocks) {
        _openMasks.clear();
        for (int i = block.First; i < block.End; i++) {
            Node& node = _nodes[std::size_t(i)];
            while (!_openMasks.empty() && i >= _openMasks.back()) painter.PopMask(), _openMasks.pop_back();
            if (node.Alpha <= 0) {
                // Skips all descendants in the block; the loop's own step then lands on End.
                i = node.End - 1;
                continue;
            }
            node.Label = node.Parent < 0 ? Colour(0xFFF3DC) : _nodes[std::size_t(node.Parent)].Label;
            node.Sink = node.Parent < 0 ? 0 : _nodes[std::size_t(node.Parent)].Sink;
            const auto setPlace = [&] {
                glm::mat4 place = node.Object->Place().ToWorld();
                place[3].y -= node.Sink;
                painter.SetPlace(place);
            };
            painter.SetAlpha(node.Alpha);
            painter.SetTone(node.Tint, node.Grey);
            for (int g = node.FirstGraphic; g < node.LastGraphic; g++) {
                Graphic& graphic = *_graphics[std::size_t(g)];
                // Turns false at the cover itself, so that is the first one drawn.
                isHidden &= &graphic != cover;
                if (!isHidden) {
                    setPlace();
                    if (painter.Scale() > 0) graphic.Draw(painter, node.Label);   // it may be about to grow
                }
                // Hidden graphics pass these on too, because visible children may inherit them.
                graphic.PassDown(node.Label, node.Sink);
            }
            // Opened after the node's own graphics, which it therefore does not clip, and closed
            // when the loop reaches End.
            if (node.Clip) {
                setPlace();
                painter.PushMask(node.Object->Rect()->Area(), node.Clip->Radius(), node.Clip->SoftEnds());
                _openMasks.push_back(node.End);
            }
        }
        while (!_openMasks.empty()) painter.PopMask(), _openMasks.pop_back();
    }
    painter.End();
}

bool UserInterface::IsOpen(const Node& node, glm::vec2 world) const {
    for (int i = node.MaskNode; i >= 0; i = _nodes[std::size_t(i)].MaskNode) {
        const SceneObject& mask = *_nodes[std::size_t(i)].Object;
        if (!mask.Rect()->Area().Contains(mask.Place().PointToLocal({world, 0}))) return false;
    }
    // Goes on through parents in other blocks, so a group that refuses the pointer also shuts
    // canvases with their own order below it.
    for (const Node* at = &node; at; at = at->Parent < 0 ? nullptr : &_nodes[std::size_t(at->Parent)])
        if (at->Group && !at->Group->TakesPointer()) return false;
    return true;
}

PointerHit UserInterface::HitTest(glm::vec2 pixel) const {
    // What came in this frame already lies where it will be drawn. The cast changes what was computed only.
    const_cast<UserInterface*>(this)->Arrange();
    const glm::vec2 world = ToWorld(pixel);
    for (std::size_t b = _blocks.size(); b-- > 0;)
        for (int i = _blocks[b].End; i-- > _blocks[b].First;) {
            const Node& node = _nodes[std::size_t(i)];
            for (int g = node.LastGraphic; g-- > node.FirstGraphic;) {
                const Graphic& graphic = *_graphics[std::size_t(g)];
                if (!graphic.TakesPointer()) continue;
                if (!graphic.Contains(node.Object->Place().PointToLocal({world, 0}))) continue;
                // A graphic cut off by a mask or shut by a group lets the search go on to what
                // lies beneath it.
                if (IsOpen(node, world)) return {node.Object, {world, 0}};
            }
        }
    return {};
}

}   // namespace platform
