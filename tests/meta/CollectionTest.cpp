/*
 * Checks how cards are gained, how decks are named, changed and marked as having news, and how
 * rewards are drawn. Each test gets a game of its own from the fixture, and its services share
 * that game's state: a card added through one shows up in the decks, the analytics events and the
 * saved state. Some tests lay a save or a source of chance under the game, which has to happen
 * before the services concerned are first asked for.
 */
#include "SavedGame.h"
#include "base/Random.h"
#include "base/log/EngineLog.h"
#include "meta/cards/Collection.h"
#include "meta/worlds/UniverseService.h"
#include "rules/CardType.h"

using namespace meta;

namespace {

// Content stands before Game because Game is built from it and must be destroyed first. The
// services are fetched at each call, not when the fixture is built, which leaves a test time to
// prepare the game.
struct Collection : testing::Test {
    const TestContent Content;
    SavedGame Game{Content};
    IPlayerCardsService& Cards() { return Game.Get<IPlayerCardsService>(); }
    IDeckMetaService& Decks() { return Game.Get<IDeckMetaService>(); }
};

/// Draws the shares that the test gives.
struct Loaded final : Random {
    float Unit() override { return Share; }
    // The bound is ignored and the first choice always taken, so only Share decides the outcome.
    int Below(int) override { return 0; }
    float Share = 0;
};

std::vector<std::string> Names(const IDeckMetaService& decks) {
    std::vector<std::string> names;
    for (const auto& deck : decks.DeckModels()) names.push_back(deck.Name);
    return names;
}

}   // namespace

TEST_F(Collection, tells_a_new_card_and_whether_the_lesson_about_the_deck_still_makes_sense) {
    // HasNotDefaultDeckChange turns true in the two Shop cases alone, whether the card was owned
    // before or not. IsNew does not depend on where the card came from.
    struct Case {
        CardType Type;
        CardObtaining Obtaining;
        bool IsNew, ChangesDeck;
    };
    for (const Case& it : std::vector<Case>{
             {CardType::Exile, CardObtaining::Battle, false, false},   // it can be found from the start
             {CardType::FireBall, CardObtaining::Battle, true, false},
             {CardType::FireBall, CardObtaining::Shop, true, true},
             {CardType::BasicAttack, CardObtaining::Battle, false, false},   // every player has it
             {CardType::BasicAttack, CardObtaining::Shop, false, true},
             {CardType::FireBall, CardObtaining::DailyReward, true, false},   // nobody has chosen it
         }) {
        SCOPED_TRACE(int(it.Type));
        // Each case starts from fresh content, since FireBall would no longer be new after the
        // case before.
        const TestContent content;
        SavedGame game(content);
        auto& cards = game.Get<IPlayerCardsService>();
        // This has to be asked before the card is added, because afterwards the answer is true in
        // any case.
        const bool wasThere = cards.HasCard(it.Type);
        cards.AddCard(it.Type, 3, it.Obtaining);
        const auto card = cards.GetCardOrDefault(it.Type);
        EXPECT_EQ(card->IsNew(), it.IsNew);
        EXPECT_EQ(cards.HasNotDefaultDeckChange(), it.ChangesDeck);
        // The first copy of an unknown card becomes the card itself. Of three copies two are left
        // to count, while an owned card counts all three.
        EXPECT_EQ(card->CurrentCount(), wasThere ? 3 : 2);
        // A card that was not there goes to the end of the list. Otherwise the list still ends
        // with Shield.
        EXPECT_EQ(cards.AvailableCards().back()->Type(), wasThere ? CardType::Shield : it.Type);
    }
}

TEST_F(Collection, reports_each_kind_once) {
    // Exile comes in two entries of 1 and 2 copies. They make one event, and one of the three
    // copies becomes the card, which leaves 2.
    Cards().AddCards(std::vector<CardReward>{{CardType::Exile, 1}, {CardType::Soft, 50}, {CardType::Exile, 2}},
                     CardObtaining::Battle);
    EXPECT_EQ(Game.Analytics.Events,
              (std::vector<scripted::LoggedEvent>{{"card_acquired_Exile", {}}, {"card_acquired_Soft", {}}}));
    EXPECT_EQ(Cards().GetCardOrDefault(CardType::Exile)->CurrentCount(), 2);
    // Currency is reported like a card but never becomes one in the collection.
    EXPECT_FALSE(Cards().GetCardOrDefault(CardType::Soft));
}

TEST_F(Collection, stays_as_it_is_when_the_shop_gives_coins) {
    Cards().AddCard(CardType::Soft, 100, CardObtaining::Shop);
    EXPECT_FALSE(Cards().HasNotDefaultDeckChange());
}

TEST_F(Collection, decks_have_names_of_their_own_and_one_always_stays) {
    const std::string plain = Decks().CurrentDeck().Name;
    // This is the only deck, so it cannot be removed.
    EXPECT_FALSE(Decks().TryRemoveDeck(plain));
    // A new deck takes the plain name if it is free, otherwise the name with the lowest free
    // number. Once the first deck is called Fire, the plain name is given out again.
    EXPECT_EQ(Decks().AddDeck(), plain + " 1");
    EXPECT_EQ(Decks().AddDeck(), plain + " 2");
    EXPECT_FALSE(Decks().TryChangeDeckName(plain, plain + " 1"));
    int changes = 0;
    Decks().DeckChangeEvent().SubscribeForever([&] { ++changes; });
    EXPECT_TRUE(Decks().TryChangeDeckName(plain, "Fire"));
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Decks().AddDeck(), plain);

    // Switching, setting the cards and removing a deck that is not in use raise one event between
    // them, so the count goes from 1 to 2. Removing the current deck raises the third.
    Decks().TryChangeDeck(plain + " 2");
    Decks().SetCurrentDeckCards({CardType::Shield, CardType::Shield});
    EXPECT_EQ(Decks().DeckCards().size(), 2u);
    // Two copies in the deck stand for the same card of the player, so the entries are equal.
    EXPECT_EQ(Decks().DeckCards()[0], Decks().DeckCards()[1]);
    EXPECT_TRUE(Decks().TryRemoveDeck(plain + " 1"));
    EXPECT_EQ(changes, 2);
    EXPECT_TRUE(Decks().TryRemoveDeck(plain + " 2"));
    EXPECT_EQ(changes, 3);
    // When the current deck is removed, the first one in the list takes its place.
    EXPECT_EQ(Decks().CurrentDeck().Name, "Fire");
    EXPECT_EQ(Names(Decks()), (std::vector<std::string>{"Fire", plain}));
}

TEST_F(Collection, the_deck_has_news_until_they_were_seen) {
    EXPECT_FALSE(Decks().HasChanged());
    Cards().AddCard(CardType::FireBall, 1, CardObtaining::Battle);
    // CheckCard does not take away the news of a new card, which lasts until SetIsNew(false). The
    // news that a card can be upgraded, below, is settled by CheckCard.
    Decks().CheckCard();
    EXPECT_TRUE(Decks().HasChanged());
    Cards().GetCardOrDefault(CardType::FireBall)->SetIsNew(false);
    EXPECT_FALSE(Decks().HasChanged());
    // CardNeed is the number of copies for the next upgrade, so this gift makes the upgrade
    // possible.
    Cards().AddCard(CardType::BasicAttack, Cards().GetCardOrDefault(CardType::BasicAttack)->UpgradeInfo().CardNeed(),
                    CardObtaining::Battle);
    EXPECT_TRUE(Decks().HasChanged());
    Decks().CheckCard();
    EXPECT_FALSE(Decks().HasChanged());
}

TEST_F(Collection, goes_on_without_cards_that_an_update_took_away) {
    // Log lines are dropped while the damaged save is in use. The output is shared by the whole
    // program, so the last line of the test must set it back.
    EngineLog::SetOutput([](const EngineLog::Line&) {});
    // Type 99 does not exist, and no deck has the Id 7. The game should fall back to the deck that
    // is there and leave out the unknown cards, so that 0, 99, 0 becomes two BasicAttack.
    Game.Keep(R"({"DecksState": {"CurrentDeckId": 7, "Decks": [{"Id": 2, "Name": "Old", "Cards": [0, 99, 0]}],
        "CardStates": [{"Type": 99, "CardAll": 5}, {"Type": 0, "CardAll": 3, "Level": 2}]},
        "RewardState": {"Loot": [99]}})",
              13);
    EXPECT_EQ(Cards().AvailableCards().size(), 1u);
    EXPECT_EQ(Decks().CurrentDeck().Cards, (std::vector{CardType::BasicAttack, CardType::BasicAttack}));
    EXPECT_EQ(Game.Player().DecksState.CardStates.front().CardAll, 5);   // in case it comes back
    auto& universe = Game.Get<IUniverseService>();
    // Nothing is compared here: with an unknown card in the loot, the reward only has to be made
    // without an exception.
    Game.Get<ICardRewardService>().GetDungeonReward(*universe.GetDungeon("Dungeon0.1"), 3, true, false);
    EngineLog::SetOutput({});
}

TEST_F(Collection, the_first_pass_of_a_dungeon_gives_its_cards_and_opens_its_kinds) {
    auto& rewards = Game.Get<ICardRewardService>();
    auto& universe = Game.Get<IUniverseService>();
    IDungeonModel& dungeon = *universe.GetDungeon("Dungeon0.1");
    const auto total = [](const std::vector<CardReward>& cards) {
        int count = 0;
        for (const auto& card : cards) count += card.Count;
        return count;
    };
    EXPECT_EQ(total(rewards.GetDungeonReward(dungeon, 2, false, false)), 2);
    // The first pass adds its extra draws and one copy for each entry of FirstPassCard to the 2
    // that were asked for.
    EXPECT_EQ(total(rewards.GetDungeonReward(dungeon, 2, true, false)),
              2 + dungeon.Def().FirstPassCardDrop + int(dungeon.Def().FirstPassCard.size()));

    const auto isOpen = [&](std::string_view dungeonId, bool passed) {
        // With 500 draws a kind that can come is all but certain to show up, so its absence means
        // that it is closed.
        for (const auto& card : rewards.GetDungeonReward(dungeon, 500, passed, false)) {
            // The fixed cards of a first pass do not prove that a kind is open. A card listed
            // there once must come at least twice to count as drawn.
            const bool isDrawn = card.Count > std::ranges::count(dungeon.Def().FirstPassCard, card.CardType);
            if (isDrawn && Game.Get<meta::ICardsService>().GetDef(card.CardType).OpenAfterDungeon == dungeonId)
                return true;
        }
        return false;
    };
    EXPECT_FALSE(isOpen("Dungeon0.1", false));
    // The pass that is just being rewarded already opens the dungeon's own kinds, before
    // MarkDungeonPass has been called.
    EXPECT_TRUE(isOpen("Dungeon0.1", true));
    universe.MarkDungeonPass(dungeon);
    EXPECT_TRUE(isOpen("Dungeon0.1", false));
    EXPECT_FALSE(isOpen("Dungeon0.2", true));
    // Once the dungeon is marked, a further pass brings the smaller set of extras:
    // OtherPassCardDrop and no fixed cards.
    EXPECT_EQ(total(rewards.GetDungeonReward(dungeon, 2, true, false)), 2 + dungeon.Def().OtherPassCardDrop);

    // Loot holds kinds and not copies, so the repeated card is kept once, and currency is left
    // out.
    rewards.AddToLoot(std::vector{CardType::TitansWrath, CardType::Soft, CardType::TitansWrath});
    EXPECT_EQ(Game.Player().RewardState.Loot, std::vector{CardType::TitansWrath});
}

TEST_F(Collection, only_the_rarities_that_can_come_share_the_chance) {
    Loaded chance;
    Game.Services->Borrow<Loaded, Random>(chance);
    auto& rewards = Game.Get<ICardRewardService>();
    // Rare weighs 30 and Epic 10, and the 60 belongs to a rarity that is not offered. Rare
    // therefore gets 30 of 40, or 0.75, and the two draws lie just on either side of that.
    const CardDropChance weights{60, 30, 10, 0, 0};
    const auto draw = [&](float share) {
        chance.Share = share;
        const std::vector rarities{RarityValue::Rare, RarityValue::Epic};
        // The number of the rarity serves as the card count, so Count tells which rarity was
        // drawn.
        const auto number = [](RarityValue rarity) { return int(rarity); };
        return rewards.GetFromAllCardsRewardForOffer(number, weights, rarities, {}).Count;
    };
    EXPECT_EQ(draw(0.74f), int(RarityValue::Rare));
    EXPECT_EQ(draw(0.76f), int(RarityValue::Epic));
}
