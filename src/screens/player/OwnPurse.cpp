/*
 * Keeps small displays of the player's resources and level up to date without a presenter. A purse
 * compares its shown value with the service on each tick, while the level display waits for an
 * event.
 */
#include "screens/player/OwnPurse.h"

#include <fmt/format.h>

#include "meta/player/Currency.h"
#include "meta/player/Player.h"

namespace screens {

int OwnPurse::Amount() const {
    switch (_thing) {
        case OwnThing::Gems:
            return _currency.Hard().Value();
        case OwnThing::Torches:
            return _energy.Energy();
        case OwnThing::Coins:
            // Coins share the final return, which also gives the function a result for a value
            // outside the enumeration.
            break;
    }
    return _currency.Soft().Value();
}

void OwnPurse::OnTick() {
    if (const int amount = Amount(); amount != Purse().CurrentValue())
        Forget(Purse().ChangeValueWithDeltaAsync(amount, {}, false), "a purse above a popup");
}

void ShowExperience(const meta::IExperienceLevelService& player, platform::Text& level, platform::Text& experience,
                    platform::Slider& bar) {
    const int reached = player.LevelExperienceCurrent(), needed = player.LevelExperienceMax();
    level.SetText(std::to_string(player.CurrentLevel()));
    experience.SetText(fmt::format("{}/{}", reached, needed));
    // 30 of 120 fills a quarter of the bar. When no experience is needed the bar is full, which
    // also avoids dividing by zero.
    bar.SetValue(needed > 0 ? static_cast<float>(reached) / static_cast<float>(needed) : 1);
}

void OwnLevel::OnEnable() {
    // Written only on enabling; the subscription below refreshes level and experience but not this
    // maximum.
    _mostEnergy->SetText(fmt::format("/{}", _energy.MaxEnergy()));
    ShowExperience(_player, *_level, *_experience, *_bar);
    _onChanged = _player.ExperienceChangedEvent().Subscribe([this](const meta::ExperienceChangedEventArgs& change) {
        ShowExperience(change.ExperienceModel, *_level, *_experience, *_bar);
    });
}

}   // namespace screens
