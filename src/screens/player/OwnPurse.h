#pragma once
#include <boost/describe/enum.hpp>

#include "engine/ui/Counters.h"

namespace meta {
class ICurrencyService;
class IEnergyService;
}   // namespace meta

namespace screens {
using namespace base;

enum class OwnThing { Coins, Gems, Torches };
BOOST_DESCRIBE_ENUM(OwnThing, Coins, Gems, Torches)

/// Makes a purse (the template ui/Purse) tell what the player has, by itself: above popups in which something costs.
class OwnPurse final : public platform::Component {
public:
    OwnPurse(const meta::ICurrencyService& currency, const meta::IEnergyService& energy)
        : _currency(currency), _energy(energy) {}

protected:
    void OnEnable() override { Purse().SetValue(Amount()); }
    void OnTick() override;
    bool WantsTick() const override { return true; }

private:
    int Amount() const;
    engine::AnimatedValueText& Purse() const { return *Owner().Get<engine::AnimatedValueText>(); }

    const meta::ICurrencyService& _currency;
    const meta::IEnergyService& _energy;
    OwnThing _thing = OwnThing::Coins;
    BOOST_DESCRIBE_CLASS(OwnPurse, (), (), (), (_thing))
};

}   // namespace screens
