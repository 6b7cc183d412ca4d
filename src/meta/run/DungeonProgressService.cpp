/*
 * Keeps the current run and its saved record in step, from entering a dungeon or resuming it at
 * construction until it is left. The map and the battles report what happened; each report that
 * alters the record changes it through `_run` and then saves. Rewards gather in `LiveRewards` and
 * reach the record through `SaveRewards`. A won battle is recorded in two steps, first by
 * `BattleWon` and then by `ApplyLevelResult`, so that a program ended in between can still find
 * the victory.
 */
#include "meta/run/DungeonProgressService.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/RandomUtils.h"
#include "base/log/EngineLog.h"
#include "meta/DebugService.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"

namespace meta {
namespace {

/// The card that a gift adds to the deck or raises there, or none.
std::optional<CardType> CardOf(const IStatus& status) {
    // An addition without a card key falls through to the second test, so a status that is neither
    // kind, or names no card, yields nothing.
    const auto* addition = dynamic_cast<const battle::ICardAddonStatus*>(&status);
    if (addition && addition->GetCardKey()) return addition->GetCardKey()->Type;
    const auto* change = dynamic_cast<const battle::IChangeCardLevelStatus*>(&status);
    return change ? change->GetCardType() : std::nullopt;
}

}   // namespace

DungeonProgressService::DungeonProgressService(IUniverseService& universe, const DungeonGeneratorSettings& dungeons,
                                               const ICardsService& cards, const IRunHero& hero,
                                               const IExperienceLevelService& level, IRewardService& rewards,
                                               IResurrectionService& resurrection, ICurrencyService& currency,
                                               IOfferMetaService& offers,
                                               IPersonalOfferCalculationService& personalOffers,
                                               platform::IAnalytics& analytics, Random& random,
                                               const IDebugService& debug, engine::SaveProvider<UniverseState>& save)
    : _universe(universe),
      _dungeons(dungeons),
      _cards(cards),
      _hero(hero),
      _level(level),
      _rewards(rewards),
      _resurrection(resurrection),
      _currency(currency),
      _offers(offers),
      _personalOffers(personalOffers),
      _analytics(analytics),
      _random(random),
      _debug(debug),
      _save(save) {
    // Comes last because resuming uses the services bound above. The local `saved` also keeps the
    // record alive while a failed resume clears it from the save.
    if (const auto saved = _save.State.CurrentInProgress) Resume(saved);
}

// Rebuilds the run from its record. Whatever throws on the way, such as a missing dungeon or a
// record that does not fit the authored rooms, gives the run up and pays out the coins and gems it
// had saved.
void DungeonProgressService::Resume(const Ref<DungeonInProgressState>& saved) {
    // Gifts for cards that are no longer defined are dropped before the model is built, so they
    // don't cost the player the whole run. Gifts that name no card stay.
    std::erase_if(saved->Statuses, [this](const auto& status) {
        const auto card = CardOf(*status);
        return card && std::ranges::count(_cards.CardDefs(), *card, &CardDef::Type) == 0;
    });
    try {
        auto* dungeon = _universe.GetDungeon(saved->Id);
        if (!dungeon) throw std::out_of_range("there is no such dungeon");
        Begin(Ref(dungeon), saved);
        if (!_run->GetLevel(saved->LastStartedLevelId)) {
            throw std::out_of_range("there is no room " + std::to_string(saved->LastStartedLevelId));
        }
    } catch (const std::exception& problem) {
        const DungeonRewards& earned = saved->DungeonRewards;
        EngineLog::Warning(fmt::format("run: the saved run of \"{}\" is given up ({}); {} coins and {} gems are paid",
                                       saved->Id, problem.what(), earned.Soft(), earned.Hard()));
        // `Begin` may already have set `_run` when the check of the last started room throws, so
        // the half-resumed model is dropped here.
        _run = nullptr;
        _currency.ChangeSoft(earned.Soft(), "FromDungeonReward");
        _currency.ChangeHard(earned.Hard(), "FromDungeonReward");
        ResetCurrentDungeon();
    }
}

void DungeonProgressService::Begin(Ref<IDungeonModel> dungeon, Ref<DungeonInProgressState> state) {
    // The structure is looked up before `state` is moved into the model.
    const DungeonStructure& structure = _dungeons.GetDungeonStructure(state->StructureId);
    _run = New<DungeonInProgressModel>(std::move(dungeon), structure, std::move(state), _hero);
    _run->Graph.UpdateDungeonProgress();
    UpdateRewards();
}

void DungeonProgressService::DungeonEntry(Ref<IDungeonModel> dungeon) {
    const DungeonTemplate& authored = dungeon->Template();
    const auto state = New<DungeonInProgressState>();
    state->Id = dungeon->Def().Id;
    state->StructureId = RandomUtils::GetRandomElement(_random, authored.Structures);
    state->LevelStates = DungeonStructureUtils::Generate(_dungeons.GetDungeonStructure(state->StructureId), authored,
                                                         dungeon->BattleTutorialDungeon(), _random);
    // Full health is worked out once, from the hero's statuses and level at entry, and then stays
    // in the record.
    state->CurrentHealth = state->MaxHealth =
        HeroUtils::GetStartHp(_hero.HeroStatuses(), _level.CalculateHpByLevel(_level.CurrentLevel()));
    Begin(dungeon, state);

    // In test mode the run is played from `_run` alone. The save holds no run, so there is nothing
    // to resume after a restart.
    _save.State.CurrentInProgress = _debug.TestModeEnabled() ? nullptr : state;
    const auto shown = _universe.VisiblyWorlds();
    // The selection moves only to a world that is among the visible ones; otherwise the earlier
    // selection stays.
    if (std::ranges::find(shown, &dungeon->World(), &Ref<IWorldModel>::Get) != shown.end())
        _universe.SetLastSelectedWorld(dungeon->World());
    _save.Save();
    EngineLog::Info(
        fmt::format("run: {} begins, structure {}, health {}", state->Id, state->StructureId, state->MaxHealth));
}

void DungeonProgressService::OnStartLevel(IDungeonLevelModel& room) {
    _run->State->LastStartedLevelId = room.Id();
    // Fixed by an end of the run that the player did not see through: the true end draws its own.
    _run->State->CardRewards.reset();
    _save.Save();
}

void DungeonProgressService::BattleWon(const BattleResult& result) {
    // Only the first report of a victory notes the health before it. By a second report
    // `CurrentHealth` already holds the health after the battle and would spoil the figure for
    // analytics.
    if (!_run->State->VictoryRewards) _healthBeforeVictory = _run->State->CurrentHealth;
    _run->State->VictoryRewards = result.LevelRewards;
    // This also saves, so the rewards set above and the new health reach the save together.
    UpdateHealth(result.CurrentHp, _run->State->MaxHealth);
}
// Rebuilds the result of a battle that was won but not yet applied. `ApplyLevelResult` clears
// `VictoryRewards`, so from then on this returns nothing.
std::optional<BattleResult> DungeonProgressService::UnseenVictory() const {
    if (!Saved() || !Saved()->VictoryRewards) return {};
    return BattleResult{.Win = true, .CurrentHp = Saved()->CurrentHealth, .LevelRewards = *Saved()->VictoryRewards};
}

// Closes a battle, won or lost. The unseen victory is cleared and its rewards are added to the run
// before the one save at the end, so a restart finds the rewards either still waiting or already
// counted, not both.
void DungeonProgressService::ApplyLevelResult(IDungeonLevelModel& room, const BattleResult& result) {
    // Must run before the health is overwritten and `_healthBeforeVictory` is reset, as the log
    // reports the health from before the victory.
    LogLevel(room);
    _healthBeforeVictory.reset();
    _run->State->CurrentHealth = result.CurrentHp;
    _run->PublishHealth();
    // Gifts last through one battle, even a lost one. Rooms passed without a battle leave them in
    // place.
    _run->State->Statuses.clear();
    _run->State->VictoryRewards.reset();
    _run->LiveRewards.Set(_run->LiveRewards.Value() + result.LevelRewards);
    if (result.Win) ++_run->State->LevelsCountCompleted;
    FinishLevel(room, result.Win);
    if (result.Win && room.FloorId() == _run->LastFloorIndex()) {
        const IDungeonModel& dungeon = _run->DungeonInfo();
        IWorldModel& world = dungeon.World();
        // Winning on the last floor of a world's last dungeon selects the next world, if there is
        // one.
        if (world.Dungeons().back().Get() == &dungeon && world.Next()) _universe.SetLastSelectedWorld(*world.Next());
    }
    SaveRewards();
}

void DungeonProgressService::LevelPassWithoutBattle(IDungeonLevelModel& room) {
    LogLevel(room);
    FinishLevel(room, true);
    _save.Save();
}

// A lost room is recorded as finished too, but only a passed one is marked in the graph and
// updates its progress. Recording a new finished room also makes `ChoiceTaken` false until
// `OnChoiceTaken` copies its id.
void DungeonProgressService::FinishLevel(IDungeonLevelModel& room, bool passed) {
    _run->State->LastFinishedLevelId = room.Id();
    if (!passed) return;
    _run->Graph.GetLevel(room.Id())->MarkPassed();
    _run->Graph.UpdateDungeonProgress();
}

void DungeonProgressService::DealDamage(int damage) {
    _run->UpdateHealth(_run->State->CurrentHealth - damage);
    _save.Save();
}
// Healing is negative damage and shares its limits: at 35 of 40, a heal of 10 gives 45, which is
// cut to 40.
void DungeonProgressService::DealHeal(int heal) { DealDamage(-heal); }
void DungeonProgressService::OnResurrect() { UpdateHealth(_run->State->MaxHealth, _run->State->MaxHealth); }
void DungeonProgressService::UpdateHealth(int current, int maximum) {
    _run->UpdateHealth(current, maximum);
    _save.Save();
}

Reward DungeonProgressService::GetChestReward(const IDungeonLevelModel& room) {
    return _rewards.GetChestReward(room.RewardTerms());
}
void DungeonProgressService::ApplyChestReward(const Reward& reward) {
    _run->LiveRewards.Set(_run->LiveRewards.Value() + DungeonRewards{.DungeonReward = reward});
    SaveRewards();   // the room counts as passed next, so this is the last moment
}
void DungeonProgressService::SaveRewards() {
    _run->State->DungeonRewards = _run->LiveRewards.Value();
    _save.Save();
}
// Writes the given rewards straight to the record and leaves `LiveRewards` as it was. A later
// `SaveRewards` would replace them with the live ones.
void DungeonProgressService::OnPreShowReward(std::vector<CardReward> cards, const DungeonRewards& rewards) {
    _run->State->CardRewards = std::move(cards);
    _run->State->DungeonRewards = rewards;
    _save.Save();
}

void DungeonProgressService::AddStatus(Ref<IStatus> status) {
    _run->State->Statuses.push_back(std::move(status));
    _save.Save();
}
// Reaches only the gifts stored in the record, as does `FirstOrDefault`. Statuses from the dungeon
// or the hero are added when the model's `Statuses` is called and can't be dropped here.
void DungeonProgressService::DropStatus(const std::function<bool(const IStatus&)>& which) {
    std::erase_if(_run->State->Statuses, [&](const auto& status) { return which(*status); });
    _save.Save();
}
Ref<IStatus> DungeonProgressService::FirstOrDefault(const std::function<bool(const IStatus&)>& which) const {
    const auto& statuses = _run->State->Statuses;
    const auto found = std::ranges::find_if(statuses, [&](const auto& status) { return which(*status); });
    return found == statuses.end() ? nullptr : *found;
}
void DungeonProgressService::OnChoiceTaken() {
    _run->State->LastChoiceLevelId = _run->State->LastFinishedLevelId;
    _save.Save();
}

// Nothing is saved here, since the run's count of used cards lives in memory only.
void DungeonProgressService::OnUseAbility(CardType card) {
    _run->OnUseAbility(card);
    _personalOffers.OnUseAbility(card);
}
void DungeonProgressService::OnTurnEnd() {
    ++_run->State->TurnsCountMade;
    _save.Save();
}

// Stats and the pass are recorded before the run is taken out of the save. `_run` itself is not
// cleared here.
void DungeonProgressService::DungeonLeave(IDungeonInProgressModel& run, bool passed) {
    IDungeonModel& dungeon = run.DungeonInfo();
    _universe.UpdateStats(dungeon, run.LevelsCountCompleted(), run.TurnsCountMade(), passed);
    if (passed) {
        _universe.MarkDungeonPass(dungeon);
        _offers.OnDungeonPass(dungeon.Def().Id);
    }
    EngineLog::Info(fmt::format("run: {} ends, {}", dungeon.Def().Id, passed ? "passed" : "lost"));
    ResetCurrentDungeon();
}
void DungeonProgressService::ResetCurrentDungeon() {
    _save.State.CurrentInProgress = nullptr;
    _save.Save();
    _resurrection.ResetState();
}

void DungeonProgressService::LogLevel(const IDungeonLevelModel& room) const {
    std::string used = "{\n";
    for (const auto& [card, count] : _run->UseAbilityCounter())
        used += fmt::format("\"{}\":{},\n", EnumText(card), count);
    used += "}\n";
    // After a restart the health before the victory is no longer known, so the current health
    // stands in for it. If 30 fell to 22 in the battle, the log says 30 normally and 22 after a
    // restart. `Moves` is the total of the run, not of this room.
    _analytics.LogEvent("level_complete", {{"Hp", _healthBeforeVictory.value_or(_run->State->CurrentHealth)},
                                           {"PopularAbility", EnumText(_run->MostUsableAbility())},
                                           {"UsedAbilities", std::move(used)},
                                           {"Moves", _run->TurnsCountMade()},
                                           {"Discards", _run->DropHandCount()},
                                           {"TreasureChest", _run->EnemyDeathCount(EnemyType::Chest)},
                                           {"LevelType", EnumText(room.LevelType())},
                                           {"RoomNumber", room.FloorId()},
                                           {"DungeonId", _run->DungeonInfo().Def().Id}});
}

}   // namespace meta
