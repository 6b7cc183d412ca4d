/*
 * Declares the map page of a run as a pair: a view with the parts and settings of the page, and a
 * presenter that drives it. Show takes the run model, from which health, loot and rooms are read,
 * and creates the map that the other methods work on; Hide destroys that map. Whoever holds the
 * presenter as meta::IDungeonScreen awaits its animations one by one or together, since
 * overlapping ones are counted.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "engine/ui/Widgets.h"
#include "meta/run/Screens.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "screens/run/DungeonStructureView.h"

namespace battle {
class UnitLooks;
}
namespace meta {
class IHeroService;
}
namespace platform {
class Scenery;
}

namespace screens {

class DungeonScreen final : public engine::ScreenView<DungeonScreenPresenter> {
public:
    /// The scene behind its map: each dungeon has its own.
    static std::string WallOf(const std::string& dungeonId) { return "Runs/" + dungeonId; }
    void HealthChange(const battle::HealthPointsPack& pack);
    void RewardChange(const battle::DungeonRewards& rewards);
    void SetTutorialLock(bool battleTutorialAhead, bool dungeonTutorialAhead);

    // All members from here on are named again in BOOST_DESCRIBE_CLASS below. One that is left out
    // there stays unseen by whatever reads the class through its description.
    platform::Handle<platform::Button> ExitButton, LegendButton;
    platform::Handle<platform::Text> Hp;
    platform::Handle<engine::ParamText> Soft, Hard, Card;
    platform::Handle<platform::Slider> HpSlider;
    // Takes touches only while _animations is 0.
    platform::Handle<platform::CanvasGroup> Fingers;
    platform::Handle<platform::Scenery> DungeonBackground;   // the structure stands on it
    platform::Handle<platform::ScrollView> ScrollRect;
    // While this is not active, ScrollAsync leaves the map where it is.
    platform::Handle<platform::Scrollbar> Scrollbar;
    // Cards from the chest fly to RewardTarget. SetTutorialLock switches the other three,
    // TutorialInfo opposite to the rest.
    platform::Handle<platform::SceneObject> RewardTarget, ShortLootInfo, TutorialInfo, HealthInfo;
    platform::TemplateName CardTemplate = "run/FlyingCard";
    platform::SoundName OpenMapEvent = "event:/UI/open_map", LobbySoundEvent = "event:/Music/lobby_music",
                        DoorEvent = "event:/UI/door";
    glm::vec2 AnchoredPanelPosition{0, -2000};   // from where it slides in
    // RewardMoveDuration is the flight of one card, not of all that the chest gives.
    float AnimationDuration = 1, ScrollDuration = 0.5f, RewardMoveDuration = 0.6f;
    BOOST_DESCRIBE_CLASS(DungeonScreen, (),
                         (ExitButton, LegendButton, Hp, Soft, Hard, Card, HpSlider, Fingers, DungeonBackground,
                          ScrollRect, Scrollbar, RewardTarget, ShortLootInfo, TutorialInfo, HealthInfo, CardTemplate,
                          OpenMapEvent, LobbySoundEvent, DoorEvent, AnchoredPanelPosition, AnimationDuration,
                          ScrollDuration, RewardMoveDuration),
                         (), ())
};

/// The map of a run. It changes nothing: a tap on a door is handed to the run, which tells the map what to play.
class DungeonScreenPresenter final : public engine::Screen<DungeonScreen>, public virtual meta::IDungeonScreen {
public:
    // Keeps references to all of these, so they must outlive the presenter.
    DungeonScreenPresenter(meta::IDungeonGameplay& gameplay, meta::IHeroService& heroService, battle::UnitLooks& looks,
                           platform::Templates& templates, platform::Tweens& tweens, platform::Audio& audio,
                           Frames& frames)
        : _gameplay(gameplay),
          _heroService(heroService),
          _looks(looks),
          _templates(templates),
          _tweens(tweens),
          _audio(audio),
          _frames(frames) {}

    // What walks, scrolls or hints uses the map spawned here without asking whether there is one.
    void Show(Ref<meta::IDungeonInProgressModel> run);
    void Hide();

    Task<> PlayStartAnimationAsync() override;
    Task<> PlayProgressAnimationAsync() override;
    Task<> PlayStartLevelAnimationAsync(Ref<meta::IDungeonLevelModel> room) override;
    Task<> PlayOpenChestAsync(int rewardsCardCount) override;
    Task<> ScrollToCurrentFloor(bool animated) override;
    void UpdateCurrentLevel(const meta::IDungeonLevelModel& room) override;
    void ShowBossLevelHint() override;
    void HideBossLevelHint() override;
    void ShowNextLevelHint() override;

private:
    class HeldFingers;
    void SpawnMap();
    Task<> Exit();
    Task<> SlideInAsync(CancellationToken ct);
    Task<> ScrollAsync(bool animated, CancellationToken ct);
    Task<> OpenChestAsync(int cards, CancellationToken ct);
    // `total` is what the counter reads once this card has landed, not how many cards fly.
    Task<> FlyCardAsync(int total, CancellationToken ct);
    DungeonLevelController& DoorOf(const meta::IDungeonLevelModel& room) const;
    DungeonLevelController& BossDoor() const;

    meta::IDungeonGameplay& _gameplay;
    meta::IHeroService& _heroService;
    battle::UnitLooks& _looks;
    platform::Templates& _templates;
    platform::Tweens& _tweens;
    platform::Audio& _audio;
    Frames& _frames;
    // Set by Show and kept through Hide, until the next Show replaces it.
    Ref<meta::IDungeonInProgressModel> _dungeon;
    platform::Handle<DungeonStructureView> _map;
    // Points to doors of _map, so it must not be used after the map is gone.
    Ref<DungeonLevelCollection> _collection;
    int _animations = 0;   // under way, which hold the fingers
};

}   // namespace screens
