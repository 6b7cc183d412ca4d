/*
 * Plays through dungeons, hero purchases, tutorials and sessions by way of the game's services,
 * and checks what they remember. Each test builds a SavedGame on a TestContent and asks it for the
 * services it needs. Games built one after another on the same content continue from each other,
 * which is how the tests close and restart the game. The content therefore has to be declared
 * first and outlive its games, and a game must end before the next one is to see its progress.
 */
#include "SavedGame.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/cards/Collection.h"
#include "meta/heroes/HeroService.h"
#include "meta/heroes/HeroTables.h"
#include "meta/player/Player.h"
#include "meta/run/Run.h"
#include "meta/worlds/UniverseService.h"
#include "rules/CardType.h"

using namespace meta;

namespace {

// Accepts every payment and writes down its id, so Sold shows which purchases got as far as paying
// and which were refused earlier.
struct Shopkeeper final : public virtual IPaymentService {
    bool CanPay(CostType, int) const override { return true; }
    Task<Payment> TryPay(Cost cost, bool) override {
        Sold.push_back(cost.Id);
        // The task is already finished, so the tests can call GetResult without running any
        // frames.
        return Task<Payment>::FromResult(Payment{.Paid = true});
    }
    std::string GetCost(const Cost&) const override { return {}; }
    std::vector<std::string> Sold;
};

}   // namespace

TEST(Campaign, the_last_dungeon_of_a_world_opens_the_next_world_for_good) {
    const TestContent content;
    std::string valley;
    // Each id is followed by a space, so the lists can be joined and compared as plain text.
    const auto open = [](IUniverseService& universe) {
        std::string ids;
        for (const auto& dungeon : universe.Dungeons()) ids += dungeon->Open() ? dungeon->Def().Id + " " : "";
        return ids;
    };
    {
        // This game ends with its block, so what the second one shows has come from the save and
        // not from memory.
        SavedGame game(content);
        auto& universe = game.Get<IUniverseService>();
        EXPECT_EQ(open(universe), "Dungeon0.1 ");
        IDungeonModel& last = *universe.GetDungeon("Dungeon0.1")->World().Dungeons().back();
        // The last dungeon is opened directly, without passing those before it.
        game.Get<UniverseService>().OpenDungeon(last.Def().Id);
        // The ids are copied into text because the dungeons belong to this game and are gone when
        // the block ends.
        for (const auto& dungeon : last.World().Dungeons()) valley += dungeon->Def().Id + " ";
        // Opening the dungeon may have logged events as well. Only those of the pass itself are to
        // be compared.
        game.Analytics.Events.clear();
        universe.MarkDungeonPass(last);
        EXPECT_EQ(game.Analytics.Events,
                  (std::vector<scripted::LoggedEvent>{{"player_unlock_location_world_2", {}},
                                                      {"player_unlock_location_dungeon_11", {}}}));
    }
    SavedGame again(content);
    auto& universe = again.Get<IUniverseService>();
    // One pass is enough: after the restart the whole first world is open, and of the next world
    // just its first dungeon.
    EXPECT_EQ(open(universe), valley + "Dungeon1.1 ");
    EXPECT_EQ(universe.LastOpenWorld().Def().Id, "World2");
    EXPECT_TRUE(valley.ends_with(universe.LastPassedDungeon()->Def().Id + " "));
}

TEST(Campaign, remembers_the_longest_way_into_a_dungeon_and_the_quickest_victory) {
    const TestContent content;
    // Each call is a run in a game of its own on the shared content, so the records add up from
    // call to call. The run has to be entered before rooms and turns can count, and left before
    // the records are read.
    const auto play = [&](int rooms, int turns, bool isWon) {
        SavedGame game(content);
        auto& progress = game.Get<IDungeonProgressService>();
        IDungeonModel& dungeon = *game.Get<IUniverseService>().GetDungeon("Dungeon0.2");
        progress.DungeonEntry(Ref(&dungeon));
        for (int i = 0; i < rooms; ++i)
            progress.ApplyLevelResult(*progress.FirstLevel(), {.Win = true, .CurrentHp = 9});
        for (int i = 0; i < turns; ++i) progress.OnTurnEnd();
        progress.DungeonLeave(*progress.CurrentDungeon(), isWon);
        return std::pair(dungeon.MaxLevelsCompleted(), dungeon.MinTurnsMade().value_or(0));
    };
    // A lost run counts for the rooms but not for the turns. No victory has set MinTurnsMade yet,
    // so it reads as 0.
    EXPECT_EQ(play(3, 5, false), std::pair(3, 0));
    // Two rooms do not lower the record of 3, and the first victory sets the turns to 9.
    EXPECT_EQ(play(2, 9, true), std::pair(3, 9));
    // Both records improve, from 3 rooms to 4 and from 9 turns to 7. The run after this one needs
    // 8 turns and changes nothing.
    EXPECT_EQ(play(4, 7, true), std::pair(4, 7));
    EXPECT_EQ(play(4, 8, true), std::pair(4, 7));
}

TEST(Heroes, nobody_pays_for_the_skin_of_a_hero_whom_he_does_not_have) {
    const TestContent content;
    SavedGame game(content);
    Shopkeeper shop;
    // The shop goes in before the hero service is first asked for, so that its purchases come
    // here.
    game.Services->Borrow<Shopkeeper, IPaymentService>(shop);
    auto& heroes = game.Get<IHeroService>();
    const Ref skin(&heroes.GetSkin("AngelMoth"));

    EXPECT_FALSE(heroes.TryPurchase(skin).GetResult().Paid);
    // Restoring an earlier purchase is held to the same rule: without the hero there is no skin.
    EXPECT_FALSE(game.Get<HeroService>().RestoreInApp("AngelMoth"));
    EXPECT_TRUE(heroes.TryPurchase(Ref(&heroes.GetHero("Angel"))).GetResult().Paid);
    EXPECT_EQ(heroes.TryPurchase(skin).GetResult().Reward->Id(), "AngelMoth");
    EXPECT_FALSE(heroes.TryPurchase(skin).GetResult().Paid);   // tapped twice
    // Five attempts leave two sales, so the refused ones never reached TryPay.
    EXPECT_EQ(shop.Sold, (std::vector<std::string>{"Angel", "AngelMoth"}));
    EXPECT_FALSE(skin->Chosen());
    // Choosing a skin dresses its own hero but does not choose that hero: the Knight stays the
    // current one.
    heroes.ChooseSkin(*skin);
    EXPECT_TRUE(skin->Chosen());
    EXPECT_EQ(&skin->Hero().CurrentSkin(), skin.Get());
    EXPECT_EQ(heroes.CurrentHeroId(), "Knight");
    EXPECT_FALSE(skin->Hero().Chosen());
}

TEST(Heroes, bring_their_own_skills_into_each_fight) {
    const TestContent content;
    SavedGame game(content);
    auto& heroes = game.Get<IHeroService>();
    for (const HeroDef& def : game.Get<engine::IJsonSettingLoader>().GetData<HeroDef>()) {
        heroes.ChooseHero(heroes.GetHero(def.Id));
        std::vector<StatusType> types;
        std::vector<Ref<IStatus>> statuses;
        for (const auto& skill : heroes.CurrentHero().Skills()) {
            types.push_back(skill->Type);
            statuses.push_back(skill->Status);
        }
        // The order counts too: the skills must come as the hero's row lists them, and the
        // statuses in the order of the skills.
        EXPECT_EQ(types, def.Skills) << def.Id;
        EXPECT_EQ(heroes.HeroStatuses(), statuses) << def.Id;
    }
}

TEST(Lessons, the_first_fight_ends_with_a_whole_deck_and_only_once) {
    const TestContent content;
    SavedGame game(content);
    auto& deck = game.Get<IDeckMetaService>();
    auto& tutorials = game.Get<ITutorialService>();
    tutorials.Set(TutorialFlag::BattleTutorialPassed);
    EXPECT_EQ(deck.CurrentDeck().Cards, game.Get<IConstantBalanceService>().Values().DefaultDeck);
    // The deck is emptied so that a second gift would show. Setting the flag again must leave it
    // empty.
    deck.SetCurrentDeckCards({});
    tutorials.Set(TutorialFlag::BattleTutorialPassed);
    EXPECT_TRUE(deck.CurrentDeck().Cards.empty());

    // Skipping works once. It also marks the deck tutorial as passed and the tutorial dungeon as
    // done, so nothing is left for a second call.
    EXPECT_TRUE(tutorials.TrySkipTutorial());   // in the first dungeon
    EXPECT_FALSE(tutorials.TrySkipTutorial());
    EXPECT_TRUE(tutorials.IsSet(TutorialFlag::DeckTutorialPassed));
    EXPECT_TRUE(game.Get<IUniverseService>().IsDungeonPassed("TutorialDungeon0"));
}

TEST(Lessons, the_one_about_the_deck_replaces_only_a_deck_that_it_cannot_be_had_with) {
    using enum battle::CardType;
    const TestContent content;
    SavedGame game(content);
    auto& decks = game.Get<IDeckMetaService>();
    auto& lessons = game.Get<ITutorialService>();
    lessons.Set(TutorialFlag::BattleTutorialPassed);
    // A copy, because the decks are changed below and this one is what they are compared with.
    const auto plain = decks.CurrentDeck();
    // The cases work on a second deck, so the loop can show that the first is never touched.
    decks.TryChangeDeck(decks.AddDeck());
    // Fills up with StrongAttack: BasicAttack and Healing with a count of 10 become those two and
    // eight StrongAttack.
    const auto deckOf = [](std::vector<battle::CardType> cards, std::size_t count) {
        cards.resize(count, StrongAttack);
        return cards;
    };
    // A full deck with BasicAttack and one Healing stays. Nine cards, or ten without either of the
    // two, give way to the plain deck. Where Healing stands without BasicAttack, or twice, the
    // first Healing turns into BasicAttack and the other cards stay.
    const struct {
        std::vector<battle::CardType> Before, After;
    } cases[] = {{deckOf({BasicAttack, Healing}, 10), deckOf({BasicAttack, Healing}, 10)},
                 {deckOf({BasicAttack}, 9), plain.Cards},
                 {deckOf({}, 10), plain.Cards},
                 // The lesson had changed it when the game was closed.
                 {deckOf({Healing}, 10), deckOf({BasicAttack}, 10)},
                 {deckOf({BasicAttack, Healing, Healing}, 10), deckOf({BasicAttack, BasicAttack, Healing}, 10)}};
    for (const auto& [before, after] : cases) {
        decks.SetCurrentDeckCards(before);
        lessons.StartDeckTutorial();
        EXPECT_EQ(decks.CurrentDeck().Cards, after);
        EXPECT_EQ(decks.DeckModels().front().Cards, plain.Cards);
    }
    // StartDeckTutorial would replace this deck, as the third case shows, but skipping leaves it
    // alone.
    decks.SetCurrentDeckCards(deckOf({}, 10));
    EXPECT_TRUE(lessons.TrySkipTutorial());
    EXPECT_EQ(decks.CurrentDeck().Cards, deckOf({}, 10));   // no lesson follows
}

TEST(Sessions, a_day_is_one_of_the_calendar_and_a_long_session_lasts_ten_minutes) {
    const TestContent content;
    // One minute before midnight, so that two minutes later it is already another day of the
    // calendar.
    const auto evening = DateTime::From(2026, 5, 1, 23, 59);
    {
        SavedGame game(content);
        game.Time.Set(evening);
        // Asking for the service creates it, and the session must have begun before the frames
        // run.
        game.Get<ISessionService>();
        // The bound is a time on the frame clock, not a duration. The second call goes on from 599
        // to 601 seconds and so crosses the ten minutes.
        const auto play = [&](double until) {
            while (game.Frames.Time() < until) game.Frames.RunFrame(0.3f);
        };
        play(599);
        EXPECT_FALSE(game.Get<ISessionService>().LastLongSessionStart().Value());
        play(601);
        // What is kept is the start of the session, not the moment when it became a long one.
        EXPECT_EQ(game.Get<ISessionService>().LastLongSessionStart().Value(), evening);
    }
    SavedGame next(content);
    // Only two minutes have passed, but the date has changed, so the earlier session belongs to a
    // previous day.
    next.Time.Set(evening + TimeSpan::FromMinutes(2));
    EXPECT_EQ(next.Get<ISessionService>().PreviousDaysLastSessionStart(), evening);
    EXPECT_EQ(next.Get<ISessionService>().LastLongSessionStart().Value(), evening);
}
