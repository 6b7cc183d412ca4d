/*
 * Turns a status kind and its list of texts, as tables write them, into a typed record. GetStatus
 * wraps the texts in Parameters, and the case for the kind reads them by position and passes them
 * to the record's constructor. A text that is absent or can't be read ends in one exception that
 * names the status and the parameter, so no half-filled record gets out. The effect name of a
 * status and two methods of other records are defined here as well.
 */
#include "rules/records/StatusDef.h"

#include <stdexcept>

#include "base/Numbers.h"
#include "base/Text.h"
#include "base/text/StringExtensions.h"
#include "rules/CardType.h"
#include "rules/EnemyType.h"
#include "rules/EnumText.h"
#include "rules/StatusType.h"
#include "rules/records/ActionPoints.h"
#include "rules/records/Attack.h"
#include "rules/records/Choices.h"
#include "rules/records/DamageCalculator.h"
#include "rules/records/Defence.h"
#include "rules/records/Stun.h"
#include "rules/records/Units.h"

namespace battle {

// Extends the running status by the new one's turns: 2 and 3 give 5. The sum is formed in 64 bits,
// so two large durations can't overflow an int before Saturate limits the result.
void UltimateMagicStatus::IncreaseDuration(const IModifiableTunableStatus& newStatus) {
    Duration = Saturate(std::int64_t{Duration} + newStatus.GetDuration());
}

// Builds a new modificator at each call, so whoever needs the same object again must keep the
// reference.
Ref<IDamageModificator> DamageResistanceStatus::GetModificator() const {
    return New<DamageResistanceModificator>(EffectAttribute, Percent);
}

// The effect's key comes from the name of the enum value, so renaming a value also changes which
// effect is asked for.
std::string StatusTypeUtils::ToEffectName(StatusType type) { return ToLowerWithUnderscores(EnumText(type)); }

namespace {

/// The parameters of one definition, by their position.
class Parameters {
public:
    // Keeps only a view of the texts, which must outlive this object. In GetStatus they do, since
    // both live no longer than the call.
    Parameters(StatusType type, std::span<const std::string> texts) : _type(type), _texts(texts) {}

    int Whole(std::size_t index) const { return Number<int>(index, "a whole number"); }
    float Decimal(std::size_t index) const { return Number<float>(index, "a number such as 0.25"); }
    template <class E>
    E Name(std::size_t index) const {
        // Leaves this method only after a successful parse, because Refuse doesn't return.
        E value{};
        if (!TryParseEnum(Text(index), value)) Refuse(index, "a known name or its number");
        return value;
    }

private:
    template <class T>
    T Number(std::size_t index, const char* wanted) const {
        const auto value = ParseNumber<T>(Text(index));
        // Asks whether parsing gave a result, not what it is, so 0 is accepted.
        if (!value) Refuse(index, wanted);
        return *value;
    }
    const std::string& Text(std::size_t index) const {
        // Checked before the access: a list that is too short is refused with "must be given"
        // instead of being read past its end.
        if (index >= _texts.size()) Refuse(index, "given");
        return _texts[index];
    }
    // Counts parameters from 1 for the reader: index 1 is reported as "parameter 2". The text
    // found is added only if the index lies within the list.
    [[noreturn]] void Refuse(std::size_t index, const char* wanted) const {
        const std::string found = index < _texts.size() ? " (found \"" + _texts[index] + "\")" : "";
        throw std::invalid_argument("Status " + EnumText(_type) + ": parameter " + std::to_string(index + 1) +
                                    " must be " + wanted + found);
    }

    StatusType _type;
    std::span<const std::string> _texts;
};

}   // namespace

// Texts beyond those a kind reads are ignored. If several are wrong, C++ doesn't fix which is
// reported, because the order in which arguments are evaluated is unspecified.
Ref<IStatus> StatusUtils::GetStatus(StatusType type, std::span<const std::string> params) {
    const Parameters p(type, params);
    switch (type) {
        case StatusType::Stun:
            return New<StunStatus>(p.Whole(0));
        case StatusType::Concentration:
            return New<ConcentrationStatus>(p.Whole(0), p.Whole(1));
        case StatusType::StunResistance:
            return New<StunResistanceStatus>();
        case StatusType::BlockPhysicsDamage:
            return New<BlockPhysicsDamageStatus>(p.Whole(0), p.Decimal(1), p.Decimal(2));
        case StatusType::FireEffectWeakness:
            return New<FireEffectWeaknessStatus>(p.Whole(0), p.Decimal(1), p.Name<ModifierType>(2));
        case StatusType::ChangeCardLevel:
            return New<ChangeCardLevelStatus>(p.Whole(0), p.Name<EffectAttribute>(1));
        case StatusType::ChangeApStatus:
            return New<ChangeApStatus>(p.Whole(0), p.Whole(1));
        case StatusType::ChangeMaxApStatus:
            return New<ChangeMaxApStatus>(p.Whole(0), p.Whole(1));
        case StatusType::AltarApBuff:
            return New<AltarApBuffStatus>(p.Whole(0), p.Whole(1));
        case StatusType::SummonMob:
            return New<SummonMobStatus>(p.Name<EnemyType>(0), p.Whole(1), p.Name<EnemyCreationMethod>(2));
        case StatusType::DamageResistance:
            return New<DamageResistanceStatus>(p.Name<EffectAttribute>(0), p.Decimal(1));
        case StatusType::Rage:
            return New<RageStatus>(p.Decimal(0), p.Decimal(1), p.Whole(2));
        case StatusType::KingOfUndeadAura:
            return New<KingOfUndeadAuraStatus>(p.Whole(0), p.Whole(1));
        case StatusType::IgnoreAbilityMoving:
            return New<IgnoreAbilityMovingStatus>();
        // The cast goes by number, so renumbering either enum would silently change the category
        // that a table row means.
        case StatusType::DamageBuff:
            // Tables write the card category as the element of the same number: Physic, Magic, Fire.
            return New<BuffDamageAbilityStatus>(p.Whole(0), p.Whole(1),
                                                static_cast<EffectType>(p.Name<EffectAttribute>(2)));
        case StatusType::StunningStrongAttack:
            // The second parameter is parsed as a whole number and only then widened, so a table
            // can't give a fraction here, unlike the Decimal parameters of Rage.
            return New<StunningStrongAttackStatus>(p.Whole(0), static_cast<float>(p.Whole(1)), p.Whole(2));
        case StatusType::ChargeBuff:
            return New<BuffChargeAbilityStatus>(p.Whole(0), static_cast<float>(p.Whole(1)));
        case StatusType::AllMapMagicArrow:
            return New<AllMapMagicArrowAbilityStatus>(p.Whole(0));
        case StatusType::ChangeStartHp:
            return New<ChangeStartHpStatus>(p.Whole(0), static_cast<float>(p.Whole(1)));
        case StatusType::BlockFrontDamage:
            return New<BlockFrontDamageStatus>(p.Whole(0), static_cast<float>(p.Whole(1)));
        case StatusType::Fly:
            return New<FlyStatus>(p.Whole(0));
        case StatusType::Elementalist:
            return New<ElementalistStatus>(p.Whole(0));
        case StatusType::MovingStrongAttack:
            return New<MovingStrongAttackStatus>(p.Whole(0), p.Whole(1));

        // Made by cards only, or no status at all
        case StatusType::Invincibility:
        case StatusType::UltimateMagic:
        case StatusType::Shield:
        case StatusType::Heal:
        case StatusType::Damage:
        case StatusType::SummonBreak:
        case StatusType::SkipTurn:
        case StatusType::IceRoll:
            // These kinds are listed instead of caught by a default, so a compiler that checks
            // switches over enums can point out a new kind that has no case.
            break;
    }
    // Reached by the kinds listed last, and by a value that matches no enumerator.
    throw std::invalid_argument("Invalid status type: " + EnumText(type));
}

}   // namespace battle
