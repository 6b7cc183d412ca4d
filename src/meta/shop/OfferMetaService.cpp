#include "meta/shop/OfferMetaService.h"

#include <algorithm>

namespace meta {
namespace {

std::vector<Ref<BoosterModel>> BoostersOf(const BoosterService& boosters, const std::vector<std::string>& ids) {
    std::vector<Ref<BoosterModel>> found;
    for (const auto& id : ids) found.push_back(Ref(&boosters.GetBooster(id)));
    return found;
}

}   // namespace

OfferMetaService::OfferMetaService(BoosterService& boosters, const IConstantBalanceService& constants,
                                   engine::SaveProvider<OffersState>& save,
                                   engine::SaveProvider<MiniSpecialOfferState>& miniSave,
                                   engine::SaveProvider<DailySpecialOfferState>& dailySave,
                                   engine::SaveProvider<PersonalOfferState>& personalSave, ICurrencyService& currency,
                                   ICardsService& cards, IPlayerCardsService& playerCards, ICardRewardService& rewards,
                                   IUniverseService& universe, Clock& clock, platform::IAnalytics& analytics)
    : _boosters(boosters),
      _constants(constants.Values()),
      _save(save),
      _currency(currency),
      _playerCards(playerCards),
      _rewards(rewards),
      _clock(clock),
      _analytics(analytics),
      _pool(save, rewards, cards),
      _started(New<StartedOffer>(Booster(_constants.StartedOfferId), save, clock, analytics)),
      _mini(New<MiniSpecialOffer>(Booster(_constants.MiniSpecialOfferId), miniSave, *_started,
                                  TimeSpan::FromMinutes(_constants.MiniSpecialOfferTimeout), clock)),
      _personal(New<PersonalOffer>(PersonalCandidates(), personalSave, _constants, cards, clock, analytics)),
      _daily(New<DailySpecialOffer>(BoostersOf(boosters, _constants.DailySpecialOfferOrderList), dailySave, _constants,
                                    *_started, *_mini, *_personal, universe, clock, analytics)),
      _free(New<FreeOffer>(Booster(_constants.FreeOfferId), save, clock)),
      _offers{_started, _mini, _personal, _daily, _free} {
    _cardIds = _constants.DailyUniqueOfferIds;
    _cardIds.push_back(_constants.UniqueOfferId);
    for (const auto& booster : BoostersOf(boosters, _cardIds)) {
        const auto card = New<UniqueOffer>(booster, save, _pool, cards, clock);
        _dailyCards.push_back(card);
        _offers.push_back(card);
    }
    // A game that is older than the offer has passed its dungeon already.
    for (const auto& dungeon : universe.Dungeons()) {
        if (dungeon->Passed()) OnDungeonPass(dungeon->Def().Id);
    }
}

std::vector<PersonalOffer::Candidate> OfferMetaService::PersonalCandidates() const {
    std::vector<PersonalOffer::Candidate> candidates;
    for (const auto& [id, threshold] : ParsePersonalOfferCounters(_constants.PersonalOfferCounters))
        candidates.push_back({Booster(id), threshold});
    return candidates;
}

void OfferMetaService::OnDungeonPass(std::string_view dungeonId) {
    if (!_started->TryStart(dungeonId)) return;
    _personal->WaitFor(_constants.StartedOfferId, _started->FinishTime());
}

void OfferMetaService::OnOfferSuggested(TimedOffer offer) {
    auto& suggested = *_offers.at(static_cast<std::size_t>(offer));
    if (suggested.Suggested()) return;
    suggested.OnSuggested();
    if (offer == TimedOffer::Started) _personal->StartCounting();
    if (offer == TimedOffer::MiniSpecial) _personal->WaitFor(_constants.MiniSpecialOfferId, _mini->GetFinishTime());
}

int OfferMetaService::PacksPurchasedCount() const {
    int count = 0;
    for (const auto& [id, purchased] : _save.State.CardsPackOfferState.Purchased) count += purchased;
    return count;
}

void OfferMetaService::OnFreeOfferSeen() {
    _free->OnShow();
    if (!_started->CurrentModel()) return;
    _started->OnShow();
    OnOfferSuggested(TimedOffer::Started);
}

OfferModel OfferMetaService::GetOfferModel(std::string_view id) const {
    OfferModel model{Booster(id), {}, {}};
    model.Cost = model.Booster->Cost();
    if (model.Booster->Def().OfferType == OfferType::CardOffer && NextPackIsFree())
        model.Cost = {model.Id(), CostType::Free, 0};
    return model;
}

Offer* OfferMetaService::OwnerOf(const OfferModel& shown) const {
    const auto& id = shown.Id();
    if (id == _constants.StartedOfferId) return _started.Get();
    if (id == _constants.MiniSpecialOfferId) return _mini.Get();
    if (id == _constants.FreeOfferId) return _free.Get();
    if (std::ranges::count(_constants.DailySpecialOfferOrderList, id) > 0) return _daily.Get();
    if (const auto card = std::ranges::find(_cardIds, id); card != _cardIds.end())
        return _offers[static_cast<std::size_t>(TimedOffer::Free) + 1 + (card - _cardIds.begin())].Get();
    return _personal->IsCandidate(id) ? _personal.Get() : nullptr;
}

Task<IOfferMetaService::Purchase> OfferMetaService::TryPurchaseOffer(OfferModel shown) {
    Offer* owner = OwnerOf(shown);
    if (_isBuying || (owner && !owner->IsForSale(shown))) co_return Purchase{};
    // Two packs were shown as the free one, and the other was taken.
    const bool wasFree = shown.Cost.CostType == CostType::Free && shown.Booster->Cost().CostType != CostType::Free;
    if (wasFree && !NextPackIsFree()) co_return Purchase{};
    if (shown.Card) co_return TryBuyCard(shown);

    struct Busy {
        explicit Busy(bool& flag) : Flag(flag) { Flag = true; }
        ~Busy() { Flag = false; }
        bool& Flag;
    } const busy(_isBuying);
    const int soft = _currency.Soft().Value(), hard = _currency.Hard().Value();
    const bool isFree = shown.Booster->Def().OfferType == OfferType::CardOffer && NextPackIsFree();
    auto purchase = co_await _boosters.TryPurchase(shown.Booster, isFree);
    if (purchase.Success) {
        OnPurchased(shown, purchase.Rewards);
        if (owner == _started.Get())
            _analytics.LogEvent("offer_accepted", {{"SoftCurrency", soft}, {"HardCurrency", hard}});
        if (purchase.Delivered) purchase.Delivered->TrySetResult(true);
    } else if (owner == _personal.Get()) {
        _personal->Reset();   // the player has looked at it and does not want it
    }
    co_return Purchase{purchase.Success, std::move(purchase.Rewards)};
}

IOfferMetaService::Purchase OfferMetaService::TryBuyCard(const OfferModel& shown) {
    const auto purse = shown.Cost.CostType == CostType::Hard ? CurrencyType::Hard : CurrencyType::Soft;
    if (!_currency.TryPay(purse, shown.Cost.CostValue, "For" + shown.Id())) return {};
    _playerCards.AddCard(shown.Card->CardType, shown.Card->Count, CardObtaining::Shop);
    OnPurchased(shown, {*shown.Card});
    return {true, {*shown.Card}};
}

void OfferMetaService::OnDelivered(const BoosterModel& booster, const std::vector<CardReward>& rewards) {
    OnPurchased(GetOfferModel(booster.Id()), rewards);
}

void OfferMetaService::OnPurchased(const OfferModel& sold, const std::vector<CardReward>& rewards) {
    const auto& id = sold.Id();
    if (sold.Booster->Def().OfferType == OfferType::CardOffer) {
        std::vector<CardType> cards;
        for (const auto& reward : rewards) cards.push_back(reward.CardType);
        _rewards.AddToLoot(cards);
        auto& purchased = _save.State.CardsPackOfferState.Purchased;
        const int* known = purchased.Find(id);
        purchased.Set(id, (known ? *known : 0) + 1);
        _save.Save();
    }
    Offer* owner = OwnerOf(sold);
    if (!owner) return;
    owner->OnPurchased(sold);
    if (owner == _started.Get() || owner == _mini.Get()) {
        _personal->StartCounting();
        _personal->WaitFor(id, _clock.Now());
    }
    if (owner == _mini.Get() || owner == _daily.Get()) _analytics.LogEvent("offer_purchased_" + id);
}

}   // namespace meta
