/*
 * Starts the real program on test content, with local platform services and no window of its own
 * to care for, so that tests can look at card screens and touch them. The constructor registers
 * the platform services, then the game's modules, and starts the program last. After that a test
 * finds objects by name, taps them and lets time go by with Pass.
 */
#pragma once
#include "OnScreen.h"
#include "TestContent.h"
#include "engine/Host.h"
#include "engine/ui/ScreenUtils.h"
#include "looks/Register.h"
#include "meta/Register.h"
#include "meta/cards/Collection.h"
#include "platform/input/PointerInput.h"
#include "platform/scene/SceneObject.h"
#include "platform/services/LocalServices.h"
#include "platform/ui/UserInterface.h"
#include "rules/CardType.h"
#include "screens/Register.h"

namespace screens {

/// The program with a new player, for screens that show his cards.
class CardsSketch {
public:
    CardsSketch() : Program(Content.Paths(), Content.Preferences(), "en") {
        base::Container& services = *Program.Services;
        // The local platform services are registered ahead of the modules, and all of them before
        // Start.
        services.Single<platform::LocalAnalytics, platform::IAnalytics>();
        services.Single<platform::LocalSalesAnalytics, platform::ISalesAnalytics>();
        services.Single<platform::LocalSocialNetwork, platform::ISocialNetwork>();
        services.Single<platform::LocalCloudPlatform, platform::ICloudPlatform>();
        services.Single<platform::LocalAnswers>();
        services.Single<platform::LocalAds, platform::IAds>();
        services.Single<platform::LocalNotifications, platform::INotificationService>();
        services.Single<platform::LocalStore, platform::IStore>();
        meta::AddMeta(Program);
        battle::AddLooks(Program);
        AddScreens(Program);
        Program.Start();
        Program.Ui().SetScreen({1080, 2340});
    }

    void Pass(float seconds) { onscreen::Pass(Program, seconds); }
    template <class T>
    T& Get() {
        return Program.Services->Get<T>();
    }
    // The pointer is dereferenced at once. Use it for types that the card service knows, whether
    // or not the player owns the card.
    meta::ICardModel& Card(battle::CardType type) { return *Get<meta::IPlayerCardsService>().GetCardOrDefault(type); }

    platform::SceneObject& Find(const std::string& name) { return onscreen::Find(Program, name); }
    glm::vec2 PixelOf(const platform::SceneObject& object) { return onscreen::PixelOf(Program, object); }
    void Tap(const platform::SceneObject& object) { onscreen::Tap(Program, object); }
    void Tap(const std::string& name) { Tap(Find(name)); }

    // Must stay above Program, which is constructed from its paths and preferences; members are
    // built in the order of declaration.
    TestContent Content;
    engine::Host Program;
};

}   // namespace screens
