#pragma once
// The game's own services and tables over a save of the test's own. Make a new one to start the program again.
#include "ScriptedServices.h"
#include "TestContent.h"
#include "base/Json.h"
#include "engine/Host.h"
#include "engine/save/SaveProvider.h"
#include "meta/Register.h"
#include "meta/save/MetaSaveStorage.h"
#include "platform/localization/Localization.h"
#include "platform/preferences/Preferences.h"

namespace meta {

struct SavedGame : engine::Host {
    explicit SavedGame(const TestContent& content) : Host(content.Paths(), content.Preferences(), "en") {
        Services->Borrow<scripted::Analytics, platform::IAnalytics>(Analytics);
        Services->Borrow<ManualClock, Clock>(Time);
        Services->Borrow<scripted::Store, platform::IStore>(Store);
        Services->Borrow<scripted::DocumentStore, platform::IDocumentStore>(Documents);
        Services->Borrow<scripted::SalesAnalytics, platform::ISalesAnalytics>(Sales);
        Services->Borrow<scripted::SocialNetwork, platform::ISocialNetwork>(Social);
        AddMeta(*this);
    }
    template <class T>
    T& Get() {
        return Services->Get<T>();
    }
    MetaState& Player() { return Get<MetaSaveStorage>().Data(); }
    /// What the player would lose if the program were killed a frame from now: an empty list, unless somebody forgot to
    /// ask for the save.
    Json Unsaved() {
        Frames.RunFrame(0.1f);
        const std::string saved = Get<platform::Preferences>().GetText(kKey);
        return Json::diff(saved.empty() ? Json() : Json::parse(saved), ToJson(Player()));
    }
    /// As a game of that version left it.
    void Keep(const std::string& text, int version) {
        auto& preferences = Get<platform::Preferences>();
        preferences.SetInt(kKey + "###HasSave###", 1);
        preferences.SetInt(kKey + "###SaveVersio\tn###", version);
        preferences.SetText(kKey, text);
    }

    static inline const std::string kKey = "vh_main_storage%%%MetaSaveStorage%%%";
    scripted::Analytics Analytics;
    scripted::SalesAnalytics Sales;
    scripted::SocialNetwork Social;
    scripted::Store Store;
    scripted::DocumentStore Documents;
    ManualClock Time{DateTime::From(2026, 5, 1, 10)};
    const ContainerRegistrationTracking Registrations{*Services};
};

}   // namespace meta
