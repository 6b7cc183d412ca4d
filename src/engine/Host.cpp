/*
 * Builds the framework's container in dependency order, starts the module on it and takes both
 * down again. The constructor registers platform, components and engine; between it and Start the
 * game's modules can add their own. Start creates the module, installs the asset provider globally
 * and listens to the device.
 */
#include "engine/Host.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "base/log/EngineLog.h"
#include "engine/Register.h"
#include "engine/assets/AssetProvider.h"
#include "engine/save/SaveProvider.h"
#include "engine/ui/ScreenPool.h"
#include "engine/ui/Widgets.h"
#include "platform/Register.h"
#include "platform/animator/Register.h"
#include "platform/device/IDevice.h"
#include "platform/input/BoxCollider.h"
#include "platform/input/PointerInput.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"
#include "platform/scene/Scene.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Register.h"
#include "platform/ui/UserInterface.h"

namespace engine {

Host::Host(std::shared_ptr<FrameLoop> frames, const platform::ContentPaths& paths,
           const std::filesystem::path& preferences, std::string_view languageCode)
    : _frames(std::move(frames)), Services(New<Container>()) {
    Services->Value(paths);
    Services->Borrow<FrameLoop, base::Frames>(Frames);
    const auto stored = New<platform::Preferences>(preferences);
    Services->Instance(stored);
    Services->Instance(New<platform::Localization>(paths, *stored, languageCode));
    Services->Single<SystemClock, Clock>();
    Services->Instance(New<Random>());
    platform::RegisterPlatform(*Services);
    platform::RegisterUserInterface(Components);
    platform::RegisterSceneComponents(Components);
    RegisterWidgets(Components);
    // Templates asks for the Scene at once, so the platform must be registered before this line.
    Services->Instance(New<platform::Templates>(paths, Services->Get<platform::Scene>(), Components, *Services));
    _ui = &Services->Get<platform::UserInterface>();
    _pointer = &Services->Get<platform::PointerInput>();
    _pointer->AddSurface(*_ui);
    _pointer->AddSurface(Services->Get<platform::SceneSurface>());
    RegisterEngine(*Services, Registry, paths);
}

Host::~Host() {
    // The order matters: the scene hears of the end while module and services still exist, and it
    // is cleared after both are disposed.
    Services->Get<platform::Scene>().Quit();
    if (_module) _module->Dispose();
    // Puts back the earlier provider only if ours is still the global one, so a provider that
    // another host has set since stays in place.
    if (_assets && AssetProvider::TryInstance() == _assets) AssetProvider::SetInstance(_assetsBefore.Get());
    Services->Dispose();
    base::Scope::CancelRoutinesOfClosed();   // while their scene still stands
    Services->Get<platform::Scene>().Clear();
}

void Host::Start() {
    // The registry is moved away here, so registrations have to be complete before Start.
    _module = New<PrecedentModule>(Services, std::move(Registry));
    Services->Borrow<PrecedentModule, IPrecedentNavigation>(*_module);
    _assets = &Services->Get<IAssetProvider>();
    _assetsBefore = AssetProvider::TryInstance();
    AssetProvider::SetInstance(_assets);
    // The device is optional; without one, neither handler is installed.
    if (auto* device = Services->TryGet<platform::IDevice>()) {
        _onSuspending = device->Suspending.Subscribe([this] {
            Services->Get<PendingSaves>().WriteNow();
            try {
                // Flushed after the pending saves, so that preferences they set reach the file
                // too. A failure is logged and does not leave the handler.
                Services->Get<platform::Preferences>().Flush();   // the system may end the program after this call
            } catch (const std::exception& error) {
                EngineLog::Error(error.what());
            }
        });
        _onLowMemory = device->LowMemory.Subscribe([this] { _module->Services().Get<IUiPool>().UnloadUnused(); });
    }
}

}   // namespace engine
