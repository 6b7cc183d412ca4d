/*
 * Registers the stage service, components and screens of the hero pages with the host, and adds a
 * content check that looks up the figure of every skin of every hero.
 */
#include "screens/Register.h"
#include "engine/ui/AddScreen.h"
#include "looks/StatusRow.h"
#include "looks/UnitLooks.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/audio/Audio.h"
#include "platform/device/IDevice.h"
#include "platform/localization/Localization.h"
#include "screens/heroes/HeroEditScreen.h"
#include "screens/heroes/HeroScreen.h"

namespace screens {

void AddHeroes(engine::Host& host) {
    using engine::UiLayers;
    host.Services->Single<HeroStageRenderService>();
    host.Components.Add<HeroStage>();
    host.Components.Add<ChosenHero>();
    host.Components.Add<SkillIcons>();
    host.Components.Add<HeroItemView>();
    AddScreen(host, meta::HeroScreen, UiLayers::SubstrateOverlay);
    AddScreen(host, meta::HeroEditScreen, UiLayers::PopupStack);
    AddScreen(host, meta::HeroSkillInfoPopup, UiLayers::UpperPopupStack);

    // Only the pointer to the services is taken now; looks and heroes are fetched when the check
    // runs, so the services must still exist then.
    host.Checks.Add("looks of heroes", [services = host.Services.Get()](const platform::ContentCheck::Report& report) {
        const auto& looks = services->Get<battle::UnitLooks>();
        for (const auto& hero : services->Get<meta::IHeroService>().Heroes()) {
            // Each skin is tried by itself. The look that is found is not used: what matters is
            // whether the lookup raises.
            for (const auto& skin : hero->Skins()) report.Try([&] { looks.Hero({hero->Id(), skin->Id()}); });
        }
    });
}

}   // namespace screens
