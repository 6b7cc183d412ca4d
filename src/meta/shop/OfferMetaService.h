#pragma once
#include "meta/cards/Collection.h"
#include "meta/player/Currency.h"
#include "meta/shop/BoosterService.h"
#include "meta/shop/PersonalOffer.h"
#include "meta/shop/TimedOffers.h"
#include "meta/shop/UniqueOffer.h"
#include "meta/worlds/Worlds.h"

namespace meta {

/// Has all offers, sells them and tells each what concerns it.
class OfferMetaService final : public virtual IOfferMetaService, public virtual IPersonalOfferCalculationService {
public:
    OfferMetaService(BoosterService& boosters, const IConstantBalanceService& constants,
                     engine::SaveProvider<OffersState>& save, engine::SaveProvider<MiniSpecialOfferState>& miniSave,
                     engine::SaveProvider<DailySpecialOfferState>& dailySave,
                     engine::SaveProvider<PersonalOfferState>& personalSave, ICurrencyService& currency,
                     ICardsService& cards, IPlayerCardsService& playerCards, ICardRewardService& rewards,
                     IUniverseService& universe, Clock& clock, platform::IAnalytics& analytics);

    void OnDungeonPass(std::string_view dungeonId) override;
    int PacksPurchasedCount() const override;
    bool FreeOfferAvailable() const override { return !_free->HasTimer(); }
    void OnFreeOfferSeen() override;

    IOffer& GetOffer(TimedOffer offer) override { return *_offers.at(static_cast<std::size_t>(offer)); }
    void OnOfferSuggested(TimedOffer offer) override;
    const std::vector<Ref<IOffer>>& DailyCards() const override { return _dailyCards; }
    OfferModel GetOfferModel(std::string_view id) const override;
    Task<Purchase> TryPurchaseOffer(OfferModel shown) override;
    void OnDelivered(const BoosterModel& booster, const std::vector<CardReward>& rewards) override;

    void OnUseAbility(CardType card) override { _personal->OnUseAbility(card); }
    void OnLevelComplete(bool win) override { _personal->OnLevelComplete(win); }

private:
    Ref<BoosterModel> Booster(std::string_view id) const { return Ref(&_boosters.GetBooster(id)); }
    std::vector<PersonalOffer::Candidate> PersonalCandidates() const;
    Offer* OwnerOf(const OfferModel& shown) const;   // none: always for sale
    bool NextPackIsFree() const { return PacksPurchasedCount() == 1; }
    Purchase TryBuyCard(const OfferModel& shown);
    void OnPurchased(const OfferModel& sold, const std::vector<CardReward>& rewards);

    BoosterService& _boosters;
    const OfferConstants& _constants;
    engine::SaveProvider<OffersState>& _save;
    ICurrencyService& _currency;
    IPlayerCardsService& _playerCards;
    ICardRewardService& _rewards;
    Clock& _clock;
    platform::IAnalytics& _analytics;
    DailyOfferPersistentPool _pool;

    Ref<StartedOffer> _started;
    Ref<MiniSpecialOffer> _mini;
    Ref<PersonalOffer> _personal;
    Ref<DailySpecialOffer> _daily;
    Ref<FreeOffer> _free;
    std::vector<Ref<Offer>> _offers;     // as `TimedOffer` counts them, then the cards of the day
    std::vector<std::string> _cardIds;   // the three of the day and the one beside them
    std::vector<Ref<IOffer>> _dailyCards;
    bool _isBuying = false;
};

}   // namespace meta
