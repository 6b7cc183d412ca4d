/*
 * Registers the parts of the lobby with the host: single services in the container, the gameplays
 * in the registry.
 */
#include "meta/Register.h"
#include "engine/Host.h"
#include "meta/balance/ConstantBalanceService.h"
#include "meta/cards/Collection.h"
#include "meta/lobby/LaunchGameplay.h"
#include "meta/lobby/Launcher.h"
#include "meta/lobby/MetaGameplay.h"
#include "meta/lobby/State.h"
#include "meta/lobby/TutorialService.h"
#include "meta/player/Player.h"
#include "meta/player/SaveNotices.h"
#include "meta/run/Run.h"
#include "platform/audio/Audio.h"
#include "platform/services/Analytics.h"
#include "platform/services/Cloud.h"

namespace meta {

void AddLobby(engine::Host& host) {
    // One object behind both interfaces, so the lobby and the battle see the same flags.
    host.Services->Single<TutorialService, ITutorialService, battle::ITutorialFlags>();
    host.Services->Single<Launcher>();
    host.Registry.Add<LaunchGameplay>();
    // The two signatures match EntryAsync and Entry, which Start and StartAfter reach by their
    // arguments.
    host.Registry.Add<MetaGameplay, engine::Entries<Task<>(Arrival), void(Ref<engine::IPrecedent>)>>();
}

}   // namespace meta
