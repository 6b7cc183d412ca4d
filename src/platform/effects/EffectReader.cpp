/*
 * Reads effects from a text of statements, one to a line. An `effect` line opens an effect, and
 * the lines after it each add a layer to it: a shape or piece, its start, its life, then options
 * in any order. The tables below tie words to shapes and to members of `EffectLayer`, so `Read`
 * and `ReadOption` need no branch for each. Both `ReadEffects` share this way and differ in where
 * the text comes from and whether pieces are looked up on disk.
 */
#include <fmt/format.h>

#include <algorithm>

#include "platform/effects/Effects.h"

namespace platform {

namespace {

// A word missing here is taken for the name of a piece. The words are what effect texts use and
// need not match the enum: "slash" gives a `Ribbon`.
constexpr std::pair<std::string_view, EffectShape> kShapes[] = {
    {"glow", EffectShape::Glow},       {"spark", EffectShape::Spark}, {"splinter", EffectShape::Splinter},
    {"glint", EffectShape::Glint},     {"star", EffectShape::Star},   {"lump", EffectShape::Lump},
    {"flame", EffectShape::Flame},     {"plus", EffectShape::Plus},   {"flake", EffectShape::Flake},
    {"chevron", EffectShape::Chevron}, {"ring", EffectShape::Ring},   {"slash", EffectShape::Ribbon},
    {"bolt", EffectShape::Bolt},       {"whirl", EffectShape::Whirl}, {"pane", EffectShape::Pane},
    {"scorch", EffectShape::Scorch},   {"rays", EffectShape::Rays},   {"shaft", EffectShape::Shaft},
    {"light", EffectShape::Light},     {"tint", EffectShape::Tint}};

// Options that take one number. A further one needs just a row here, as long as no other table and
// no branch of `ReadOption` uses its word.
constexpr std::pair<std::string_view, float EffectLayer::*> kNumbers[] = {
    {"tall", &EffectLayer::Tall},       {"around", &EffectLayer::Around}, {"near", &EffectLayer::Near},
    {"fan", &EffectLayer::Fan},         {"drag", &EffectLayer::Drag},     {"fall", &EffectLayer::Fall},
    {"spin", &EffectLayer::Spin},       {"turn", &EffectLayer::Turn},     {"stretch", &EffectLayer::Stretch},
    {"stagger", &EffectLayer::Stagger}, {"tilt", &EffectLayer::Tilt},     {"width", &EffectLayer::Width},
    {"alpha", &EffectLayer::Alpha},     {"out", &EffectLayer::Out},       {"power", &EffectLayer::Power}};
constexpr std::pair<std::string_view, glm::vec2 EffectLayer::*> kPairs[] = {{"size", &EffectLayer::Size},
                                                                            {"speed", &EffectLayer::Speed},
                                                                            {"rise", &EffectLayer::Rise},
                                                                            {"orbit", &EffectLayer::Orbit},
                                                                            {"arc", &EffectLayer::Arc}};
constexpr std::pair<std::string_view, bool EffectLayer::*> kFlags[] = {
    {"floor", &EffectLayer::Floor}, {"dark", &EffectLayer::Dark}, {"stuck", &EffectLayer::Stuck}};

// Gives a pointer to the row's second half, or null for an unknown word. The pointer leads into
// the table itself, so the table must outlive it.
template <class Table>
auto Find(const Table& table, std::string_view word) {
    const auto entry = std::ranges::find(table, word, [](const auto& row) { return row.first; });
    return entry == std::end(table) ? nullptr : &entry->second;
}

void ReadOption(TextLines& line, EffectLayer& layer) {
    const std::string_view word = line.Word("an option");
    // Colours come first, so a word that reads as a colour is never looked up as an option. Each
    // one is added to the list, while other options overwrite: of "drag 1 drag 2" the 2 remains.
    if (const auto colour = ColourOf(word)) layer.Colours.push_back(*colour);
    else if (const auto* number = Find(kNumbers, word)) layer.** number = line.Number();
    else if (const auto* pair = Find(kPairs, word)) layer.** pair = line.Two();
    else if (const auto* flag = Find(kFlags, word)) layer.** flag = true;
    else if (word == "n") layer.Count = line.Count("the number of particles");
    else if (word == "at") layer.From = line.Three();
    else if (word == "reach") layer.Size.x = line.Number();   // of a light, or how far a bolt strays
    else if (word == "core") {
        const std::string_view digits = line.Word("a colour like F6982A");
        layer.Core = ColourOf(digits);
        if (!layer.Core) line.Fail(fmt::format("\"{}\" is no colour like F6982A", digits));
    } else line.Fail(fmt::format("a layer has no \"{}\"", word));
}

/// A solid piece is a figure of its own, named like the word.
int PieceNamed(TextLines& line, const ContentPaths* paths, Effects& effects, std::string_view word) {
    const std::string name = fmt::format("pieces/{}", word);
    // Text that comes without paths has no folder to look in, so its pieces are taken as they are.
    if (paths && !std::filesystem::exists(paths->Content / "art" / (name + ".txt")))
        line.Fail(fmt::format("there is neither a shape nor a piece \"{}\"", word));
    const auto known = std::ranges::find(effects.Pieces, name);
    // Taken before `push_back`, which may invalidate `known`. For a new name the distance is the
    // old size, just where it will stand: with two pieces known, the third gets index 2, and
    // naming it again gives 2 once more.
    const auto index = known - effects.Pieces.begin();
    if (known == effects.Pieces.end()) effects.Pieces.push_back(name);
    return static_cast<int>(index);
}

Effects Read(TextLines& line, const ContentPaths* paths) {
    Effects effects;
    Effect* effect = nullptr;
    while (line.NextLine()) {
        const std::string_view word = line.Word("a statement");
        if (word == "effect") {
            // A name that comes a second time starts over: the reset below drops the layers it
            // had.
            effect = &effects.ByName[std::string(line.Word("the effect's name"))];
            *effect = Effect();
            effect->Length = line.Number("the effect's length");
            effect->Loops = line.TakeIf("loop");
            if (effect->Length <= 0) line.Fail("an effect needs a length above 0");
        } else if (!effect) {
            line.Fail(fmt::format("\"{}\" stands before the first effect", word));
        } else {
            // The reference holds through this round, as no other layer is added before the line
            // is done.
            EffectLayer& layer = effect->Layers.emplace_back();
            if (const auto* shape = Find(kShapes, word)) layer.Shape = *shape;
            else layer.Shape = EffectShape::Piece, layer.Piece = PieceNamed(line, paths, effects, word);
            // Start and life have fixed places before the options: "glow 0 0.5 F6982A n 12" starts
            // at 0, lives 0.5, and has one colour and 12 particles.
            layer.Start = line.Number("the layer's start");
            layer.Life = line.Number("the layer's life");
            while (!line.Done()) ReadOption(line, layer);
            // Checked after the options, since `out` is one of them and may have changed the
            // layer's default.
            if (layer.Life <= 0 || layer.Out <= 0) line.Fail("a layer needs a life and an `out` above 0");
            // A piece may go without a colour; every shape from the table needs at least one.
            if (layer.Colours.empty() && layer.Shape != EffectShape::Piece)
                line.Fail(fmt::format("the {} has no colour", word));
        }
        line.End();
    }
    return effects;
}

}   // namespace

Effects ReadEffects(const ContentPaths& paths, std::string_view name) {
    // The name "fire" leads to "effects/fire.fx" in the content folder.
    const std::string file = fmt::format("effects/{}.fx", name);
    TextLines lines(paths.Content / file, file);
    return Read(lines, &paths);
}

// Reads text already in memory, with `shown` in the place where the other overload passes the
// file's name.
Effects ReadEffects(std::string shown, std::string text) {
    TextLines lines(std::move(shown), std::move(text));
    return Read(lines, nullptr);
}

}   // namespace platform
