// What no careful player does. Whatever happens, the game lets him go on, and takes no points for nothing.
#include <SDL.h>

#include <cstdlib>

#include "Veteran.h"
#include "base/Json.h"
#include "meta/player/Currency.h"
#include "meta/save/MetaSaveStorage.h"
#include "platform/input/PointerInput.h"
#include "platform/localization/Localization.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/UserInterface.h"
#include "rules/CardType.h"
#include "rules/map/ITileMap.h"

using namespace battle;

namespace {

/// Counts what has been got for the points: steps and cards.
class Ledger {
public:
    // Place and hand are read through the player, so he must stay the first member. A fight must
    // be running already.
    explicit Ledger(Player& player) : _player(player), _place(Place()), _hand(Hand()) {}

    /// Call it in each frame.
    void Look() {
        const TilePosition place = Place();
        const auto cards = Hand();
        // Steps are added from frame to frame, not from start to end: one tile to the right and
        // back makes 2, although he stands where he began.
        _worth += std::abs(place.X - _place.X) + std::abs(place.Z - _place.Z);
        int changed = 0, cost = 0;
        // If the number of slots changes, only those present both before and after are compared.
        for (std::size_t i = 0; i < std::min(cards.size(), _hand.size()); ++i) {
            if (cards[i].Card == _hand[i].Card) continue;
            ++changed;
            // What was paid for is the card that has left the slot, so its cost counts and not
            // that of the new one.
            cost += _hand[i].Cost;
        }
        // One changed slot is a played card and costs what that card cost. Several at once are a
        // new hand, which is 2 whatever its size: four changed cards add 2, not the sum of four
        // costs. Two cards played between two looks would be mistaken for it, hence a look in each
        // frame.
        _worth += changed > 1 ? 2 : cost;   // a whole new hand
        _place = place;
        _hand = cards;
    }
    int Worth() const { return _worth; }

private:
    // The cost is copied because the card may be gone when it is needed. The pointer is only
    // compared, never followed.
    struct Held {
        const IAbilityCard* Card;
        int Cost;
    };
    TilePosition Place() const { return _player.Hero().Transform().ToTile(); }
    std::vector<Held> Hand() const {
        // A slot without a card is noted as null with cost 0, so a card that comes into it adds
        // nothing.
        std::vector<Held> cards;
        for (const auto& slot : _player.Hero().CardHandService().CardsInHand())
            cards.push_back({slot->AbilityCard(), slot->AbilityCard() ? slot->AbilityCard()->Cost() : 0});
        return cards;
    }

    Player& _player;
    TilePosition _place;
    std::vector<Held> _hand;
    int _worth = 0;
};

/// Fingers that do anything anywhere, more often where something is.
class Monkey {
public:
    Monkey(Player& player, std::uint32_t seed) : _player(player), _chance(seed) {}

    // Touches at random, lets everything come to rest, and then compares the points that are gone
    // with what the ledger saw for them. The ledger is good for one round of one fight; when
    // either changes it is thrown away, and during the touching a new one begins as soon as he can
    // act.
    void Play(float seconds) {
        // Held so that its address stays its own and it can still be asked whether it is ending.
        const base::Ref<BattleGameplay> fight(_player.Fight());
        std::optional<Ledger> ledger;
        int points = 0, round = 0;
        for (float time = 0; time < seconds && _player.Fight() == fight.Get(); time += Player::kFrameSeconds) {
            if (!ledger && _player.CanAct())
                ledger.emplace(_player), points = _player.Points(), round = _player.Round();
            // One frame in three on average, which makes about seven touches a second.
            if (_chance.Below(3) == 0) Touch();
            _player.Wait(Player::kFrameSeconds);
            // A new round brings the points back, so a difference across it would say nothing
            // about what was bought.
            if (_player.Fight() != fight.Get() || _player.Round() != round) ledger.reset();
            else if (ledger) ledger->Look();
        }
        // Lifting the fingers takes frames of its own, in which a walk or card may go on; the
        // ledger must see those too.
        LiftFingers([&] {
            if (_player.Fight() != fight.Get() || _player.Round() != round) ledger.reset();
            else if (ledger) ledger->Look();
        });
        // A walk or card begun by the last touch may still be under way. Comparing now would set
        // the whole price against half of the way.
        while (_player.Fight() == fight.Get() && !fight->IsEnding() && !_player.CanAct() && _player.Round() == round) {
            _player.Wait(Player::kFrameSeconds);
            if (ledger) ledger->Look();
            // The counter goes on from the length of the game asked for: after 8 seconds of
            // touching, about 112 are left for waiting.
            if ((seconds += Player::kFrameSeconds) > 120) break;   // who waits next says what is wrong
        }
        // Without a ledger for this very round, or while something still plays, there is nothing
        // fair to compare.
        if (!ledger || _player.Fight() != fight.Get() || !_player.CanAct() || _player.Round() != round) return;
        ledger->Look();
        EXPECT_EQ(points - _player.Points(), ledger->Worth());
    }
    // Takes both fingers off the glass and closes what they may have opened, so that he is left on
    // the map. The callback runs after every frame waited here.
    void LiftFingers(const std::function<void()>& look) {
        const auto wait = [&] {
            for (float time = 0; time < 0.5f; time += Player::kFrameSeconds)
                _player.Wait(Player::kFrameSeconds), look();
        };
        for (int finger = 0; finger < 2; ++finger) _player.Up({1, 1}, finger);
        wait();   // what has just opened takes no finger yet
        for (const char* answer : {"DialogScreen/B", "DialogScreen/A", "DescriptionScreen/Close",
                                   "ConfirmationScreen/No", "PauseScreen/Resume", "Yes"}) {
            // Each answer is looked for anew, because the one before may have closed its screen.
            if (_player.Sees(answer)) _player.Tap(_player.Where(answer));
        }
        wait();
    }

private:
    // Nobody keeps track of which finger is down, so a move or lift may come without a press and a
    // press may follow another. Of six chances two press, two move, one lifts and one flings a
    // card.
    void Touch() {
        const int finger = _chance.Below(2);
        const glm::vec2 pixel = Place();
        switch (_chance.Below(6)) {
            case 5: {   // a card flung onto the map within one frame
                static constexpr const char* kCards[] = {"Slot1", "Slot2", "Slot3", "Slot4"};
                const char* card = kCards[_chance.Below(4)];
                // Asking where a thing is that cannot be seen is an error, so it is checked first.
                if (!_player.Sees(card)) break;
                _player.Down(_player.Where(card), finger);
                _player.Move(pixel, finger);
                _player.Up(pixel, finger);
                break;
            }
            case 0:
            case 1:
                _player.Down(pixel, finger);
                // The other half of the presses stay down, for later moves and lifts to go on
                // with.
                if (_chance.Below(2) == 0) _player.Up(pixel, finger);   // a tap within one frame
                break;
            case 2:
            case 3:
                _player.Move(pixel, finger);
                break;
            default:
                _player.Up(pixel, finger);
        }
    }
    // Half of the time it tries one of the named things, and goes on when that is not visible.
    // After that come the map's tiles, three times in four, and otherwise any pixel of the window.
    glm::vec2 Place() {
        static constexpr const char* kThings[] = {"Slot1", "Slot2",  "Slot3",          "Slot4",          "Deck",
                                                  "Pause", "Resume", "DialogScreen/A", "DialogScreen/B", "Hand"};
        const char* thing = kThings[_chance.Below(std::size(kThings))];
        if (_chance.Below(2) == 0 && _player.Sees(thing)) return _player.Where(thing);
        // Kept rare, since each ended turn throws the ledger away and little would be left to
        // compare.
        if (_chance.Below(60) == 0 && _player.Sees("EndTurn")) return _player.Where("EndTurn");
        const auto& map = _player.Battle().Get<ITileMap>();
        if (_chance.Below(4) > 0)
            return _player.Where({.Z = _chance.Below(map.Length()), .X = _chance.Below(map.Width())});
        const glm::vec2 size(_player.Program().Window().Size());
        return {_chance.Unit() * size.x, _chance.Unit() * size.y};
    }

    Player& _player;
    base::Random _chance;
};

/// Taps whatever can be tapped, and sometimes something else.
class Child {
public:
    Child(Player& player, std::uint32_t seed) : _player(player), _chance(seed) {}

    // The time counts only the pauses of 0.2 seconds; turns played in between come on top. An
    // assertion in here ends this method but not the test, so the caller has to look for failures
    // itself.
    void Play(float seconds) {
        float idle = 0;   // seconds in which there was nothing to touch
        for (float time = 0; time < seconds; time += 0.2f) {
            const auto things = Touchables();
            // Anything to touch, or a turn of his own, sets it back to 0. Only an unbroken minute,
            // some 300 rounds of this loop, counts as a dead end.
            idle = things.empty() && !_player.CanAct() ? idle + 0.2f : 0;
            ASSERT_LT(idle, 60) << "Nothing can be touched any more, after " << Story();
            // Now and then he plays a sensible turn, so that fights get on. The things were found
            // before it, so the touch below may meet something else in the same place.
            if (_player.CanAct() && _chance.Below(4) == 0) _player.PlayTurn({});
            if (things.empty()) _player.Tap(Anywhere());
            else Touch(things[static_cast<std::size_t>(_chance.Below(static_cast<int>(things.size())))]);
            _player.Wait(0.2f);
        }
    }
    /// The last things that he has touched.
    std::string Story() const {
        std::string all;
        for (const auto& name : _story) all += name + "\n";
        return all;
    }

private:
    // Holds copies and no button, since the button may be gone before the finger comes.
    struct Thing {
        std::string Name;
        glm::vec2 Place;
    };
    void Touch(const Thing& thing) {
        // Noted before the touch, so that the story includes the one that breaks something. It
        // names the chosen thing even when the finger then goes elsewhere.
        _story.push_back(thing.Name);
        if (_story.size() > 12) _story.pop_front();
        // Of ten touches seven are plain taps; the others are a tap elsewhere, a drag from the
        // thing to anywhere and three taps in a row.
        switch (_chance.Below(10)) {
            case 0:
                return _player.Tap(Anywhere());
            case 1:
                return _player.Drag(thing.Place, Anywhere());
            case 2:
                for (int i = 0; i < 3; ++i) _player.Tap(thing.Place);
                return;
            default:
                _player.Tap(thing.Place);
        }
    }
    glm::vec2 Anywhere() {
        const glm::vec2 size(_player.Program().Window().Size());
        return {_chance.Unit() * size.x, _chance.Unit() * size.y};
    }
    /// The buttons that a finger would reach.
    std::vector<Thing> Touchables() const {
        auto& ui = _player.Program().Host().Ui();
        // Laid out first, so that the places read below fit what is on the screen now.
        ui.Arrange();
        const glm::vec2 size(_player.Program().Window().Size());
        std::vector<platform::Button*> buttons;
        ui.Root().CollectInChildren(buttons);
        std::vector<Thing> things;
        for (const auto* button : buttons) {
            const auto& object = button->Owner();
            if (!button->IsInteractable()) continue;
            const glm::vec2 place = ui.ToPixel(object.Place().PointToWorld({object.Rect()->Area().Middle(), 0}));
            if (place.x < 0 || place.y < 0 || place.x >= size.x || place.y >= size.y) continue;   // on another tab
            // The finger may meet a label or picture inside the button, so the search climbs from
            // there to its parents. If it passes the root without finding the button, something
            // else covers it.
            const platform::SceneObject* met = ui.HitTest(place).Object;
            while (met && met != &object) met = met->Parent();
            if (!met) continue;
            std::string name;
            // Here met is the button again; its path is put together from the end up to the root,
            // which is left out, as in "/DialogScreen/A".
            for (; met != &ui.Root(); met = met->Parent()) name = "/" + std::string(met->Name()) + name;
            things.push_back({std::move(name), place});
        }
        return things;
    }

    Player& _player;
    base::Random _chance;
    std::deque<std::string> _story;
};

/// Hours of it: TORTURE="1 500". One seed again: TORTURE="7 7".
std::pair<int, int> Seeds(int last = 2) {
    int first = 1;
    // Both numbers should be given, for what sscanf cannot read keeps its default.
    if (const char* asked = std::getenv("TORTURE")) std::sscanf(asked, "%d %d", &first, &last);
    return {first, last};
}

}   // namespace

TEST(Torture, random_fingers_never_end_the_game_for_the_player) {
    const auto [first, last] = Seeds();
    for (int seed = first; seed <= last; ++seed) {
        SCOPED_TRACE(seed);
        // The same seed makes the fight and the fingers, so one number is enough to repeat a
        // failure.
        Player player(static_cast<std::uint32_t>(seed), {180, 390});
        Monkey monkey(player, static_cast<std::uint32_t>(seed));
        for (int i = 0; i < 6; ++i) {
            monkey.Play(8);
            ASSERT_TRUE(player.WaitForTurn()) << "He waits for ever";
            // Taken only now, because the random touches may have ended turns or the whole fight.
            const base::Ref<BattleGameplay> fight(player.Fight());
            const int round = player.Round();
            player.EndTurn();
            // The picture has to come before the assertion, which leaves the test.
            if (player.Fight() == fight.Get() && player.Round() == round) player.Keep("stuck");
            ASSERT_TRUE(player.Fight() != fight.Get() || player.Round() == round + 1) << "The turn does not end";
        }
    }
}

TEST(Torture, a_child_with_the_phone_finds_no_dead_end) {
    const auto [first, last] = Seeds(1);
    for (int seed = first; seed <= last; ++seed) {
        SCOPED_TRACE(seed);
        // With full purses he can also get into the screens where something is bought.
        Veteran player(
            [](engine::Host&, meta::MetaState& state) {
                for (auto& purse : state.CurrencyState.Currencies) purse.Value = 20'000;
                state.EndlessRewardState.NumberOfWins = 2;
            },
            static_cast<std::uint32_t>(seed), {180, 390});
        player.GoOnTo("WorldScreen/Play");
        Child child(player, static_cast<std::uint32_t>(seed));
        child.Play(40);
        // However wildly he has bought, no purse may fall below zero.
        for (const auto type : {meta::CurrencyType::Soft, meta::CurrencyType::Hard})
            EXPECT_GE(player.Service<meta::ICurrencyService>().GetCurrency(type).Value(), 0);
        // Asked here, while the child still knows his story, and because an assertion in his play
        // does not stop this test.
        if (testing::Test::HasFailure() || !player.Complaints.empty()) {
            player.Keep("dead-end");
            ADD_FAILURE() << "after " << child.Story();
            return;
        }
    }
}

/// Most is lost between two writes, and whoever is killed again and again meets each such moment.
TEST(Torture, a_game_that_is_killed_keeps_what_was_his) {
    constexpr std::size_t kFramesBehind = 3;   // a change is on the disk with the next frame
    // Everything that is his as one string, so that two states can be compared at once and printed
    // when they differ.
    const auto owned = [](const Veteran& player) {
        const auto& state = player.Program().Host().Services->Get<meta::MetaSaveStorage>().Data();
        return base::WriteJson(state.CurrencyState) + base::WriteJson(state.DecksState) +
               base::WriteJson(state.HeroesState) + base::WriteJson(state.ExperienceState) +
               base::WriteJson(state.UniverseState);
    };
    const auto [first, last] = Seeds();
    // One player serves all seeds, so each kill meets what the earlier ones have left on the disk.
    Veteran player(
        [](engine::Host&, meta::MetaState& state) {
            for (auto& purse : state.CurrencyState.Currencies) purse.Value = 20'000;
        },
        static_cast<std::uint32_t>(first), {180, 390});
    base::Random chance(static_cast<std::uint32_t>(first));
    std::deque<std::string> seen;
    player.AfterFrame = [&] {
        // Only the last three frames are remembered, 0.15 seconds of play. With states A, B, C and
        // D in a row, A is dropped when D comes, and finding A after the restart would be a loss.
        seen.push_back(owned(player));
        if (seen.size() > kFramesBehind) seen.pop_front();
    };
    for (int seed = first; seed <= last; ++seed) {
        SCOPED_TRACE(seed);
        Child child(player, static_cast<std::uint32_t>(seed));
        child.Play(2 + chance.Unit() * 18);
        player.Kill();
        player.Open();
        const std::string kept = owned(player);
        // The state need not be the newest one, but it must be one that he really had: half of a
        // purchase matches none of them.
        if (std::ranges::find(seen, kept) == seen.end()) {
            ADD_FAILURE() << "after " << child.Story() << "he has\n" << kept << "\nand had\n" << seen.back();
            return;
        }
    }
}

TEST(Torture, whatever_happens_around_the_game_it_goes_on) {
    Player player(3, {180, 390});
    ASSERT_TRUE(player.WaitForTurn());
    auto& texts = player.Program().Host().Services->Get<platform::Localization>();
    // Changes window size, language and foreground all at once. The moment picks the size and the
    // language in turn: 0 gives 240 by 320, 2 the phone on its side.
    const auto around = [&](int moment) {
        static constexpr glm::ivec2 kPhones[] = {{240, 320}, {180, 390}, {320, 180}, {180, 320}};
        player.Turn(kPhones[moment % 4]);
        texts.SetLanguage(texts.Languages()[static_cast<std::size_t>(moment) % texts.Languages().size()].Id);
        SDL_Event event{.type = SDL_APP_WILLENTERBACKGROUND};
        player.Program().Host().Pointer().Take(event, player.Program().Window().Size());
    };
    // While a card is in the air, while it acts, while he walks and while the foes do.
    const auto slot = player.Hero().CardHandService().GetCardByIndex(0);
    const int points = player.Points();
    player.Down(player.Where(*slot));
    player.Move(player.Where({.Z = 3, .X = 3}));
    around(0);
    player.Wait(1);
    // The card was never let go by him, so it must neither be played nor paid, and he must be free
    // to act.
    ASSERT_TRUE(player.CanAct());
    EXPECT_EQ(player.Points(), points);
    const TilePosition goal = player.Hero().Transform().ToTile() + TilePosition::Right;
    player.Tap(player.Where(goal));
    around(1);
    ASSERT_TRUE(player.WaitForTurn());
    // A walk that has been decided is not called off by the disturbance; he still arrives.
    EXPECT_EQ(player.Hero().Transform().ToTile(), goal);
    player.Tap(player.Where("EndTurn"));
    // Ten moments over four seconds, so that each of the four sizes comes at least twice.
    for (int moment = 2; moment < 12; ++moment) around(moment), player.Wait(0.4f);
    ASSERT_TRUE(player.WaitForTurn());
    player.PlayTurn({});
    EXPECT_TRUE(player.CanAct());
    player.Wait(0.5f);
    player.Keep("after-all-sizes");
}

/// A call comes in while he drags: he has decided nothing yet.
TEST(Torture, what_the_phone_takes_from_the_finger_is_not_played) {
    Player player(5, {180, 390});
    ASSERT_TRUE(player.WaitForTurn());
    const TilePosition start = player.Hero().Transform().ToTile();
    const glm::vec2 beside = player.Where(start + TilePosition::Left);
    const int points = player.Points();
    // A copy, so the iterator into it stays good whatever happens to the hero's own hand.
    const auto hand = player.Hero().CardHandService().CardsInHand();
    const auto shield =
        std::ranges::find(hand, CardType::Shield, [](auto& slot) { return slot->AbilityCard()->Type(); });
    ASSERT_NE(shield, hand.end());
    // Three ways to begin: on the hero, on a card and on a tile. The points are worked out once,
    // which holds because he must not move in any of them.
    for (const glm::vec2 from : {player.Where(start), player.Where(**shield), beside}) {
        player.Down(from);
        if (from == beside) player.Wait(1);   // long enough to see the way
        // One pixel aside, so that it is a movement even when the finger began at this very place.
        player.Move(beside + glm::vec2(1, 0));
        player.Wait(0.2f);
        // This takes the place of lifting the finger, which would have played the move.
        SDL_Event call{.type = SDL_APP_WILLENTERBACKGROUND};
        player.Program().Host().Pointer().Take(call, player.Program().Window().Size());
        ASSERT_TRUE(player.WaitForTurn());
        EXPECT_EQ(player.Hero().Transform().ToTile(), start);
        EXPECT_EQ(player.Points(), points);
    }
}

TEST(Torture, the_graphics_card_holds_no_more_after_another_fight_in_twenty_sizes) {
    Player player(5, {180, 390});
    // One fight seen in changing sizes, then played for a turn and left. The even steps go from
    // 200 to 218 pixels in width and the odd ones return to 180, so each step is a real change.
    const auto lookAtAFight = [&] {
        ASSERT_TRUE(player.WaitForTurn());
        for (int i = 0; i < 20; ++i)
            player.Turn(i % 2 ? glm::ivec2(180, 390) : glm::ivec2(200 + i, 400)), player.Wait(0.5f);
        player.PlayTurn({});
        player.Fight()->Exit();
        player.Wait(1);
    };
    // The first round only fills what is made once and kept.
    lookAtAFight();
    // Some things are first drawn in a later fight, and stay. What is left behind would grow with each.
    auto before = platform::GlNamesAlive();
    bool isSteady = false;
    // Two fights in a row with the same count are enough. Up to four are tried, as something may
    // be drawn for the first time late; a leak in each fight would never give two equal counts.
    for (int fight = 0; fight < 4 && !isSteady; ++fight) {
        lookAtAFight();
        const auto after = platform::GlNamesAlive();
        isSteady = after == before;
        before = after;
    }
    EXPECT_TRUE(isSteady);
}

TEST(Torture, the_program_can_be_left_and_opened_again_at_any_moment) {
    Player player(4, {180, 390});
    // Each moment is counted from the latest opening: the first is a single frame, the last is
    // well into the program.
    for (const float moment : {0.05f, 0.6f, 2.7f}) {
        player.Wait(moment);
        // If he can act by then, the program is closed with a card still in the air.
        if (player.CanAct()) {
            player.Down(player.Where("Slot1"));
            player.Move(player.Where({.Z = 4, .X = 3}));
            player.Wait(0.1f);
        }
        player.Close();
        player.Open();
    }
    ASSERT_TRUE(player.WaitForTurn());
}
