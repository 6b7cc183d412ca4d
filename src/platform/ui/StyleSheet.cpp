/*
 * Loads the named looks of panels and sprites from one JSON file and draws a panel's face, also
 * halfway between two states. The constructor reads the text twice, first for the palette and then
 * for the whole sheet, because colours in the styles may be names from that palette. The text
 * structs mirror the file, with optional parts; ToLayer and ToFace turn them into PanelStyle with
 * each gap filled, so drawing needs no fallbacks. After construction the maps no longer change,
 * and the lookups hand out references and pointers into them.
 */
#include "platform/ui/StyleSheet.h"
#include "platform/templates/ContentName.h"

#include <algorithm>

#include "base/Json.h"
#include "base/log/EngineLog.h"
#include "platform/assets/TextLines.h"
#include "platform/ui/Painter.h"

namespace base {

template <>
struct JsonForm<platform::Colour> {
    static void Read(JsonReader& reader, const Json& node, platform::Colour& value) {
        const auto colour =
            node.is_string() ? platform::Colour::Parse(node.get_ref<const std::string&>()) : std::nullopt;
        // Has to leave by an exception, since the next line takes the colour without a check. A
        // node that is no string ends here too.
        if (!colour) reader.FailExpected("a colour such as \"#FFF3DC\", \"#FFF3DC80\" or \"saffron\"", node);
        value = *colour;
    }
    static Json Write(const platform::Colour&) { throw std::logic_error("styles are read only"); }
};

}   // namespace base

namespace platform {

namespace {

// As the file has it.
BOOST_DEFINE_ENUM_CLASS(ShapeName, Fill, Frame, Dashes, Shadow, Light, Shade, Hexagon, Door, Rays, Ring)

struct LayerText {
    ShapeName Shape = ShapeName::Fill;
    std::vector<float> Inset;   // one number for all sides, or four
    float Width = 0;
    Colour Top;
    // Without it the layer has the top colour throughout.
    std::optional<Colour> Bottom;
    bool Accent = false;
    BOOST_DESCRIBE_CLASS(LayerText, (), (Shape, Inset, Width, Top, Bottom, Accent), (), ())
};
// A state other than the normal one. What it leaves out comes from the style itself: empty layers
// mean the normal ones, a missing label the normal label. Only the sink starts again from 0.
struct FaceText {
    std::vector<LayerText> Layers;
    std::optional<Colour> Label;
    float Sink = 0;
    BOOST_DESCRIBE_CLASS(FaceText, (), (Layers, Label, Sink), (), ())
};
struct StyleText {
    float Radius = 0;
    std::optional<Colour> Label;
    std::vector<LayerText> Layers;
    std::optional<FaceText> Pressed, Off;
    BOOST_DESCRIBE_CLASS(StyleText, (), (Radius, Label, Layers, Pressed, Off), (), ())
};
struct SpriteText {
    PictureName Picture;
    std::optional<Colour> Own;
    BOOST_DESCRIBE_CLASS(SpriteText, (), (Picture, Own), (), ())
};
// Stands apart from the sheet so that it can be read by itself, before any style is parsed.
struct PaletteText {
    ColourNames Colours;
    BOOST_DESCRIBE_CLASS(PaletteText, (), (Colours), (), ())
};
struct SheetText : PaletteText {
    std::map<std::string, StyleText> Styles;
    std::map<std::string, SpriteText> Sprites;
    BOOST_DESCRIBE_CLASS(SheetText, (PaletteText), (Styles, Sprites), (), ())
};

PanelStyle::Layer ToLayer(const LayerText& text) {
    // The cast goes by number, so ShapeName and PanelStyle::Shape must list the same shapes in the
    // same order.
    PanelStyle::Layer layer{
        PanelStyle::Shape(text.Shape), {}, text.Width, {text.Top, text.Bottom.value_or(text.Top)}, text.Accent};
    // One number serves all four sides, four go left, top, right, bottom. An empty list leaves the
    // inset at zero.
    if (text.Inset.size() == 1) layer.Inset = glm::vec4(text.Inset[0]);
    if (text.Inset.size() == 4) layer.Inset = {text.Inset[0], text.Inset[1], text.Inset[2], text.Inset[3]};
    return layer;
}

PanelStyle::Face ToFace(const std::vector<LayerText>& layers, Colour label, float sink) {
    PanelStyle::Face face{{}, label, sink};
    for (const LayerText& layer : layers) face.Layers.push_back(ToLayer(layer));
    return face;
}

void DrawLayer(Painter& painter, RectArea area, float radius, const PanelStyle::Layer& layer, const Colour& accent) {
    using Shape = PanelStyle::Shape;
    // The y axis points up, so the lower corner takes left and bottom, the upper one right and
    // top. Insets of 4, 2, 4, 6 turn an area from (0, 0) to (100, 50) into one from (4, 6) to (96,
    // 48).
    area.Min += glm::vec2(layer.Inset.x, layer.Inset.w);
    area.Max -= glm::vec2(layer.Inset.z, layer.Inset.y);
    // Keeps the corners of nested layers parallel: with a radius of 12, an inset of 4 gives 8, and
    // one of -3, which stands out, gives 15.
    const float own = std::max(0.f, radius - layer.Inset.x);
    Ink ink = layer.Colours;
    // The accent replaces the hue only; each end keeps its own alpha, so a gradient that fades out
    // still does.
    if (layer.IsAccent)
        for (Colour* colour : {&ink.Top, &ink.Bottom}) *colour = Colour(glm::vec4(glm::vec3(accent), colour->a));
    // The first four shapes follow the rounded corners; the others ignore the radius.
    switch (layer.Kind) {
        case Shape::Fill:
            return painter.Fill(area, own, ink);
        case Shape::Frame:
            return painter.Frame(area, own, layer.Width, ink);
        case Shape::Dashes:
            return painter.Dashes(area, own, layer.Width, ink);
        case Shape::Shadow:
            return painter.Shadow(area, own, layer.Width, ink);
        case Shape::Light:
            return painter.Light(area, ink);
        case Shape::Shade:
            return painter.Shade(area, ink);
        case Shape::Hexagon:
            return painter.Hexagon(area, ink);
        case Shape::Door:
            return painter.Door(area, 0, ink);
        case Shape::Rays:
            return painter.Rays(area, int(layer.Width), 0, ink);
        case Shape::Ring:
            return painter.Ring(area, layer.Width, 1, ink);
    }
}

}   // namespace

StyleSheet::StyleSheet(const ContentPaths& paths) {
    constexpr std::string_view shown = "ui/styles.json";
    const std::string text = ReadWholeFile(paths.Content / "ui/styles.json", shown);
    Colour::SetPalette(base::ReadJson<PaletteText>(text, shown).Colours);   // the styles name them
    const auto sheet = base::ReadAuthoredJson<SheetText>(text, shown);
    for (const auto& [name, style] : sheet.Styles) {
        PanelStyle made;
        made.Radius = style.Radius;
        // A style without a label colour takes the default of PanelStyle::Face.
        const Colour label = style.Label.value_or(made.Normal.Label);
        made.Normal = ToFace(style.Layers, label, 0);
        // Captures `made` by reference and copies its normal face when a state is absent, so
        // Normal must be complete before the first call. A pressed state that gives only a sink of
        // 2 keeps the style's layers and label and moves its content down by 2.
        const auto other = [&](const std::optional<FaceText>& face) {
            return face ? ToFace(face->Layers.empty() ? style.Layers : face->Layers, face->Label.value_or(label),
                                 face->Sink)
                        : made.Normal;
        };
        made.Pressed = other(style.Pressed);
        made.Off = other(style.Off);
        _styles.emplace(name, std::move(made));
    }
    for (const auto& [name, sprite] : sheet.Sprites)
        _sprites.emplace(name, Sprite{sprite.Picture, sprite.Own.value_or(Colour()), sprite.Own.has_value()});
}

const PanelStyle& StyleSheet::Find(std::string_view name) const {
    // Static, because the caller gets a reference that must outlive this call.
    static const PanelStyle none;
    if (const auto found = _styles.find(name); found != _styles.end()) return found->second;
    // An empty name counts as a wish for no style and is not reported.
    if (!name.empty()) base::EngineLog::Warning("content/ui/styles.json has no style \"" + std::string(name) + "\"");
    return none;
}

const StyleSheet::Sprite* StyleSheet::FindSprite(std::string_view name) const {
    const auto found = _sprites.find(name);
    return found == _sprites.end() ? nullptr : &found->second;
}

void DrawFace(Painter& painter, const RectArea& area, float radius, const PanelStyle::Face& from,
              const PanelStyle::Face& to, float share, const Colour& accent) {
    // Faces that consist of the same shapes flow into each other; others change at half the way.
    const bool alike = std::equal(from.Layers.begin(), from.Layers.end(), to.Layers.begin(), to.Layers.end(),
                                  [](const auto& a, const auto& b) { return a.Kind == b.Kind; });
    if (share <= 0 || share >= 1 || !alike) {
        // From exactly 0.5 on, the target face is drawn.
        for (const PanelStyle::Layer& layer : (share < 0.5f ? from : to).Layers)
            DrawLayer(painter, area, radius, layer, accent);
        return;
    }
    for (std::size_t i = 0; i < from.Layers.size(); i++) {
        const PanelStyle::Layer &a = from.Layers[i], &b = to.Layers[i];
        // The copy brings the kind and the accent flag of `from`, which hold for the whole way;
        // only inset, width and colours are mixed. An inset that goes from 0 to 4 is 1 at a share
        // of 0.25.
        PanelStyle::Layer between = a;
        between.Inset = glm::mix(a.Inset, b.Inset, share);
        between.Width = glm::mix(a.Width, b.Width, share);
        between.Colours = {Colour(glm::mix(glm::vec4(a.Colours.Top), glm::vec4(b.Colours.Top), share)),
                           Colour(glm::mix(glm::vec4(a.Colours.Bottom), glm::vec4(b.Colours.Bottom), share))};
        DrawLayer(painter, area, radius, between, accent);
    }
}

}   // namespace platform
