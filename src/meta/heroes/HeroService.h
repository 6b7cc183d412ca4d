/*
 * Declares the service behind the heroes: it holds the models built from the tables next to the
 * save that tells what the player has. Lookups by id or type, choosing, giving and buying all go
 * through it, and a run asks it for the statuses of the chosen hero.
 */
#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/heroes/Heroes.h"
#include "meta/heroes/State.h"

namespace meta {

class IConstantBalanceService;
class IDebugService;

class HeroService final : public virtual IHeroService, public virtual IRunHero, public virtual IInAppConsumer {
public:
    static constexpr bool kIsRegistered = true;

    HeroService(engine::SaveProvider<HeroesState>& save, engine::IJsonSettingLoader& tables,
                const IConstantBalanceService& constants, Lazy<IPaymentService> payment, const IDebugService& debug);

    const std::vector<Ref<OwnedHero>>& Heroes() const override { return _heroes; }
    const std::string& CurrentHeroId() const override;
    std::vector<Ref<IStatus>> HeroStatuses() const override;
    OwnedHero& GetHero(std::string_view id) const override;
    SkinModel& GetSkin(std::string_view id) const override;
    // The dereference has no check of its own, so the `std::out_of_range` that the interface
    // promises for an unknown type has to come out of FindSkill.
    const SkillModel& GetSkill(StatusType type) const override { return *FindSkill(type); }

    void ChooseHero(const OwnedHero& hero) override;
    void ChooseSkin(const SkinModel& skin) override;
    void AddHero(OwnedHero& hero) override;
    void AddSkin(SkinModel& skin) override;
    Task<HeroPurchase> TryPurchase(Ref<OwnedHero> hero, bool forceFree) override;
    Task<HeroPurchase> TryPurchase(Ref<SkinModel> skin, bool forceFree) override;

    bool RestoreInApp(std::string_view productId) override;
    void UpdateInAppPriceInfo() override;

private:
    Ref<SkillModel> FindSkill(StatusType type) const;
    SkinModel* FindSkin(std::string_view id) const;
    void AddHeroes(engine::IJsonSettingLoader& tables);
    void ReplaceUnknownHero(const std::string& defaultHero);
    // Both TryPurchase overloads fit this one template: `give` is the member that hands over the
    // item, and AddHero and AddSkin have just that shape for their T. The Ref comes by value, so
    // the item is held while the purchase waits.
    template <class T>
    Task<HeroPurchase> Buy(Ref<T> item, bool forceFree, void (HeroService::*give)(T&));

    engine::SaveProvider<HeroesState>& _save;
    Lazy<IPaymentService> _payment;
    const IDebugService& _debug;
    std::vector<Ref<SkillModel>> _skills;
    // Heroes() hands out this vector by reference, so a change here is seen by whoever still holds
    // it.
    std::vector<Ref<OwnedHero>> _heroes;
};

}   // namespace meta
