/*
 * Declares the source of a new player's state. It holds references alone and no state of its own,
 * so the services given to the constructor must outlive it, and what the methods return belongs to
 * the caller.
 */
#pragma once
#include "meta/balance/Constants.h"
#include "meta/heroes/State.h"
#include "meta/player/State.h"
#include "meta/save/SaveDocument.h"

namespace platform {
class Localization;
}
namespace base {
class Random;
}

namespace meta {

class ExperienceLevelBalanceService;
class WorldSettingsService;

/// What a new player has, by the tables. The steps that bring old saves up to date take single records of it.
class SaveDefaults final : public virtual Object {
public:
    SaveDefaults(const IConstantBalanceService& constants, engine::IJsonSettingLoader& tables,
                 const ExperienceLevelBalanceService& levels, const WorldSettingsService& worlds,
                 const platform::Localization& texts, Clock& clock, Random& random)
        : _constants(constants.Values()),
          _tables(tables),
          _levels(levels),
          _worlds(worlds),
          _texts(texts),
          _clock(clock),
          _random(random) {}

    MetaState Document() const;

    AdvertisementState Advertisement() const;
    HeroesState Heroes() const;
    SessionTimeState SessionTimes() const;
    engine::SoundStates Sounds() const;
    UserState User() const;

private:
    // Bound once to what Values() returned at construction; the service itself is not kept.
    const Constants& _constants;
    engine::IJsonSettingLoader& _tables;
    const ExperienceLevelBalanceService& _levels;
    const WorldSettingsService& _worlds;
    const platform::Localization& _texts;
    Clock& _clock;
    // User() is const and can still draw from this, since const does not reach through a reference
    // member.
    Random& _random;
};

}   // namespace meta
