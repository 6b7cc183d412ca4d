/*
 * Registers what the platform knows about its own content: lookups that answer whether a name
 * exists, and checks that read each kind of file with the reader the program uses. Little happens
 * while registering; the checks run later, in the order they were added, when ContentCheck::Run
 * calls them. Many look both ways: what is mentioned must exist, and what exists must be used, as
 * with clips and sounds. Some readers are called only for what they raise, and their results are
 * dropped. Most items have a Try of their own, so one broken file does not hide the next.
 */
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "base/Json.h"
#include "platform/animator/AnimationLibrary.h"
#include "platform/audio/SoundTable.h"
#include "platform/audio/Synth.h"
#include "platform/content/PictureChecks.h"
#include "platform/effects/Effects.h"
#include "platform/figures/FigureBuilder.h"
#include "platform/localization/Localization.h"
#include "platform/render/SceneLight.h"
#include "platform/scenery/SceneStage.h"
#include "platform/templates/Templates.h"
#include "platform/ui/ModelPictures.h"
#include "platform/ui/StyleSheet.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

/// Files of a folder below content/, relative to it and without their ending.
std::vector<std::string> NamesIn(const ContentPaths& paths, std::string_view folder, std::string_view ending) {
    std::vector<std::string> names;
    const fs::path root = paths.Content / folder;
    // A folder that is missing counts as one without files, so content need not have every kind.
    if (!fs::exists(root)) return names;
    for (const auto& entry : fs::recursive_directory_iterator(root)) {
        if (entry.path().extension() == ending)
            names.push_back(entry.path().lexically_relative(root).replace_extension().generic_string());
    }
    // Folders are listed in no fixed order; sorting gives each run the same one.
    std::sort(names.begin(), names.end());
    return names;
}

/// The clips that figures can be asked for: by an animator, a scene, or the rules of hazards.
std::set<std::string, std::less<>> PlayedClips(const ContentPaths& paths) {
    std::set<std::string, std::less<>> played = {"action_start", "action_idle", "action_end"};
    // Nothing is caught here: an unreadable animator or scene ends the whole check of figures. A
    // set with gaps would accuse clips that are played after all.
    AnimationLibrary library(paths);
    for (const std::string& name : NamesIn(paths, "animators", ".animator")) {
        const AnimatorController& controller = library.Controller(name);
        played.insert(controller.Rest);
        for (const auto& loop : controller.Loops) played.insert(loop.Clip);
        for (const auto& state : controller.States) played.insert(state.Clip);
    }
    for (const std::string& file : NamesIn(paths, "scenes", ".scene")) {
        for (const ScenePicture& picture : ReadScenes(paths, file))
            for (const ScenePicture::Actor& actor : picture.Actors) played.insert(actor.Clip);
    }
    return played;
}

/// A figure's clips need its joints, but no finished triangles.
void CheckFigures(const ContentPaths& paths, const ContentCheck::Report& report) {
    const auto played = PlayedClips(paths);
    for (const std::string& name : AllFigureNames(paths)) {
        report.Try([&] {
            FigureReader reader(paths);
            const FigureSource source = reader.Read(name);
            if (source.On.empty() && !source.Ground) report.Tell(FigureFile(paths, name) + ": the figure has no parts");
            const Figure figure = BuildFigure(reader, source, false);
            // Called for what it raises; the light itself is not needed.
            LightOfPicture(figure);
            // Leaves only the lambda, so the loop goes on with the next figure. A figure without
            // clips is no fault.
            if (!fs::exists(paths.Content / "clips" / (name + ".clips"))) return;
            for (const FigureClip& clip : ReadFigureClips(paths, figure).Clips)
                if (!played.contains(clip.Name))
                    report.Tell("clips/" + name + ".clips: nobody plays the clip \"" + clip.Name + "\"");
        });
    }
}

/// Clip files of figures are checked with them; all others move what templates hold. A figure's file is named after it,
/// says something besides its clips, or is used by such a one.
void CheckClips(const ContentPaths& paths, const ContentCheck::Report& report) {
    // Works in two passes over the same names, because a file may be claimed by one that comes
    // later: if "b" says `use a`, then "a" is known to belong to a figure only after "b" was read.
    const std::vector<std::string> names = NamesIn(paths, "clips", ".clips");
    std::set<std::string> ofFigures;
    for (const std::string& name : names) {
        if (!FigureFile(paths, name).empty()) ofFigures.insert(name);
        const std::string shown = "clips/" + name + ".clips";
        TextLines line(paths.Content / shown, shown);
        while (line.NextLine()) {
            // Indented lines and those that begin a clip occur in both sorts of files and so tell
            // nothing. Any other line at the margin marks the file as a figure's.
            if (line.Indented() || line.TakeIf("clip")) continue;
            ofFigures.insert(name);
            if (line.TakeIf("use")) ofFigures.emplace(line.Word("another file"));
        }
    }
    // All templates are joined into one text, since a clip file does not say which template it
    // moves. An object anywhere in them is enough.
    std::string templates;
    for (const std::string& name : NamesIn(paths, "templates", ".xml"))
        templates += ReadWholeFile(paths.Content / "templates" / (name + ".xml"), name);
    for (const std::string& name : names) {
        if (ofFigures.contains(name)) continue;
        report.Try([&] {
            // A track for the child "Hand" needs the letters name="Hand" somewhere in the
            // templates. "It" is exempt and needs no object of that name.
            for (const Clip& clip : ReadClips(paths, name))
                for (const Clip::ChildTrack& track : clip.Tracks)
                    if (track.Child != "It" && templates.find("name=\"" + track.Child + "\"") == templates.npos)
                        report.Tell("clips/" + name + ".clips: clip " + clip.Name + ": no template has an object \"" +
                                    track.Child + "\"");
        });
    }
}

/// A file that says nothing is one whose words were lost.
void CheckEmptiness(const ContentPaths& paths, const ContentCheck::Report& report) {
    // The first pass takes files of every kind and looks only at their size. The second asks the
    // line reader, which also finds text files that have bytes but no line to read. A text file of
    // zero bytes is met by both, with the same sentence, which Tell keeps once.
    for (const auto& entry : fs::recursive_directory_iterator(paths.Content)) {
        if (entry.is_regular_file() && fs::file_size(entry.path()) == 0)
            report.Tell(entry.path().lexically_relative(paths.Content).generic_string() + ": the file is empty");
    }
    for (const char* ending : {".txt", ".clips", ".scene", ".fx", ".animator"}) {
        for (const std::string& name : NamesIn(paths, ".", ending)) {
            const std::string shown = name + ending;
            if (!TextLines(paths.Content / shown, shown).NextLine()) report.Tell(shown + ": the file is empty");
        }
    }
}

void CheckAnimators(const ContentPaths& paths, const ContentCheck::Report& report) {
    AnimationLibrary library(paths);
    for (const std::string& name : NamesIn(paths, "animators", ".animator")) {
        report.Try([&] {
            const std::string& clips = library.Controller(name).ClipSet;
            // An animator may do without a clip set. If it names one, the file must be there;
            // whether its clips can be read is left to other checks.
            if (clips.empty() || fs::exists(paths.Content / "clips" / (clips + ".clips"))) return;
            report.Tell("animators/" + name + ".animator: clips/" + clips + ".clips does not exist");
        });
    }
}

void CheckSounds(const ContentPaths& paths, const ContentCheck::Report& report) {
    // Begins with every patch and loses those that a layer of an event plays; what remains is
    // told. With the patches rain and wind and one event that plays rain, wind is left.
    std::set<std::string> unused;
    for (const std::string& name : NamesIn(paths, "sounds", ".txt")) {
        // This is the table of events itself, not a patch.
        if (name == "events") continue;
        const std::string shown = WaveSource(name);
        report.Try([&] { CheckPatch(shown, ReadWholeFile(paths.Content / shown, shown)); });
        // Stands outside the Try, so that a patch with a fault in it must be used as well.
        unused.insert(name);
    }
    for (const auto& [path, event] : ReadSoundTable(paths))
        for (const SoundEvent::Layer& layer : event.Layers) unused.erase(layer.Wave);
    for (const std::string& name : unused) report.Tell(WaveSource(name) + ": no event of sounds/events.txt needs it");
}

/// What the program plays and says by itself. It is found in its source, which lies beside the content where people
/// work on it: else a wrong name would be heard of only when it is played or shown.
std::vector<ContentMention> NamesInCode(const ContentPaths& paths) {
    std::vector<ContentMention> mentions;
    // The source is looked for beside the content folder. Where it is absent, as with an installed
    // program, the list is empty and nothing is told.
    const fs::path root = paths.Content.parent_path();
    if (!fs::exists(root / "src")) return mentions;
    // One that ends in _ is the beginning of several, and KEY_NOT_EXISTS is a table's word for none.
    static const std::regex kName("\"(event:/[^\"]*|(KEY_(?!NOT_EXISTS)\\w*[^_]))\"");
    for (const auto& entry : fs::recursive_directory_iterator(root / "src")) {
        if (entry.path().extension() != ".cpp" && entry.path().extension() != ".h") continue;
        const auto file = std::make_shared<std::string>(entry.path().lexically_relative(root).generic_string());
        std::ifstream text(entry.path());
        std::string line;
        for (int number = 1; std::getline(text, line); ++number) {
            // Without a comment, find gives npos, which erase would refuse with an exception; the
            // smaller value, the line's length, erases nothing.
            line.erase(std::min(line.find("//"), line.size()));   // a comment may name what is gone
            // Each round cuts the line behind the last match, so a line with two names gives two
            // mentions, both with the same number.
            for (std::smatch found; std::regex_search(line, found, kName); line = found.suffix())
                mentions.push_back(
                    {found[2].matched ? ContentKind::Text : ContentKind::Sound, found[1], {file, number}});
        }
    }
    return mentions;
}

/// No triangles and no graphics card: only what the scene's figures must have.
void CheckScenes(const ContentPaths& paths, const ContentCheck::Report& report) {
    const std::vector<std::string> files = NamesIn(paths, "scenes", ".scene");
    if (files.empty()) return;
    std::map<std::string, Figure, std::less<>> figures;
    // Builds each figure once, however many scenes show it. A map keeps its entries in place when
    // others are added, so the returned references, and `holder` below, stay valid. A figure that
    // cannot be built is not stored: each scene that needs it tries again, and Tell keeps equal
    // sentences once.
    const auto find = [&](const std::string& name) -> const Figure& {
        const auto known = figures.find(name);
        if (known != figures.end()) return known->second;
        FigureReader reader(paths);
        return figures.emplace(name, BuildFigure(reader, reader.Read(name), false)).first->second;
    };
    // Read behind the early return, so content without scenes does not need this set of effects.
    const Effects effects = ReadEffects(paths, kSceneSet);
    for (const std::string& file : files)
        report.Try([&] {
            for (const ScenePicture& picture : ReadScenes(paths, file)) {
                report.Try([&] { LightOf(picture, find(picture.Place)); });
                // Order counts here. An actor without a joint becomes the holder, and those after
                // it that name a joint are held against it until the next one without a joint. It
                // begins anew with each picture.
                const Figure* holder = nullptr;
                for (const ScenePicture::Actor& actor : picture.Actors)
                    report.Try([&] {
                        const Figure& figure = find(actor.Figure);
                        // Called for what it raises when the figure's clips do not suit the actor.
                        ClipsOf(paths, figure, actor, picture.Seconds);
                        if (actor.Joint.empty()) holder = &figure;
                        else if (!holder || holder->JointIndex(actor.Joint) < 0)
                            actor.Where.Fail("the figure above has no joint \"" + actor.Joint + "\"");
                    });
                for (const ScenePicture::Effect& effect : picture.Effects)
                    if (!effects.ByName.contains(effect.Name))
                        report.Tell(effect.Where.Name() + ": there is no effect \"" + effect.Name + "\"");
            }
        });
}

// Existing means that it can be read: a scene with a fault in it counts as missing too. Other
// exceptions, such as those of the file system, pass through to the check that asked.
bool SceneExists(const ContentPaths& paths, const std::string& name) {
    try {
        ReadScene(paths, name);
        return true;
    } catch (const ContentError&) {
        return false;
    }
}

bool PictureExists(const ContentPaths& paths, const StyleSheet& styles, const std::set<std::string>& figures,
                   const std::string& name) {
    // A colon marks a picture made from a model: behind "scene:" stands a scene, behind any other
    // prefix a figure. Such names never reach the search for files below.
    if (name.find(':') != name.npos) {
        const std::string model = ModelOf(name);
        if (name.starts_with("scene:")) return SceneExists(paths, model);
        return figures.contains(model);
    }
    // Tries a sprite of the style sheet, then an icon by its bare name, then a file with its
    // ending. The last needs a dot, for a folder such as "icons" also exists on disk and would
    // pass for a picture.
    return styles.FindSprite(name) || fs::exists(paths.Content / "icons" / (name + ".svg")) ||
           (name.find('.') != name.npos && fs::exists(paths.Content / name));
}

}   // namespace

void AddPlatformChecks(ContentCheck& check, const ContentPaths& paths, Templates& templates, const Localization& texts,
                       const StyleSheet& styles) {
    using Report = ContentCheck::Report;
    // This list is thrown away when the function returns. If the names cannot be read, their set
    // stays empty, and registering goes on.
    std::vector<std::string> unread;   // the checks of figures and sounds tell what is wrong with them
    std::set<std::string> figures;
    Report(unread).Try([&] { std::ranges::copy(AllFigureNames(paths), std::inserter(figures, figures.end())); });
    check.AddNames(ContentKind::Template, [&](const std::string& name) { return templates.Exists(name); });
    check.AddNames(ContentKind::Text, [&](const std::string& name) { return texts.Has(name); });
    // The lookups outlive this function, so its locals `figures` and `sounds` must be copied into
    // them; a reference would dangle once Run calls. Both are read now, at registration, while
    // clips, animators and scenes are looked up on disk whenever a name is asked for.
    check.AddNames(ContentKind::Picture,
                   [=, &styles](const std::string& name) { return PictureExists(paths, styles, figures, name); });
    check.AddNames(ContentKind::Figure, [figures](const std::string& name) { return figures.contains(name); });
    check.AddNames(ContentKind::Clip, [paths](const std::string& name) {
        return fs::exists(paths.Content / "clips" / (name + ".clips"));
    });
    check.AddNames(ContentKind::Animator, [paths](const std::string& name) {
        return fs::exists(paths.Content / "animators" / (name + ".animator"));
    });
    check.AddNames(ContentKind::Bus, [](const std::string& name) {
        return name == "bus:/" || name == "bus:/Music" || name == "bus:/Effect";
    });
    check.AddNames(ContentKind::Style, [&](const std::string& name) { return styles.Has(name); });
    check.AddNames(ContentKind::Scene, [paths](const std::string& name) { return SceneExists(paths, name); });
    SoundTable sounds;
    Report(unread).Try([&] { sounds = ReadSoundTable(paths); });
    check.AddNames(ContentKind::Sound, [sounds](const std::string& name) { return sounds.contains(name); });

    check.Add("files", [paths](const Report& report) { CheckEmptiness(paths, report); });
    // Loads all templates first and asks for their mentions afterwards. This and some later checks
    // hold a reference to `check`, in which they are themselves stored, so it must not be moved or
    // copied before it runs.
    check.Add("templates", [&](const Report& report) {
        for (const std::string& name : templates.AllNames()) report.Try([&] { templates.Load(name); });
        check.CheckNames(templates.Mentions(), report);
    });
    // The needed names are read when this runs, so Need may still be called after registering.
    check.Add("names in code", [&](const Report& report) { check.CheckNeeded(report); });
    check.Add("figures", [paths](const Report& report) { CheckFigures(paths, report); });
    check.Add("clips", [paths](const Report& report) { CheckClips(paths, report); });
    check.Add("animators", [paths](const Report& report) { CheckAnimators(paths, report); });
    check.Add("effects", [paths](const Report& report) {
        for (const std::string& name : NamesIn(paths, "effects", ".fx")) report.Try([&] { ReadEffects(paths, name); });
    });
    check.Add("scenes", [paths](const Report& report) { CheckScenes(paths, report); });
    check.Add("sounds", [paths](const Report& report) { CheckSounds(paths, report); });
    check.Add("sounds and texts in the program",
              [&check, paths](const Report& report) { check.CheckNames(NamesInCode(paths), report); });
    check.Add("icons", [paths](const Report& report) { CheckIcons(paths, report); });
    check.Add("shaders", [paths](const Report& report) { CheckShaders(paths, report); });
    // Goes through every term in every language, since a translation may break a tag that the
    // others have right. The place is the term itself, without a line. The same wrong tag in two
    // languages gives the same sentence, which is kept once.
    check.Add("tags in texts", [&check, &texts](const Report& report) {
        for (const std::string_view term : texts.Terms())
            for (const Language& language : texts.Languages()) {
                const std::string text = texts.TextIn(language, term);
                check.CheckNames(SpritesIn(text, {std::make_shared<std::string>(term)}), report);
                for (const std::string& tag : UnknownTagsIn(text))
                    report.Tell(std::string(term) + ": players would read \"" + tag + "\"");
            }
    });
    check.Add("tables", [paths](const Report& report) {
        for (const std::string& name : NamesIn(paths, ".", ".json")) {
            const std::string shown = name + ".json";
            // Constructed only to parse: a table that is no JSON raises here. Whether its fields
            // fit a type is the concern of AddRecordCheck.
            report.Try([&] { base::JsonReader(ReadWholeFile(paths.Content / shown, shown), shown); });
        }
    });
}

void AddRecordCheck(ContentCheck& check, const ContentPaths& paths, const base::ContentNotes& notes) {
    // `notes` is held by reference and read when the check runs, so it must live until then and
    // sees what the checks before this one have noted. Added earlier, it would miss their mentions
    // and call their files unread.
    check.Add("names in tables", [&check, &notes, paths](const ContentCheck::Report& report) {
        std::vector<ContentMention> mentions;
        for (const auto& [kind, name, file, line] : notes.Mentions)
            mentions.push_back({kind, std::string(name), {std::make_shared<std::string>(file), line}});
        check.CheckNames(mentions, report);
        for (const std::string& name : NamesIn(paths, ".", ".json")) {
            // Both sides must be written alike: relative to the content folder, with forward
            // slashes and the ending.
            if (std::ranges::find(notes.FilesRead, name + ".json") == notes.FilesRead.end())
                report.Tell(name + ".json: no check reads it as its type, so nobody knows whether it is whole");
        }
    });
}

}   // namespace platform
