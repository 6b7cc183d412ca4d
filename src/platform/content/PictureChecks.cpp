/*
 * Examines pictures by using them: icons are parsed and then drawn small, shaders are compiled on
 * a device without a visible window, and texts go through the same RichText parser whose results
 * it judges. The two checks of files write into a report and wrap each item in its own Try, so one
 * bad icon or shader does not hide the next. The two functions for texts only return what they
 * find, and their caller decides what to tell.
 */
#include "platform/content/PictureChecks.h"

#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <regex>

#include "platform/render/Canvas2D.h"
#include "platform/render/SceneRenderer.h"
#include "platform/templates/Element.h"
#include "platform/ui/RichText.h"
#include "platform/window/GraphicsDevice.h"

namespace platform {
namespace {

/// What the icons use of the format. The library that draws them passes over other words in silence.
constexpr std::string_view kElements[] = {"svg", "g", "path", "circle", "ellipse", "rect", "line", "polygon"};
constexpr std::string_view kAttributes[] = {"viewBox",
                                            "d",
                                            "fill",
                                            "fill-rule",
                                            "opacity",
                                            "transform",
                                            "stroke",
                                            "stroke-width",
                                            "stroke-linecap",
                                            "stroke-linejoin",
                                            "points",
                                            "r",
                                            "cx",
                                            "cy",
                                            "x",
                                            "y",
                                            "rx",
                                            "ry",
                                            "width",
                                            "height",
                                            "x1",
                                            "x2",
                                            "y1",
                                            "y2"};

// Walks down the element and its children. It has no report at hand: a fault leaves it through
// Fail, and the Try in CheckIcons turns it into a sentence.
void CheckWords(const Element& element) {
    const auto check = [](std::span<const std::string_view> known, const std::string& word, const TextPlace& place) {
        if (std::ranges::find(known, word) == known.end())
            place.Fail("icons have no \"" + word + "\"" + Suggest(word, {known.begin(), known.end()}));
    };
    check(kElements, element.Name, element.Place);
    for (const AuthoredText& text : element.Attributes) {
        // The namespace is no word of the drawing, so it is held against its one valid value
        // instead of the list.
        if (text.Name != "xmlns") check(kAttributes, text.Name, text.Place);
        else if (text.Text != "http://www.w3.org/2000/svg")
            text.Place.Fail("xmlns must be \"http://www.w3.org/2000/svg\"");
    }
    for (const Element& child : element.Children) CheckWords(child);
}

bool DrawsSomething(const std::string& svg) {
    constexpr int kSize = 24;
    // The stream reads straight from the string without a copy, so `svg` must outlive it. The
    // loader leaves the stream open, hence the close that follows.
    SDL_RWops* file = SDL_RWFromConstMem(svg.data(), int(svg.size()));
    SDL_Surface* picture = IMG_LoadSizedSVG_RW(file, kSize, kSize);
    SDL_RWclose(file);
    if (!picture) return false;
    // In this format the fourth byte of each pixel is its opacity on every machine, whatever
    // format the loader chose.
    SDL_Surface* plain = SDL_ConvertSurfaceFormat(picture, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(picture);
    bool draws = false;
    // One pixel that is not fully transparent is enough; its colour does not matter. If the
    // conversion failed, `plain` is null, the loop does not run and the icon counts as empty.
    for (int i = 0; plain && i < plain->h * plain->pitch; i += 4)
        draws = draws || static_cast<const std::uint8_t*>(plain->pixels)[i + 3] > 0;
    SDL_FreeSurface(plain);
    return draws;
}

}   // namespace

void CheckIcons(const ContentPaths& paths, const ContentCheck::Report& report) {
    const auto folder = paths.Content / "icons";
    if (!std::filesystem::exists(folder)) return;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".svg") continue;
        report.Try([&] {
            const std::string shown = entry.path().lexically_relative(paths.Content).generic_string();
            const std::string text = ReadWholeFile(entry.path(), shown);
            // The words come first: an unknown one ends this icon's check, so it is not also
            // called empty because of that word.
            CheckWords(ParseXml(text, shown));
            if (!DrawsSomething(text)) report.Tell(shown + ": the icon is empty");
        });
    }
}

void CheckShaders(const ContentPaths& paths, const ContentCheck::Report& report) {
    const auto folder = paths.Content / "shaders";
    if (!std::filesystem::exists(folder)) return;
    // The outer Try is for the device: without one nothing can be compiled, and that is told once.
    // The inner ones let each program fail by itself.
    report.Try([&] {
        const GraphicsDevice device({.Size = {16, 16}, .Offscreen = true, .ShaderFolder = folder.string()});
        report.Try([&] { SceneRenderer(device).MakeTools(); });
        for (const std::string_view program : Canvas2D::kPrograms) {
            const std::array defines{program, Canvas2D::kRound};
            // Each program is compiled in both variants: with 1 the defines are just its own name,
            // with 2 kRound is added.
            for (const std::size_t count : {1, 2})
                report.Try([&] { device.LoadProgram("canvas", "canvas", std::span(defines).first(count)); });
        }
    });
}

std::vector<ContentMention> SpritesIn(std::string_view text, const TextPlace& place) {
    std::vector<ContentMention> mentions;
    for (const std::string& name : RichText::Parse(text).Sprites)
        if (!name.starts_with('{')) mentions.push_back({ContentKind::Picture, name, place});   // filled in by code
    return mentions;
}

std::vector<std::string> UnknownTagsIn(const std::string& text) {
    // A small letter must follow the bracket, so "a < b" and "<3>" are not taken for tags.
    static const std::regex kTag("</?[a-z][^<>{]*>");   // one with a value in it is filled in by code
    std::vector<std::string> unknown;
    // Each tag is parsed alone. One that the parser understands leaves nothing to show, while an
    // unknown one stays as letters and gives a count above zero.
    for (std::sregex_iterator tag(text.begin(), text.end(), kTag), end; tag != end; ++tag)
        if (RichText::Parse(tag->str()).Count > 0) unknown.push_back(tag->str());
    return unknown;
}

}   // namespace platform
