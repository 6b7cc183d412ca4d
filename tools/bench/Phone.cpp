/*
 * Makes the sample player look like somebody who has played for days, then starts the lobby.
 * Lessons, comics and timed offers are marked as seen before Start, so that the lobby does not
 * open with them.
 */
#include "Phone.h"

#include "meta/lobby/MetaGameplay.h"
#include "meta/player/Player.h"
#include "meta/shop/Offers.h"
#include "meta/worlds/Worlds.h"

base::Ref<engine::IPrecedent> Phone::OpenLobby() {
    auto& services = *Player.Services;
    using enum meta::TutorialFlag;
    for (const auto lesson : {PriestBecomeUndeadMessageShown, EndlessDungeonTutorialPassed, HeroesPreviewShown,
                              EndlessDungeonRewardReceived})
        services.Get<meta::ITutorialService>().Set(lesson);
    for (const char* comic : {"RedBook", "SkeletonsRevival"})
        services.Get<meta::IComicsService>().SetComicsAsWatched(comic);
    const auto& offers = services.Get<meta::IOfferMetaService>();
    for (const auto& name : offers.TimedOffers()) offers.GetTimedOffer(name).OnSuggested();
    return meta::MetaGameplay::Start(Player.Module());
}
