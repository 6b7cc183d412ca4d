/*
 * Plays the battle's interface as a player does: fingers touch pixels, frames pass, and the tests
 * compare what is on the screen and what has reached the fight's input. A HudFight holds the hand,
 * points, health and input of one fight, and Open() puts a hud on it. Motions are tasks that need
 * frames to get on, so many checks are made twice, at once and after Pass(). Row() puts order,
 * visibility and place of the cards into one line of text. Further tests open descriptions,
 * toasts, questions and the widgets of tutorials without a fight.
 */
#include "HudSketch.h"
#include "stage/ui/DescriptionScreen.h"

#include "looks/DragArrowController.h"
#include "looks/FakeCardsStackController.h"
#include "looks/MessageController.h"
#include "looks/Questions.h"
#include "platform/audio/Audio.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "rules/CardType.h"
#include "rules/EnumText.h"
#include "stage/ui/toasts/NotificationScreen.h"

using namespace battle;
using platform::SceneObject;

namespace {

// The hand is part of the deck below. FireBall is in the deck alone, so its name in a row marks a
// card that was drawn later.
const std::vector<CardType> kHand{CardType::BasicAttack, CardType::Shield, CardType::Grenade, CardType::Blink};
const std::vector<CardType> kDeck{CardType::BasicAttack, CardType::Shield,   CardType::Grenade,
                                  CardType::Blink,       CardType::FireBall, CardType::Healing};

// The test framework makes a new fixture for each test, so no program, finger or token is carried
// over from one to the next.
class BattleHud : public testing::Test, public HudSketch {
protected:
    /// The cards from left to right, as the player sees them: "(Kick)" is invisible, "Kick!" not in its place.
    std::string Row() {
        const auto& row = *Find("Hand").Get<HandSlotCollectionView>();
        // Sorted by x, so the text runs from left to right whatever order the views have in the
        // collection.
        std::map<float, std::string> byPlace;
        const auto views = row.SlotViews();
        for (const HandSlotView* view : views) {
            if (!view->Owner().IsActive()) {
                EXPECT_FALSE(view->Model());   // it may belong to a hero who is gone
                continue;
            }
            const glm::vec2 place = view->Owner().Place().LocalPosition();
            std::string name = EnumText(view->Model()->AbilityCard()->Type());
            if (view->Alpha() < 1) name = "(" + name + ")";
            const std::size_t index = byPlace.size();
            // Cards may lie on the same spot, and equal keys would swallow one another. A
            // thousandth per card keeps them apart: four cards at x = 0 get the keys 0, 0.001,
            // 0.002 and 0.003.
            byPlace[place.x + float(index) * 0.001f] = name;
        }
        std::string text;
        std::size_t index = 0;
        for (const auto& [x, name] : byPlace) {
            // The index counts cards from the left, so the second card is measured against the
            // second place. Less than one unit off still counts as being there.
            const float expected = row.GetSlotPlace(0, index++).Middle.x;
            text += name + (std::abs(x - expected) < 1 ? " " : "! ");
        }
        return text;
    }
    // Throws when the card is missing, so a wrong expectation ends the test with a sentence and
    // not with an empty reference.
    Ref<IHandSlot> SlotOf(HudFight& fight, CardType type) {
        for (const auto& slot : fight.Hand.CardsInHand())
            if (slot->AbilityCard()->Type() == type) return slot;
        throw std::runtime_error("the hand has no " + EnumText(type));
    }
    HandSlotView& ViewOf(CardType type) {
        // Views without a model are passed over; they belong to no card at the moment.
        for (HandSlotView* view : Find("Hand").Get<HandSlotCollectionView>()->SlotViews())
            if (view->Model() && view->Model()->AbilityCard()->Type() == type) return *view;
        throw std::runtime_error("no view shows " + EnumText(type));
    }
    std::string TextOf(const std::string& name) { return Find(name).Get<platform::Text>()->GetText(); }
    platform::PointerInput& Finger() { return Program.Pointer(); }
};

}   // namespace

TEST_F(BattleHud, cards_are_dealt_played_and_drawn_into_their_places) {
    HudFight fight(Cards, kHand, kDeck);
    const auto hud = Open(fight);
    // The cards are in their places already, since no "!" appears; they are just not visible yet.
    EXPECT_EQ(Row(), "(BasicAttack) (Shield) (Grenade) (Blink) ");
    // All stands still when it ends: from then on the player may touch the cards.
    const auto toItsEnd = [&](const Task<>& motion) {
        // At most 100 frames, which is two seconds. A motion that hangs fails the check below and
        // does not stop the whole run.
        for (int i = 0; i < 100 && !motion.IsDone(); ++i) Pass(0.02f);
        EXPECT_TRUE(motion.IsDone());
    };
    toItsEnd(hud->ShowDeckAnimationAsync({}));
    toItsEnd(hud->TakeHandAsync({}));
    EXPECT_EQ(Row(), "BasicAttack Shield Grenade Blink ");

    // The third card is played: gone at once. The next one comes in at the left.
    const auto slot = SlotOf(fight, CardType::Grenade);
    // Not awaited: the old card leaves while the new one is being drawn, as in a real turn.
    Forget(hud->DropCardAsync(slot, {}), "drop");
    // The slot stays the same object and gets another card. That is why the same slot is passed on
    // to be drawn.
    fight.Hand.DropAndTakeCard(*slot, CardType::FireBall);
    const auto draw = hud->TakeNewCardAsync(slot, {});
    // No frame has passed: FireBall is still where Grenade was and cannot be seen.
    EXPECT_EQ(Row(), "BasicAttack Shield (FireBall) Blink ");
    Pass(0.1f);
    // The right edge of the pile, from its middle and half its width. Above 0 it looks in from the
    // left side of the screen, at 0 or below it is out of sight.
    const auto deckEdge = [&] {
        const SceneObject& pile = Find("Pile/Deck");
        return PixelOf(pile).x + pile.Rect()->Size().x / 2;
    };
    const auto card = ViewOf(CardType::BasicAttack).GetPlace();   // the new one will lie left of it
    EXPECT_GT(deckEdge(), 0);
    // 540 is the middle of the screen, from which places are measured. Half a card's width leads
    // to the left edge of BasicAttack and a whole one more makes room for the new card; the pile
    // has to end before that. At scale 1 this is 366 to the left of BasicAttack's middle.
    EXPECT_LT(deckEdge(), 540 + card.Middle.x - 244 * card.Scale * 1.5f);
    toItsEnd(draw);
    // The new card has gone from the third place to the first, and the two that lay left of it
    // have moved up by one.
    EXPECT_EQ(Row(), "FireBall BasicAttack Shield Blink ");
    EXPECT_LE(deckEdge(), 0);

    toItsEnd(hud->DropHandAsync({}));
    // Looks for one invisible card only, because where the dropped cards lie is not laid down
    // here.
    EXPECT_THAT(Row(), testing::HasSubstr("(FireBall)"));
    Pass(0.1f);
    EXPECT_LE(deckEdge(), 0) << "a deck that nobody deals from";
    toItsEnd(hud->TakeHandAsync({}));
    EXPECT_EQ(Row(), "FireBall BasicAttack Shield Blink ");
}

TEST_F(BattleHud, attack_cards_show_what_they_deal_with_the_hero_s_buffs) {
    const std::vector<CardType> cards{CardType::BasicAttack, CardType::Stun};
    HudFight fight(Cards, cards, cards);
    const auto hud = Open(fight);
    fight.Damage.Add(New<EffectTypeAbilityModificator>(3, EffectType::Attack));
    // The buff came after the hud was opened; this makes the slots tell their views.
    fight.Hand.UpdateSlots();
    for (const CardType type : cards) {
        // Compared with the card's own damage and not with a written number, so the test outlasts
        // changes of balance.
        EXPECT_EQ(ViewOf(type).Owner().Find("Effect/Value")->Get<platform::Text>()->GetText(),
                  std::to_string(SlotOf(fight, type)->AbilityCard()->Damage()));
    }
}

TEST_F(BattleHud, a_smaller_hand_follows_a_larger_one_and_grows) {
    {
        // The large fight dies at the end of this block, while the program and its views live on
        // into the next one.
        HudFight large(Cards, kHand, kDeck);
        const auto hud = Open(large);
        Forget(hud->TakeHandAsync({}), "deal");
        Pass(0.1f);   // the battle ends while the cards still fly
        hud->Dispose();
        // Frames after the end, in which a motion that was not stopped would still reach for its
        // card.
        Pass(0.1f);
    }
    HudFight small(Cards, {CardType::Shield}, kDeck);
    const auto hud = Open(small);
    Forget(hud->TakeHandAsync({}), "deal");
    Pass(0.5f);
    // Row() also checks that inactive views have let go of their models, here those of the large
    // fight.
    EXPECT_EQ(Row(), "Shield ");

    const Ref<IHandSlot> added(&small.Hand.AddSlot(CardType::Blink));
    Forget(hud->TakeNewCardAsync(added, {}), "a new place");
    Pass(0.5f);
    // A card in an added slot comes in at the left, just like one that is drawn.
    EXPECT_EQ(Row(), "Blink Shield ");
    small.Hand.UpdateSlots();
    hud->Dispose();
    small.Hand.UpdateSlots();   // nobody listens any more
}

TEST_F(BattleHud, a_card_that_is_let_go_stands_in_its_place_again) {
    HudFight fight(Cards, kHand, kDeck);
    const auto hud = Open(fight);
    Forget(hud->TakeHandAsync({}), "deal");
    Pass(0.5f);
    std::vector<std::string> heard;
    // All four channels write into one list, which thereby shows their order as well. The loops
    // hold a reference to it and run until the token is cancelled, so that has to happen before
    // the test ends.
    const auto listen = [&](auto& bus, const char* what) {
        Forget(ForEachChange(
                   bus, [&heard, what](const auto&) { heard.push_back(what); }, BattleToken.Token()),
               what);
    };
    listen(fight.Input.ChannelCardDragBegin, "begin");
    listen(fight.Input.ChannelCardDrag, "drag");
    listen(fight.Input.ChannelCardDragEnd, "end");
    listen(fight.Input.ChannelCardClick, "click");

    // A flick: all of it between two frames.
    const glm::vec2 card = PixelOf(ViewOf(CardType::Shield).Owner());
    Finger().Down(0, card);
    Finger().Move(0, {500, 900});
    EXPECT_FALSE(hud->CurrentCardInDeck());
    Finger().Up(0, {500, 900});
    // No "click": a finger that has dragged the card has not chosen it as well.
    EXPECT_EQ(heard, (std::vector<std::string>{"begin", "drag", "end"}));
    Pass(0.2f);
    EXPECT_EQ(Row(), "BasicAttack Shield Grenade Blink ");

    // Held to be read: the finger that stays may neither drag nor choose the card.
    heard.clear();
    Finger().Down(0, card);
    Pass(0.7f);
    // 0.7 seconds are long enough for the card to open. The drag and the release that follow are
    // not heard.
    EXPECT_EQ(fight.Input.CardsRead, 1);
    Finger().Move(0, {500, 900});
    Finger().Up(0, {500, 900});
    // The same without moving: letting go after reading is no click either.
    Finger().Down(0, card);
    Pass(0.7f);
    Finger().Up(0, card);
    EXPECT_EQ(heard, std::vector<std::string>{});
    EXPECT_EQ(Row(), "BasicAttack Shield Grenade Blink ");

    // Nothing to read: he only thinks, with his finger on the card.
    fight.Input.CardsOpen = false;
    Finger().Down(0, card);
    Pass(0.7f);
    Finger().Up(0, card);
    Finger().Down(0, card);
    Pass(0.7f);
    Finger().Move(0, {500, 900});
    Finger().Up(0, {500, 900});
    EXPECT_EQ(heard, (std::vector<std::string>{"click", "begin", "drag", "end"}));
    Pass(0.2f);
    heard.clear();

    // What cannot be paid stays where it is, and so does everything while an action plays.
    fight.ActionPoints.SpendPoints(4);
    Finger().Down(0, card);
    Finger().Up(0, card);
    // The points come back first, so that the closed gate is the only reason for the silence that
    // follows.
    fight.ActionPoints.RegenPoints();
    fight.Input.Gate.SetCanInterrupt(false);
    Finger().Down(0, card);
    Finger().Move(0, {500, 900});
    Finger().Up(0, {500, 900});
    fight.Input.Gate.SetCanInterrupt(true);
    Pass(0.1f);
    EXPECT_EQ(heard, std::vector<std::string>{});
    const auto tap = [&] {
        Finger().Down(0, card);
        Finger().Up(0, card);
    };
    tap();
    // The test does what the fight would do after a click: it tells the hud which slot is chosen.
    hud->OnSelectedSlotChange(SlotOf(fight, CardType::Shield).Get());
    tap();   // who taps twice has chosen it
    EXPECT_EQ(heard, std::vector<std::string>{"click"});
    // After this pause a tap on the chosen card counts as a new one; the tap right after the
    // choice did not.
    Pass(0.6f);
    tap();
    EXPECT_EQ(heard, (std::vector<std::string>{"click", "click"}));
    // Ends the listening loops while the list they write to still exists.
    BattleToken.Cancel();
}

TEST_F(BattleHud, the_panel_about_a_foe_shows_what_there_is_to_tell) {
    // Names the active rows in the order of this list, not in the order they have on the screen.
    const auto shown = [&] {
        std::string all;
        for (const char* name : {"Elite", "Hp", "Damage", "Speed", "Timer", "Line1", "Line2"})
            if (Find(std::string("DescriptionScreen/") + name).IsActive()) all += std::string(name) + " ";
        return all;
    };
    const auto elite = Description.AskAsync(Program.Module(), {},
                                            {.Title = "KEY_ENEMY_SKELETON_WARRIOR_NAME",
                                             .Description = "KEY_ENEMY_SKELETON_WARRIOR_TEXT",
                                             .Image = "portrait:SkeletonWarrior",
                                             .SpecialTitle = "KEY_ENEMY_ELITE_TEXT",
                                             .Hp = {{18, 24}},
                                             .Speed = 2,
                                             .Damage = 7,
                                             .Statuses = {{"NobodySeesIt"}, {"RageStatus"}}});
    Pass(0.3f);
    // Two statuses were given and one line is shown: a status without anything to tell takes up no
    // line. Timer is missing because no time was given.
    EXPECT_EQ(shown(), "Elite Hp Damage Speed Line1 ");
    EXPECT_THAT(TextOf("DescriptionScreen/Hp/Label"), testing::HasSubstr("18/24"));
    Tap("DescriptionScreen/Close");
    Pass(0.3f);
    EXPECT_TRUE(elite.IsDone());

    // Most of the values are left out, so the rows that the elite has just filled must disappear
    // again.
    const auto hazard = Description.AskAsync(Program.Module(), {}, {.Image = "portrait:FireDragon", .Damage = 5});
    const auto tapRoom = [&] {
        Finger().Down(0, {540, 300});
        Finger().Up(0, {540, 300});
    };
    Pass(0.1f);
    EXPECT_EQ(shown(), "Damage ");
    tapRoom();   // meant for what was there before
    Pass(0.4f);
    // The tap a tenth of a second after opening was ignored; the one that follows, half a second
    // after opening, closes the panel.
    EXPECT_FALSE(hazard.IsDone());
    tapRoom();
    Pass(0.3f);
    EXPECT_TRUE(hazard.IsDone());
}

TEST_F(BattleHud, a_card_in_the_air_goes_back_when_nobody_lets_go_of_it) {
    HudFight fight(Cards, kHand, kDeck);
    glm::vec2 end{0};
    int begun = 0, holds = 0;
    const auto listen = [&](auto& bus, auto hear) { Forget(ForEachChange(bus, hear, BattleToken.Token()), "hear"); };
    listen(fight.Input.ChannelCardDragEnd, [&](glm::vec2 pixel) { end = pixel; });
    listen(fight.Input.ChannelCardDragBegin, [&](const auto&) { ++begun; });
    // Goes up when a hold begins and down when it ends, so a hold that is never closed or is
    // closed twice shows as a number other than 0.
    listen(fight.Input.ChannelCardHoldBegin, [&](const auto&) { ++holds; });
    listen(fight.Input.ChannelCardHoldEnd, [&](const auto&) { --holds; });
    const auto takeUp = [&](const Ref<BattleScreenPresenter>& hud) {
        Forget(hud->TakeHandAsync({}), "deal");
        Pass(0.5f);
        // Forgets the end of the round before; otherwise the second round could pass on the first
        // one's value.
        end = {};
        Finger().Down(0, PixelOf(ViewOf(CardType::Shield).Owner()));
        EXPECT_EQ(holds, 1);
        Finger().Move(0, {500, 900});
        // A drag closes the hold: the finger is doing one or the other.
        EXPECT_EQ(holds, 0);
        EXPECT_FALSE(Find("Slot2/Body").IsActive());   // it would hide what it is for
    };
    auto hud = Open(fight);
    takeUp(hud);
    Finger().Cancel();   // the phone rings
    // A drag that is broken off still ends, at a place that is none, so whoever listens can put
    // the card back without playing it.
    EXPECT_EQ(end, platform::PointerEvent::kNowhere);
    takeUp(hud);
    hud->Dispose();   // something covers it
    EXPECT_EQ(end, platform::PointerEvent::kNowhere);
    // The finger leaves the glass after the hud has gone. Its real position must not arrive as a
    // second end.
    Finger().Up(0, {500, 900});
    EXPECT_EQ(end, platform::PointerEvent::kNowhere);
    // Two cards were taken up, and breaking them off has not begun any further drag.
    EXPECT_EQ(begun, 2);

    hud = Open(fight);
    // The body was hidden by the drag that Dispose() cut short. The next hud on the same fight has
    // to show it again.
    EXPECT_TRUE(Find("Slot2/Body").IsActive());
    BattleToken.Cancel();
}

TEST_F(BattleHud, tutorials_point_at_a_card) {
    HudFight fight(Cards, kHand, kDeck);
    const auto hud = Open(fight);
    // A second row, made by the test itself from the template, so that the collection can be asked
    // directly and not through the hud.
    auto& row = *Program.Services->Get<platform::Templates>()
                     .Instantiate("battle/Hand", &Program.Ui().Root())
                     .Get<HandSlotCollectionView>();
    const auto hand = New<HandSlotCollection>(row, fight.Input, *hud, Program.Ui(),
                                              Program.Services->Get<platform::Audio>(), Program.Frames);
    hand->Bind(fight.Hand);
    // A card that is not in the hand gives null and no exception.
    EXPECT_FALSE(hand->GetViewByCardType(CardType::Kick));
    HandSlotView* const grenade = hand->GetViewByCardType(CardType::Grenade);
    ASSERT_TRUE(grenade);
    // Slots count from 0: Grenade is the third card of the hand and has index 2.
    EXPECT_EQ(hand->GetSlotPosition(2), glm::vec2(grenade->Owner().Place().Position()));
    grenade->ShowHoldHint();
    EXPECT_TRUE(grenade->Owner().Get<platform::Canvas>()->HasOwnOrder());
    hand->Dispose();
    // The hint gave the card a drawing order of its own; the end of the collection takes it back,
    // or the next battle would inherit it.
    EXPECT_FALSE(grenade->Owner().Get<platform::Canvas>()->HasOwnOrder());
}

TEST_F(BattleHud, the_third_battle_works_like_the_first) {
    // All three run in one program, so anything a battle leaves behind meets the next. The second
    // counts turns instead of floors, which tests the change in both directions.
    for (int battle = 1; battle <= 3; ++battle) {
        SCOPED_TRACE(battle);
        HudFight fight(Cards, kHand, kDeck);
        fight.Counter->AreTurns = battle == 2;
        BattleUiModel model = fight.Model();
        model.AutoBattleAvailable = true;
        int pauses = 0;
        model.Pause = [&pauses] { ++pauses; };
        const auto hud = Open(fight);
        hud->Bind(std::move(model));

        Tap("EndTurn");   // closed until the first turn is open
        EXPECT_EQ(fight.Input.TurnsEnded, 0);
        // The gate counts its users. With two of them, disposing of the first leaves the button
        // closed, and only the second opens it.
        auto first = hud->TurnGate().Use(), second = hud->TurnGate().Use();
        first.Dispose();
        Tap("EndTurn");
        EXPECT_EQ(fight.Input.TurnsEnded, 0);
        second.Dispose();
        Tap("EndTurn");
        EXPECT_EQ(fight.Input.TurnsEnded, 1);

        Tap("StartAuto");
        EXPECT_TRUE(fight.Input.AutoBattle);
        Tap("StopAuto");   // still the finger that has started it
        EXPECT_TRUE(fight.Input.AutoBattle);
        // The stop button ignores the tap that follows the start at once; half a second later it
        // works.
        Pass(0.5f);
        Tap("StopAuto");
        EXPECT_FALSE(fight.Input.AutoBattle);

        fight.Counter->Now = 4;
        fight.Counter->Changed.Raise();
        EXPECT_THAT(TextOf(battle == 2 ? "TurnsChip/Label" : "Floors/Label"), testing::HasSubstr("4/5"));
        // The display for turns belongs to the second battle alone and has to be gone again in the
        // third.
        EXPECT_EQ(Find("Turns").IsActive(), battle == 2);
        fight.Input.Gate.SetCanInterrupt(false);   // something moves
        // While the gate is shut the tap is lost, not kept: after it opens, pauses goes to 1 and
        // not to 2.
        Tap("Pause");
        EXPECT_EQ(pauses, 0);
        fight.Input.Gate.SetCanInterrupt(true);
        Tap("Pause");
        EXPECT_EQ(pauses, 1);
        fight.Health.InflictDamage(6);
        EXPECT_THAT(TextOf("Health/Label"), testing::HasSubstr("34"));

        hud->Dispose();
        Pass(0.1f);
        // The screen is closed but the fight still changes. A subscription left over would now
        // reach for views that are no longer in use.
        fight.Health.InflictDamage(1);
    }
}

TEST_F(BattleHud, the_hero_s_own_face_stands_beside_his_health) {
    HudFight fight(Cards, kHand, kDeck);
    // Set before the hud opens. The picture follows the skin, not just the hero.
    fight.Look = {.HeroId = "Mage", .SkinId = "MageStars"};
    const auto hud = Open(fight);
    EXPECT_EQ(Find("Portrait").Get<platform::Image>()->Sprite(), "portrait:Mage stars");
    hud->Dispose();
}

TEST_F(BattleHud, a_screen_that_covered_it_has_stopped_nothing) {
    HudFight fight(Cards, kHand, kDeck);
    BattleUiModel model = fight.Model();
    model.AutoBattleAvailable = true;
    const auto hud = Open(fight);
    hud->Bind(std::move(model));

    // What happens until ShowInLayer() finds no visible screen. The hud has to take the state from
    // the fight when it returns, not from events it has heard.
    hud->HideInLayer();
    hud->TurnGate().Use().Dispose();   // the first turn opens
    fight.Input.ToggleAutoBattle();
    hud->ShowInLayer();
    Pass(0.1f);   // no finger meets half a screen
    Tap("EndTurn");
    EXPECT_EQ(fight.Input.TurnsEnded, 1);
    EXPECT_FALSE(Find("StartAuto").IsActive());
    Tap("StopAuto");
    EXPECT_FALSE(fight.Input.AutoBattle);
    {
        // A lesson that holds the hand locks the automatic battle as well; the button stays
        // visible. The lock ends with this block.
        const ScopedUse lesson(hud->HandGate().Use());
        EXPECT_FALSE(Find("StartAuto").Get<platform::Button>()->IsInteractable());
    }
    EXPECT_TRUE(Find("StartAuto").Get<platform::Button>()->IsInteractable());

    hud->HideInLayer();
    // The foes' turn begins under cover, so its shade still has to be faded in after the return: 0
    // at first, 1 after 0.3 seconds.
    Forget(hud->TurnEndAsync(), "turn");
    hud->ShowInLayer();
    EXPECT_TRUE(Find("FoesBadge").IsActive());
    const auto& shade = *Find("FoesTurn").Get<platform::CanvasGroup>();
    EXPECT_EQ(shade.Alpha(), 0);   // no flash before it fades in
    Pass(0.3f);
    EXPECT_EQ(shade.Alpha(), 1);

    // The first turn is only heard and seen; a later one gives the cards back, too.
    Forget(hud->FirstTurnStartAsync(), "turn");
    Pass(0.3f);
    EXPECT_FALSE(Find("FoesTurn").IsActive());
    EXPECT_FALSE(ViewOf(CardType::Shield).Usable());
    Forget(hud->TurnStartAsync(), "turn");
    EXPECT_TRUE(ViewOf(CardType::Shield).Usable());
}

TEST_F(BattleHud, a_new_hand_is_asked_for_first) {
    HudFight fight(Cards, kHand, kDeck);
    const auto hud = Open(fight);
    hud->TurnGate().Use().Dispose();
    Tap("Deck");
    // The question names the price before anything is spent. B declines and leaves the hand alone,
    // A accepts.
    EXPECT_THAT(TextOf("DialogScreen/Words"), testing::HasSubstr("2 points"));
    Tap("DialogScreen/B");
    EXPECT_EQ(fight.Input.HandsDropped, 0);
    Tap("Deck");
    Tap("DialogScreen/A");
    EXPECT_EQ(fight.Input.HandsDropped, 1);

    fight.ActionPoints.SpendPoints(3);   // one is left, and a new hand costs two
    Tap("Deck");
    // Without enough points the question does not even come up.
    EXPECT_FALSE(Find("DialogScreen").IsActiveInHierarchy());
    EXPECT_EQ(fight.Input.HandsDropped, 1);
}

TEST_F(BattleHud, who_goes_on_tapping_on_the_foes_turn_does_not_end_his_own) {
    HudFight fight(Cards, kHand, kDeck);
    const auto hud = Open(fight);
    hud->TurnGate().Use().Dispose();
    const auto& button = *Find("EndTurn").Get<platform::Button>();
    // The tap that ends the turn is time 0. In the first three rows no more than 11 tenths lie
    // between two taps: 0, 11, 22 and so on. In the others there is a gap of at least 14: from 0
    // to 14, from 3 to 18, from 0 to 17. There a tap ends the turn once it is open; in the last
    // row 17 is one tenth too early and 24 counts.
    const struct {
        const char* Who;
        int Foes;   // tenths of a second, as all here; his own turn opens 3 later
        std::vector<int> Touches;
        bool Ends;
    } players[] = {{"taps at one last foe", 10, {11, 22, 33, 44}, false},
                   {"taps at several", 15, {11, 22, 33, 44}, false},
                   {"taps quickly", 30, {6, 12, 18, 24, 30, 36, 42}, false},
                   {"has waited", 10, {14}, true},
                   {"has touched twice", 15, {3, 18}, true},
                   {"is a little too quick", 15, {17, 24}, true}};
    for (const auto& player : players) {
        SCOPED_TRACE(player.Who);
        Tap("EndTurn");
        const int ended = fight.Input.TurnsEnded;
        // Keeps the turn closed as the fight would, until three tenths after the foes have
        // finished.
        auto turn = hud->TurnGate().Use();
        Forget(hud->TurnEndAsync(), "turn");
        for (int tenth = 1; tenth <= player.Touches.back(); ++tenth) {
            if (tenth == player.Foes) Forget(hud->TurnStartAsync(), "turn");
            if (tenth == player.Foes + 3) turn.Dispose();
            if (std::ranges::count(player.Touches, tenth) > 0) Tap("EndTurn");
            else Pass(0.1f);
        }
        EXPECT_EQ(fight.Input.TurnsEnded > ended, player.Ends);
        EXPECT_EQ(button.IsInteractable(), player.Ends);   // and looks so
        // Two ways to wake the button: a pause of 1.5 seconds, or a touch on something else. The
        // next player needs it open for his first tap.
        player.Foes == 10 ? Pass(1.5f) : Tap("Slot1");     // he stops, or has seen his turn
        EXPECT_TRUE(button.IsInteractable());
    }
}

TEST_F(BattleHud, points_that_change_leave_the_one_button_that_a_lesson_has_opened) {
    HudFight fight(Cards, kHand, kDeck);
    const auto hud = Open(fight);
    const ScopedUse lesson(hud->TurnGate().Use());
    BattleScreen& view = *hud->VisibleView();
    // Done by hand, as a lesson does it while it keeps the gate closed for the rest.
    view.EndTurnButton->SetInteractable(true);
    // A change of points makes the hud look at its buttons again, and that must not undo the line
    // above.
    fight.ActionPoints.SpendPoints(1);
    EXPECT_TRUE(view.EndTurnButton->IsInteractable());
    EXPECT_FALSE(view.DropHandButton->IsInteractable());
}

TEST_F(BattleHud, a_toast_gives_way_to_the_next_and_none_outlives_the_battle) {
    auto& toasts = Program.Services->Get<INotificationView>();
    const auto first = toasts.ShowNotification(NotificationType::Trick, 2);
    Pass(0.3f);
    EXPECT_EQ(TextOf("Trick/Toast/Label"), "Feint: points +2");
    const auto second = toasts.ShowNotification(NotificationType::Concentration, -1);
    // Cancelled at once, before another frame; its caller need not wait for the old toast to fade.
    EXPECT_EQ(first.Status(), TaskStatus::Cancelled);
    Pass(0.3f);
    EXPECT_FALSE(Find("Trick").IsActive());
    EXPECT_EQ(TextOf("Concentration/Toast/Label"), "Concentration: points -1");
    Pass(1.5f);
    EXPECT_EQ(second.Status(), TaskStatus::Succeeded);

    // This one types. A tap on words that still come only says that they have been read.
    const auto plot = toasts.ShowNotification(NotificationType::PlotEnemyMessage, std::string("Dungeon0.1"));
    Pass(0.22f);
    EXPECT_EQ(Program.Services->Get<platform::Audio>().CountPlaying("event:/UI/writing"), 1);
    Tap("Tap");
    Pass(3);
    // The tap has completed the words and no more. This kind does not leave by itself, not even
    // after three seconds, but waits for a second tap.
    EXPECT_FALSE(plot.IsDone());
    Tap("PlotEnemyMessage/Speech/Portrait");   // the words themselves take no tap away
    EXPECT_EQ(plot.Status(), TaskStatus::Succeeded);

    const auto last = toasts.ShowNotification(NotificationType::CleanFloor);
    BattleToken.Cancel();
    Pass(0.1f);
    EXPECT_EQ(last.Status(), TaskStatus::Cancelled);
}

TEST_F(BattleHud, a_toast_can_be_held_and_sent_away) {
    // Builds the screen without the service, because the test needs its presenter to pause, resume
    // and hide it.
    const auto open = [&](NotificationType type, INotificationView::Message message) {
        return engine::Entry<NotificationScreenPresenter>(*Notification.Build(Program.Module(), {}, type, message));
    };
    const auto whole = open(NotificationType::Trick, 2);
    // The life of a toast is measured and not written down, so the rest holds for any duration
    // under the limit of 5 seconds.
    float lasts = 0;
    for (; lasts < 5 && !whole->ResultTask().IsDone(); lasts += 0.02f) Pass(0.02f);
    const auto held = open(NotificationType::Trick, 2);
    // Stops with 0.2 seconds left. The 0.1 of the pause do not count; after 0.15 more there are
    // 0.05 left and the toast is fading, and the last 0.1 end it.
    Pass(lasts - 0.2f);
    held->Pause();
    Pass(0.1f);
    held->Resume();   // with what was left when it was paused
    Pass(0.15f);
    EXPECT_FALSE(held->ResultTask().IsDone());
    EXPECT_EQ(Find("Trick").Get<platform::CanvasGroup>()->Alpha() < 1, true);
    Pass(0.1f);
    EXPECT_TRUE(held->ResultTask().IsDone());

    const auto speech = open(NotificationType::PlotEnemyMessage, std::string("Dungeon0.1"));
    Pass(0.3f);
    const auto gone = speech->HideAsync();
    // Hiding takes time: the result comes when the toast has gone, not when it is sent away.
    EXPECT_FALSE(speech->ResultTask().IsDone());
    Pass(1.1f);
    EXPECT_TRUE(gone.IsDone() && speech->ResultTask().IsDone());
}

TEST_F(BattleHud, a_toast_that_comes_takes_no_tap_from_the_buttons) {
    HudFight fight(Cards, kHand, kDeck);
    const auto hud = Open(fight);
    hud->TurnGate().Use().Dispose();
    const auto toast = Program.Services->Get<INotificationView>().ShowNotification(NotificationType::Trick, 2);
    Tap("EndTurn");
    EXPECT_EQ(fight.Input.TurnsEnded, 1);
}

TEST_F(BattleHud, the_player_confirms_beside_the_tile_he_means) {
    // The last column of a screen that is 1080 wide, where a button centred on the tile would hang
    // over the edge.
    const auto corner = ConfirmScreen.AskAsync(Program.Module(), {}, glm::vec2(1079, 300));
    Pass(0.1f);
    EXPECT_LT(PixelOf(Find("Yes")).x, 1080);   // moved in from the edge
    Tap("Yes");
    EXPECT_TRUE(corner.GetResult());
    const auto leave = ConfirmationScreen.AskAsync(Program.Module(), {}, "");
    Pass(0.1f);
    Tap("ConfirmationScreen/No");
    EXPECT_FALSE(leave.GetResult());
}

TEST_F(BattleHud, widgets_of_the_tutorials_show_wait_and_end) {
    // Small templates of the test's own, written before they are instantiated. They hold what the
    // two controllers refer to by name and little else.
    Content.Write("templates/test/Pile.xml", R"(
        <Rect name="Pile"> <FakeCardsStackController stack="One" shift="5 5"/>
          <Rect name="One" size="244 368"> <Panel style="card-common"/> </Rect> </Rect>)");
    Content.Write("templates/test/Arrow.xml", R"(
        <Rect name="Drag"> <CanvasGroup/> <DragArrowController arrow="Arrow" canvasGroup="."/> <Rect name="Arrow"/> </Rect>)");
    auto& templates = Program.Services->Get<platform::Templates>();
    SceneObject& root = Program.Ui().Root();

    auto& info = *templates.Instantiate("battle/CardInfo", &root).Get<CardInfoView>();
    info.SetData(Cards.GetStats({CardType::FireBall, 1}));
    EXPECT_EQ(TextOf("CardInfo/Rarity"), "Epic");
    EXPECT_THAT(TextOf("CardInfo/Words"), testing::HasSubstr("burns everybody"));
    info.Owner().Destroy();

    auto& message = *templates.Instantiate("battle/Message", &root).Get<MessageController>();
    const auto read = message.ShowUntilClick("AboutDeck", {});
    EXPECT_EQ(TextOf("Message/Speech/Label"), "These are the ten. In a fight you draw only from them.");
    Tap("Message/Next");   // the second tap on the words before
    // The tap came at once and is ignored; the same tap 0.4 seconds later ends the message.
    EXPECT_FALSE(read.IsDone());
    Pass(0.4f);
    Tap("Message/Next");
    EXPECT_TRUE(read.IsDone());
    EXPECT_FALSE(message.Owner().IsActive());

    auto& pile = *templates.Instantiate("test/Pile", &root).Get<FakeCardsStackController>();
    // Nine cards are drawn as five, the most the pile shows; three and one as they are; and for
    // none the template's own card remains. The same pile is used throughout, so copies from a
    // larger count have to go.
    for (const auto& [count, shown] : {std::pair{9, 5}, {3, 3}, {1, 1}, {0, 1}}) {
        pile.Initialize(count, RarityValue::Epic);
        EXPECT_EQ(int(pile.Owner().Children().size()), shown) << count;
        EXPECT_EQ(pile.Owner().Children().back()->Name(), "One");
    }

    // The arrow goes 0.2 + 0.7 s, then presses for a second and begins again, unless the player is at it.
    auto& arrow = *templates.Instantiate("test/Arrow", &root).Get<DragArrowController>();
    const auto place = [&] { return Find("Drag/Arrow").Place().LocalPosition().x; };
    bool isDragging = false;
    const auto handler = arrow.ShowWithHandler({0, 0}, {100, 0});
    handler->EnableOn([&] { return isDragging; });
    // The way ends after 0.9 seconds and the press after 1.9. At 1.5 the arrow rests on its
    // target; at 2.1 it has begun again and still waits out the first 0.2 at the start.
    Pass(1.5f);
    EXPECT_EQ(place(), 100);
    Pass(0.6f);
    EXPECT_EQ(place(), 0);
    isDragging = true;
    Pass(4);
    // While the condition holds the arrow finishes its way and stays at the target; without it
    // several rounds would have passed in four seconds.
    EXPECT_EQ(place(), 100);
    // From here the condition no longer counts, although isDragging is still true, and the arrow
    // returns to its start.
    handler->Dispose();
    Pass(1.5f);
    EXPECT_EQ(place(), 0);
    arrow.Hide();   // in the middle of a press
    Pass(1);
    EXPECT_EQ(place(), 0);
    // Hide() stops the motion where it is and leaves the arrow shrunk. Show() has to put the scale
    // back to 1.
    EXPECT_LT(Find("Drag/Arrow").Place().LocalScale().x, 0.95f);
    arrow.Show({0, 0}, {100, 0});
    EXPECT_EQ(Find("Drag/Arrow").Place().LocalScale().x, 1);
    arrow.StopOnEnd = true;   // which another showing has left
    arrow.ShowInWorldSpace({0, 0, 0}, {500, 200, 0});
    // The same times as above: on the target at 1.5, back at the start at 2.1. That it begins
    // again shows that the flag left over was reset.
    Pass(1.5f);
    EXPECT_NEAR(Find("Drag/Arrow").Place().Position().x, 500, 0.1f);
    Pass(0.6f);
    EXPECT_NEAR(Find("Drag/Arrow").Place().Position().x, 0, 0.1f);
}
