#pragma once
// The heroes that the player has or may buy, with their skins and skills.
#include <string>
#include <string_view>
#include <vector>

#include "meta/heroes/HeroTables.h"
#include "meta/player/PricedItem.h"
#include "rules/records/Status.h"

namespace meta {

class OwnedHero;
struct HeroState;
struct HeroesState;

/// What a hero can do: a status that he brings into each battle.
struct SkillModel : public virtual Object {
    std::string Id;   // the name of its type
    StatusType Type{};
    std::string Description;   // a term
    Ref<IStatus> Status;       // shared by all who carry it: never change it
};

class SkinModel final : public PricedItem, public virtual IPurchaseReward {
public:
    SkinModel(const SkinDef& def, OwnedHero& hero, Lazy<IPaymentService> payment)
        : PricedItem({def.Id, def.CostType, def.CostValue}, payment), _hero(hero) {}
    const std::string& Id() const override { return Cost().Id; }
    OwnedHero& Hero() const { return _hero; }
    bool Available() const;   // the player has it
    bool Chosen() const;

private:
    OwnedHero& _hero;
};

/// A hero between the battles. (In a battle he is a battle::HeroModel.)
class OwnedHero final : public PricedItem, public virtual IPurchaseReward {
public:
    OwnedHero(HeroDef def, const HeroesState& all, Lazy<IPaymentService> payment)
        : PricedItem({def.Id, def.CostType, def.CostValue}, payment), _def(std::move(def)), _all(all) {}

    const std::string& Id() const override { return Cost().Id; }
    const std::string& Name() const { return _def.Name; }   // a term
    bool Available() const { return State != nullptr; }     // the player has him
    bool Chosen() const;
    const std::vector<Ref<SkinModel>>& Skins() const { return _skins; }
    SkinModel& DefaultSkin() const;
    SkinModel& CurrentSkin() const;   // of a hero that the player does not have: the default one
    bool HasSkin(const SkinModel& skin) const;
    const std::vector<Ref<SkillModel>>& Skills() const { return _skills; }

    HeroState* State = nullptr;   // in the save

private:
    friend class HeroService;
    HeroDef _def;
    const HeroesState& _all;
    std::vector<Ref<SkinModel>> _skins;
    std::vector<Ref<SkillModel>> _skills;
};

/// What a new run needs to know of the chosen hero.
class IRunHero : public virtual Object {
public:
    virtual std::vector<Ref<IStatus>> HeroStatuses() const = 0;   // that he brings into each battle
};

/// A hero or a skin, and whether he has it now.
struct HeroPurchase {
    bool Paid = false;
    Ref<IPurchaseReward> Reward;
};

class IHeroService : public virtual Object {
public:
    virtual const std::vector<Ref<OwnedHero>>& Heroes() const = 0;
    virtual const std::string& CurrentHeroId() const = 0;
    OwnedHero& CurrentHero() const { return GetHero(CurrentHeroId()); }
    /// What the chosen hero brings into each battle.
    virtual std::vector<Ref<IStatus>> HeroStatuses() const = 0;

    // They raise `std::out_of_range` for what no table knows.
    virtual OwnedHero& GetHero(std::string_view id) const = 0;
    virtual SkinModel& GetSkin(std::string_view id) const = 0;
    virtual const SkillModel& GetSkill(StatusType type) const = 0;

    virtual void ChooseHero(const OwnedHero& hero) = 0;
    virtual void ChooseSkin(const SkinModel& skin) = 0;   // its hero must be there; he is not chosen with it
    virtual void AddHero(OwnedHero& hero) = 0;
    virtual void AddSkin(SkinModel& skin) = 0;   // its hero must be there
    /// What the player has already, and the skin of a hero that he lacks, is not for sale.
    virtual Task<HeroPurchase> TryPurchase(Ref<OwnedHero> hero, bool forceFree = false) = 0;
    virtual Task<HeroPurchase> TryPurchase(Ref<SkinModel> skin, bool forceFree = false) = 0;
};

}   // namespace meta
