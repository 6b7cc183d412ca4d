#pragma once
#include <string>

#include "looks/UnitLooks.h"
#include "meta/heroes/Heroes.h"

namespace screens {

/// The picture of a hero as he looks in this skin.
inline std::string HeroPortrait(const battle::UnitLooks& looks, const meta::SkinModel& skin) {
    return "portrait:" + looks.Hero({skin.Hero().Id(), skin.Id()}).Figure;
}

}   // namespace screens
