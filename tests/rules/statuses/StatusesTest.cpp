/*
 * Tests the status rules on a small stand-alone unit, and the status records on their own. The
 * fixture's unit wires statuses to their controllers over real health, points and attack objects
 * and a view that counts effects, so a test adds a status, steps through turns with StartTurn and
 * EndTurn, and reads the numbers that changed. A second, local hero with a bare view covers the
 * blocking pose. The remaining tests need no unit: they check the class identity of records, their
 * round trip through JSON, and how StatusUtils builds them from text parameters or complains about
 * them.
 */
#include <fmt/format.h>

#include "ErrorOf.h"
#include "base/Json.h"
#include "rules/EnemyType.h"
#include "rules/StatusType.h"
#include "rules/enemies/AttackDamageCalculator.h"
#include "rules/enemies/IEnemySpawner.h"
#include "rules/map/Health.h"
#include "rules/records/Row.h"
#include "rules/statuses/ActionPoints.h"
#include "rules/statuses/Attack.h"
#include "rules/statuses/Choices.h"
#include "rules/statuses/Defence.h"
#include "rules/statuses/Stun.h"
#include "rules/still/StillScene.h"
#include "rules/still/StillScreen.h"

namespace battle {
namespace {

/// Counts the effects that are showing.
class CountingView final : public StillEnemyView {
public:
    // The counter goes up on construction and down on the first Dispose, so View.Effects is the
    // number of effects alive, not the number ever played. It holds a reference to the view's
    // counter, so the view has to outlive its effects.
    class Effect final : public virtual IEffectHandler {
    public:
        explicit Effect(int& showing) : _showing(showing) { ++_showing; }
        Task<> ShowingEnds() override { return Task<>::Done(); }
        // Nothing is really played here, so there is no show to wait for and the effect is gone at
        // once.
        void DisposeAfterShow() override { Dispose(); }
        Task<> TriggerEventAsync(std::string) override { return Task<>::Done(); }
        void Dispose() override {
            // The exchange lets a second Dispose pass without effect; otherwise one effect
            // released twice would push the count below the truth.
            if (!std::exchange(_disposed, true)) --_showing;
        }

    private:
        int& _showing;
        bool _disposed = false;
    };
    Ref<IEffectHandler> PlayEffectAsync(std::string_view, CancellationToken, EffectParameters) override {
        return New<Effect>(Effects);
    }
    void StartStunAnimation() override { Stunned = true; }
    void StopStunAnimation() override {
        Stunned = false;
        // Counted apart from the flag, because a flag that is already false cannot tell whether
        // the animation was stopped once or several times.
        ++StunsStopped;
    }
    int Effects = 0, StunsStopped = 0;
    bool Stunned = false;
};

/// Something else takes the place of each of its toasts, which must cost nobody his points.
class CrowdedScreen final : public StillScreen {
    Task<> ShowNotification(NotificationType, Message) override {
        // The cancellation arrives through the returned task, not as an exception from the call
        // itself, so a controller meets it only when it looks at the task's result.
        return Task<>::FromError(std::make_exception_ptr(OperationCancelled()));
    }
};

class Broken final : public StatusController<ElementalistStatus> {
public:
    using StatusController::StatusController;
    // Throws straight from the call instead of returning a failed task, so the caller has to guard
    // the call as well as the await.
    Task<bool> OnTurnEnd() override { throw std::runtime_error("an effect is missing"); }
};

/// A unit that is nothing but its numbers and its statuses.
class Unit final : public StatusPresenter, public virtual IDamageable, public virtual IEnemyDeathTrigger {
public:
    // The table decides which controller runs for which status and what it works on. The rows
    // refer to members declared further down; that works because members are constructed before
    // this body runs. A status given a row without a controller, such as StunResistanceStatus, is
    // merely held.
    Unit() {
        // Binds the base class, so that the rows below receive a StatusPresenter and not the more
        // derived Unit.
        StatusPresenter& statuses = *this;
        ControllersTypes = {
            Row<StunStatus, StunStatusController>(View, View, Health, statuses),
            Row<StunResistanceStatus>(),
            Row<AltarApBuffStatus, AltarApBuffStatusController>(Points, View, Screen),
            Row<ConcentrationStatus, ConcentrationStatusController>(Points, View, Screen),
            Row<UltimateMagicStatus, UltimateMagicStatusController>(View, Screen),
            Row<ShieldStatus, ShieldStatusController>(Health, View, Scene),
            Row<FastStartStatus, FastStartStatusController>(Points),
            Row<RageStatus, RageStatusController>(*this, Health, View, SpeedBonus, Attack),
            Row<DecompositionStatus, DecompositionStatusController>(*this, *this),
            Row<KingOfUndeadAuraStatus, KingOfUndeadAuraStatusController>(*this),
            UntilTurnStart<FlyStatus>(),
            UntilTurnEnd<SkipTurnStatus>(),
            Row<ElementalistStatus, Broken>(),
        };
    }
    void Add(Ref<IStatus> status) { TryAddStatus(std::move(status)).GetResult(); }
    // Points are refilled before the statuses hear of the new turn. A bonus that runs out at this
    // very start therefore still counts for the refill, which the altar test depends on.
    void StartTurn() {
        Points.RegenPoints();
        OnTurnStart({}).GetResult();
    }
    void EndTurn() { OnTurnEnd({}).GetResult(); }

    int CurrentHp() const override { return Health.CurrentHealth(); }
    int MaxHp() const override { return Health.MaxHealth(); }
    bool IsDead() const override { return Health.IsDead(); }
    int GetPossibleDamage(const DamageInfo& damage) const override { return damage.Value; }
    Task<> InflictDamage(DamageInfo damage, CancellationToken) override {
        Health.InflictDamage(damage.Value);
        // Raised only after the health has changed, so listeners see the result of the hit.
        // Calling Health.InflictDamage directly skips this event, and the rage test uses that
        // difference.
        _endOfHit.Raise();
        return Task<>::Done();
    }
    Task<> TryMoveAndDamage(std::function<DamageInfo()> makeDamage, TileMapRectTransform, CancellationToken ct,
                            int) override {
        // There is no map here, so the shift is ignored and only the damage is dealt.
        return InflictDamage(makeDamage(), std::move(ct));
    }
    Task<> Heal(int value, CancellationToken) override {
        Health.Heal(value);
        return Task<>::Done();
    }
    Event<>& OnEndInflictDamageEvent() override { return _endOfHit; }
    Event<const EnemyDeath&>& DeathEvent() override { return _deaths; }

    HealthService Health{10, 10};
    ActionPointsService Points{5};
    AttackDamageCalculator Attack{4};
    ReactiveProperty<int> SpeedBonus;
    CountingView View;
    CrowdedScreen Screen;
    StillScene Scene;

private:
    Event<> _endOfHit;
    Event<const EnemyDeath&> _deaths;
};

class Statuses : public testing::Test {
protected:
    Ref<Unit> _owner = New<Unit>();
    // Initialised from _owner, which therefore has to be declared first.
    Unit& _unit = *_owner;
};

// With one turn each, SkipTurnStatus goes at the end of the turn, while FlyStatus and the shield
// of 5 live on until the next start.
TEST_F(Statuses, last_for_the_turns_of_their_kind) {
    _unit.Add(New<FlyStatus>(1));
    _unit.Add(New<SkipTurnStatus>(1));
    _unit.Add(New<ShieldStatus>(5, 1, ""));
    _unit.EndTurn();
    EXPECT_TRUE(_unit.HasStatus<FlyStatus>());
    EXPECT_FALSE(_unit.HasStatus<SkipTurnStatus>());
    EXPECT_EQ(_unit.Health.CurrentShield(), 5);
    _unit.StartTurn();
    EXPECT_FALSE(_unit.HasStatus<FlyStatus>());
    EXPECT_EQ(_unit.Health.CurrentShield(), 0);
}

// One start takes a turn off each timed status: 3 becomes 2 and 2 becomes 1. The resistance has no
// duration and reports 0. Damage of 5 then empties the shield, which drops out of the list
// although its turn is not over.
TEST_F(Statuses, tell_the_turns_left_while_they_act) {
    _unit.Add(New<FlyStatus>(3));
    _unit.Add(New<ShieldStatus>(5, 2, ""));
    _unit.Add(New<StunResistanceStatus>());
    _unit.StartTurn();
    EXPECT_EQ(_unit.Held(),
              (std::vector<HeldStatus>{{"FlyStatus", 2}, {"ShieldStatus", 1}, {"StunResistanceStatus", 0}}));
    _unit.Health.InflictDamage(5);
    EXPECT_EQ(_unit.Held(), (std::vector<HeldStatus>{{"FlyStatus", 2}, {"StunResistanceStatus", 0}}));
}

// The failing status is added first, so its exception comes up while the stun still has its only
// turn to lose. EndTurn must not throw either, or the test would stop there.
TEST_F(Statuses, end_in_time_although_another_one_fails) {
    _unit.Add(New<ElementalistStatus>(1));
    _unit.Add(New<StunStatus>(1));
    _unit.EndTurn();
    EXPECT_FALSE(_unit.HasStatus<StunStatus>());
}

// Resistance acts on the stun that comes after it and does not remove the one already held: one
// refusal is counted and one stun remains.
TEST_F(Statuses, a_stun_is_refused_by_resistance) {
    int refused = 0;
    const auto counts = _unit.StunResistEvent().Subscribe([&] { ++refused; });
    _unit.Add(New<StunStatus>(1));
    _unit.Add(New<StunResistanceStatus>());
    _unit.Add(New<StunStatus>(1));
    EXPECT_EQ(refused, 1);
    EXPECT_EQ(_unit.GetStatusCount<StunStatus>(), 1);
}

// Each stun has its own effect, while the animation belongs to all of them. The first end leaves
// the two stuns of two turns, hence 2 effects; the second removes both together, yet the animation
// may be stopped only once.
TEST_F(Statuses, stuns_share_their_animation_and_end_each_for_itself) {
    _unit.Add(New<StunStatus>(1));
    _unit.Add(New<StunStatus>(2));
    _unit.Add(New<StunStatus>(2));
    _unit.EndTurn();
    EXPECT_TRUE(_unit.View.Stunned);
    EXPECT_EQ(_unit.View.Effects, 2);
    _unit.EndTurn();
    EXPECT_FALSE(_unit.View.Stunned);
    EXPECT_EQ(_unit.View.Effects, 0);
    EXPECT_EQ(_unit.View.StunsStopped, 1);
}

// Each entry reads points/maximum then regeneration. The altar lifts the base of 5 by 5, so the
// first refill gives 10; all three numbers are back at 5 when the second turn begins.
TEST_F(Statuses, an_altar_changes_exactly_the_first_turn) {
    _unit.Add(New<AltarApBuffStatus>(2, 5));
    std::string turns;
    for (int turn = 0; turn < 3; ++turn) {
        _unit.StartTurn();
        turns +=
            fmt::format("{}/{} then {}, ", _unit.Points.Point(), _unit.Points.MaximumPoints(), _unit.Points.Regen());
        _unit.EndTurn();
    }
    EXPECT_EQ(turns, "10/10 then 10, 5/5 then 5, 5/5 then 5, ");
    _unit.Add(New<AltarApBuffStatus>(2, -3));
    // The same record with a negative change is listed under another name, with its 2 turns kept.
    EXPECT_EQ(_unit.Held(), (std::vector<HeldStatus>{{"RollbackStatus", 2}})) << "a curse is shown as one";
}

// The bonus of 2 lifts the regeneration from 5 to 7. The cancelled end and the full one that
// follows may take it back only once between them: 5 is right, 3 would mean twice.
TEST_F(Statuses, end_once_even_when_the_turn_is_cancelled) {
    _unit.Add(New<FastStartStatus>(2));
    EXPECT_EQ(_unit.Points.Regen(), 7);
    const auto cancelled = _unit.OnTurnEnd(CancellationToken::Cancelled());
    EXPECT_EQ(cancelled.Status(), TaskStatus::Cancelled);
    _unit.EndTurn();
    EXPECT_EQ(_unit.Points.Regen(), 5);
}

// The effect shows as soon as the status is added, and the next start ends both. The points stay
// at the plain 5.
TEST_F(Statuses, a_concentration_of_one_turn_leaves_no_effect) {
    _unit.Add(New<ConcentrationStatus>(1, 3));
    EXPECT_EQ(_unit.View.Effects, 1);
    _unit.StartTurn();
    EXPECT_EQ(_unit.Points.Point(), 5);
    EXPECT_EQ(_unit.View.Effects, 0);
}

// Adding the second creates no new status: its 2 turns go onto the 3 of the first, giving 5, so
// the turn end in between cost nothing. The discount stays at the first one's 1 and does not
// become 4.
TEST_F(Statuses, a_second_ultimate_magic_lengthens_the_first) {
    _unit.Add(New<UltimateMagicStatus>(3, 1));
    _unit.EndTurn();
    _unit.Add(New<UltimateMagicStatus>(2, 4));
    EXPECT_EQ(_unit.GetStatusCount<UltimateMagicStatus>(), 1);
    EXPECT_EQ(_unit.GetStatus<UltimateMagicStatus>()->Duration, 5);
    EXPECT_EQ(_unit.GetStatus<UltimateMagicStatus>()->ApDiscount, 1);
}

// The shield takes all 5 points, so health stays at 10 and the effect goes at once. The status
// itself waits for its time to run out, and that end must not fail on a shield that is already
// empty.
TEST_F(Statuses, a_used_up_shield_is_no_longer_shown_but_held) {
    _unit.Add(New<ShieldStatus>(5, 1, ""));
    _unit.Health.InflictDamage(5);
    EXPECT_EQ(_unit.View.Effects, 0);
    EXPECT_TRUE(_unit.HasStatus<ShieldStatus>());
    _unit.StartTurn();
    EXPECT_EQ(_unit.Health.CurrentShield(), 0);
    EXPECT_EQ(_unit.Health.CurrentHealth(), 10);
}

// Rage starts at half of the 10 health. A hit of 4 leaves 6 and changes nothing; one more leaves
// 5, and the damage of 4 grows by half to 6. Healing from 1 to 6 crosses the limit again and takes
// back both damage and speed.
TEST_F(Statuses, rage_follows_the_health_but_not_into_death) {
    _unit.Add(New<RageStatus>(0.5f, 0.5f, 2));
    const auto damageAfter = [&](int hit) {
        _unit.InflictDamage(DamageInfo(hit, {}, EffectAttribute::Physic), {}).GetResult();
        return _unit.Attack.Damage().Value();
    };
    EXPECT_EQ(damageAfter(4), 4);
    EXPECT_EQ(damageAfter(1), 6);
    EXPECT_EQ(damageAfter(4), 6) << "nobody rages twice";
    EXPECT_EQ(_unit.Attack.GetDamage(EffectAttribute::Fire).Value, 6);
    EXPECT_EQ(_unit.SpeedBonus.Value(), 2);
    _unit.Health.Heal(5);
    EXPECT_EQ(_unit.Attack.Damage().Value(), 4);
    EXPECT_EQ(_unit.SpeedBonus.Value(), 0);
    EXPECT_EQ(damageAfter(5), 6) << "with the last point, too";
    _unit.Health.Heal(5);

    // Health falls from 6 to 5, which is low enough, but no end of hit is raised. The next hit of
    // 9 kills, so its event finds a dead unit, and the damage must stay at 4.
    _unit.Health.InflictDamage(1);   // would enrage at the end of the hit
    EXPECT_EQ(damageAfter(9), 4);
    EXPECT_EQ(_unit.View.Effects, 0);
}

// Each of two turn ends takes 2, from 10 to 8 to 6. A barrel, a chest and a bomb that blew itself
// up give nothing; the archer brings health back to 8, and being the last kill it also spares the
// unit at the next turn end.
TEST_F(Statuses, decomposition_hurts_each_turn_but_that_of_the_last_kill_and_heals_for_kills) {
    _unit.Add(New<DecompositionStatus>(20.0f, 10.0f));
    _unit.EndTurn();
    EXPECT_EQ(_unit.CurrentHp(), 8);
    _unit.StartTurn();
    _unit.EndTurn();
    EXPECT_EQ(_unit.CurrentHp(), 6);
    for (const EnemyDeath& death :
         {EnemyDeath{EnemyType::Barrel}, {EnemyType::Chest}, {EnemyType::DemonBomb, /*SelfDeath=*/true}})
        _unit.DeathEvent().Raise(death);
    EXPECT_EQ(_unit.CurrentHp(), 6);
    _unit.DeathEvent().Raise({EnemyType::SkeletonArcher, false, /*IsLast=*/true});
    EXPECT_EQ(_unit.CurrentHp(), 8);
    _unit.EndTurn();
    EXPECT_EQ(_unit.CurrentHp(), 8);
}

// Both units start the turn with 6 health. At 25 percent they regain 2; 5 percent of even the full
// 10 is only half a point, so the minimum of 1 applies and gives 7.
TEST_F(Statuses, an_aura_heals_its_share_at_each_turn_start_but_at_least_a_point) {
    for (const auto& [percent, health] : {std::pair{25, 8}, {5, 7}}) {
        const auto unit = New<Unit>();
        unit->Add(New<KingOfUndeadAuraStatus>(9, percent));
        unit->Health.InflictDamage(4);
        unit->StartTurn();
        EXPECT_EQ(unit->CurrentHp(), health);
    }
}

// The pose turns to defence at the end of the hero's turn and back at its start. A stun held at
// the turn end suppresses the pose only; the block itself stays, having been given 3 turns.
TEST(BlockStance, is_shown_between_turns_unless_the_hero_is_stunned) {
    struct View final : StillHeroView {
        Task<> SetFightPose(FightPose pose) override {
            Pose = pose;
            return Task<>::Done();
        }
        FightPose Pose = FightPose::Default;
    } view;
    struct Hero final : StatusPresenter {
        explicit Hero(IHeroView& view) {
            StatusPresenter& statuses = *this;
            ControllersTypes = {Row<BlockFrontDamageStatus, BlockFrontDamageStatusController>(view, statuses),
                                Row<StunStatus>()};
        }
    } hero(view);
    hero.TryAddStatus(New<BlockFrontDamageStatus>(3, 50.0f)).GetResult();
    hero.OnTurnEnd({}).GetResult();
    EXPECT_EQ(view.Pose, FightPose::Defence);
    hero.OnTurnStart({}).GetResult();
    EXPECT_EQ(view.Pose, FightPose::Default);
    hero.TryAddStatus(New<StunStatus>(1)).GetResult();
    hero.OnTurnEnd({}).GetResult();
    EXPECT_EQ(view.Pose, FightPose::Default);
    EXPECT_TRUE(hero.HasStatus<BlockFrontDamageStatus>()) << "he blocks all the same";
}

TEST(StatusRecords, are_asked_for_by_their_exact_class) {
    // An altar's change of points is a change of points, but no rule that asks for the one may find the other.
    const Ref<IStatus> altar = New<AltarApBuffStatus>(2, 5);
    EXPECT_EQ(altar->Kind(), KeyOf<AltarApBuffStatus>());
    EXPECT_NE(altar->Kind(), KeyOf<ChangeApStatus>());
    EXPECT_EQ(altar->ClassName(), "AltarApBuffStatus");
    // Asking for the interface does find the altar's change of points, unlike asking by class key.
    EXPECT_EQ(As<IChangeApStatus>(altar.Get())->GetAp(), 5);
    EXPECT_EQ(As<IDungeonEnemyStatus>(altar.Get()), nullptr);
}

// Runs through type numbers 0 to 99 and skips those the factory refuses. Writing, reading and
// writing again must give the same text, so a property lost on either way shows up as a
// difference.
TEST(StatusRecords, of_every_kind_that_tables_give_can_be_saved) {
    int kinds = 0;
    for (int type = 0; type < 100; ++type) {
        const std::vector<std::string> numbers(3, "1");   // also the number of some element or enemy
        Ref<IStatus> status;
        try {
            status = StatusUtils::GetStatus(static_cast<StatusType>(type), numbers);
        } catch (const std::invalid_argument&) {
            continue;
        }
        const std::string text = WriteJson(status, -1);
        EXPECT_THAT(text, testing::StartsWith("{\"$type\":\"Varnhold.Battle." + std::string(status->ClassName()) +
                                              ", Varnhold\""));
        EXPECT_EQ(WriteJson(ReadJson<Ref<IStatus>>(text, "a run"), -1), text);
        ++kinds;
    }
    // Without this lower limit the test would also pass if the factory refused every number.
    EXPECT_GT(kinds, 15);
}

// Each record is read in full, with its own properties alone, and with a wrong Type of 9. All
// three must be written as the full text, so missing members get their defaults and Type follows
// from the class, not from the saved number.
TEST(StatusRecords, of_choices_are_saved_with_all_their_properties_and_older_ones_lose_nothing) {
    struct Case {
        const char *Name, *Own, *Common;
    };
    for (const Case& c : {
             Case{"HealingStatus", R"("Percent":30.5)", R"("Type":0,"DropAfterUse":true)"},
             Case{"FastStartStatus", R"("DeltaAp":2)", R"("Duration":1,"Type":1,"DropAfterUse":false)"},
             Case{"RandomCardStatus", R"("CardKey":{"Type":4,"Level":2})", R"("Type":2,"DropAfterUse":false)"},
             Case{"RandomUpgradeStatus", R"("DeltaLevel":1,"CardType":4)", R"("Type":3,"DropAfterUse":false)"},
             Case{"DecompositionStatus", R"("HealthDecreasePercent":5.5,"HealPercent":3.5)",
                  R"("Type":4,"DropAfterUse":false)"},
             Case{"StiffeningStatus", R"("NumberOfAp":1,"HealPercent":2.5)", R"("Type":5,"DropAfterUse":false)"},
         }) {
        const auto text = [&](const std::string& members) {
            return fmt::format(R"({{"$type":"Varnhold.Battle.{}, Varnhold",{}}})", c.Name, members);
        };
        const std::string saved = text(fmt::format("{},{}", c.Own, c.Common));
        for (const std::string& read : {saved, text(c.Own), text(fmt::format(R"({},"Type":9)", c.Own))})
            EXPECT_EQ(WriteJson(ReadJson<Ref<IStatus>>(read, "a run"), -1), saved);
    }
}

// Every record is given the same three numbers, so the value beside a name tells which parameter
// it came from. Records with two properties leave the third number unused, and values written as
// 2.0 are fractions in the record.
TEST(StatusTables, tell_the_numbers_of_a_record_in_this_order) {
    for (const auto& [type, members] : {
             std::pair{StatusType::AltarApBuff, R"("Duration":1,"Ap":2})"},
             {StatusType::BlockFrontDamage, R"("Duration":1,"Percent":2.0})"},
             {StatusType::ChangeStartHp, R"("Duration":1,"Percent":2.0})"},
             {StatusType::ChargeBuff, R"("Duration":1,"Percent":2.0})"},
             {StatusType::KingOfUndeadAura, R"("Duration":1,"HpPercent":2})"},
             {StatusType::MovingStrongAttack, R"("Duration":1,"MovingDistance":2})"},
             {StatusType::Rage, R"("HpPercent":1.0,"DamagePercent":2.0,"SpeedBoostValue":3})"},
             {StatusType::StunningStrongAttack, R"("Duration":1,"Chance":2.0,"StunDuration":3})"},
             {StatusType::SummonMob, R"("EnemyType":1,"NumberOfTurns":2,"CreationMethod":3})"},
         }) {
        const std::vector<std::string> numbers{"1", "2", "3"};
        EXPECT_THAT(WriteJson(StatusUtils::GetStatus(type, numbers), -1), testing::EndsWith(members));
    }
}

// Parameters are counted from 1 in the messages. The percent of ChargeBuff is stored as a fraction
// but must come as a whole number, so 50.5 is refused, whereas Rage accepts 0.25. A type without a
// name is reported by its number.
TEST(StatusTables, make_records_or_say_what_is_wrong) {
    const auto make = [](StatusType type, std::vector<std::string> params) {
        return StatusUtils::GetStatus(StatusDef{type, std::move(params)});
    };
    const auto complaint = [&](StatusType type, const std::vector<std::string>& params) {
        return ErrorOf([&] { make(type, params); });
    };
    const auto buff = make(StatusType::DamageBuff, {"3", "2", "Magic"});
    EXPECT_EQ(dynamic_cast<BuffDamageAbilityStatus&>(*buff).EffectType, EffectType::Defence);
    const auto rage = make(StatusType::Rage, {"0.25", "0.5", "2"});
    EXPECT_EQ(dynamic_cast<RageStatus&>(*rage).HpPercent, 0.25f);

    EXPECT_EQ(complaint(StatusType::Shield, {}), "Invalid status type: Shield");
    EXPECT_EQ(complaint(static_cast<StatusType>(40), {}), "Invalid status type: 40");
    EXPECT_EQ(complaint(StatusType::ChargeBuff, {"1", "50.5"}),
              "Status ChargeBuff: parameter 2 must be a whole number (found \"50.5\")");
    EXPECT_EQ(complaint(StatusType::Stun, {}), "Status Stun: parameter 1 must be given");
}

}   // namespace
}   // namespace battle
