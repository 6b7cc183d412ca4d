#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/player/Player.h"

namespace meta {

class ICurrencyService;
class IConstantBalanceService;
class IDebugService;
struct EnergyConstants;
struct EnergyState;

/// What a dungeon costs to enter. Nothing counts in the background: what has come back since the last change follows
/// from the clock, whenever somebody asks. Each change begins the next point anew.
class EnergyService final : public virtual IEnergyService {
public:
    static constexpr bool kIsRegistered = true;

    EnergyService(engine::SaveProvider<EnergyState>& save, const IConstantBalanceService& constants,
                  IAdvertisementService& advertisements, ICurrencyService& currency, const IDebugService& debug,
                  Clock& clock);

    int Energy() const override;
    int MaxEnergy() const override;
    int EnergyForDungeon() const override;
    int RestoredEnergy() const override;
    int OneEnergyRestoreTime() const override;
    std::int64_t SecondsBeforeRestoreNext() const override;
    std::int64_t SecondsBeforeFullRestore() const override;
    bool EnoughEnergyToBattle() const override;
    int LostEnergyAdRepairCountForDay() override;
    int EnergyAdRepairValue() const override;
    Offer GetEnergyOfferData(bool bigPack) const override;

    void OnStartDungeon() override;
    void AddEnergy(int count) override;
    bool TryBuyForCurrency(int cost, int value) override;
    void BuyForFree(bool bigPack) override { AddEnergy(GetEnergyOfferData(bigPack).Value); }
    Task<bool> TryBuyEnergyForAds() override;
    Event<const EventEnergyChangedParam&>& EventEnergyChanged() override { return _changed; }
    /// What a dungeon costs. Raises when there is less.
    void SpendEnergy();

private:
    std::int64_t SecondsSinceLastChange() const;

    engine::SaveProvider<EnergyState>& _save;
    const EnergyConstants& _constants;
    IAdvertisementService& _advertisements;
    ICurrencyService& _currency;
    const IDebugService& _debug;
    Clock& _clock;
    Event<const EventEnergyChangedParam&> _changed;
};

}   // namespace meta
