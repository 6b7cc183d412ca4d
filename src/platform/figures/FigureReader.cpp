/*
 * Turns the line-based text of a figure into a FigureSource. Read and ReadText both begin with the
 * joint root and the file Common; ReadLines then takes line after line and hands each statement to
 * its helper. A `use` goes back into ReadFile, so the used file writes into the same source as its
 * user. Order in the text matters: materials, joints and tags are looked up among what has been
 * read so far, and later lines may replace earlier ones. The helpers count on line.Fail not
 * returning.
 */
#include "platform/figures/FigureReader.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/figures/Land.h"

namespace platform {
namespace fs = std::filesystem;

namespace {

constexpr int kDeepestUse = 8;   // deeper, files use each other in a circle

const std::map<std::string, PartKind, std::less<>> kParts = {
    {"box", PartKind::Box},       {"block", PartKind::Block},   {"round", PartKind::Round},
    {"plate", PartKind::Plate},   {"tube", PartKind::Tube},     {"cloth", PartKind::Cloth},
    {"place", PartKind::Place},   {"slabs", PartKind::Slabs},   {"flags", PartKind::Flags},
    {"planks", PartKind::Planks}, {"plates", PartKind::Plates}, {"masonry", PartKind::Masonry},
    {"cliff", PartKind::Cliff},   {"ground", PartKind::Ground}, {"road", PartKind::Road},
};

struct FileAndForm {
    std::string_view File, Form;
};
// Cuts at the first space only, and a name without one has an empty form. Both views point into
// `name`, which must outlive them.
FileAndForm Split(std::string_view name) {
    const auto gap = name.find(' ');
    return gap == name.npos ? FileAndForm{name, {}} : FileAndForm{name.substr(0, gap), name.substr(gap + 1)};
}

glm::vec3 ReadColour(TextLines& line) {
    const std::string_view word = line.Word("a colour like #F6982A");
    const auto colour = word.starts_with('#') ? ColourOf(word.substr(1)) : std::nullopt;
    if (!colour) line.Fail(fmt::format("\"{}\" is no colour like #F6982A", word));
    return *colour;
}

// Words act from left to right and the last one wins. `like` replaces the whole material, so a
// colour or quality written before it on the line is lost.
Material ReadMaterial(TextLines& line, const FigureSource& source) {
    Material material;
    while (!line.Done()) {
        if (line.Peek().starts_with('#')) {
            material.Colour = ReadColour(line);
            continue;
        }
        const std::string_view word = line.Word("a quality");
        if (word == "like") {
            const std::string_view other = line.Word("a material");
            const auto known = source.Materials.find(other);
            if (known == source.Materials.end()) line.Fail(fmt::format("there is no material \"{}\"", other));
            material = known->second;
        } else if (word == "shade") {
            material.Foot = line.Number();
            material.Top = line.Number();
        } else if (word == "glow") {
            material.Glow = line.Number();
        } else if (word == "gloss") {
            material.Gloss = line.Number();
        } else if (word == "vary") {
            material.Vary = line.Number();
        } else if (word == "grain") {
            material.Grain = line.Number();
        } else if (word == "edge") {
            material.Edge = line.Number();
        } else {
            line.Fail(
                fmt::format("a material has no \"{}\"; it has like, shade, glow, gloss, vary, grain, edge", word));
        }
    }
    return material;
}

int ReadCopies(TextLines& line) {
    const int copies = line.Count("the number of copies");
    if (copies < 1 || copies > 500) line.Fail(fmt::format("{} copies are not possible; say 1 to 500", copies));
    return copies;
}

/// The options behind a part's sizes. False: there is none of that name.
bool ReadOption(TextLines& line, std::string_view option, FigurePart& part) {
    // The option's word is taken already, so a branch reads just its own values and leaves the
    // line at the next option.
    if (option == "at") part.At = line.Three();
    else if (option == "turn") part.Turn = line.Three();
    else if (option == "scale") {
        // One number scales all three axes, and a second calls for a third: "scale 2" gives (2, 2,
        // 2), "scale 2 1 3" gives (2, 1, 3).
        part.Scale = glm::vec3(line.Number());
        if (line.IsNumber()) part.Scale.y = line.Number(), part.Scale.z = line.Number();
    } else if (option == "bevel") part.Bevel = line.Number();
    else if (option == "as") part.Tag = line.Word("a tag");
    else if (option == "both") part.Both = true;
    else if (option == "flat") part.Flat = true;
    else if (option == "arc") part.Arc = line.Two();
    else if (option == "oval") part.Oval = line.Two();
    else if (option == "lean") part.Lean.x = line.Number(), part.Lean.y = line.NumberOr(part.Lean.y);
    // cloth
    else if (option == "grid") part.Grid.x = line.Count(), part.Grid.y = line.Count();
    else if (option == "thick") part.Thick = line.Number();
    else if (option == "fold") part.Fold = line.Number();
    else if (option == "bow") part.Bow = line.Number();
    else if (option == "ragged") part.Ragged = line.Number();
    else if (option == "fork") part.Fork.x = line.Number(), part.Fork.y = line.NumberOr(part.Fork.y);
    // copies
    else if (option == "ring") {
        // "ring 6" starts at 0 and steps by 360 / 6 = 60; ReadCopies lets no 0 through to the
        // division. `ring`, `row` and `spread` share Copies, so the last of them on a line sets
        // the count.
        part.Copies = ReadCopies(line);
        part.RingStart = line.NumberOr(0);
        part.RingStep = line.NumberOr(360.f / static_cast<float>(part.Copies));
    } else if (option == "row") part.Copies = ReadCopies(line), part.RowStep = line.Three();
    else if (option == "spread") part.Copies = ReadCopies(line), part.Spread = line.Three();
    else if (option == "wild") part.Wild = line.Number();
    else if (option == "along") {
        part.Along = line.Three();
        if (part.Along.x < 0 || part.Along.y < 0) line.Fail("a road begins with its point 0");
    } else if (option == "tone") part.Tone = line.Number();
    else if (option == "share") part.Share = line.Two();
    else if (option == "fade") {
        part.Fades = true;
        for (glm::vec3& colour : part.Fade) colour = ReadColour(line);
    } else return false;
    return true;
}

FigurePart ReadPart(TextLines& line, PartKind kind) {
    FigurePart part{};
    part.Kind = kind;
    part.Where = line.Place();
    // For `place` the field Material holds a shape's name. Neither kind of name is looked up here,
    // so an unknown one passes the reader.
    part.Material = line.Word(kind == PartKind::Place ? "the name of a shape" : "a material");
    while (line.IsNumber()) part.Sizes.push_back(line.Number());
    while (!line.Done()) {
        const std::string_view option = line.Word("an option");
        if (!ReadOption(line, option, part)) line.Fail(fmt::format("a part has no \"{}\"", option));
    }
    return part;
}

// Keeps each parent at a lower index than its children, so one pass from the front meets parents
// first. A known joint is replaced in place, which keeps its index and the joints hanging on it.
void PutJoint(TextLines& line, FigureSource& source, const std::string& name, const std::string& parent, glm::vec3 at,
              glm::vec3 turn) {
    const int before = source.JointIndex(parent);
    if (before < 0) line.Fail(fmt::format("joint \"{}\" hangs on \"{}\", which stands nowhere above", name, parent));
    const int old = source.JointIndex(name);
    // With root 0, hip 1 and knee 2, moving hip onto knee fails because 2 >= 1. The same test
    // stops a joint from hanging on itself.
    if (old >= 0 && before >= old)
        line.Fail(fmt::format("joint \"{}\" cannot be moved to \"{}\", which was made after it", name, parent));
    if (old >= 0) source.Joints[static_cast<std::size_t>(old)] = {name, before, at, turn};
    else source.Joints.push_back({name, before, at, turn});
    if (source.Joints.size() > kMostJoints)
        line.Fail(fmt::format("\"{}\" is one joint too many; a figure has {} at most", name, kMostJoints));
}

/// `pair arm`: armL as written, armR its mirror image. Pairs may hang on pairs.
void ReadJoint(TextLines& line, FigureSource& source, bool pair) {
    const std::string name(line.Word("the joint's name")), parent(line.Word("the joint it hangs on"));
    const glm::vec3 at = line.Three();
    const glm::vec3 turn = line.TakeIf("turn") ? line.Three() : glm::vec3(0);
    line.End();
    if (!pair) return PutJoint(line, source, name, parent, at, turn);
    // If the parent's plain name is a joint, both sides hang on it. Otherwise the parent is taken
    // for a pair, and handR hangs on armR, handL on armL.
    const bool oneParent = source.JointIndex(parent) >= 0;
    // Mirrored across x = 0: the place flips in x, while the turns about y and z change sign and
    // the one about x stays. At (2, 5, 1) with turn (10, 20, 30), the R side gets (-2, 5, 1) and
    // (10, -20, -30).
    PutJoint(line, source, name + "R", oneParent ? parent : parent + "R", at * glm::vec3(-1, 1, 1),
             turn * glm::vec3(1, -1, -1));
    PutJoint(line, source, name + "L", oneParent ? parent : parent + "L", at, turn);
}

// Up to six numbers, the turn first and then the shift; those left out are 0. A second line for
// the same joint replaces the first as a whole.
void ReadPose(TextLines& line, const FigureSource& source, std::map<std::string, JointPose>& pose) {
    const std::string joint(line.Word("a joint"));
    JointPose change;
    for (float* number :
         {&change.Turn.x, &change.Turn.y, &change.Turn.z, &change.Shift.x, &change.Shift.y, &change.Shift.z})
        *number = line.NumberOr(0);
    line.End();
    // A joint of exactly this name goes before a pair. So "arm" can pose both sides, and a later
    // "armR" line then changes that side alone.
    if (source.JointIndex(joint) >= 0) {
        pose[joint] = change;
    } else if (source.JointIndex(joint + "L") >= 0) {
        pose[joint + "L"] = change;
        pose[joint + "R"] = {change.Turn * glm::vec3(1, -1, -1), change.Shift * glm::vec3(-1, 1, 1)};
    } else {
        line.Fail(fmt::format("there is no joint \"{}\"", joint));
    }
}

// Searches in order and appends a new joint at the end, so joints stay in the order in which they
// were first named. Hold the reference no longer than until the next joint is added.
std::vector<FigurePart>& PartsOn(FigureSource& source, std::string_view joint) {
    for (auto& [name, parts] : source.On)
        if (name == joint) return parts;
    return source.On.emplace_back(joint, std::vector<FigurePart>()).second;
}

// Reaches only parts already read that hang on joints; those inside shapes stay. A tag that
// matches nothing is a fault, so a mistyped one does not pass in silence.
void LeaveOut(TextLines& line, FigureSource& source, std::string_view tag) {
    std::size_t dropped = 0;
    for (auto& [joint, parts] : source.On)
        dropped += std::erase_if(parts, [&](const FigurePart& part) { return part.Tag == tag; });
    if (!dropped) line.Fail(fmt::format("no part is tagged \"{}\" (as {})", tag, tag));
}

}   // namespace

int FigureSource::JointIndex(std::string_view name) const noexcept {
    for (std::size_t i = 0; i < Joints.size(); i++)
        if (Joints[i].Name == name) return static_cast<int>(i);
    return -1;
}

FigureSource FigureReader::Read(std::string_view name) {
    FigureSource source;
    source.Name = name;
    // Root must stand before Common is read, since PutJoint accepts only parents that exist. It
    // thereby has index 0.
    source.Joints.push_back({"root"});
    ReadFile(source, "Common", {}, {});
    const auto [file, form] = Split(name);
    ReadFile(source, file, form, {});
    return source;
}

FigureSource FigureReader::ReadText(std::string shown, std::string text) {
    FigureSource source;
    // Copied before `shown` is moved into the TextLines below.
    source.Name = shown;
    source.Joints.push_back({"root"});
    ReadFile(source, "Common", {}, {});
    TextLines lines(std::move(shown), std::move(text));
    // With an empty form, sections under a `form` line are skipped. The text itself does not enter
    // _filesRead, but the files it uses do.
    ReadLines(source, lines, {});
    return source;
}

void FigureReader::ReadFile(FigureSource& source, std::string_view name, std::string_view form, const TextPlace& user) {
    const std::string file = FigureFile(_paths, name);
    if (file.empty()) {
        const std::string fault = fmt::format("there is no figure \"{}\" in figures/, rooms/ or art/", name);
        // Read and ReadText pass an empty place, which has no line to blame, so the fault is
        // thrown without one.
        user.File ? user.Fail(fault) : throw ContentError(fault);
    }
    // The first file is read at depth 0, so eight nested files pass and a ninth is refused, even
    // if they form no circle.
    if (_depth == kDeepestUse) user.Fail(fmt::format("\"{}\" uses itself in a circle", name));
    // The set is never emptied here, so a reader used for several figures gathers the files of all
    // of them.
    _filesRead.insert(file);
    TextLines lines(_paths.Content / file, file);
    _depth++;
    try {
        ReadLines(source, lines, form);
    } catch (...) {
        // The depth must go back on a fault too, or a reader used again afterwards would reach the
        // limit too early.
        _depth--;
        throw;
    }
    _depth--;
}

void FigureReader::ReadLines(FigureSource& source, TextLines& line, std::string_view form) {
    std::vector<FigurePart>* parts = nullptr;   // what the indented lines go into
    std::map<std::string, JointPose>* pose = nullptr;
    // Lines above the first `form` belong to every form. An empty form counts as seen from the
    // start, so its absence is no fault at the end.
    bool skips = false, formSeen = form.empty(), shapesLand = false;
    while (line.NextLine()) {
        if (line.TakeIf("form")) {
            skips = line.Word("the form's name") != form;
            formSeen |= !skips;
            continue;
        }
        if (skips) continue;
        // Indented lines under a pose begin with a joint's name, so they must be taken before the
        // first word is looked up as a part or a statement.
        if (line.Indented() && pose) {
            ReadPose(line, source, *pose);
            continue;
        }
        if (line.Indented() && shapesLand) {
            source.Ground->Read(line, source);
            continue;
        }
        const std::string word(line.Word("a statement"));
        if (const auto kind = kParts.find(word); kind != kParts.end()) {
            if (!parts) line.Fail(fmt::format("\"{}\" hangs nowhere; say \"on JOINT\" above it", word));
            parts->push_back(ReadPart(line, kind->second));
            continue;
        }
        // Any statement ends a pose or a land, but `parts` stays, so parts may go on after a
        // `material` or `joint` line without a new `on`.
        pose = nullptr;
        shapesLand = word == "land";
        if (word == "use") {
            const std::string file(line.Word("a figure")), itsForm(line.Done() ? "" : line.Word("a form"));
            ReadFile(source, file, itsForm, line.Place());
            // The used file may have added joints to On, which could leave this pointer stale.
            // Parts after a `use` need their own `on` or `shape`.
            parts = nullptr;
        } else if (word == "tiles") {
            source.Tiles = line.Number();
        } else if (word == "stand") {
            source.Stand = line.Number();
        } else if (word == "land") {
            // A fresh Land each time, so a later `land` replaces an earlier one whole, also one
            // from a used file.
            source.Ground = std::make_shared<Land>();
        } else if (word == "light") {
            auto& light = source.Lights.emplace_back(line.Word("a kind of light"), std::vector<float>()).second;
            while (!line.Done()) light.push_back(line.Number());
        } else if (word == "material") {
            const std::string name(line.Word("the material's name"));
            // The right side is evaluated first, so a material may be redefined `like` itself, and
            // a new name used that way is reported as unknown.
            source.Materials[name] = ReadMaterial(line, source);
        } else if (word == "joint" || word == "pair") {
            ReadJoint(line, source, word == "pair");
        } else if (word == "on") {
            const std::string joint(line.Word("a joint"));
            // The plain name of a pair is accepted as well. Its parts are kept once, under "arm",
            // and are not split into armL and armR here.
            if (source.JointIndex(joint) < 0 && source.JointIndex(joint + "L") < 0)
                line.Fail(fmt::format("there is no joint \"{}\"", joint));
            parts = &PartsOn(source, joint);
        } else if (word == "shape") {
            parts = &source.Shapes[std::string(line.Word("the shape's name"))];
            // Naming a shape again starts it afresh, whereas `on` adds to the parts that the joint
            // has.
            parts->clear();
        } else if (word == "pose") {
            // Not emptied: naming a known pose again changes only the joints listed below it.
            pose = &source.Poses[std::string(line.Word("the pose's name"))];
        } else if (word == "without") {
            while (!line.Done()) LeaveOut(line, source, line.Word("a tag"));
        } else {
            line.Fail(fmt::format("\"{}\" is neither a part nor a statement", word));
        }
        line.End();
    }
    if (!formSeen) line.Fail(fmt::format("the file ends without the form \"{}\"", form));
}

static constexpr const char* kFolders[] = {"figures", "rooms", "art"};

// The first folder that has the file wins, so a name in figures/ hides the same name in rooms/ and
// art/. "cards/FireBall" is tried as "figures/cards/FireBall.txt" first.
std::string FigureFile(const ContentPaths& paths, std::string_view name) {
    for (const char* folder : kFolders) {
        std::string file = fmt::format("{}/{}.txt", folder, name);
        if (fs::exists(paths.Content / file)) return file;
    }
    return {};
}

static std::vector<std::string> FormsOf(const fs::path& file, const std::string& shown) {
    std::vector<std::string> forms;
    TextLines lines(file, shown);
    while (lines.NextLine())
        if (lines.TakeIf("form")) forms.emplace_back(lines.Word("the form's name"));
    return forms;
}

std::vector<std::string> AllFigureNames(const ContentPaths& paths) {
    std::vector<std::string> names;
    for (const char* folder : kFolders) {
        // The directory iterator throws on a folder that does not exist, so a missing one is
        // passed over.
        if (!fs::exists(paths.Content / folder)) continue;
        for (const auto& entry : fs::recursive_directory_iterator(paths.Content / folder)) {
            const std::string stem = entry.path().stem().string();
            if (entry.path().extension() != ".txt" || stem == "Common" || stem == "Kit" || stem.ends_with("Body"))
                continue;
            // The name leaves out the top folder, as FigureFile expects: "art/cards/FireBall.txt"
            // gives "cards/FireBall". generic_string keeps the slash on every platform.
            const fs::path inFolder = entry.path().lexically_relative(paths.Content / folder);
            const std::string name = (inFolder.parent_path() / stem).generic_string();
            names.push_back(name);
            for (const std::string& form : FormsOf(entry.path(), name)) names.push_back(name + " " + form);
        }
    }
    // Directory iteration has no set order; sorting makes the list the same on each run.
    std::sort(names.begin(), names.end());
    return names;
}

}   // namespace platform
