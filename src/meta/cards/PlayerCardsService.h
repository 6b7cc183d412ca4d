/*
 * Declares the model of a single card and the service that owns all the models. A CardModel
 * answers from three sources: its numbers at the current level, the player's entry in the save,
 * and the shared tables for prices and limits. What changes copies or level is private to it and
 * open only to the service, which is thus able to pair each such change with payment and saving.
 * Screens get the models through the ICardModel interface and can follow a card by its change
 * event.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/cards/Collection.h"

namespace platform {
class IAnalytics;
}

namespace meta {

class ICurrencyService;
class IExperienceLevelService;
class WorldSettingsService;
struct AnalyticsTempState;
struct CardState;
struct DecksState;

class CardModel final : public virtual ICardModel {
public:
    /// `state` is the player's own card, in the save; none if he does not have it.
    CardModel(CardType type, CardState* state, engine::SaveProvider<DecksState>& save, const ICardsService& cards,
              const ILevelLimitService& limits);

    CardStatsModel GetStats() const override { return _stats; }
    CardStatsModel GetStats(int level) const override { return _cards.GetStats(Type(), level); }
    CardType Type() const override { return _stats.Type; }
    bool IsInPlayerLibrary() const override { return _state != nullptr; }
    int CurrentCount() const override;
    bool IsNew() const override;
    void SetIsNew(bool isNew) override;
    bool LevelLimitReached() const override { return _limits.LevelLimitReached(_stats.Level); }
    // Worked out anew on each call from the spare copies and the level, so it must not be kept
    // across a gain or an upgrade.
    CardUpgradeInfo UpgradeInfo() const override { return _cards.GetUpgradeInfo(Type(), CurrentCount(), _stats.Level); }
    std::string DungeonIndex() const override { return _dungeonIndex; }
    Event<const ICardModel&>& EventChange() override { return _changed; }

private:
    // The service also sets _state directly when the player gets the first copies.
    friend class PlayerCardsService;
    void AddCards(int count);
    void IncreaseLevel();
    void SetOpenAfterDungeon(std::string dungeonId, std::string dungeonIndex);

    engine::SaveProvider<DecksState>& _save;
    const ICardsService& _cards;
    const ILevelLimitService& _limits;
    // Points into the list in the saved state, which this object does not own. Null means that the
    // player does not have the card. The entry must not be removed from the list while the model
    // lives.
    CardState* _state;
    // Holds the kind and the level that count here; Type and the limits are read from it and not
    // from the entry.
    CardStatsModel _stats;
    std::string _dungeonIndex;
    Event<const ICardModel&> _changed;
};

/// One model for each kind of card in the game: first those that the player has, in the order in which they came, then
/// the others.
class PlayerCardsService final : public virtual IPlayerCardsService {
public:
    static constexpr bool kIsRegistered = true;

    PlayerCardsService(engine::SaveProvider<DecksState>& save, engine::SaveProvider<AnalyticsTempState>& reported,
                       const ICardsService& cards, const ILevelLimitService& limits, IExperienceLevelService& level,
                       ICurrencyService& currency, const WorldSettingsService& worlds, platform::IAnalytics& analytics);

    int AllCardsCount() const override { return static_cast<int>(_models.size()); }
    std::vector<Ref<ICardModel>> AvailableCards() const override;
    std::vector<Ref<ICardModel>> UnAvailableCards() const override;
    Ref<ICardModel> GetCardOrDefault(CardType type) const override { return Find(type); }
    bool HasNotDefaultDeckChange() const override;

    void AddCard(CardType type, int count, CardObtaining obtaining) override;
    void AddGift(CardType type, int count, CardObtaining obtaining) override;
    void AddCards(std::span<const CardReward> rewards, CardObtaining obtaining) override;
    void UpgradeCard(ICardModel& card) override;
    Event<>& UpgradeCardEvent() override { return _cardUpgraded; }

    /// Cheap enough for every frame.
    bool HasNewCard() const;
    bool HasCardToUpgrade() const;   // whatever the player's own level says

private:
    Ref<CardModel> Find(CardType type) const;   // none for a currency
    void FindDungeons(const WorldSettingsService& worlds);
    bool CanUpgrade(const CardUpgradeInfo& info) const;
    void ReportAcquired(CardType type);

    engine::SaveProvider<DecksState>& _save;
    engine::SaveProvider<AnalyticsTempState>& _reported;
    const ICardsService& _cards;
    IExperienceLevelService& _level;
    ICurrencyService& _currency;
    platform::IAnalytics& _analytics;
    // Filled by the constructor and not resized later. A card won afterwards keeps its place here.
    std::vector<Ref<CardModel>> _models;
    // Plain pointers to models that _models keeps alive. AddGift appends a card when its first
    // copies come.
    std::vector<CardModel*> _owned;   // as they came
    Event<> _cardUpgraded;
};

}   // namespace meta
