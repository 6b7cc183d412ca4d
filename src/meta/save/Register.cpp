/*
 * Puts the saved game into the host's services. SaveDefaults goes in as a single service beside
 * the storage, because the constructor of MetaSaveStorage takes it by reference.
 */
#include "meta/Register.h"
#include "base/Random.h"
#include "engine/Host.h"
#include "engine/balance/JsonSettingLoader.h"
#include "engine/save/StateRegister.h"
#include "meta/balance/ConstantBalanceService.h"
#include "meta/player/ExperienceLevelBalanceService.h"
#include "meta/save/MetaSaveStorage.h"
#include "meta/worlds/Dialogs.h"
#include "meta/worlds/WorldSettingsService.h"
#include "platform/localization/Localization.h"

namespace meta {

void AddSave(engine::Host& host) {
    host.Services->Single<SaveDefaults>();
    engine::RegisterState<MetaSaveStorage>(*host.Services);
}

}   // namespace meta
