/*
 * The saved side of the heroes: an entry for a hero with his skins, and the chosen hero, all by
 * id.
 */
#pragma once
#include "meta/State.h"

namespace meta {

struct HeroState {
    std::string Id, CurrentSkin;
    std::vector<std::string> Skins;
    BOOST_DESCRIBE_CLASS(HeroState, (), (Id, CurrentSkin, Skins), (), ())
};
struct HeroesState : ISingletonState {
    // A list, since its entries keep their addresses when others are added: OwnedHero::State
    // points at one.
    std::list<HeroState> Heroes;
    std::string CurrentHeroId;
    BOOST_DESCRIBE_CLASS(HeroesState, (), (Heroes, CurrentHeroId), (), ())
};

}   // namespace meta
