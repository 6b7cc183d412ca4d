/*
 * Builds the heroes, skins and skills from the balance tables and joins them with what the player
 * owns in the save. The constructor makes the skills first, then the heroes that refer to them,
 * and at last makes sure that the chosen hero exists. Each owned hero points to his entry in the
 * save, so choosing and adding change the save directly and then store it. Purchases and restored
 * products both end in AddHero or AddSkin.
 */
#include "meta/heroes/HeroService.h"

#include <algorithm>
#include <stdexcept>

#include "base/Json.h"
#include "base/log/EngineLog.h"
#include "engine/balance/JsonSettingLoader.h"
#include "meta/DebugService.h"
#include "meta/balance/Constants.h"
#include "meta/heroes/State.h"
#include "rules/EnumText.h"
#include "rules/records/StatusDef.h"

namespace meta {
namespace {

// Ids are looked up by first match, so a second row with the same id would never be found. The
// table is refused instead.
template <class Def>
void RefuseTwins(const std::vector<Def>& rows, std::string_view table) {
    for (const Def& row : rows) {
        if (std::ranges::count(rows, row.Id, &Def::Id) > 1)
            throw std::invalid_argument(std::string(table) + ": " + row.Id + " has two rows");
    }
}

}   // namespace

bool SkinModel::Available() const { return _hero.HasSkin(*this); }
// Compares addresses, not ids, so it holds for the skin models that the hero himself owns.
bool SkinModel::Chosen() const { return &_hero.CurrentSkin() == this; }

bool OwnedHero::Chosen() const { return _all.CurrentHeroId == Id(); }
SkinModel& OwnedHero::DefaultSkin() const {
    for (const auto& skin : _skins) {
        if (skin->Id() == _def.DefaultSkin) return *skin;
    }
    throw std::out_of_range("The table SkinDef has no skin \"" + _def.DefaultSkin + "\" for the hero " + Id());
}
// Falls back to the default skin when the player does not have the hero, or when the saved skin is
// no longer in the table.
SkinModel& OwnedHero::CurrentSkin() const {
    for (const auto& skin : _skins) {
        if (State && skin->Id() == State->CurrentSkin) return *skin;
    }
    return DefaultSkin();
}
// The default skin counts as owned even without an entry in the save.
bool OwnedHero::HasSkin(const SkinModel& skin) const {
    return &skin == &DefaultSkin() || (State && std::ranges::count(State->Skins, skin.Id()) > 0);
}

HeroService::HeroService(engine::SaveProvider<HeroesState>& save, engine::IJsonSettingLoader& tables,
                         const IConstantBalanceService& constants, Lazy<IPaymentService> payment,
                         const IDebugService& debug)
    : _save(save), _payment(payment), _debug(debug) {
    for (const auto& def : tables.GetData<SkillDef>()) {
        if (std::ranges::count(_skills, def.Type, [](const auto& skill) { return skill->Type; }) > 0)
            throw std::invalid_argument("SkillDef: " + EnumText(def.Type) + " has two rows");
        const auto skill = New<SkillModel>();
        skill->Id = EnumText(def.Type);
        skill->Type = def.Type;
        skill->Description = def.Description;
        // The status is built once per skill, and HeroStatuses hands out references to this same
        // object.
        skill->Status = StatusUtils::GetStatus(ReadAuthoredJson<StatusDef>(def.Status, "the skill " + skill->Id));
        _skills.push_back(skill);
    }
    AddHeroes(tables);
    ReplaceUnknownHero(constants.Values().DefaultHero);
}

void HeroService::AddHeroes(engine::IJsonSettingLoader& tables) {
    const auto skins = tables.GetData<SkinDef>();
    const auto heroes = tables.GetData<HeroDef>();
    RefuseTwins(skins, "SkinDef");
    RefuseTwins(heroes, "HeroDef");
    for (const auto& def : heroes) {
        const auto hero = New<OwnedHero>(def, _save.State, _payment);
        for (const auto& skin : skins) {
            if (skin.HeroId == def.Id) hero->_skins.push_back(New<SkinModel>(skin, *hero, _payment));
        }
        // Called for its exception: a hero whose default skin has no row stops the loading here
        // and not later on a screen.
        hero->DefaultSkin();   // must be there
        for (const StatusType type : def.Skills) hero->_skills.push_back(FindSkill(type));
        const auto state = std::ranges::find(_save.State.Heroes, def.Id, &HeroState::Id);
        // Points into the save itself, so a change through State is a change of the saved game. It
        // stays unset for a hero the player does not have.
        if (state != _save.State.Heroes.end()) hero->State = &*state;
        _heroes.push_back(hero);
    }
}

/// An update may have taken away the hero with whom the player went. What he had stays in the save.
void HeroService::ReplaceUnknownHero(const std::string& defaultHero) {
    // A reference into the save: the assignment below changes the saved choice, and the warning
    // has to be written before it to name the old hero.
    auto& current = _save.State.CurrentHeroId;
    if (std::ranges::any_of(_heroes, [&](const auto& hero) { return hero->Id() == current; })) return;
    EngineLog::Warning("The saved game goes on with the hero " + defaultHero + ", because there is no \"" + current +
                       "\" any more");
    AddHero(GetHero(defaultHero));
    current = defaultHero;
    // AddHero returns early when the player already has the default hero, so the new choice needs
    // a save of its own.
    _save.Save();
}

const std::string& HeroService::CurrentHeroId() const { return _save.State.CurrentHeroId; }

std::vector<Ref<IStatus>> HeroService::HeroStatuses() const {
    std::vector<Ref<IStatus>> statuses;
    // Statuses set for debugging replace the hero's own skills entirely; they are not added to
    // them.
    for (const StatusType type : _debug.GetHeroStatuses()) statuses.push_back(FindSkill(type)->Status);
    if (!statuses.empty()) return statuses;
    for (const auto& skill : CurrentHero().Skills()) statuses.push_back(skill->Status);
    return statuses;
}

OwnedHero& HeroService::GetHero(std::string_view id) const {
    for (const auto& hero : _heroes) {
        if (hero->Id() == id) return *hero;
    }
    throw std::out_of_range("The table HeroDef has no hero \"" + std::string(id) + "\"");
}
// Returns null for an unknown id, for callers that may be asking about something else, such as
// RestoreInApp. GetSkin throws instead.
SkinModel* HeroService::FindSkin(std::string_view id) const {
    for (const auto& hero : _heroes) {
        for (const auto& skin : hero->Skins()) {
            if (skin->Id() == id) return skin.Get();
        }
    }
    return nullptr;
}
SkinModel& HeroService::GetSkin(std::string_view id) const {
    if (auto* skin = FindSkin(id)) return *skin;
    throw std::out_of_range("The table SkinDef has no skin \"" + std::string(id) + "\"");
}
Ref<SkillModel> HeroService::FindSkill(StatusType type) const {
    const auto found = std::ranges::find_if(_skills, [&](const auto& skill) { return skill->Type == type; });
    if (found != _skills.end()) return *found;
    throw std::out_of_range("The table SkillDef has no skill " + EnumText(type));
}

void HeroService::ChooseHero(const OwnedHero& hero) {
    _save.State.CurrentHeroId = hero.Id();
    _save.Save();
}
void HeroService::ChooseSkin(const SkinModel& skin) {
    if (!skin.Hero().State) throw std::invalid_argument("The player does not have the hero of the skin " + skin.Id());
    skin.Hero().State->CurrentSkin = skin.Id();
    _save.Save();
}
// A new hero comes with his default skin, both worn and listed as owned. For a hero the player
// already has, nothing changes and nothing is saved.
void HeroService::AddHero(OwnedHero& hero) {
    if (hero.Available()) return;
    const std::string& skin = hero.DefaultSkin().Id();
    hero.State = &_save.State.Heroes.emplace_back(HeroState{.Id = hero.Id(), .CurrentSkin = skin, .Skins = {skin}});
    _save.Save();
}
void HeroService::AddSkin(SkinModel& skin) {
    // This comes before the check of the hero, so the default skin of a hero the player lacks
    // returns quietly and does not throw.
    if (skin.Available()) return;
    if (!skin.Hero().State) throw std::invalid_argument("The player does not have the hero of the skin " + skin.Id());
    skin.Hero().State->Skins.push_back(skin.Id());
    _save.Save();
}

// Shared by heroes and skins; the pointer to a member says how the paid item is given. The item is
// held by a Ref of its own, which keeps it alive during the wait for the payment.
template <class T>
Task<HeroPurchase> HeroService::Buy(Ref<T> item, bool forceFree, void (HeroService::*give)(T&)) {
    Payment payment = co_await _payment->TryPay(item->Cost(), forceFree);
    if (payment.Paid) (this->*give)(*item);
    // Set only after the item has been given and the save stored, so whoever waits for the
    // delivery finds it done. Not every payment has somebody waiting.
    if (payment.Paid && payment.Delivered) payment.Delivered->TrySetResult(true);
    co_return HeroPurchase{payment.Paid, item};
}
Task<HeroPurchase> HeroService::TryPurchase(Ref<OwnedHero> hero, bool forceFree) {
    if (hero->Available()) return Task<HeroPurchase>::FromResult({false, hero});
    return Buy(hero, forceFree, &HeroService::AddHero);
}
Task<HeroPurchase> HeroService::TryPurchase(Ref<SkinModel> skin, bool forceFree) {
    // The hero is checked before any payment, because AddSkin would throw for a skin without its
    // hero, and by then the player would have paid.
    if (skin->Available() || !skin->Hero().Available()) return Task<HeroPurchase>::FromResult({false, skin});
    return Buy(skin, forceFree, &HeroService::AddSkin);
}

// Looks for a hero with this id first and for a skin second. True means that the player has the
// item now, also when he had it before; false means an unknown id or a skin whose hero is missing.
bool HeroService::RestoreInApp(std::string_view productId) {
    for (const auto& hero : _heroes) {
        if (hero->Id() != productId) continue;
        AddHero(*hero);
        return true;
    }
    auto* skin = FindSkin(productId);
    if (!skin || !skin->Hero().Available()) return false;   // the store offers it again later
    AddSkin(*skin);
    return true;
}
void HeroService::UpdateInAppPriceInfo() {
    for (const auto& hero : _heroes) hero->OnCostChanged().Raise();
    for (const auto& hero : _heroes) {
        for (const auto& skin : hero->Skins()) skin->OnCostChanged().Raise();
    }
}

}   // namespace meta
