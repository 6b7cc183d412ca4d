/*
 * Feeds touches into a running battle and checks what comes of them: the hero's place and points,
 * the cards, the marks and the sounds. Touches sets up the battle. A test calls the input's
 * handlers as fingers would, lets time pass with Wait and then reads the state, so handlers called
 * without a Wait between them fall into the same frame. Heard also empties its list, so each call
 * gives the sounds since the last one. Later tests let chance do the touching, or switch the auto
 * battle on and off while it plays.
 */
#include "Touches.h"
#include "rules/CardType.h"
#include "rules/input/AutoBattle.h"
#include "rules/input/PlayerInputController.h"
#include "rules/records/Stun.h"
#include "rules/view/IPlayerMarkersPresenter.h"

using namespace battle;
using testing::ElementsAre;

namespace {

// At takes X and then Z, and Z counts up from the last string. The hero starts at X = 1, Z = 0,
// with the nearer foe two tiles above him.
const std::vector<std::string_view> kRoom = {"....w", ".....", ".w...", ".....", ".H..."};
const std::vector kHand(6, CardType::BasicAttack);

}   // namespace

TEST(Gestures, a_tap_walks_there_also_when_the_finger_trembles) {
    Touches touches(kRoom, kHand);
    const int points = touches.Points();
    // A drag that stays on the tile of the press is only trembling, so the three calls together
    // are still a tap.
    touches.Input().OnTilePointerDown(touches.At(3, 0));
    touches.Input().OnTileDrag(touches.At(3, 0));
    touches.Input().OnTilePointerUp(touches.At(3, 0));
    touches.Wait(1);
    EXPECT_EQ(touches.Place(), (TilePosition{.Z = 0, .X = 3}));
    // From X = 1 to X = 3 are two tiles, at one point each.
    EXPECT_EQ(touches.Points(), points - 2);
    EXPECT_THAT(touches.Heard(), ElementsAre("CanMove", "CanMove", "MoveClick", "ClickMoveEnd", "MoveEnd"));

    // A finger that wipes across the map means nothing.
    touches.Input().OnTilePointerDown(touches.At(3, 1));
    // Pressed on one tile and lifted on another before the hold was long enough: neither a tap nor
    // a way, so nothing is paid.
    touches.Input().OnTileDrag(touches.At(2, 1));
    touches.Input().OnTilePointerUp(touches.At(2, 1));
    touches.Wait(1);
    EXPECT_EQ(touches.Points(), points - 2);

    // A tap on a foe shows his description and does not move the hero.
    touches.Tap(1, 2);
    EXPECT_EQ(touches.Stage->Screen->Descriptions, 1);
    touches.Tap(2, 0);
    touches.Wait(1);
    // One more step, back to X = 2. The wipe and the description before it have not blocked the
    // input.
    EXPECT_EQ(touches.Points(), points - 3);
}

TEST(Gestures, a_held_finger_shows_the_way_and_the_hero_walks_where_it_is_lifted) {
    Touches touches(kRoom, kHand);
    // A reference, so that each check below sees the present value. It is empty while no hold is
    // being shown.
    const auto& finish = touches.Stage->Scene->Finish;
    touches.Input().OnTilePointerDown(touches.At(2, 0));
    touches.Wait(0.1f);
    EXPECT_FALSE(finish);
    touches.Wait(0.4f);
    ASSERT_TRUE(finish);
    // Half a second has passed and the hold is complete at 0.6. The next wait brings it to 0.7, so
    // the sign is gone and the way with its cost is there.
    EXPECT_NEAR(*finish, 0.6f, 0.01f);
    EXPECT_EQ(touches.Stage->Screen->PossibleAp, 0);
    touches.Wait(0.2f);
    EXPECT_FALSE(finish);
    EXPECT_EQ(touches.Stage->Screen->PossibleAp, 1);
    touches.Input().OnTileDrag(touches.At(3, 0));
    EXPECT_EQ(touches.Stage->Screen->PossibleAp, 2);
    // An empty touch is a finger off the map: the way and its cost vanish, but the gesture goes
    // on.
    touches.Input().OnTileDrag({});
    EXPECT_EQ(touches.Stage->Screen->PossibleAp, 0);
    touches.Input().OnTilePointerUp(touches.At(3, 0));
    touches.Wait(1);
    // The tile where the finger is lifted decides, although the last drag was off the map.
    EXPECT_EQ(touches.Place(), (TilePosition{.Z = 0, .X = 3}));

    // From a foe no way begins.
    touches.Input().OnTilePointerDown(touches.At(1, 2));
    // Longer than the 0.6 seconds of a hold, so it is the foe under the finger that prevents the
    // way, not the time.
    touches.Wait(0.8f);
    touches.Input().OnTileDrag(touches.At(2, 0));
    EXPECT_EQ(touches.Stage->Screen->PossibleAp, 0);
    touches.Input().OnTilePointerUp(touches.At(2, 0));
    touches.Wait(1);
    EXPECT_EQ(touches.Place(), (TilePosition{.Z = 0, .X = 3}));
}

TEST(Gestures, a_flick_within_one_frame_drags_the_hero) {
    Touches touches(kRoom, kHand);
    // Begin, move and end come without a frame between them, so the drag must not need one to get
    // started.
    touches.Input().OnHeroDragBegin(touches.At(1, 0));
    touches.Input().OnHeroDrag(touches.At(2, 0));
    touches.Input().OnHeroDragEnd(touches.At(2, 0));
    touches.Wait(1);
    EXPECT_EQ(touches.Place(), (TilePosition{.Z = 0, .X = 2}));
    EXPECT_THAT(touches.Heard(), ElementsAre("MoveDrag", "CanMove", "MoveDragEnd yes", "MoveEnd"));

    touches.Input().OnHeroDragBegin(touches.At(2, 0));
    // Dropped outside the map, the drag ends with a no, and the input must be free at once, before
    // any frame runs.
    touches.Input().OnHeroDragEnd({});
    EXPECT_THAT(touches.Heard(), ElementsAre("MoveDrag", "MoveDragEnd no"));
    EXPECT_TRUE(touches.Input().InputWork());
}

TEST(Gestures, what_a_card_shows_and_sounds_like_outlasts_it) {
    Touches touches(kRoom, kHand);
    // Walks up to the foe at Z = 2, so that the card can reach him.
    touches.Tap(1, 1);
    touches.Wait(1);
    touches.Input().BeginCardDragAsync(touches.Slot(0));
    touches.Input().OnCardDragEnd({1, 2});
    touches.Wait(2);
    // A token that cannot be cancelled would pass the last check without proving anything.
    ASSERT_TRUE(touches.Stage->Scene->LastSound.CanBeCancelled());
    // A new gesture ends what belonged to the old one. The sound of the played card must not be
    // among it.
    touches.Tap(0, 1);   // the next gesture
    EXPECT_FALSE(touches.Stage->Scene->LastSound.IsCancelled());
}

TEST(Gestures, a_dragged_card_is_paid_and_replaced_once_whatever_is_tapped_meanwhile) {
    Touches touches(kRoom, kHand);
    touches.Tap(1, 1);
    touches.Wait(1);
    // Throws away the sounds of the walk, so that the lists below begin with the card.
    touches.Heard();
    const int points = touches.Points();
    const auto slot = touches.Slot(0), other = touches.Slot(1);
    // All cards are of one type, so the card itself is remembered to tell whether the slot got a
    // new one.
    const IAbilityCard* const otherCard = other->AbilityCard();

    // Back to the hand
    touches.Input().BeginCardDragAsync(slot);
    touches.Input().OnCardDrag({4, 4});
    // The position -1, -1 lies off the map, which puts the card back: no use, no cost, and both
    // endings say no.
    touches.Input().OnCardDragEnd({-1, -1});
    EXPECT_THAT(touches.Heard(), ElementsAre("CardDrag", "CardUseStart", "CardDragEnd no", "CardUseEnd no"));

    touches.Input().BeginCardDragAsync(slot);
    touches.Input().OnCardDrag({1, 2});
    EXPECT_EQ(touches.Stage->Screen->PossibleAp, 1);
    touches.Input().OnCardDragEnd({1, 2});
    touches.Wait(0.1f);   // it flies
    // Another card, the foe and a free tile are touched while the first card is on its way. Each
    // of these could spend points or move the hero if it were let through.
    touches.Input().OnCardClick(other);
    touches.Tap(1, 2);
    touches.Tap(3, 1);
    touches.Wait(2);
    EXPECT_EQ(touches.Points(), points - 1);
    EXPECT_EQ(other->AbilityCard(), otherCard);
    EXPECT_EQ(touches.Place(), (TilePosition{.Z = 1, .X = 1}));
    // The list has the sounds of one card only, so the touches in between were not even answered
    // with a sound.
    EXPECT_THAT(touches.Heard(),
                ElementsAre("CardDrag", "CardUseStart", "CanUseCard", "CardDragEnd yes", "CardUseEnd yes"));
    EXPECT_TRUE(touches.Input().InputWork());
}

TEST(Gestures, a_played_card_counts_and_gives_way_to_another_whoever_plays_it) {
    struct Counter final : public virtual IBattleProgressReceiver {
        void OnUseAbility(CardType) override { ++Cards; }
        int Cards = 0;
    };
    // The same card is played by tap, by drag and by the auto battle. All three must report it to
    // the receivers and refill the slot.
    const std::function<void(Touches&)> ways[] = {
        [](Touches& touches) {
            touches.Input().OnCardClick(touches.Slot(0));
            touches.Tap(0, 1);
        },
        [](Touches& touches) {
            touches.Input().BeginCardDragAsync(touches.Slot(0));
            touches.Input().OnCardDragEnd({0, 1});
        },
        [](Touches& touches) { touches.Input().ToggleAutoBattle(); },
    };
    for (const auto& play : ways) {
        const auto counter = New<Counter>();
        Touches touches({"w", "H"}, std::vector(8, CardType::BasicAttack), false,
                        [&](Container& battle) { battle.Instance<Counter, IBattleProgressReceiver>(counter); });
        const auto* card = touches.Slot(0)->AbilityCard();
        play(touches);
        touches.Wait(1);
        // More than zero and not exactly one, because the auto battle may play several cards in
        // this second.
        EXPECT_GT(counter->Cards, 0);
        // The deck holds one type only, so the comparison is by address: another card must lie
        // there, though it looks the same.
        EXPECT_NE(touches.Slot(0)->AbilityCard(), card);
    }
}

TEST(Gestures, see_where_the_hero_can_walk_and_whom_a_card_would_hit) {
    Touches touches({"w", "H", "."}, kHand);
    // A reference to the scene's own marks, so the checks follow each gesture without asking
    // again.
    auto& marked = touches.Stage->Scene->Marked;
    const TilePosition foe{.Z = 2, .X = 0}, free{.Z = 0, .X = 0};
    // The foe's tile is next to the hero too, but it is taken, so only the tile below him is
    // marked.
    EXPECT_THAT(marked[MarkType::Movement], ElementsAre(free));
    touches.Input().BeginCardDragAsync(touches.Slot(0));
    touches.Input().OnCardDrag({0, 2});
    // While a card is held, the marks for walking give way to those of its aim. Dropping it off
    // the map must bring them back.
    EXPECT_THAT(marked[MarkType::Movement], ElementsAre());
    EXPECT_THAT(marked[MarkType::ValidDamageArea], ElementsAre(foe));
    touches.Input().OnCardDragEnd({-1, -1});
    EXPECT_THAT(marked[MarkType::ValidDamageArea], ElementsAre());
    EXPECT_THAT(marked[MarkType::Movement], ElementsAre(free));
}

TEST(Gestures, a_card_for_free_tiles_works_where_the_finger_is) {
    Touches touches(kRoom, std::vector(6, CardType::Blink));
    touches.Input().OnCardClick(touches.Slot(0));
    touches.Tap(1, 1);
    touches.Wait(2);
    EXPECT_EQ(touches.Place(), (TilePosition{.Z = 1, .X = 1}));
    touches.Input().BeginCardDragAsync(touches.Slot(0));
    // No drag is reported before the end, so the tile has to come from the end itself and not from
    // a remembered position.
    touches.Input().OnCardDragEnd({2, 1});
    touches.Wait(2);
    EXPECT_EQ(touches.Place(), (TilePosition{.Z = 1, .X = 2}));
}

TEST(Gestures, a_card_whose_effect_fails_gives_way_to_the_next_one) {
    Touches touches({".....", "..w..", "..H..", "....."}, kHand);
    // Two things fail for one card: its sound while it is used, and the flight of the new card
    // into the hand.
    touches.Stage->Scene->IsBroken = touches.Stage->Screen->NewCardIsLost = true;
    touches.Input().OnCardClick(touches.Slot(0));
    touches.Tap(2, 2);
    touches.Wait(1);
    // Both errors are reported in this order, so the first failure did not keep the next card from
    // being drawn.
    EXPECT_THAT(touches.Errors, ElementsAre(testing::HasSubstr("no sound"), testing::HasSubstr("no flight")));
    EXPECT_EQ(touches.Stage->Screen->CardsTaken, 1);
    EXPECT_TRUE(touches.Input().InputWork());
}

TEST(Gestures, a_tapped_card_is_put_back_by_the_same_tap_or_a_new_hand_or_the_end_of_the_turn) {
    Touches touches(kRoom, kHand);
    const auto& selected = touches.Stage->Screen->Selected;
    touches.Input().OnCardClick(touches.Slot(0));
    EXPECT_EQ(selected, touches.Slot(0).Get());
    // The same card again means putting it back. Both the click and the use it began end with a
    // no.
    touches.Input().OnCardClick(touches.Slot(0));
    EXPECT_FALSE(selected);
    EXPECT_THAT(touches.Heard(), ElementsAre("CardClick", "CardUseStart", "CardClickEnd no", "CardUseEnd no"));
    // With no card selected, a tap is a walk again and not an aim.
    touches.Tap(2, 0);
    touches.Wait(1);
    EXPECT_EQ(touches.Place(), (TilePosition{.Z = 0, .X = 2}));

    touches.Input().OnCardClick(touches.Slot(0));
    // The task is not awaited, since the test wants to look while the hand is still changing.
    Forget(touches.Input().TryDropHand(), "a new hand");
    touches.Wait(0.1f);
    EXPECT_FALSE(selected);
    // The new hand has to arrive before one of its cards can be selected.
    touches.Wait(1);
    touches.Input().OnCardClick(touches.Slot(0));
    touches.Input().OnEndTurn();
    // No frame runs in between: the end of the turn puts the card back at once.
    EXPECT_FALSE(selected);
}

TEST(Gestures, a_new_hand_takes_the_card_from_the_other_finger) {
    Touches touches(kRoom, kHand);
    touches.Input().BeginCardDragAsync(touches.Slot(0));
    Forget(touches.Input().TryDropHand(), "a new hand");
    // The finger lets go of a card that the new hand has already taken. This late end must not
    // open the input while the hand is still changing, so InputWork stays false until the wait.
    touches.Input().OnCardDragEnd({-1, -1});
    EXPECT_FALSE(touches.Input().InputWork());
    touches.Wait(1);
    EXPECT_TRUE(touches.Input().InputWork());
    touches.Tap(2, 0);
    touches.Wait(1);
    EXPECT_EQ(touches.Place(), (TilePosition{.Z = 0, .X = 2}));
}

TEST(Gestures, the_last_aim_before_the_answer_counts) {
    // With true as the last argument a card asks the player before it is used. The hero has a foe
    // on each side, so the two aims can be told apart by their health.
    Touches touches({".....", ".w...", "wHw..", "....."}, kHand, true);
    const auto health = [&](int x, int z) { return As<IDamageable>(touches.At(x, z).Tile->Object())->CurrentHp(); };
    const int first = health(0, 1), second = health(2, 1);
    touches.Input().OnCardClick(touches.Slot(0));
    touches.Tap(0, 1);
    touches.Tap(2, 1);
    // The second tap changes the aim of the open question and does not ask another one.
    EXPECT_EQ(touches.Stage->Screen->Prompts, 1);
    touches.Stage->Screen->Answer.TrySetResult(true);
    touches.Wait(2);
    EXPECT_EQ(touches.Stage->Screen->Prompts, 0);
    // The first foe is untouched and only the second is hurt, so the card uses the aim at the time
    // of the answer.
    EXPECT_EQ(health(0, 1), first);
    EXPECT_LT(health(2, 1), second);
}

TEST(Gestures, a_card_that_the_player_declines_is_neither_paid_nor_used) {
    Touches touches({"w", "H"}, kHand, true);
    const int points = touches.Points();
    const auto* foe = As<IDamageable>(touches.At(0, 1).Tile->Object());
    touches.Input().OnCardClick(touches.Slot(0));
    touches.Tap(0, 1);
    touches.Stage->Screen->Answer.TrySetResult(false);
    touches.Wait(2);
    // A no must leave everything as it was. Paying before the answer would show here.
    EXPECT_EQ(touches.Points(), points);
    EXPECT_EQ(foe->CurrentHp(), foe->MaxHp());
}

TEST(Gestures, wait_for_a_stunned_hero) {
    Touches touches({"w#H"}, kHand);
    touches.Input().OnEndTurn();
    // The stun comes after the hero's turn has been ended, so it is still on him when his next one
    // is due.
    Forget(touches.Hero().TryAddStatus(New<StunStatus>(1), {}), "a blow on the head");
    // At most ten seconds, so that a turn that does not come back fails the check below instead of
    // hanging.
    for (int i = 0; i < 100 && !touches.Input().InputWork(); ++i) touches.Wait(0.1f);
    EXPECT_EQ(touches.Battle->Get<TurnController>().HeroTurn().RoundNumber(), 2);
}

/// Any touches at any time, also during animations and with several fingers.
TEST(Gestures, never_leave_the_player_without_his_turn) {
    // The seed fixes the touches of a round and is printed on failure, so a bad one can be played
    // again. Cards ask first for even seeds only.
    for (std::uint32_t seed = 1; seed <= 30; ++seed) {
        SCOPED_TRACE(seed);
        Random chance(seed);
        Touches touches({"w...w", ".....", "..H..", ".....", "w...w"},
                        {CardType::BasicAttack, CardType::Blink, CardType::Kick, CardType::Shield, CardType::Grenade},
                        seed % 2 == 0);
        auto& input = touches.Input();
        for (int i = 0; i < 400 && !touches.Result.IsDone(); ++i) {
            // From -1 to 5, while the room has 0 to 4: some touches fall just outside on each
            // side, and those have no Tile.
            const int x = chance.Below(7) - 1, z = chance.Below(7) - 1;
            const auto touch = touches.At(x, z);
            const auto slot = touches.Slot(static_cast<std::size_t>(chance.Below(4)));
            switch (chance.Below(16)) {
                case 0:
                    // A press, a tap and the start of a hero drag need a tile under them. Moving
                    // and lifting may also happen off the map, so those calls are not guarded.
                    if (touch.Tile) input.OnTilePointerDown(touch);
                    break;
                case 1:
                    input.OnTilePointerUp(touch);
                    break;
                case 2:
                    input.OnTileDrag(touch);
                    break;
                case 3:
                    if (touch.Tile) input.OnTileClick(touch);
                    break;
                case 4:
                    if (touch.Tile) input.OnHeroDragBegin(touch);
                    break;
                case 5:
                    input.OnHeroDrag(touch);
                    break;
                case 6:
                    input.OnHeroDragEnd(touch);
                    break;
                case 7:
                    // A card that costs too much cannot be picked up, by click or by drag.
                    if (slot->EnoughAp()) input.OnCardClick(slot);
                    break;
                case 8:
                    if (slot->EnoughAp()) input.BeginCardDragAsync(slot);
                    break;
                case 9:
                    input.OnCardDrag({x, z});
                    break;
                case 10:
                    input.OnCardDragEnd({x, z});
                    break;
                case 11:
                    input.ToggleAutoBattle();
                    break;
                case 12:
                    // Answers yes for X of 0, 2 and 4 and no for the others, -1 included. It also
                    // comes when nobody has asked.
                    touches.Stage->Screen->Answer.TrySetResult(x % 2 == 0);
                    break;
                case 13:
                    // Let through one time in four, or the turns would end before much could
                    // happen in them.
                    if (i % 4 == 0) input.OnEndTurn();
                    break;
                case 14:
                    if (i % 4 == 0) Forget(input.TryDropHand(), "a new hand");
                    break;
                default:
                    // Time passes in only one case of sixteen, for 0 to 0.7 seconds, so many
                    // touches meet in the same frame or in a running animation.
                    touches.Wait(0.1f * static_cast<float>(chance.Below(8)));
            }
        }
        if (touches.Result.IsDone()) continue;
        // All fingers are lifted.
        input.OnTilePointerUp({});
        input.OnHeroDragEnd({});
        input.OnCardDragEnd({-1, -1});
        // Otherwise the auto battle might go on playing the turns that are to be given back to the
        // player.
        touches.Battle->Get<PlayerInputController>().TryResetAutoBattle();
        // What is still running may take up to 30 seconds. Then either the battle is over or the
        // input works.
        for (int i = 0; i < 300 && !touches.Result.IsDone() && !input.InputWork(); ++i) touches.Wait(0.1f);
        if (touches.Result.IsDone()) continue;
        ASSERT_TRUE(input.InputWork());
        const int round = touches.Battle->Get<TurnController>().HeroTurn().RoundNumber();
        input.OnEndTurn();
        for (int i = 0; i < 300 && !touches.Result.IsDone() && !input.InputWork(); ++i) touches.Wait(0.1f);
        // Working input is not enough: ending the turn must lead to exactly the next round, unless
        // the battle ends on the way.
        EXPECT_TRUE(touches.Result.IsDone() ||
                    touches.Battle->Get<TurnController>().HeroTurn().RoundNumber() == round + 1);
        EXPECT_EQ(touches.Errors, std::vector<std::string>());
    }
}

namespace {

/// Counts how many play at once.
class OneOfMany final : public virtual IAutoBattle {
public:
    // It stands in for IAutoBattle and passes the turn on to the real AutoBattle. The inner one is
    // asked for by its own class, since asking for IAutoBattle would lead back to this wrapper.
    explicit OneOfMany(Ref<AutoBattle> inner) : _inner(std::move(inner)) {}
    Task<> PlayTurnAsync(CancellationToken ct) override {
        // Most keeps the highest number of turns that ran together, also after they have ended.
        Most = std::max(Most, ++Running);
        ++Turns;
        try {
            co_await _inner->PlayTurnAsync(ct);
        } catch (...) {
            // A turn that is broken off leaves by an exception. It must be counted down as well,
            // or the next turn would look like a second one at the same time. The exception goes
            // on to the caller unchanged.
            --Running;
            throw;
        }
        --Running;
    }
    int Running = 0, Most = 0, Turns = 0;

private:
    Ref<AutoBattle> _inner;
};

}   // namespace

TEST(AutoBattle, plays_one_turn_at_a_time_however_often_it_is_switched) {
    int turns = 0;
    // Seeds go on until 100 turns have been played in all, however many battles that takes.
    for (std::uint32_t seed = 1; turns < 100; ++seed) {
        SCOPED_TRACE(seed);
        Touches touches({"w...a", ".....", "..H..", ".....", "a...w"},
                        {CardType::BasicAttack, CardType::Blink, CardType::Shield, CardType::Grenade, CardType::Kick});
        // Has to be registered before the first switch, which is when the auto battle is needed.
        touches.Battle->Single<OneOfMany, IAutoBattle>();
        Random chance(seed);
        auto& input = touches.Input();
        input.ToggleAutoBattle();
        // Held by a Ref of its own, because it is read after the battle has ended.
        const auto counter = Ref(dynamic_cast<OneOfMany*>(&touches.Battle->Get<IAutoBattle>()));
        for (int i = 0; i < 3000 && !touches.Result.IsDone(); ++i) {
            // In about one step of five it is switched off and on again, half of the time without
            // a frame between. Then the old turn may still be winding up when the new one is asked
            // for.
            if (chance.Below(5) == 0) {
                input.ToggleAutoBattle();
                if (chance.Below(2) == 0) touches.Wait(0.1f);
                // The battle can end during that wait, and then there is nothing left to switch
                // on.
                if (touches.Result.IsDone()) break;
                input.ToggleAutoBattle();
            }
            touches.Wait(0.1f);
        }
        ASSERT_TRUE(touches.Result.IsDone());
        // Exactly 1: two would be turns that overlap, and 0 would mean that the wrapper was not
        // used.
        EXPECT_EQ(counter->Most, 1);
        EXPECT_EQ(touches.Errors, std::vector<std::string>());
        turns += counter->Turns;
    }
}

TEST(AutoBattle, takes_a_new_hand_when_the_old_one_was_good_for_nothing) {
    // A mine hits nobody at once, and nothing stuns a warden.
    for (const CardType useless : {CardType::Mine, CardType::Stun}) {
        std::vector deck(4, useless);
        // Four useless cards followed by four attacks, as resize fills the new places with the
        // given type.
        deck.resize(8, CardType::BasicAttack);
        Touches touches({"W....", ".....", ".....", ".....", "....H"}, deck);
        // The first hand may hold attacks as well. Those are exchanged, so that all four slots
        // start with the useless card.
        for (std::size_t i = 0; i < 4; ++i) {
            if (touches.Slot(i)->AbilityCard()->Type() != useless)
                touches.Hero().CardHandService().DropAndTakeCard(*touches.Slot(i), useless);
        }
        touches.Input().ToggleAutoBattle();
        for (int i = 0; i < 100 && !touches.Result.IsDone(); ++i) touches.Wait(1);
        ASSERT_TRUE(touches.Result.IsDone());
        // A win shows that the auto battle did not stay with its first hand turn after turn.
        EXPECT_TRUE(touches.Result.GetResult().Win);
    }
}

TEST(AutoBattle, keeps_a_good_hand_while_nobody_is_within_reach) {
    // The # tiles shut the enemy in its corner, so no attack can reach it from anywhere the hero
    // can walk.
    Touches touches({"w#...", "##...", "....H"}, std::vector(8, CardType::BasicAttack));
    const auto* card = touches.Slot(0)->AbilityCard();
    touches.Input().ToggleAutoBattle();
    touches.Wait(20);
    // Twenty seconds without a target, and the same card is still there. The address is compared,
    // because a redrawn card would have the same type.
    EXPECT_EQ(touches.Slot(0)->AbilityCard(), card);
}

TEST(AutoBattle, blinks_where_that_costs_less_than_walking) {
    Touches touches({"W", ".", ".", ".", ".", "H"}, {CardType::Blink, CardType::BasicAttack});
    touches.Input().ToggleAutoBattle();
    const TilePosition beside{.Z = 4, .X = 0};
    // Stops within 0.1 seconds of his arrival beside the enemy, before an attack can take points
    // of its own.
    for (int i = 0; i < 100 && touches.Place() != beside; ++i) touches.Wait(0.1f);
    // Walking from Z = 0 to Z = 4 would cost 4 and leave 1. With 3 left, the way cost 2.
    EXPECT_EQ(touches.Points(), 3);   // of 5, for four tiles
}

TEST(AutoBattle, tells_whether_it_is_on) {
    Touches touches(kRoom, kHand);
    std::vector<bool> told;
    const auto state = touches.Input().EventAutoBattleStateChange().Subscribe([&](bool on) { told.push_back(on); });
    for (int i = 0; i < 3; ++i) touches.Input().ToggleAutoBattle();
    // It starts switched off, and subscribing tells nothing by itself: three switches give three
    // messages, without a frame between them.
    EXPECT_THAT(told, ElementsAre(true, false, true));
}

TEST(AutoBattle, switched_off_at_any_moment_leaves_a_turn_that_can_be_played) {
    // Each round lets it play one frame longer, from 0.1 to 2.9 seconds, so that the switch falls
    // into different moments of walking, blinking and attacking.
    for (int frames = 1; frames < 30; ++frames) {
        SCOPED_TRACE(frames);
        Touches touches({"....w", ".....", ".....", "####.", "....H"},
                        {CardType::Blink, CardType::BasicAttack, CardType::Blink, CardType::BasicAttack});
        touches.Input().ToggleAutoBattle();
        for (int i = 0; i < frames; ++i) touches.Loop.RunFrame(0.1f);
        touches.Input().ToggleAutoBattle();
        // What has begun may finish. After that the turn must belong to the player again, unless
        // the battle is over.
        touches.Wait(5);
        ASSERT_TRUE(touches.Result.IsDone() || touches.Input().InputWork());
    }
}
