#pragma once
#include <boost/describe/enum.hpp>

#include "engine/ui/Counters.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"

namespace meta {
class ICurrencyService;
class IEnergyService;
class IExperienceLevelService;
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

/// The player's level and the way to the next one, as the bar of the lobby shows them.
void ShowExperience(const meta::IExperienceLevelService& player, platform::Text& level, platform::Text& experience,
                    platform::Slider& bar);

/// The rest of that bar, above a popup: level, experience, and how many torches fit.
class OwnLevel final : public platform::Component {
public:
    OwnLevel(meta::IExperienceLevelService& player, const meta::IEnergyService& energy)
        : _player(player), _energy(energy) {}

protected:
    void OnEnable() override;
    void OnDisable() override { _onChanged.Remove(); }

private:
    meta::IExperienceLevelService& _player;
    const meta::IEnergyService& _energy;
    platform::Handle<platform::Text> _level, _experience, _mostEnergy;
    platform::Handle<platform::Slider> _bar;
    Subscription _onChanged;
    BOOST_DESCRIBE_CLASS(OwnLevel, (), (), (), (_level, _experience, _mostEnergy, _bar))
};

}   // namespace screens
