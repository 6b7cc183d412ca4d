/*
 * Builds the menu rows that give the player currency, cards, energy, rating, experience and
 * dungeons, and that switch the language. Rows asked of DebugService by a property's name stand
 * beside action rows, whose lambdas read the shared debug.Values when the button is pressed, not
 * when the row is built. A number therefore has to be entered before its button is used. The
 * lambdas hold the services by reference, so the container has to outlive the rows.
 */
#include "engine/Host.h"
#include "engine/diagnostics/CrashReporter.h"
#include "engine/text/LocalizationService.h"
#include "meta/DebugService.h"
#include "meta/cards/Collection.h"
#include "meta/cards/ICardsService.h"
#include "meta/debug/Rows.h"
#include "meta/player/Currency.h"
#include "meta/player/Player.h"
#include "meta/worlds/UniverseService.h"
#include "platform/device/IDevice.h"

namespace meta {
namespace {

// Handed over with both kinds of currency change, so that the purse is told where the money came
// from.
constexpr std::string_view kSource = "DebugService";

std::vector<std::string> LanguagesOf(const platform::Localization& texts) {
    std::vector<std::string> ids;
    for (const auto& language : texts.Languages()) ids.push_back(language.Id);
    return ids;
}

// The choices for the row DungeonId. The ids are copied while the rows are built, so a dungeon
// that becomes visible afterwards is not in a list made earlier.
std::vector<std::string> DungeonsOnTheMap(const IUniverseService& universe) {
    std::vector<std::string> ids;
    for (const auto& dungeon : universe.VisiblyDungeons()) ids.push_back(dungeon->Def().Id);
    return ids;
}

/// The menu tells what an action fails with; a crash is what nobody catches.
Task<> Crash() {
    // The co_return below is never reached, but it makes this function a coroutine. Without it the
    // exception would leave the call itself, inside the button's lambda; with it the exception
    // goes to the promise of the task that Forget receives.
    throw std::runtime_error("test exception, please ignore");
    co_return;
}

}   // namespace

DebugRows EconomyRows(Container& services) {
    auto& debug = services.Get<DebugService>();
    auto& values = debug.Values;
    auto& purse = services.Get<ICurrencyService>();
    auto& cards = services.Get<IPlayerCardsService>();
    auto& universe = services.Get<UniverseService>();
    auto& language = services.Get<engine::ILocalizationService>();
    // A zero means that this currency is left alone: pay(500, 0) calls ChangeHard once and
    // ChangeSoft not at all. Only zero is skipped, so a negative amount is passed on as it is.
    const auto pay = [&purse](int hard, int soft) {
        if (hard != 0) purse.ChangeHard(hard, kSource);
        if (soft != 0) purse.ChangeSoft(soft, kSource);
    };
    // The rows take copies of pay and add, since both locals end with this function. What the two
    // refer to belongs to the services and stays.
    const auto add = [&values, &cards](CardType type) { cards.AddCard(type, values.CardCount, CardObtaining::Shop); };

    // The starting values are put in before the rows are made: the language in use now, and below
    // it the dungeon opened last.
    values.CurrentLanguage = language.CurrentLanguage();
    // LastOpenDungeon can give null; ProgressDungeonId then keeps the value it had.
    if (const auto* last = universe.LastOpenWorld().LastOpenDungeon()) values.ProgressDungeonId = last->Def().Id;

    using engine::DebugAction;
    return {
        {.Category = "General",
         .Title = "Crash",
         .Write = [](const std::string&) { Forget(Crash(), "the button Crash"); },
         .EndsGame = true},
        DebugAction("General", "Save Log",
                    [&services] {
                        // The crash reporter is optional here. TryGet gives null where none is
                        // registered, and the button then does nothing.
                        if (auto* reporter = services.TryGet<engine::CrashReporter>()) reporter->SaveClientCrashLog();
                    }),

        debug.GetPrivateProperty("Rating To Add", "Leaderboard", "RatingToAdd"),
        DebugAction("Leaderboard", "Add X Rating",
                    [&values, &user = services.Get<IUserService>()] { user.AddRating(values.RatingToAdd); }),

        debug.GetPrivateProperty("Experience Count", "Experience", "ExperienceCount"),
        DebugAction("Experience", "Add X Experience",
                    [&values, &level = services.Get<IExperienceLevelService>()] {
                        level.ExperienceUp(values.ExperienceCount);
                    }),

        debug.GetPrivateProperty("Energy Count", "Energy", "EnergyCount"),
        DebugAction("Energy", "Add X Energy",
                    [&values, &energy = services.Get<IEnergyService>()] { energy.AddEnergy(values.EnergyCount); }),
        debug.GetPrivateProperty("Unlimited Energy", "Energy", "UnlimitedEnergy"),

        debug.GetPrivateProperty("Fast Battle", "Dungeon", "FastBattle"),
        debug.GetPrivateProperty("Auto Battle", "Dungeon", "AutoBattle"),
        debug.GetPrivateProperty("Loop First Level", "Dungeon", "LoopFirstLevel"),

        debug.GetPrivateProperty("Language", "Localization", "CurrentLanguage",
                                 LanguagesOf(services.Get<platform::Localization>())),
        DebugAction("Localization", "Apply Language",
                    [&values, &language] { language.SetLanguage(values.CurrentLanguage); }),

        debug.GetPrivateProperty("Time Offset (Minutes)", "Offers", "TimeOffset"),

        debug.GetPrivateProperty("Count", "Currency", "CurrencyCount"),
        DebugAction("Currency", "Add X Hard", [&values, pay] { pay(values.CurrencyCount, 0); }),
        DebugAction("Currency", "Add X Soft", [&values, pay] { pay(0, values.CurrencyCount); }),
        DebugAction("Currency", "Add X Soft and Hard",
                    [&values, pay] { pay(values.CurrencyCount, values.CurrencyCount); }),
        DebugAction("Currency", "Add 999999 Soft and Hard", [pay] { pay(999'999, 999'999); }),

        debug.GetPrivateProperty("Type", "Get Card", "CardType"),
        debug.GetPrivateProperty("Count", "Get Card", "CardCount"),
        DebugAction(
            "Get Card", "Get", [&values, add] { add(values.CardType); }, 1),
        DebugAction(
            "Get Card", "Get All Card",
            [add, &all = services.Get<ICardsService>()] {
                // CardCount counts for each type, not for all together: with 3 types and a
                // CardCount of 5, AddCard is called three times with 5.
                for (const CardType type : all.CardTypes()) add(type);
            },
            1),

        DebugAction("World Progress", "Open All Dungeon", [&universe] { universe.OpenAllDungeon(); }),
        debug.GetPrivateProperty("DungeonId", "World Progress", "ProgressDungeonId", DungeonsOnTheMap(universe)),
        DebugAction("World Progress", "Pass Dungeon",
                    [&values, &universe] { universe.OpenDungeon(values.ProgressDungeonId); }),
    };
}

}   // namespace meta
