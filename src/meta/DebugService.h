#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/JsonFwd.h"
#include "base/tasks/Sources.h"
#include "engine/diagnostics/DebugOptions.h"
#include "rules/run/BattleRun.h"

namespace meta {

using namespace base;

/// What the animation test of a battle plays.
enum class TestEffectType {
    StartPatrol = 0,
    Move = 1,
    Stun = 2,
    InflictDamage = 3,
    Heal = 4,
    Spawn = 5,
    AbilityEffect = 6,
    BlockEffect = 7,
    DeathEffect = 8,
    HitEffect = 9
};
BOOST_DESCRIBE_ENUM(TestEffectType, StartPatrol, Move, Stun, InflictDamage, Heal, Spawn, AbilityEffect, BlockEffect,
                    DeathEffect, HitEffect)

/// Which switches for developers are on. A player's game has the defaults, and nothing of it is saved.
class IDebugService : public virtual battle::IBattleDebugSwitches {
public:
    virtual const ReactiveProperty<bool>& Immortality() const = 0;
    virtual const ReactiveProperty<bool>& GodMode() const = 0;
    virtual const ReactiveProperty<bool>& FreeCard() const = 0;
    virtual const ReactiveProperty<bool>& SuperDamageCard() const = 0;
    virtual const ReactiveProperty<bool>& InfinityAP() const = 0;

    virtual bool FastBattle() const = 0;       // fights of a dungeon end at once as won
    virtual bool AutoBattle() const = 0;       // the run goes to the next room by itself
    virtual bool LoopFirstLevel() const = 0;   // and begins its first room again
    virtual bool UnlimitedEnergy() const = 0;
    virtual int TimeOffset() const = 0;   // minutes, for offers

    virtual const std::string& TestDungeonId() const = 0;
    virtual const std::string& TestWorldId() const = 0;
    virtual void SetTestParams(std::string dungeonId, std::string worldId) = 0;
    virtual bool TestModeEnabled() const = 0;   // a run is not kept, the hero cannot die, enemies come back
    virtual void TestModeEnable() = 0;
    virtual void TestModeDisable() = 0;

    virtual bool LoopAnimation() const = 0;
    virtual meta::TestEffectType TestEffectType() const = 0;
    virtual int StepLength() const = 0;
    virtual int DayNumber() const = 0;

    /// The statuses that the hero has instead of his own, if there are any.
    virtual std::vector<battle::StatusType> GetHeroStatuses() const = 0;

    /// An option for the value of that name, see `DebugValues`. Enumerations bring their own choices.
    virtual engine::DebugOption GetPrivateProperty(std::string name, std::string category,
                                                   std::string_view propertyName, std::vector<std::string> choices = {},
                                                   int sortPriority = 0) = 0;
};

/// All values that the options edit.
struct DebugValues {
    ReactiveProperty<bool> Immortality, GodMode, SuperDamageCard, FreeCard, InfinityAP;
    bool StunningStrongAttack = false, MovingStrongAttack = false, BuffChargeAbility = false, AllMapMagicArrow = false,
         ChangeStartHp = false, BlockFrontDamage = false, Fly = false, Elementalist = false;   // of the hero
    int TimeOffset = 0;
    battle::CardType CardType{};   // BasicAttack
    int CardCount = 1, EnergyCount = 5, ExperienceCount = 20, RatingToAdd = 100, CurrencyCount = 1000;
    bool FastBattle = false, AutoBattle = false, LoopFirstLevel = false, UnlimitedEnergy = false;
    std::string ProgressDungeonId, CurrentLanguage, TestDungeonId, TestWorldId;
    bool TestModeEnabled = false, ResurrectAfterDeath = false;
    meta::TestEffectType TestEffectType = meta::TestEffectType::StartPatrol;
    int StepLength = 1, DayNumber = 1;
    bool LoopAnimation = true;
    BOOST_DESCRIBE_CLASS(DebugValues, (),
                         (Immortality, GodMode, SuperDamageCard, FreeCard, InfinityAP, StunningStrongAttack,
                          MovingStrongAttack, BuffChargeAbility, AllMapMagicArrow, ChangeStartHp, BlockFrontDamage, Fly,
                          Elementalist, TimeOffset, CardType, CardCount, EnergyCount, ExperienceCount, RatingToAdd,
                          CurrencyCount, FastBattle, AutoBattle, LoopFirstLevel, UnlimitedEnergy, ProgressDungeonId,
                          CurrentLanguage, TestDungeonId, TestWorldId, TestModeEnabled, ResurrectAfterDeath,
                          TestEffectType, StepLength, DayNumber, LoopAnimation),
                         (), ())
};

class DebugService final : public virtual IDebugService {
public:
    DebugValues Values;

    const ReactiveProperty<bool>& Immortality() const override { return Values.Immortality; }
    const ReactiveProperty<bool>& GodMode() const override { return Values.GodMode; }
    const ReactiveProperty<bool>& FreeCard() const override { return Values.FreeCard; }
    const ReactiveProperty<bool>& SuperDamageCard() const override { return Values.SuperDamageCard; }
    const ReactiveProperty<bool>& InfinityAP() const override { return Values.InfinityAP; }
    /// On while one of the first three switches of the battle is.
    void UpdateGodMode();

    bool FastBattle() const override { return Values.FastBattle; }
    bool AutoBattle() const override { return Values.AutoBattle; }
    bool LoopFirstLevel() const override { return Values.LoopFirstLevel; }
    bool UnlimitedEnergy() const override { return Values.UnlimitedEnergy; }
    int TimeOffset() const override { return Values.TimeOffset; }

    const std::string& TestDungeonId() const override { return Values.TestDungeonId; }
    const std::string& TestWorldId() const override { return Values.TestWorldId; }
    void SetTestParams(std::string dungeonId, std::string worldId) override;
    bool TestModeEnabled() const override { return Values.TestModeEnabled; }
    void TestModeEnable() override { SetTestMode(true); }
    void TestModeDisable() override { SetTestMode(false); }
    bool ResurrectAfterDeath() const override { return Values.ResurrectAfterDeath; }

    bool LoopAnimation() const override { return Values.LoopAnimation; }
    meta::TestEffectType TestEffectType() const override { return Values.TestEffectType; }
    int StepLength() const override { return Values.StepLength; }
    int DayNumber() const override { return Values.DayNumber; }

    std::vector<battle::StatusType> GetHeroStatuses() const override;
    engine::DebugOption GetPrivateProperty(std::string name, std::string category, std::string_view propertyName,
                                           std::vector<std::string> choices = {}, int sortPriority = 0) override;

private:
    void SetTestMode(bool isOn);
};

}   // namespace meta
