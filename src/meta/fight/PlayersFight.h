#pragma once
#include "engine/precedents/IPrecedent.h"
#include "meta/Fwd.h"
#include "rules/flow/BattleGameplayConfig.h"
#include "rules/map/Health.h"
#include "rules/run/BattleRun.h"

namespace meta {

class IConstantBalanceService;
class IDeckMetaService;
class IHeroService;
class ISettingService;

/// What all battles of the player have in common, in a run or in the tower: his hero with his deck, and his settings.
class PlayersFight final : public virtual Object {
public:
    PlayersFight(engine::IPrecedentNavigation& navigation, const IConstantBalanceService& constants,
                 const battle::BattleGameplayConfig& pace, ISettingService& settings, IDeckMetaService& deckMetaService,
                 IHeroService& heroService)
        : _navigation(navigation),
          _constants(constants),
          _pace(pace),
          _settings(settings),
          _deckMetaService(deckMetaService),
          _heroService(heroService) {}

    battle::BattleSettings Settings() const;
    Ref<battle::HeroModel> HeroOf(std::vector<Ref<IStatus>> statuses, battle::HealthPointsPack health) const;
    /// Covers the picture until the battle stands. `services` are the battle's own; see `BattleGameplay`.
    Task<BattleResult> Play(Ref<Container> services, Ref<battle::BattleModel> battle, Ref<battle::HeroModel> hero,
                            CancellationToken ct);

private:
    engine::IPrecedentNavigation& _navigation;
    const IConstantBalanceService& _constants;
    const battle::BattleGameplayConfig& _pace;
    ISettingService& _settings;
    IDeckMetaService& _deckMetaService;
    IHeroService& _heroService;
};

}   // namespace meta
