/*
 * Reads the looks of heroes, enemies and obstacles from JSON files at construction and picks the
 * line that fits a unit. Lines for enemies and obstacles may belong to a dungeon; those with an
 * empty Dungeon serve as the fallback, and chance draws among the lines that fit equally well.
 * What is handed out are references into these lists, not copies. AddUnitCheck runs the same
 * lookups over the enum values, so that gaps in the content are reported by the check and not met
 * in a fight.
 */
#include "looks/UnitLooks.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "base/Container.h"
#include "base/Json.h"
#include "engine/game/EnumUtils.h"
#include "looks/StatusRow.h"
#include "platform/assets/Records.h"
#include "platform/content/ContentCheck.h"
#include "platform/figures/FigureReader.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/records/StatusDef.h"

namespace battle {

namespace {

template <class Line>
std::vector<Line> ReadLines(const platform::ContentPaths& paths, const char* name) {
    return platform::ReadRecords<std::vector<Line>>(paths.Content / "config" / name);
}

// The result points into `lines`, which must outlive it and must not grow meanwhile. The dungeon
// is compared exactly, so an empty one finds just the lines without a dungeon.
template <class Line, class Fits>
std::vector<const Line*> Choose(const std::vector<Line>& lines, std::string_view dungeon, Fits fits) {
    std::vector<const Line*> chosen;
    for (const Line& line : lines) {
        if (line.Dungeon == dungeon && fits(line)) chosen.push_back(&line);
    }
    return chosen;
}

// There must be at least one line to draw from; callers test for that first.
template <class Line>
const Line& Draw(const std::vector<const Line*>& lines, Random& chance) {
    return *lines[static_cast<std::size_t>(chance.Below(static_cast<int>(lines.size())))];
}

}   // namespace

UnitLooks::UnitLooks(platform::ContentPaths paths)
    : _heroes(ReadLines<HeroSkinView>(paths, "HeroViews.json")),
      _enemies(ReadLines<EnemyLook>(paths, "EnemyViews.json")),
      _obstacles(ReadLines<ObstacleLook>(paths, "ObstacleViews.json")) {}

// A skin id decides alone, and the hero's id is then not looked at. Without a skin the hero's
// first line is taken, so the order in the file matters.
const HeroSkinView& UnitLooks::Hero(const HeroLook& look) const {
    const auto found = std::ranges::find_if(_heroes, [&](const HeroSkinView& line) {
        return look.SkinId.empty() ? line.HeroId == look.HeroId : line.SkinId == look.SkinId;
    });
    if (found != _heroes.end()) return *found;
    throw std::out_of_range(
        fmt::format("config/HeroViews.json has no line for the hero \"{}\" in \"{}\".", look.HeroId, look.SkinId));
}

// The place weighs more than the mode. For an elite the order is: the dungeon's elite lines, its
// default ones, the elite lines without a dungeon, the default ones without. A dungeon's default
// line thus beats a general elite line. Chance draws within the first group that has any.
const EnemyLook& UnitLooks::Enemy(EnemyType type, EnemyMode mode, std::string_view dungeon, Random& chance) const {
    for (const std::string_view place : {dungeon, std::string_view()}) {
        for (const EnemyMode wanted : {mode, EnemyMode::Default}) {
            const auto lines = Choose(
                _enemies, place, [&](const EnemyLook& line) { return line.Type == type && line.EnemyMode == wanted; });
            if (!lines.empty()) return Draw(lines, chance);
        }
    }
    throw std::out_of_range(fmt::format("config/EnemyViews.json has no line for {}.", EnumText(type)));
}

// Looks at the type alone, so a type whose lines all belong to dungeons passes here, though Enemy
// throws for it when no dungeon is given.
bool UnitLooks::HasPresenter(EnemyType type) const noexcept {
    return std::ranges::find(_enemies, type, &EnemyLook::Type) != _enemies.end();
}

const ObstacleLook& UnitLooks::Obstacle(ObstacleType type, std::string_view dungeon, std::uint64_t frame,
                                        Random& chance) {
    // Uses are counted per frame number: obstacles that are to share the limits must be asked for
    // with the same one, and another number starts the count anew.
    if (std::exchange(_countedFrame, frame) != frame) _usingCounter.clear();
    const auto fits = [&](const ObstacleLook& line) { return line.Type == type; };
    auto lines = Choose(_obstacles, dungeon, fits);
    // The general lines step in only if the dungeon has none for this type, not when its own are
    // used up.
    if (lines.empty()) lines = Choose(_obstacles, {}, fits);
    if (lines.empty()) throw std::out_of_range(fmt::format("Not found view for {} obstacle", EnumText(type)));
    // A line not yet used gets a count of 0 here. With a UsingLimit of 2 it passes at 0 and 1 and
    // drops out at the third request. The key is the line's address, so the list must not be moved
    // or resized.
    std::erase_if(lines, [&](const ObstacleLook* line) { return _usingCounter[line] >= line->UsingLimit; });
    if (lines.empty()) {
        throw std::out_of_range(fmt::format(
            "A room has more {} obstacles than config/ObstacleViews.json allows; add a line without UsingLimit.",
            EnumText(type)));
    }
    const ObstacleLook& line = Draw(lines, chance);
    ++_usingCounter[&line];
    return line;
}

// Both checks fetch their services when they run, not here, and hold the container by reference,
// so it must outlive them.
void AddUnitCheck(platform::ContentCheck& check, Container& services) {
    check.Add("looks of statuses", [&services](const platform::ContentCheck::Report& report) {
        // Goes from looks to statuses and not the other way: a status without a look is no error,
        // as the row just leaves it out.
        for (const StatusLook& look : services.Get<StatusLooks>().All()) {
            if (!StatusUtils::HasRecord(look.Status))
                report.Tell("config/StatusLooks.json: there is no status " + look.Status);
        }
    });
    check.Add("looks of units", [&services](const platform::ContentCheck::Report& report) {
        auto& looks = services.Get<UnitLooks>();
        const auto& paths = services.Get<platform::ContentPaths>();
        const auto checkClips = [&](const std::string& figure, const std::string& whose) {
            // The clips are named by the figure's name up to its first space: "Wolf Grey" needs
            // clips/Wolf.clips. Without a space the whole name counts.
            const std::string clips = "clips/" + figure.substr(0, figure.find(' ')) + ".clips";
            if (!std::filesystem::exists(paths.Content / clips))
                report.Tell(clips + ": this file is missing, and " + whose + " could not move");
        };
        for (const HeroSkinView& hero : looks.Heroes()) checkClips(hero.Figure, hero.SkinId);
        Random chance(1);
        for (const EnemyType type : engine::EnumUtils::GetValues<EnemyType>()) {
            if (!looks.HasPresenter(type)) {
                report.Tell("config/EnemyViews.json has no line for " + EnumText(type));
                continue;
            }
            report.Try([&] { checkClips(looks.Enemy(type, EnemyMode::Default, {}, chance).Figure, EnumText(type)); });
            report.Try([&] {   // a hard room makes an elite of anybody
                // If there is no elite line, Enemy gives a default one, so the elite figure is
                // taken from whichever line came back and read on trial.
                const EnemyLook& look = looks.Enemy(type, EnemyMode::Elite, {}, chance);
                platform::FigureReader(paths).Read(look.FigureOf(EnemyMode::Elite));
            });
        }
        for (const ObstacleType type : engine::EnumUtils::GetValues<ObstacleType>())
            report.Try([&] { looks.Obstacle(type, {}, 0, chance); });

        // A blow whose moment is misspelt would land when its clip is over.
        for (const auto& entry : std::filesystem::directory_iterator(paths.Content / "clips")) {
            const std::string name = entry.path().stem().string();
            // Clips are read if their name ends in "Body" or belongs to a figure file; others are
            // passed over.
            if (!entry.is_regular_file() || (!name.ends_with("Body") && platform::FigureFile(paths, name).empty()))
                continue;
            platform::TextLines line(entry.path(), "clips/" + name + ".clips");
            while (line.NextLine()) {
                if (!line.TakeIf("moment")) continue;
                report.Try([&] {
                    // The number stands before the word and has to be taken first, though its
                    // value is not used here.
                    line.Number();
                    AnimationEventType moment{};
                    const std::string word(line.Word("a moment"));
                    if (!TryParseEnum(word, moment)) line.Fail("nobody waits for the moment \"" + word + "\"");
                });
            }
        }
    });
}

}   // namespace battle
