// Draws a thing of the game to a picture, without a window: look at what you build.
#include <fmt/ranges.h>

#include <algorithm>
#include <filesystem>

#include "Kinds.h"

namespace view {

namespace {

/// What can be viewed. A new kind is one line here and a function that draws it.
struct Kind {
    // The first word of the command line, compared exactly.
    const char* Name;
    // Shown by Help alone; the function itself reads and checks its words.
    const char* Words;
    const char* Does;
    // Must leave its picture on the device's screen, which Main reads as soon as the function
    // returns.
    Draw Function;
    // The picture's size in pixels unless --size gives another.
    glm::ivec2 Size;
};
constexpr Kind kKinds[] = {
    {"room", "RoomCrypt [POSE]", "a room as the battle shows it", Room, {540, 1170}},
    {"battle", "[RoomCrypt]", "a room with foes, things and marks", Battle, {540, 1170}},
    {"scene",
     "Pages/Hero [MS] [hero=Mage]",
     "a picture of content/scenes, in its middle or at this time; a whole file is a sheet",
     ScenePictures,
     {1080, 2340}},
    {"figure",
     "\"SkeletonWarrior elite\" [POSE]",
     "from the front, from the game's camera, in black",
     Figure,
     {1200, 400}},
    {"clip", "Knight Attack [MS ...]", "a figure's clip at these times, or eight times of it", Clip, {1600, 200}},
    {"effect", "explosion [MS ...]", "an effect on a figure at these times, or eight times of it", Effect, {1600, 200}},
    {"play",
     "hero|enemy damage=-14 [MS ...]",
     "an effect as the rules play it by its id, in its true size",
     Play,
     {2380, 420}},
    {"units",
     "0 hero|foe|shoot|death|spawn [MS ...]",
     "a blow between the hero and an enemy of this kind",
     Units,
     {2380, 460}},
    {"picture",
     "cards/FireBall | items/Gems1 | Knight",
     "a card's picture, a ware, a hero's portrait",
     Picture,
     {460, 444}},
    {"template",
     "ui/Kit [WIDTH HEIGHT]",
     "a view of content/templates, as on a phone: a screen, or a piece of a scene",
     Template,
     {1080, 2340}},
    {"hud", "[ru] [hold | foes | drag | EnemyTurn ...]", "the battle's HUD after these steps", Hud, {1080, 2340}},
    {"fight",
     "4 3,4 1 [Slot1>3,4] [film:20x50:NAME] [shoot:50:NAME]",
     "the first fight after waits, taps on tiles (X,Z) and drags",
     Fight,
     {1080, 2340}},
    {"sound",
     "knock hurt [fight.wav]",
     "what sounds of content/sounds, or a recorded fight, are made of",
     Sound,
     {1600, 800}},
    {"screen",
     "[ru] Demo [BUTTON | wait | tools | film:20x50:NAME ...]",
     "a screen of the running game, after a tap on each of these; `tools Toggle` opens the developers' menu",
     Screen,
     {1080, 2340}},
};

// Returns 1, so that a call without a known kind counts as failed for a script.
int Help() {
    fmt::print("view KIND WORDS [--size WIDTHxHEIGHT] [--to FILE.png]\n\n");
    for (const Kind& kind : kKinds) fmt::print("  view {} {}\n      {}\n", kind.Name, kind.Words, kind.Does);
    return 1;
}

// Takes the options out of the words, finds the kind, sets up an offscreen device with its
// renderer and models, lets the kind draw and saves the screen. The path is printed last, so that
// whoever called can open the picture.
int Main(std::vector<std::string> words) {
    std::string file, size;
    // Options may stand anywhere. They are erased with their values, so that the kind comes first
    // and its function sees only its own words.
    for (const auto& [option, value] : {std::pair{"--to", &file}, std::pair{"--size", &size}}) {
        const auto at = std::ranges::find(words, option);
        // An option without a value after it is not taken out, and stays among the words.
        if (at == words.end() || at + 1 == words.end()) continue;
        *value = at[1];
        words.erase(at, at + 2);
    }
    const auto kind = std::ranges::find_if(kKinds, [&](const Kind& k) { return !words.empty() && words[0] == k.Name; });
    if (kind == std::end(kKinds)) return Help();
    glm::ivec2 pixels = kind->Size;
    // Both numbers must be read and be at least 1; `pixels` starts as the kind's own size, and
    // sscanf overwrites it.
    if (!size.empty() &&
        (std::sscanf(size.c_str(), "%dx%d", &pixels.x, &pixels.y) != 2 || pixels.x < 1 || pixels.y < 1))
        throw std::invalid_argument("--size " + size + ": give it as 540x1170");

    const platform::ContentPaths paths = platform::ContentPaths::Find();
    if (file.empty()) {
        // The words make the name, so each view has its own picture and a repeated one replaces
        // the last: "units 0 hero" gives "units 0 hero.png".
        file = fmt::format("{}", fmt::join(words, " ")) + ".png";
        // A slash would name a folder: "template ui/Kit" has to become the single file "template
        // ui Kit.png".
        std::ranges::replace(file, '/', ' ');
        file = (paths.Baked.parent_path() / "pictures" / file).string();
        std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    }
    platform::GraphicsDevice device(
        {.Size = pixels, .Offscreen = true, .ShaderFolder = (paths.Content / "shaders").string()});
    platform::SceneRenderer renderer(device);
    renderer.UseQuality(platform::kFineQuality);
    platform::ModelStore models(paths);
    // The desk holds only a view of `words`, without the kind's name, so the vector must stay
    // unchanged while the function runs.
    kind->Function({device, renderer, models, std::span(words).subspan(1)});
    // The screen is asked for anew here, as a kind may have resized the device.
    SavePng(ReadPixels(device.Screen()), file);
    fmt::print("{}\n", file);
    return 0;
}

}   // namespace

// The reference stays good as long as the words of the command line do. `what` completes the
// message, as in "the name of a sound is missing".
const std::string& Desk::Word(std::size_t i, const char* what) const {
    if (i < Words.size()) return Words[i];
    throw std::invalid_argument(fmt::format("the name of {} is missing", what));
}

// `otherwise` stands in for a missing word only; one that does not begin with a number makes
// std::stof throw.
float Desk::Number(std::size_t i, float otherwise) const { return i < Words.size() ? std::stof(Words[i]) : otherwise; }

}   // namespace view

int main(int count, char** words) {
    try {
        // Skips the program's own name.
        return view::Main({words + 1, words + count});
    } catch (const std::exception& fault) {
        // Wrong words are reported by exceptions throughout, so they end here as one line on
        // stderr and exit code 1. The picture's path goes to stdout, apart from such messages.
        fmt::print(stderr, "{}\n", fault.what());
        return 1;
    }
}
