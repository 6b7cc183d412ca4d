#pragma once
// The offers that come and go. `OfferMetaService` owns them and tells them what was bought. All times are local ones.
#include "engine/save/SaveProvider.h"
#include "meta/shop/Offers.h"
#include "meta/shop/State.h"
#include "platform/services/Analytics.h"

namespace meta {

class IUniverseService;

class Offer : public virtual IOffer {
public:
    bool Suggested() const override { return false; }
    virtual void OnSuggested() {}
    /// Whether the shown thing may still be sold. One that has turned over may, one that was bought may not.
    virtual bool IsForSale(const OfferModel& shown) = 0;
    virtual void OnPurchased(const OfferModel& sold) = 0;

protected:
    static OfferModel ModelOf(const Ref<BoosterModel>& booster) { return {booster, {}, booster->Cost()}; }
};

/// Once, for some days after the first pass of its dungeon.
class StartedOffer final : public Offer {
public:
    StartedOffer(Ref<BoosterModel> booster, engine::SaveProvider<OffersState>& save, Clock& clock,
                 platform::IAnalytics& analytics)
        : _booster(std::move(booster)), _save(save), _clock(clock), _analytics(analytics) {}

    std::optional<OfferModel> CurrentModel() override;
    TimeSpan TimeLeft() override;
    bool Suggested() const override { return State().OfferSuggested; }
    void OnSuggested() override;
    bool IsForSale(const OfferModel&) override { return !State().Purchased; }
    void OnPurchased(const OfferModel& sold) override;

    bool TryStart(std::string_view dungeonId);
    void OnShow();
    bool Purchased() const { return State().Purchased; }
    bool TimerIsOver() const { return State().TimerStarted && _clock.Now() >= FinishTime(); }
    DateTime FinishTime() const;
    /// Since when it has been over, one way or the other.
    std::optional<DateTime> EndTime() const;

private:
    StartedOfferState& State() const { return _save.State.StartedOfferState; }

    Ref<BoosterModel> _booster;
    engine::SaveProvider<OffersState>& _save;
    Clock& _clock;
    platform::IAnalytics& _analytics;
};

/// Once a day, from the same hour on.
class FreeOffer final : public Offer {
public:
    FreeOffer(Ref<BoosterModel> booster, engine::SaveProvider<OffersState>& save, Clock& clock);

    std::optional<OfferModel> CurrentModel() override;
    TimeSpan TimeLeft() override;
    bool IsForSale(const OfferModel&) override { return !HasTimer(); }
    void OnPurchased(const OfferModel& sold) override;

    bool HasTimer() const;
    void OnShow();

private:
    void InitializeStateTime();
    FreeOfferState& State() const { return _save.State.FreeOfferState; }

    Ref<BoosterModel> _booster;
    engine::SaveProvider<OffersState>& _save;
    Clock& _clock;
};

/// A second chance, some time after the first offer has run out.
class MiniSpecialOffer final : public Offer {
public:
    MiniSpecialOffer(Ref<BoosterModel> booster, engine::SaveProvider<MiniSpecialOfferState>& save,
                     const StartedOffer& started, TimeSpan timeout, Clock& clock)
        : _booster(std::move(booster)), _save(save), _started(started), _timeout(timeout), _clock(clock) {}

    std::optional<OfferModel> CurrentModel() override;
    TimeSpan TimeLeft() override;
    bool Suggested() const override { return _save.State.Suggested; }
    void OnSuggested() override;
    bool IsForSale(const OfferModel&) override { return !_save.State.Purchased; }
    void OnPurchased(const OfferModel& sold) override;

    bool OfferAvailable() const;
    DateTime GetFinishTime() const;

private:
    Ref<BoosterModel> _booster;
    engine::SaveProvider<MiniSpecialOfferState>& _save;
    const StartedOffer& _started;
    TimeSpan _timeout;
    Clock& _clock;
};

/// Another pack each day, once the first offers are over.
class DailySpecialOffer final : public Offer {
public:
    DailySpecialOffer(std::vector<Ref<BoosterModel>> orderList, engine::SaveProvider<DailySpecialOfferState>& save,
                      const OfferConstants& constants, const StartedOffer& started, const MiniSpecialOffer& mini,
                      IOffer& personal, IUniverseService& universe, Clock& clock, platform::IAnalytics& analytics);

    std::optional<OfferModel> CurrentModel() override;
    TimeSpan TimeLeft() override;
    bool Suggested() const override { return _save.State.Suggested; }
    void OnSuggested() override;
    bool IsForSale(const OfferModel& shown) override {
        return !(_save.State.Purchased && shown.Id() == Current()->Id());
    }
    void OnPurchased(const OfferModel& sold) override;

private:
    bool HasBegun();
    const Ref<BoosterModel>& Current() const;

    std::vector<Ref<BoosterModel>> _orderList;
    engine::SaveProvider<DailySpecialOfferState>& _save;
    TimeSpan _timer, _timeout;
    std::string _dungeonId;
    const StartedOffer& _started;
    const MiniSpecialOffer& _mini;
    IOffer& _personal;
    IUniverseService& _universe;
    Clock& _clock;
    platform::IAnalytics& _analytics;
};

}   // namespace meta
