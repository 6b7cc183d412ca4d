#include "screens/Register.h"
#include "engine/ui/AddScreen.h"
#include "meta/endless/Endless.h"
#include "meta/player/Player.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "screens/worlds/ComicsScreen.h"
#include "screens/worlds/DungeonInfoScreen.h"
#include "screens/worlds/WorldScreen.h"

namespace screens {

void AddWorlds(engine::Host& host) {
    using engine::UiLayers;
    host.Components.Add<DungeonController>();
    host.Components.Add<WorldMap>();
    AddScreen(host, meta::WorldScreen, UiLayers::SubstrateOverlay);
    AddScreen(host, meta::DungeonInfoScreen, UiLayers::PopupStack);
    AddScreen(host, meta::ComicsScreen, UiLayers::UpperPopupStack);
}

}   // namespace screens
