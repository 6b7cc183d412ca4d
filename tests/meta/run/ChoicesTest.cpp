#include "TemporaryFolder.h"
#include "meta/run/Choices.h"
#include "meta/run/SomeRun.h"
#include "platform/preferences/Preferences.h"
#include "rules/CardType.h"

using namespace meta;

namespace {

/// Ten cards, of which the player has no others.
struct Cards final : public virtual IPlayerCardsService, public virtual IDeckMetaService {
    // Gives the same stats whatever level is asked for. They are open to change, so that a test
    // can raise a card through a cast without an upgrade.
    struct Card final : public virtual ICardModel {
        explicit Card(CardStatsModel stats) : Stats(std::move(stats)) {}
        CardStatsModel GetStats() const override { return Stats; }
        CardStatsModel GetStats(int) const override { return Stats; }
        CardType Type() const override { return Stats.Type; }
        bool IsInPlayerLibrary() const override { return true; }
        int CurrentCount() const override { return 0; }
        bool IsNew() const override { return false; }
        void SetIsNew(bool) override {}
        bool LevelLimitReached() const override { return false; }
        CardUpgradeInfo UpgradeInfo() const override { return {}; }
        std::string DungeonIndex() const override { return {}; }
        Event<const ICardModel&>& EventChange() override { return Changed; }
        CardStatsModel Stats;
        Event<const ICardModel&> Changed;
    };
    int AllCardsCount() const override { return static_cast<int>(Deck.size()); }
    std::vector<Ref<ICardModel>> AvailableCards() const override { return Deck; }
    std::vector<Ref<ICardModel>> UnAvailableCards() const override { return {}; }
    // Finds no card, not even one from the deck. Code that is to be tested with this class has to
    // go through the lists.
    Ref<ICardModel> GetCardOrDefault(CardType) const override { return nullptr; }
    bool HasNotDefaultDeckChange() const override { return false; }
    void AddCard(CardType, int, CardObtaining) override {}
    void AddGift(CardType, int, CardObtaining) override {}
    void AddCards(std::span<const CardReward>, CardObtaining) override {}
    void UpgradeCard(ICardModel&) override {}
    Event<>& UpgradeCardEvent() override { return Changed; }
    // The same list as AvailableCards, so the player has no card outside his deck.
    std::vector<Ref<ICardModel>> DeckCards() const override { return Deck; }
    const DeckModel& CurrentDeck() const override { return Model; }
    std::vector<DeckModel> DeckModels() const override { return {}; }
    bool HasChanged() const override { return false; }
    void CheckCard() override {}
    void SetCurrentDeckCards(std::vector<CardType>) override {}
    Event<>& DeckChangeEvent() override { return Changed; }
    void TryChangeDeck(std::string_view) override {}
    bool TryChangeDeckName(std::string_view, std::string) override { return false; }
    std::string AddDeck() override { return {}; }
    bool TryRemoveDeck(std::string_view) override { return false; }
    std::vector<Ref<ICardModel>> Deck;
    DeckModel Model;
    Event<> Changed;
};

class Choices : public testing::Test {
protected:
    // Every card starts at level 1, and the tests that need better ones raise them afterwards. The
    // dungeon has to be entered here, since choices are kept in the dungeon in progress.
    Choices() {
        for (const auto type : Game.Constants.Values().DefaultDeck)
            Collection.Deck.push_back(New<Cards::Card>(Table.GetStats(type, 1)));
        Game.Enter("Dungeon0.4");
    }
    Ref<IChoiceStatus> Make(ChoiceType type) { return Factory.Create(type); }
    // Counts the statuses in the saved state of the run, whereas Service.Held gives the choice
    // itself.
    int Held() const { return static_cast<int>(Game.Player.CurrentInProgress->Statuses.size()); }
    // Plays one floor to a win. The choice is registered before the fight is finished, because
    // finishing ends its status and it could not be found afterwards.
    void Fight(int room, int health = 10) {
        Service.RegisterLastChoice();
        Game.Finish(room, {.Win = true, .CurrentHp = health});
    }

    // The order of these members matters: each is built from references to those above it, and the
    // service at the end needs nearly all of them.
    SomeRun Game;
    const CardsService& Table = Game.Cards;
    Cards Collection;
    TemporaryFolder Folder;
    platform::Preferences Settings{Folder / "preferences"};
    platform::Localization Texts{platform::ContentPaths::Find(), Settings, "en"};
    AnalyticsTempState Used;
    engine::SaveProvider<AnalyticsTempState> Save{Game.Storage, Used, Game.Pending};
    // Collection is passed twice, once for the player's cards and once for his deck.
    ChoiceFactory Factory{Game.Tables, Table, Collection, Collection, Game.Chance};
    ChoiceService Service{Factory, *Game.Progress, Table, Texts, Save, Game.Chance};
};

}   // namespace

TEST_F(Choices, last_over_a_floor_without_one_and_are_not_offered_twice_in_a_row) {
    Service.ApplyStatus(Make(ChoiceType::FastStart));
    for (const auto& choice : Service.GetModels())
        EXPECT_NE(choice->GetType(), ChoiceType::FastStart) << "a peaceful room lies between";
    Fight(0);
    EXPECT_EQ(Held(), 0);
    // The heal always stands first, and the other two are drawn by chance and must differ from
    // each other. FastStart stays out because it was the last one taken.
    for (int i = 0; i < 50; ++i) {
        const auto offered = Service.GetModels();
        ASSERT_EQ(offered.size(), 3u);
        EXPECT_EQ(offered[0]->GetType(), ChoiceType::Healing);
        EXPECT_NE(offered[1]->GetType(), offered[2]->GetType());
        for (const auto& choice : offered) EXPECT_NE(choice->GetType(), ChoiceType::FastStart);
    }
    // Brings the last choice back on a floor where none was taken. The second call must not add it
    // again, so one status is held and the list of used choices names it once.
    Service.TryReapplyLastChoice();
    Service.TryReapplyLastChoice();
    EXPECT_EQ(Held(), 1);
    EXPECT_EQ(Service.GetUsedChoices(), "[\"FastStart\"]");
}

TEST_F(Choices, a_heal_acts_at_once_and_ends_the_choice_before_it) {
    Service.ApplyStatus(Make(ChoiceType::FastStart));
    // Leaves the hero with 7 of his 40 points, from which the sums below start.
    Fight(0, 7);
    EXPECT_FALSE(Game.Progress->CurrentDungeon()->ChoiceTaken());
    EXPECT_EQ(Service.Held(), nullptr) << "the fight has ended it";
    Service.ApplyStatus(New<HealingStatus>(25.f));
    EXPECT_TRUE(Game.Progress->CurrentDungeon()->ChoiceTaken());
    // 25 percent of the full 40 points are 10, and 7 + 10 = 17.
    EXPECT_EQ(Game.Progress->CurrentDungeon()->Health().Value().CurrentPoints, 17);
    // The heal has become the last choice and leaves no status, so there is nothing to bring back.
    Service.TryReapplyLastChoice();
    EXPECT_EQ(Held(), 0);

    // Without a fight between them the second choice takes the place of the first, and the two do
    // not add up.
    for (const auto type : {ChoiceType::FastStart, ChoiceType::Stiffening}) Service.ApplyStatus(Make(type));
    EXPECT_EQ(Held(), 1) << "no fight has ended the first one";
    EXPECT_EQ(Service.Held()->GetType(), ChoiceType::Stiffening) << "he is told what he gives up";
    Service.ApplyStatus(New<HealingStatus>(100.f));
    EXPECT_EQ(Held(), 0);
    // A heal of 100 percent would lead from 17 to 57 and stops at the full 40.
    EXPECT_EQ(Game.Progress->CurrentDungeon()->Health().Value().CurrentPoints, 40);
}

TEST_F(Choices, that_could_change_nothing_are_not_offered) {
    for (const auto& card : Collection.Deck) {
        // A reference, because the change has to reach the card in the deck and not a copy.
        auto& stats = dynamic_cast<Cards::Card&>(*card).Stats;
        stats.Level = Table.GetMaxLevel(stats.RarityValue) - 1;   // the highest is not lent
    }
    // With every card one level below its highest, a lent upgrade would reach the highest level,
    // so none is left to offer.
    for (int i = 0; i < 50; ++i) {
        for (const auto& choice : Service.GetModels()) EXPECT_NE(choice->GetType(), ChoiceType::RandomUpgrade);
    }
}

TEST_F(Choices, lend_a_card_that_the_deck_lacks_as_good_as_the_best_of_its_rarity) {
    auto& best = dynamic_cast<Cards::Card&>(*Collection.Deck.front()).Stats;
    // Raises one card, so that its rarity has a best level of 4 while the best of the others stays
    // at 1.
    best.Level = 4;
    for (int i = 0; i < 100; ++i) {
        const auto gift = Make(ChoiceType::RandomCardInDeck);
        const CardKey lent = *dynamic_cast<const RandomCardStatus&>(*gift).CardKey;
        const auto rarity = Table.GetDef(lent.Type).RarityValue;
        EXPECT_NE(rarity, RarityValue::Special);
        // The level follows the best card of the same rarity in the deck. A lent card of the first
        // card's rarity comes at 4, any other at 1.
        EXPECT_EQ(lent.Level, rarity == best.RarityValue ? 4 : 1);
        for (const auto& card : Collection.Deck) EXPECT_NE(card->Type(), lent.Type);
    }
}

TEST_F(Choices, say_how_much_health_they_move) {
    using Values = std::vector<std::variant<int, std::string>>;
    // With 10 points, 3 and 5 percent are 0.3 and 0.5, and both are told as 1. With 200 they are 6
    // and 10. The second argument of the status is told first.
    Game.Progress->UpdateHealth(10, 10);
    EXPECT_EQ(Service.GetDescriptionValues(DecompositionStatus(5, 3)), (Values{1, 1}));
    Game.Progress->UpdateHealth(200, 200);
    EXPECT_EQ(Service.GetDescriptionValues(DecompositionStatus(5, 3)), (Values{6, 10}));
    // An upgrade moves no health, so the name of the card is told in its place, in the player's
    // language.
    EXPECT_EQ(Service.GetDescriptionValues(RandomUpgradeStatus(1, CardType::Kick)),
              (Values{Texts.Text(Table.GetDef(CardType::Kick).Name)}));
}
