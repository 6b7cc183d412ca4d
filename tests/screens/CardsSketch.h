#pragma once
#include "TestContent.h"
#include "battle/ui/Register.h"
#include "engine/Host.h"
#include "engine/ui/ScreenUtils.h"
#include "meta/Register.h"
#include "meta/cards/Collection.h"
#include "platform/input/PointerInput.h"
#include "platform/scene/SceneObject.h"
#include "platform/services/LocalServices.h"
#include "platform/ui/UserInterface.h"
#include "rules/abilities/CardType.h"
#include "screens/Register.h"

namespace screens {

/// The program with a new player, for screens that show his cards.
class CardsSketch {
public:
    CardsSketch() : Program(Content.Paths(), Content.Preferences(), "en") {
        base::Container& services = *Program.Services;
        services.Single<platform::LocalAnalytics, platform::IAnalytics>();
        services.Single<platform::LocalSalesAnalytics, platform::ISalesAnalytics>();
        services.Single<platform::LocalSocialNetwork, platform::ISocialNetwork>();
        services.Single<platform::LocalCloudPlatform, platform::ICloudPlatform>();
        services.Single<platform::LocalAnswers>();
        services.Single<platform::LocalAds, platform::IAds>();
        services.Single<platform::LocalNotifications, platform::INotifications>();
        services.Single<platform::LocalStore, platform::IStore>();
        meta::AddMeta(Program);
        battle::AddBattleUi(Program);
        AddScreens(Program);
        Program.Start();
        Program.Ui().SetScreen({1080, 2340});
    }

    void Pass(float seconds) {
        for (float passed = 0; passed < seconds - 0.001f; passed += 0.02f) Program.Frames.RunFrame(0.02f);
    }
    template <class T>
    T& Get() {
        return Program.Services->Get<T>();
    }
    meta::ICardModel& Card(battle::CardType type) { return *Get<meta::IPlayerCardsService>().GetCardOrDefault(type); }

    platform::SceneObject& Find(const std::string& name) {
        if (platform::SceneObject* object = Program.Ui().Root().Find(name)) return *object;
        throw std::runtime_error("Nothing on the screen is called " + name);
    }
    glm::vec2 PixelOf(const platform::SceneObject& object) {
        Program.Ui().Arrange();   // as before each picture
        return Program.Ui().ToPixel(object.Place().PointToWorld({object.Rect()->Area().Middle(), 0}));
    }
    void Tap(const platform::SceneObject& object) {
        const glm::vec2 pixel = PixelOf(object);
        Program.Pointer().Down(0, pixel);
        Program.Pointer().Up(0, pixel);
    }
    void Tap(const std::string& name) { Tap(Find(name)); }

    TestContent Content;
    engine::Host Program;
};

}   // namespace screens
