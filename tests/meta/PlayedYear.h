/*
 * Plays a free player's days one after another so that a test can read how his wealth grows.
 * PlayDay builds a fresh game on the same saved content and takes the gifts; then for each run it
 * sets the clock, checks the offers, plays if there is energy, and spends. A run's result is
 * thrown first, its rooms are played to fit, and the rewards go through the services. The throws
 * made here come from Chance, which the game borrows too, so an extra draw shifts what follows.
 * Subclasses may replace the run, the deck and the spending.
 */
#pragma once
// The game of somebody who never pays, day by day: the real services with a set clock, and everything but the fights.
#include <fmt/format.h>

#include "SavedGame.h"
#include "base/Random.h"
#include "base/RandomUtils.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/cards/Collection.h"
#include "meta/heroes/Heroes.h"
#include "meta/player/Player.h"
#include "meta/run/LevelGenerators.h"
#include "meta/run/Rewards.h"
#include "meta/shop/DailyReward.h"
#include "meta/shop/Offers.h"
#include "meta/shop/offers/UniqueOfferService.h"
#include "meta/worlds/Worlds.h"
#include "rules/EnemyType.h"
#include "rules/enemies/IEnemyModel.h"

namespace meta {

/// He comes at eight, spreads his runs over fourteen hours, takes whatever is free, raises the cards that he plays and
/// buys copies of them, and saves his gems for heroes.
class PlayedYear {
public:
    /// In percent, for a dungeon and the levels of his ten cards.
    using ChanceToWin = std::function<int(const std::string& dungeon, int levelsOfDeck)>;

    // Part state, part history: Wealth reads the state afresh from the game, while the earned sums
    // and the counts of runs are kept up along the way.
    struct Owned {
        int Passed = 0, Level = 0, Kinds = 0, LevelsOfDeck = 0, Soft = 0, Hard = 0;
        std::size_t Heroes = 0;
        int SoftEarned = 0, HardEarned = 0, RunsWon = 0, Runs = 0;   // so far
        std::int64_t MinutesToRest = 0;                              // until he has all his energy again
    };

    PlayedYear(int runsPerDay, ChanceToWin chanceToWin, std::uint32_t seed = 1)
        : _runsPerDay(runsPerDay), _chanceToWin(std::move(chanceToWin)), Chance(seed) {}
    virtual ~PlayedYear() = default;

    // The day is counted first, so day 1 starts on 1 May at eight and Complain already names the
    // right day.
    void PlayDay() {
        ++_day;
        const DateTime start = DateTime::From(2026, 5, 1, 8) + TimeSpan::FromDays(_day - 1);
        Restart(start);
        TakeGifts();
        for (int run = 0; run < _runsPerDay; ++run) {
            // Whole minutes, evenly spread: five runs begin 0, 168, 336, 504 and 672 minutes after
            // eight, so the last one starts at 19:12 and not at 22:00.
            Game->Time.Set(start + TimeSpan::FromMinutes(14 * 60 * run / _runsPerDay));
            CheckOffers();
            // Without energy only the run is left out; he still looks at the offers and spends
            // what he has.
            if (Game->Get<IEnergyService>().EnoughEnergyToBattle()) PlayRun();
            Spend();
            // A change needs a frame to be written, and tomorrow's game starts from what was
            // saved.
            Game->Frames.RunFrame(0.1f);
        }
    }

    // Needs at least one PlayDay before it, as there is no game until then. Passed is zero in the
    // copied sums, so the dungeons are counted anew at each call.
    Owned Wealth() {
        auto& purse = Game->Get<ICurrencyService>();
        Owned owned = _owned;
        for (const auto& dungeon : Game->Get<IUniverseService>().Dungeons()) owned.Passed += dungeon->Passed();
        owned.Level = Game->Get<IExperienceLevelService>().CurrentLevel();
        owned.Kinds = static_cast<int>(Game->Get<IPlayerCardsService>().AvailableCards().size());
        owned.LevelsOfDeck = LevelsOfDeck();
        owned.Soft = purse.Soft().Value();
        owned.Hard = purse.Hard().Value();
        owned.Heroes = Game->Player().HeroesState.Heroes.size();
        // Rounded down to whole minutes: 119 seconds give 1.
        owned.MinutesToRest = Game->Get<IEnergyService>().SecondsBeforeFullRestore() / 60;
        return owned;
    }
    int Day() const { return _day; }

    std::vector<std::string> Faults;   // days without a reward, empty offers, prices that make no sense

protected:
    /// The next dungeon once he feels strong enough, until then the last one again.
    virtual void PlayRun() {
        IDungeonModel& next = NextDungeon();
        constexpr int kBrave = 40, kRoutine = 90;
        IDungeonModel* last = Game->Get<IUniverseService>().LastPassedDungeon();
        const int chance = _chanceToWin(next.Def().Id, LevelsOfDeck());
        // He goes on only to a dungeon he has not passed, and only with a chance of 40 or more,
        // unless there is nothing to fall back on. With 39 he repeats the last one at 90 percent;
        // with 40 he tries the new one at 40 percent. A last dungeon in a hiding world is no
        // fallback.
        const bool tries = !next.Passed() && (chance >= kBrave || !last || last->World().Def().Hiding);
        const bool wins = Chance.Below(100) < (tries ? chance : kRoutine);
        PlayRun(tries || !last ? next : *last, [&](IDungeonInProgressModel& run) {
            // The result is already thrown, and the rooms only have to fit it. A win passes -1 for
            // "no lost floor"; a loss picks one of the floors from 0 to the last.
            PretendRooms(run, wins ? -1 : Chance.Below(run.LastFloorIndex() + 1));
            return wins;
        });
    }
    /// `playRooms` tells whether he has won. What the run gives is his then.
    bool PlayRun(IDungeonModel& dungeon, const std::function<bool(IDungeonInProgressModel&)>& playRooms) {
        auto& progress = Game->Get<IDungeonProgressService>();
        // Whether the energy suffices is not asked here; PlayDay did that. The dungeon has to be
        // entered before there is a current run to fetch.
        Game->Get<IEnergyService>().OnStartDungeon();
        progress.DungeonEntry(Ref(&dungeon));
        const Ref<IDungeonInProgressModel> run = progress.CurrentDungeon();
        const bool wins = playRooms(*run);
        Finish(*run, wins);
        ++_owned.Runs;
        _owned.RunsWon += wins;
        return wins;
    }
    /// The furthest that is open.
    IDungeonModel& NextDungeon() {
        IDungeonModel* next = nullptr;
        for (const auto& dungeon : Game->Get<IUniverseService>().Dungeons()) {
            // There is no break at a match: a later open dungeon replaces an earlier one, so the
            // order of Dungeons() decides which is the furthest.
            if (dungeon->Open() && !dungeon->World().Def().Hiding) next = dungeon.Get();
        }
        // At least one dungeon outside the hiding worlds must be open, since the caller gets a
        // reference.
        return *next;
    }
    /// The highest ones, as often as a deck may hold them.
    virtual std::vector<Ref<ICardModel>> Deck() {
        auto cards = Game->Get<IPlayerCardsService>().AvailableCards();
        // Stable, so cards of equal level keep their order from the collection and the choice
        // between them does not jump about.
        std::ranges::stable_sort(cards, std::greater(), [](const auto& card) { return card->GetStats().Level; });
        std::vector<Ref<ICardModel>> deck;
        const auto size = static_cast<std::size_t>(Game->Get<IConstantBalanceService>().Values().CardInDeckCount);
        for (const auto& card : cards) {
            // With ten places and at most three copies of a kind, the four highest kinds fill 3,
            // 3, 3 and 1. With too few kinds the deck stays shorter.
            const int most = Game->Get<ICardsService>().GetDef(card->GetStats().Type).MaxCardInDeck;
            for (int i = 0; i < most && deck.size() < size; ++i) deck.push_back(card);
        }
        return deck;
    }
    /// On cards; what is left goes into heroes and their clothes.
    virtual void Spend() {
        // The others give experience, which lets him raise his own further.
        while (Upgrade(Deck()) || Upgrade(Game->Get<IPlayerCardsService>().AvailableCards())) {}
        auto& shop = Game->Get<IOfferMetaService>();
        // Taken after the upgrades, which may have changed which cards are the highest.
        const auto deck = Deck();
        for (auto* offer : shop.GetOfferModels<UniqueOfferService>()) {
            const auto card = offer->Model();
            const bool isPlayed =
                std::ranges::any_of(deck, [&](const auto& own) { return own->GetStats().Type == card.Card->CardType; });
            // An offer priced in gems is left alone even if he plays the card.
            if (isPlayed && card.CanBuy && card.Cost.CostType == CostType::Soft)
                shop.TryPurchaseOffer(card).GetResult();
        }
        auto& heroes = Game->Get<IHeroService>();
        for (const auto& hero : heroes.Heroes()) {
            if (!hero->Available() && hero->CanPay()) heroes.TryPurchase(hero).GetResult();
            // Asked again after the purchase, so a hero bought just now can get clothes in the
            // same pass.
            if (!hero->Available()) continue;
            for (const auto& skin : hero->Skins()) {
                // At least half must remain: clothes for 500 need 1000 coins. The purse is read
                // for each skin, so one purchase counts against the next.
                const bool isRich = Game->Get<ICurrencyService>().Soft().Value() >= 2 * skin->Cost().CostValue;
                if (!skin->Available() && skin->Cost().CostType == CostType::Soft && isRich)
                    heroes.TryPurchase(skin).GetResult();
            }
        }
    }
    // Raises one card at most and tells whether it did, so Spend can repeat it until nothing is
    // affordable. Spend builds the deck again after each raise, and turns to the whole collection
    // only when no card of the deck can be raised.
    bool Upgrade(const std::vector<Ref<ICardModel>>& cards) {
        Ref<ICardModel> cheapest;
        for (const auto& card : cards) {
            const auto info = card->UpgradeInfo();
            if (!info.CanUpgrade() || card->LevelLimitReached() || info.CurrencyType != CurrencyType::Soft ||
                Game->Get<ICurrencyService>().Soft().Value() < info.Price)
                continue;
            // At equal prices the earlier card stays, which in a deck is never the one of lower
            // level.
            if (!cheapest || info.Price < cheapest->UpgradeInfo().Price) cheapest = card;
        }
        if (cheapest) Game->Get<IPlayerCardsService>().UpgradeCard(*cheapest);
        return cheapest != nullptr;
    }

private:
    // The order matters: the old game is gone before the next is built on the same content, and
    // the clock, the ads and the dice are in place before the first service is asked for.
    void Restart(DateTime now) {
        Game.reset();
        Game = std::make_unique<SavedGame>(_content);
        Game->Time.Set(now);
        Game->Services->Borrow<scripted::Ads, platform::IAds>(_ads);
        Game->Services->Borrow<Random>(Chance);
        Game->Get<ISessionService>();
        // Each game has its own purse, so the subscription is made anew every day. What changes
        // the purse before this point is not counted.
        _earned =
            Game->Get<ICurrencyService>().EventCurrencyChanged().Subscribe([this](const CurrencyChangeParams& change) {
                // Only gains count: 100 coins earned and 60 spent add 100 to SoftEarned. Whatever
                // is not Soft goes to HardEarned.
                if (change.Delta > 0)
                    (change.CurrencyType == CurrencyType::Soft ? _owned.SoftEarned : _owned.HardEarned) += change.Delta;
            });
    }
    // Collects instead of stopping, so the year goes on and later faults are found too.
    void Complain(const std::string& fault) { Faults.push_back(fmt::format("day {}: {}", _day, fault)); }

    void TakeGifts() {
        auto& calendar = Game->Get<IDailyRewardService>();
        // On the first day a calendar without a gift is accepted; from the second day on it is a
        // fault.
        if (calendar.NeedGetReward()) {
            if (calendar.ApplyAndGetRewards().GetResult().empty()) Complain("the calendar's gift is empty");
        } else if (_day > 1) {
            Complain("the calendar gives nothing");
        }
        auto& shop = Game->Get<IOfferMetaService>();
        const auto gift = shop.GetOfferModel(shop.FreeOfferId());
        // A gift that cannot be bought is not tried, and either failure gives the same single
        // complaint.
        if (!gift.CanBuy || shop.TryPurchaseOffer(gift).GetResult().Rewards.empty()) Complain("the shop has no gift");
    }

    // Called before each run, so a lasting fault is listed several times for one day.
    void CheckOffers() {
        auto& shop = Game->Get<IOfferMetaService>();
        const auto check = [this](const OfferModel& offer) {
            const auto& booster = offer.Booster->Def();
            // An offer with a card is judged by its count, any other by its booster, where random
            // cards, coins, gems or fixed cards are each enough.
            const bool isEmpty = !offer.Card && booster.RandomCardCount + booster.Soft + booster.Hard == 0 &&
                                 offer.Booster->MandatoryCards().empty();
            const bool isFree = offer.Cost.CostType == CostType::Free;
            if (isEmpty || (offer.Card && offer.Card->Count < 1)) Complain(offer.Id() + " is empty");
            // Prices from 1 to 10'000 pass, both ends included.
            if (!isFree && (offer.Cost.CostValue < 1 || offer.Cost.CostValue > 10'000))
                Complain(fmt::format("{} costs {}", offer.Id(), offer.Cost.CostValue));
        };
        for (const auto& name : shop.TimedOffers()) {
            auto& timed = shop.GetTimedOffer(name);
            const auto offer = timed.CurrentModel();
            if (!offer) continue;
            if (!timed.Suggested()) timed.OnSuggested();
            check(*offer);
        }
        for (auto* card : shop.GetOfferModels<UniqueOfferService>()) check(card->Model());
    }

    void PretendRooms(IDungeonInProgressModel& run, int lostFloor) {
        // Goes on until no room is available or the lost floor has been played; after a loss no
        // further room may add rewards.
        for (IDungeonLevelModel* room = run.GetLevel(0); room; room = NextRoom(run)) {
            Game->Get<IDungeonProgressService>().OnStartLevel(*room);
            const bool isLost = room->FloorId() == lostFloor;
            PlayRoom(run, *room, isLost);
            if (isLost) break;
        }
    }
    // Null ends the loop in PretendRooms. Among several open rooms the dice choose.
    IDungeonLevelModel* NextRoom(const IDungeonInProgressModel& run) {
        std::vector<IDungeonLevelModel*> open;
        for (const auto& room : run.Levels()) {
            if (room->Available()) open.push_back(room.Get());
        }
        return open.empty() ? nullptr : RandomUtils::GetRandomElement(Chance, open);
    }

    void PlayRoom(const IDungeonInProgressModel& run, IDungeonLevelModel& room, bool isLost) {
        auto& progress = Game->Get<IDungeonProgressService>();
        auto type = room.LevelType();
        // Of the three equal throws two give a fight and one a peaceful room.
        if (type == DungeonLevelType::Random)
            type = Chance.Below(3) ? DungeonLevelType::Default : DungeonLevelType::Peaceful;
        // A run is lost only in a fight, so a peaceful room on the lost floor is played as one.
        if (type == DungeonLevelType::Peaceful && !isLost) {
            if (Chance.Below(6) == 0) progress.ApplyChestReward(progress.GetChestReward(room));
            return progress.LevelPassWithoutBattle(room);
        }
        CampaignLevelGenerator generator(!run.DungeonInfo().Passed(), room.Floor(), type == DungeonLevelType::Hard,
                                         Game->Get<LevelTemplates>(), Game->Get<IConstantBalanceService>(), Chance);
        auto& rewards = Game->Get<IRewardService>();
        const auto terms = room.RewardTerms();
        // A win leaves half of the maximum, rounded down, so 81 gives 40.
        BattleResult result{.Win = !isLost, .CurrentHp = isLost ? 0 : run.Health().Value().MaximumPoints / 2};
        for (const auto& enemy : generator.GetTemplate().SpawnInfos) {
            // In a lost fight about half of the enemies that would pay give nothing. The throw
            // stands last, so it is made for those alone.
            if (terms.WithoutReward || IsSpecialObject(enemy.EnemyType) || (isLost && Chance.Below(2))) continue;
            const auto reward = enemy.EnemyType == EnemyType::Chest ? rewards.GetChestReward(terms)
                                                                    : rewards.GetEnemyReward(enemy.Level, terms);
            result.LevelRewards.BattleReward = result.LevelRewards.BattleReward + reward;
        }
        const auto deck = Deck();
        // Drawn from the deck with its copies, so a card held three times comes up about three
        // times as often as a single one. The deck must not be empty.
        for (int i = 0; i < 10; ++i)
            progress.OnUseAbility(RandomUtils::GetRandomElement(Chance, deck)->GetStats().Type);
        progress.ApplyLevelResult(room, result);
        Game->Get<IPersonalOfferCalculationService>().OnLevelComplete(result.Win);
    }

    void Finish(IDungeonInProgressModel& run, bool wins) {
        auto& dungeon = run.DungeonInfo();
        auto& purse = Game->Get<ICurrencyService>();
        const auto rewards = run.Rewards().Value();
        const auto& def = dungeon.Def();
        // Settled before DungeonLeave reports the win, as it asks whether the dungeon was passed
        // earlier. With 120 from the rooms and 300 for the first pass he gets 420; after a loss he
        // keeps the 120.
        const int forPass = !wins ? 0 : dungeon.Passed() ? def.OtherPassSoftDrop : def.FirstPassSoftDrop;
        purse.ChangeCurrencyValue(CurrencyType::Soft, rewards.Soft() + forPass, "FromDungeonReward");
        purse.ChangeCurrencyValue(CurrencyType::Hard, rewards.Hard(), "FromDungeonReward");
        Game->Get<IPlayerCardsService>().AddCards(
            Game->Get<ICardRewardService>().GetDungeonReward(dungeon, rewards.Cards(), wins, false),
            CardObtaining::Battle);
        Game->Get<IDungeonProgressService>().DungeonLeave(run, wins);
    }

    // Each copy counts: a card of level 4 held three times adds 12. The chance to win is asked
    // with this sum, so a subclass with another Deck changes that too.
    int LevelsOfDeck() {
        int levels = 0;
        for (const auto& card : Deck()) levels += card->GetStats().Level;
        return levels;
    }

    const int _runsPerDay;
    const ChanceToWin _chanceToWin;
    int _day = 0;
    // Only the earned sums and the counts of runs are written here; Wealth fills in the rest in a
    // copy.
    Owned _owned;
    // One for the whole year: it carries the save from one day's game to the next.
    const TestContent _content;
    scripted::Ads _ads;

protected:
    // Declared before Game, as are the ads, because the game borrows both and must be destroyed
    // before them. It lives through all the days, so the dice go on where they stopped.
    Random Chance;
    std::unique_ptr<SavedGame> Game;   // a new one every day

private:
    Subscription _earned;
};

}   // namespace meta
