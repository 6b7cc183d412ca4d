/*
 * Lists the samples of the hero tab, the hero editor and a skill popup, which is given its skill's
 * text key and a fixed position.
 */
#pragma once
#include "meta/heroes/Screens.h"
#include "samples/SamplePlayer.h"

namespace samples {

inline std::vector<Sample> HeroesSamples() {
    return {Tab("Hero", meta::HeroScreen, meta::MetaScreenType::Hero),
            Plain("HeroEdit", meta::HeroEditScreen),
            {"HeroSkill", [](SamplePlayer& player) {
                 return meta::HeroSkillInfoPopup.Open(player.Module(), {}, "KEY_SKILL_BLOCK_FRONT", {-450, -300});
             }}};
}

}   // namespace samples
