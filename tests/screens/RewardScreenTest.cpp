/*
 * Drives the reward screen with taps and simulated time and checks the player's cards, the models
 * behind the card views and the moment at which the screen's task ends. A test calls Open, which
 * returns that task while the screen still waits for taps, then picks views by card type and reads
 * their state. The grant argument decides whether opening the screen adds the copies. Taps start
 * movements that take time, so the tests let time pass after a tap before they look at its result.
 */
#include "CardsSketch.h"
#include "meta/cards/Screens.h"
#include "meta/player/Currency.h"
#include "screens/cards/RewardScreen.h"

using namespace screens;
using meta::CardObtaining;
using meta::CardReward;

namespace {

class Rewards : public testing::Test, public CardsSketch {
protected:
    // The task is returned and not awaited, because the test itself has to move time and tap for
    // the screen to end. Without another grant, the copies are added as the screen opens.
    Task<> Open(std::vector<CardReward> rewards, meta::RewardGrant grant = meta::RewardGrant::OnShow) {
        const auto closed =
            meta::RewardScreen.AskAsync(Program.Module(), {}, std::move(rewards), grant, CardObtaining::Battle);
        Pass(4);   // dealt and spread
        return closed;
    }
    std::vector<RewardController*> CardViews() {
        std::vector<RewardController*> cards;
        Program.Ui().Root().CollectInChildren(cards);
        return cards;
    }
    // Gives the first view of that type, so it cannot tell apart two rewards of the same card. A
    // missing card throws and fails the test with a message instead of handing on a null pointer.
    RewardController& ViewOf(CardType type) {
        for (RewardController* card : CardViews())
            if (card->Model().Stats.Type == type) return *card;
        throw std::runtime_error("the card is not on the screen");
    }
    // Looks at the card and at the moving parts below it. The comparison is exact, so a turn has
    // to end by setting the identity rotation; one that stops a rounding error away from it counts
    // as askew.
    bool LiesFlat(const RewardController& card) {
        std::vector<platform::Moves*> moves;
        card.Owner().CollectInChildren(moves);
        for (const auto* part : moves)
            if (part->Owner().Place().LocalRotation() != glm::quat(1, 0, 0, 0)) return false;
        return card.Owner().Place().LocalRotation() == glm::quat(1, 0, 0, 0);
    }
};

TEST_F(Rewards, cards_are_his_before_he_has_seen_them_and_money_is_not_paid_here) {
    const int coins = Get<meta::ICurrencyService>().Soft().Value();
    const int copies = Card(CardType::Grenade).CurrentCount();
    const auto closed = Open({{CardType::Grenade, 3}, {CardType::Kick, 2}, {CardType::Soft, 500}});

    EXPECT_EQ(Card(CardType::Grenade).CurrentCount(), copies + 3);
    EXPECT_EQ(Card(CardType::Kick).CurrentCount(), 1);   // the first copy is the card itself
    EXPECT_EQ(Get<meta::ICurrencyService>().Soft().Value(), coins);
    EXPECT_FALSE(ViewOf(CardType::Kick).Model().IsShown);
    EXPECT_FALSE(closed.IsDone());
}

TEST_F(Rewards, whoever_grants_them_himself_gets_the_same_picture_and_no_copies) {
    // The two Grenade rewards are counted separately from the same start: with 4 copies owned, the
    // views would show 7 and 6, not 7 and 9.
    const int copies = Card(CardType::Grenade).CurrentCount();
    const auto closed =
        Open({{CardType::Grenade, 3}, {CardType::Grenade, 2}, {CardType::Pray, 1}}, meta::RewardGrant::Afterwards);

    EXPECT_EQ(Card(CardType::Grenade).CurrentCount(), copies);
    std::vector<int> shown;
    for (const auto* card : CardViews()) shown.push_back(card->Model().Info.CurrentCount);
    EXPECT_THAT(shown, testing::UnorderedElementsAre(copies + 3, copies + 2, 1));   // none knows of the others
    EXPECT_TRUE(ViewOf(CardType::Pray).Model().IsNew);
    EXPECT_FALSE(closed.IsDone());
}

TEST_F(Rewards, what_he_has_got_before_is_shown_as_it_came) {
    const std::vector<CardReward> rewards = {{CardType::Kick, 2}, {CardType::Grenade, 3}};
    // The cards are in the collection before the screen opens, so Kick has to be shown as new
    // although the player already holds it by then.
    Get<meta::IPlayerCardsService>().AddCards(rewards, CardObtaining::Shop);
    const auto closed = Open(rewards, meta::RewardGrant::Already);
    EXPECT_TRUE(ViewOf(CardType::Kick).Model().IsNew);
    EXPECT_FALSE(ViewOf(CardType::Grenade).Model().IsNew);
}

TEST_F(Rewards, no_card_is_called_ready_that_the_players_level_holds_back) {
    auto& cards = Get<meta::IPlayerCardsService>();
    // Copies and coins are supplied first, so that neither is short for the upgrade. With Grenade
    // one level up, its further copies must not make it ready, while Shield, which was not
    // upgraded, is.
    cards.AddCard(CardType::Grenade, 30, CardObtaining::Battle);
    Get<meta::ICurrencyService>().ChangeCurrencyValue(meta::CurrencyType::Soft, 5000, "test");
    cards.UpgradeCard(Card(CardType::Grenade));
    const auto closed = Open({{CardType::Grenade, 5}, {CardType::Shield, 5}});
    EXPECT_FALSE(ViewOf(CardType::Grenade).Model().CanUpgrade);
    EXPECT_TRUE(ViewOf(CardType::Shield).Model().CanUpgrade);
}

TEST_F(Rewards, each_tap_turns_a_card_and_the_last_one_ends_the_screen) {
    const auto closed = Open({{CardType::BasicAttack, 1}, {CardType::Shield, 1}});
    // Cards turn in the order of the rewards, so Shield ignores a tap as long as BasicAttack lies
    // face down.
    Tap(ViewOf(CardType::Shield).Owner());   // not its turn yet
    Pass(2);
    EXPECT_FALSE(ViewOf(CardType::Shield).Model().IsShown);

    Tap(ViewOf(CardType::BasicAttack).Owner());
    Pass(2);
    EXPECT_TRUE(ViewOf(CardType::BasicAttack).Model().IsShown);
    EXPECT_FALSE(ViewOf(CardType::Shield).Model().IsShown);
    Tap(ViewOf(CardType::Shield).Owner());
    Pass(2);
    EXPECT_TRUE(ViewOf(CardType::Shield).Model().IsShown);

    EXPECT_FALSE(closed.IsDone());
    // Turning the last card does not close the screen; it takes this further tap and a moment for
    // the screen to go.
    Tap("Next");
    Pass(0.5f);
    EXPECT_TRUE(closed.IsDone());
    EXPECT_TRUE(CardViews().empty());
}

/// Wherever the turn of a card is when all are opened, none stays on its edge or askew, also not for the next screen,
/// which gets the same views.
TEST_F(Rewards, all_are_opened_in_the_middle_of_a_turn) {
    // The rounds run one after the other in the same program, so a rotation left over from one
    // would show in the next. Granting is left to the caller, so no round adds copies.
    for (const float later : {0.3f, 0.9f, 1.7f, 2.0f, 2.3f}) {   // it trembles, turns away, turns in
        SCOPED_TRACE(later);
        const auto closed = Open({{CardType::TitansWrath, 1}, {CardType::Shield, 4}, {CardType::Hard, 5}},
                                 meta::RewardGrant::Afterwards);
        Tap(ViewOf(CardType::TitansWrath).Owner());
        Pass(later);
        // While cards are still hidden, this tap opens them all and keeps the screen; the same
        // button closes it below.
        Tap("Next");
        Pass(3);
        ASSERT_EQ(CardViews().size(), 3u);
        for (const RewardController* card : CardViews()) {
            EXPECT_TRUE(card->Model().IsShown);
            EXPECT_TRUE(LiesFlat(*card));
        }
        Tap("Next");
        Pass(0.5f);
        ASSERT_TRUE(closed.IsDone());
    }
}

TEST_F(Rewards, nothing_won_is_closed_with_one_tap) {
    const auto closed = Open({});
    Tap("Next");
    Pass(0.5f);
    EXPECT_TRUE(closed.IsDone());
}

}   // namespace
