#include "engine/Host.h"

#include "engine/Register.h"
#include "engine/save/SaveProvider.h"
#include "engine/ui/Widgets.h"
#include "platform/animator/Register.h"
#include "platform/audio/Audio.h"
#include "platform/device/IDevice.h"
#include "platform/input/BoxCollider.h"
#include "platform/input/PointerInput.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"
#include "platform/scene/Scene.h"
#include "platform/templates/Templates.h"
#include "platform/ui/Fonts.h"
#include "platform/ui/Register.h"
#include "platform/ui/StyleSheet.h"
#include "platform/ui/UserInterface.h"
#include "platform/world/World.h"

namespace engine {

Host::Host(const platform::ContentPaths& paths, const std::filesystem::path& preferences, std::string_view languageCode)
    : Services(New<Container>()) {
    Services->Value(paths);
    Services->Borrow<FrameLoop, base::Frames>(Frames);
    const auto stored = New<platform::Preferences>(preferences);
    Services->Instance(stored);
    Services->Instance(New<platform::Localization>(paths, *stored, languageCode));
    Services->Single<platform::Scene>();
    Services->Single<platform::Audio>();
    Services->Single<platform::World>();
    platform::RegisterUserInterface(Components);
    platform::RegisterSceneComponents(Components);
    RegisterWidgets(Components);
    Services->Instance(New<platform::Templates>(paths, Services->Get<platform::Scene>(), Components, *Services));
    _ui = &Services->Get<platform::UserInterface>();
    _pointer = &Services->Get<platform::PointerInput>();
    _pointer->AddSurface(*_ui);
    _pointer->AddSurface(Services->Get<platform::SceneSurface>());
    RegisterEngine(*Services, Registry, paths);
}

Host::~Host() {
    if (_module) _module->Dispose();
    Services->Dispose();
    Services->Get<platform::Scene>().Clear();
}

void Host::Start() {
    _module = New<PrecedentModule>(Services, std::move(Registry));
    Services->Borrow<PrecedentModule, IPrecedentNavigation>(*_module);
    if (auto* device = Services->TryGet<platform::IDevice>()) {
        _onSuspending = device->Suspending.Subscribe([this] { Services->Get<PendingSaves>().WriteNow(); });
    }
}

}   // namespace engine
