/*
 * Turns scene files into pictures and finds the camera for a picture at a given size. ReadScenes()
 * goes through a file line by line: a `picture` line starts a new entry, other statements fill the
 * last one, and indented lines are kept as clip text for the figure just above them. ReadScene()
 * reads the whole file and picks one picture by name. The camera methods work from the finished
 * fields, where a `Rises` of 0 or more goes before the page layout, and that before the plain
 * view.
 */
#include "platform/scenery/ScenePicture.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/effects/Effects.h"

namespace platform {

namespace {

// The point comes first, the rest in free order. Words left out keep what `like` brought, and no
// word takes `page` back, so a picture like a page stays one.
void ReadLook(TextLines& line, ScenePicture& picture) {
    picture.Look = line.Three();
    while (!line.Done()) {
        if (line.TakeIf("pitch")) picture.Pitch = line.Number();
        else if (line.TakeIf("turn")) picture.Turn = line.Number();
        else if (line.TakeIf("width")) picture.Width = line.Number();
        else if (line.TakeIf("far")) picture.Far = line.Number();
        else if (line.TakeIf("page")) {
            picture.IsPage = true;
            picture.Head = line.Number();
            picture.Foot = line.Number();
            picture.Tall = line.Number();
        } else if (line.TakeIf("dark")) picture.Dark = line.Number();
        else if (line.TakeIf("rises")) picture.Rises = line.Number();
        else {
            line.Fail(
                fmt::format("a look has pitch, turn, width, far, page, dark and rises, but no \"{}\"", line.Peek()));
        }
    }
}

glm::vec3 ReadColour(TextLines& line) {
    const std::string_view word = line.Word("a colour like #05070F");
    const auto colour = word.starts_with('#') ? ColourOf(word.substr(1)) : std::nullopt;
    // The return below reads the colour without asking, so it relies on Fail() not coming back.
    if (!colour) line.Fail(fmt::format("\"{}\" is no colour like #05070F", word));
    return *colour;
}

glm::vec4 ReadTint(TextLines& line) {
    const glm::vec3 colour = Linear(ReadColour(line));
    // Without a number the tint has an alpha of 1; a figure without the word `tint` keeps 0.
    return {colour, line.NumberOr(1)};
}

/// `say KEY FROM SECONDS`, and behind them what it has of its own.
ScenePicture::Subtitle ReadSubtitle(TextLines& line) {
    ScenePicture::Subtitle said{.Key = std::string(line.Word("a text's key"))};
    said.From = line.Number();
    said.Seconds = line.Number();
    while (!line.Done()) {
        if (line.TakeIf("size")) said.FontSize = line.Number();
        else if (line.TakeIf("colour")) said.Colour = glm::vec4(ReadColour(line), 1);
        else if (line.TakeIf("left")) said.Alignment = TextAlign::Left;
        else if (line.TakeIf("right")) said.Alignment = TextAlign::Right;
        else line.Fail(fmt::format("a subtitle has size, colour, left and right, but no \"{}\"", line.Peek()));
    }
    return said;
}

ScenePicture::Actor ReadActor(TextLines& line) {
    ScenePicture::Actor actor;
    actor.Figure = line.Word("a figure");
    actor.Where = line.Place();
    while (!line.Done()) {
        if (line.TakeIf("as")) actor.Role = line.Word("a name for the program");
        else if (line.TakeIf("form")) actor.Figure.append(" ").append(line.Word("a form"));
        else if (line.TakeIf("at")) actor.At = line.Three();
        else if (line.TakeIf("turn")) {
            // The file gives y first: `turn 90` is about y alone, `turn 90 10` adds 10 about x.
            actor.Turn.y = line.Number();
            actor.Turn.x = line.NumberOr(0);
            actor.Turn.z = line.NumberOr(0);
        } else if (line.TakeIf("size")) actor.Size = line.Number();
        else if (line.TakeIf("clip")) {
            actor.Clip = line.Word("a clip");
            actor.From = line.NumberOr(0);
        } else if (line.TakeIf("held")) actor.Joint = line.Word("a joint");
        else if (line.TakeIf("hangs")) {
            actor.Joint = line.Word("a joint");
            actor.Hangs = true;
        } else if (line.TakeIf("drift")) actor.Drift = line.Three();
        else if (line.TakeIf("lift")) actor.Lift = line.Number();
        else if (line.TakeIf("tint")) actor.Tint = ReadTint(line);
        else if (line.TakeIf("still")) actor.Still = true;
        else if (line.TakeIf("absent")) actor.Absent = true;
        else line.Fail(fmt::format("a figure has no \"{}\" here", line.Peek()));
    }
    return actor;
}

// `number` counts from 1 and includes the effects that came with `like`, so two effects of one
// name get different seeds, and the same ones at the next reading.
ScenePicture::Effect ReadEffect(TextLines& line, std::size_t number) {
    ScenePicture::Effect effect{
        .Name = std::string(line.Word("an effect")), .Seed = std::uint32_t(number), .Where = line.Place()};
    while (!line.Done()) {
        if (line.TakeIf("at")) effect.At = line.Three();
        else if (line.TakeIf("turn")) effect.Turn = line.Number();
        else if (line.TakeIf("from")) effect.From = line.Number();
        else if (line.TakeIf("until")) effect.Until = line.Number();
        else line.Fail(fmt::format("an effect has at, turn, from and until, but no \"{}\"", line.Peek()));
    }
    return effect;
}

/// What is left of the line, on the line of `text` that has its number: so the clip's reader names the right one.
void KeepLine(TextLines& line, std::string& text) {
    text.resize(text.size() + std::size_t(line.Place().Line - 1 - std::ranges::count(text, '\n')), '\n');
    while (!line.Done()) text.append(" ").append(line.Word("a word"));
}

/// `picture NAME SECONDS`, and behind them `like OTHER`: it begins with all that the other one has.
ScenePicture BeginPicture(TextLines& line, const std::vector<ScenePicture>& before) {
    const std::string name(line.Word("the picture's name"));
    const float seconds = line.Number("how many seconds it is shown");
    // SceneStage divides by this when it moves a drifting figure.
    if (seconds <= 0) line.Fail("a picture is shown for more than 0 seconds");
    ScenePicture picture;
    if (line.TakeIf("like")) {
        const std::string_view other = line.Word("a picture above");
        const auto found = std::ranges::find(before, other, &ScenePicture::Name);
        if (found == before.end()) line.Fail(fmt::format("there is no picture \"{}\" above", other));
        picture = *found;
    }
    // Name and seconds are set after the copy, which brings those of the other picture.
    picture.Name = name;
    picture.Seconds = seconds;
    return picture;
}

void ReadStatement(TextLines& line, ScenePicture& picture) {
    if (line.TakeIf("place")) picture.Place = line.Word("a room or a scene");
    else if (line.TakeIf("look")) ReadLook(line, picture);
    else if (line.TakeIf("grows")) {
        picture.Grows = line.Number();
        if (!line.Done()) picture.Stays = line.Two();
    } else if (line.TakeIf("light")) {
        // Lights, figures, effects and subtitles are added to those that came with `like`; a new
        // `place` replaces the old one.
        auto& light = picture.Lights.emplace_back(line.Word("a kind of light"), std::vector<float>()).second;
        while (!line.Done()) light.push_back(line.Number());
    } else if (line.TakeIf("figure")) picture.Actors.push_back(ReadActor(line));
    else if (line.TakeIf("effect")) picture.Effects.push_back(ReadEffect(line, picture.Effects.size() + 1));
    else if (line.TakeIf("say")) picture.Subtitles.push_back(ReadSubtitle(line));
    else {
        line.Fail(
            fmt::format("\"{}\" is none of picture, place, look, grows, light, figure, effect and say", line.Peek()));
    }
}

}   // namespace

Camera ScenePicture::CameraFor(glm::ivec2 size, float unit) const {
    const float height = float(size.y), column = std::min(float(size.x), 1080 * unit);
    if (Rises >= 0) {   // a tall wall is seen from its middle, so that no ledge is seen from far below
        // Width / column is tiles for each pixel. At 1080 x 2340 with a unit of 1, Rises 600 and
        // Width 3.2, the middle lies 1170 - 600 = 570 pixels above the point, so the camera looks
        // 570 * 3.2 / 1080 = 1.69 tiles higher.
        const glm::vec3 up(0, (height * .5f - Rises * unit) * Width / column, 0);
        return LookAt(size, Look + up, Pitch, Width * float(size.x) / column, Far, 0, Turn);
    }
    if (!IsPage) {
        // A picture of 16:9 with a Viewport of 9 x 16 sees 16/9 * 16/9 = 3.16 times Width. On
        // shapes narrower than Viewport the factor stays 1, so Width tiles still fit across.
        const float wider = Viewport.y > 0 ? std::max(float(size.x) / height * Viewport.y / Viewport.x, 1.f) : 1;
        return LookAt(size, Look, Pitch, Width * wider, Far, 0, Turn);
    }
    // What is looked at lies in the middle of what the page's bars leave free.
    const float free = std::max(height - (Head + Foot) * unit, 1.f);
    // Tall tiles have to fit into the free height: Tall 6 with a column of 1080 and 1740 pixels
    // free needs 6 * 1080 / 1740 = 3.72 tiles across, more than a Width of 3.2. That holds for the
    // column and is then widened to the whole picture.
    const float width = std::max(Width, Tall * column / free) * float(size.x) / column;
    // The free part's middle lies (Foot - Head) / 2 units above the picture's. Measured in half
    // heights this is the term given here: Head 200 and Foot 400 on 2340 make 100 / 1170 = .085.
    return LookAt(size, Look, Pitch, width, Far, (Foot - Head) * unit / height, Turn);
}

Camera ScenePicture::SketchCamera(glm::ivec2 size) const {
    const float unit = float(size.y) / 2340;
    if (IsPage || Rises >= 0) return CameraFor(size, unit);
    // At 400 x 468 a unit is .2 pixels and the phone 216 wide, so a Width of 3.2 becomes 3.2 * 400
    // / 216 = 5.9 tiles.
    return LookAt(size, Look, Pitch, Width * float(size.x) / (1080 * unit), Far, 0, Turn);
}

std::vector<ScenePicture> ReadScenes(const ContentPaths& paths, std::string_view name) {
    const std::string file = fmt::format("scenes/{}.scene", name);
    TextLines line(paths.Content / file, file);
    std::vector<ScenePicture> pictures;
    bool afterFigure = false;
    while (line.NextLine()) {
        if (line.Indented()) {
            // Indented lines leave the flag as it is, so several can follow one figure. It also
            // ensures that both back() calls below have an element.
            if (!afterFigure) line.Fail("this belongs to no figure");
            KeepLine(line, pictures.back().Actors.back().Lines);
            continue;
        }
        afterFigure = line.Peek() == "figure";
        if (line.TakeIf("picture")) {
            pictures.push_back(BeginPicture(line, pictures));
        } else {
            if (pictures.empty()) line.Fail("say \"picture NAME SECONDS\" first");
            ReadStatement(line, pictures.back());
        }
        line.End();
    }
    // Checked at the end, since `place` may come on a later line of its picture or with `like`.
    for (const ScenePicture& picture : pictures)
        if (picture.Place.empty()) throw ContentError(fmt::format("{}: picture {} has no place", file, picture.Name));
    return pictures;
}

ScenePicture ReadScene(const ContentPaths& paths, std::string_view name) {
    if (const std::size_t blank = name.find(' '); blank != name.npos) {
        // The part before the first blank has none itself, so this calls itself just once.
        // Everything behind that blank becomes the figure, a form included.
        ScenePicture picture = ReadScene(paths, name.substr(0, blank));
        for (ScenePicture::Actor& actor : picture.Actors)
            if (actor.Role == "hero") actor.Figure = name.substr(blank + 1);
        return picture;
    }
    const std::size_t slash = name.find('/');
    const std::string_view file = name.substr(0, slash), wanted = slash == name.npos ? "" : name.substr(slash + 1);
    std::string names;
    // Since the whole file is read, a fault in another of its pictures fails here too. Of two
    // pictures with the same name the first is returned.
    for (ScenePicture& picture : ReadScenes(paths, file)) {
        if (picture.Name == wanted) return std::move(picture);
        names += " " + picture.Name;
    }
    throw ContentError(fmt::format("scenes/{}.scene: there is no picture \"{}\"; it has{}", file, wanted, names));
}

}   // namespace platform
