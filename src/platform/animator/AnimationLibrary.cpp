/*
 * Loads controllers, clips and figure shapes on first demand and answers later calls from maps.
 * Map entries stay where they are when others are added, so callers may hold on to the references;
 * Animator even tells controllers apart by address. A controller is read line by line, and a `use`
 * merges another one in at the place where it stands. ClipsOf builds on Shape, since clips are
 * bound to a figure's joints.
 */
#include "platform/animator/AnimationLibrary.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/figures/FigureLibrary.h"

namespace platform {

static constexpr int kDeepestUse = 4;   // deeper, files use each other in a circle

const std::string* AnimatorController::ClipOf(int index) const noexcept {
    const auto found =
        std::find_if(States.begin(), States.end(), [&](const State& state) { return state.Index == index; });
    return found == States.end() ? nullptr : &found->Clip;
}

// Compares with the state's clip, as a state has no other name. Blanks are skipped in `name`
// alone, and capitals count.
int AnimatorController::IndexOf(std::string_view name) const noexcept {
    const auto isSame = [&](std::string_view clip) {
        std::size_t at = 0;
        for (const char letter : name) {
            if (letter == ' ') continue;
            if (at == clip.size() || clip[at++] != letter) return false;
        }
        // The clip must be used up too, or "Get" would match "GetHit".
        return at == clip.size();
    };
    const auto found =
        std::find_if(States.begin(), States.end(), [&](const State& state) { return isSame(state.Clip); });
    return found == States.end() ? 0 : found->Index;
}

static AnimatorController ReadController(const ContentPaths& paths, std::string_view name, int depth) {
    const std::string shown = fmt::format("animators/{}.animator", name);
    TextLines line(paths.Content / shown, shown);
    AnimatorController read;
    while (line.NextLine()) {
        const std::string word(line.Word("a statement"));
        if (word == "use") {
            const std::string other(line.Word("another animator"));
            if (depth == kDeepestUse) line.Fail(fmt::format("\"{}\" uses itself in a circle", other));
            const AnimatorController used = ReadController(paths, other, depth + 1);
            // The file's own `rest` wins wherever it stands: before the `use` it keeps this from
            // copying, after it it overwrites the copy.
            if (read.Rest.empty()) read.Rest = used.Rest;
            read.Loops.insert(read.Loops.end(), used.Loops.begin(), used.Loops.end());
            // ClipOf takes the first match, so a state written before the `use` overrides the same
            // number from the used file. Written after it, it fails as a number already taken.
            read.States.insert(read.States.end(), used.States.begin(), used.States.end());
        } else if (word == "clips") {
            read.ClipSet = line.Word("the name of a clip file");
        } else if (word == "rest") {
            read.Rest = line.Word("a clip");
        } else if (word == "loop") {
            const std::string flag(line.Word("a flag"));
            read.Loops.push_back({flag, std::string(line.Word("its clip"))});
        } else if (word == "state") {
            const int index = line.Count("the state's number");
            // 0 is kept free because IndexOf and Animator take it for no state.
            if (index <= 0 || read.ClipOf(index))
                line.Fail(fmt::format("a state needs a number of its own above 0, not {}", index));
            read.States.push_back({index, std::string(line.Word("its clip"))});
        } else {
            line.Fail(fmt::format("\"{}\" is none of clips, rest, loop, state and use", word));
        }
        line.End();
    }
    return read;
}

const AnimatorController& AnimationLibrary::Controller(std::string_view name) {
    if (const auto known = _controllers.find(name); known != _controllers.end()) return known->second;
    // The entry is made after the reading, so a file with a fault leaves nothing behind and is
    // read anew at the next call.
    return _controllers.emplace(std::string(name), ReadController(_paths, name, 0)).first->second;
}

const std::vector<Clip>& AnimationLibrary::Clips(std::string_view name) {
    const auto known = _clips.find(name);
    return known != _clips.end() ? known->second
                                 : _clips.emplace(std::string(name), ReadClips(_paths, name)).first->second;
}

const Figure& AnimationLibrary::Shape(std::string_view name) {
    if (const auto known = _shapes.find(name); known != _shapes.end()) return known->second;
    Figure figure = FigureLibrary(_paths).Load(name);
    for (const FigureVertex& vertex : figure.Vertices) {
        Joint& joint = figure.Joints[vertex.Joint];
        const glm::vec3 place(vertex.Place[0], vertex.Place[1], vertex.Place[2]);
        joint.Low = glm::min(joint.Low, place);
        joint.High = glm::max(joint.High, place);
    }
    // An empty vector is moved in because clear() would keep the memory. The joints' bounds above
    // need the vertices, so they come first.
    figure.Vertices = std::vector<FigureVertex>();
    return _shapes.emplace(std::string(name), std::move(figure)).first->second;
}

const FigureClips& AnimationLibrary::ClipsOf(std::string_view figure, std::string_view set) {
    // The set belongs in the key, as one figure can have several; its own clips are kept under
    // "Hero/".
    const std::string key = fmt::format("{}/{}", figure, set);
    if (const auto known = _figureClips.find(key); known != _figureClips.end()) return known->second;
    return _figureClips.emplace(key, ReadFigureClips(_paths, Shape(figure), set)).first->second;
}

}   // namespace platform
