#pragma once
// What the map of a run is made of: doors, the ways between them, the hero who walks and the chest that waits.
#include "engine/runtime/AsyncBus.h"
#include "engine/ui/CollectionController.h"
#include "meta/run/Run.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Moves.h"
#include "platform/ui/Particles.h"
#include "platform/ui/Way.h"

namespace platform {
class Audio;
class Templates;
class Tweens;
}   // namespace platform

namespace screens {
using namespace base;
using meta::LevelModelStatus;

/// How doors look, from content/config/DungeonLevelControllerConfig.json.
class DungeonLevelControllerConfig final : public virtual Object {
public:
    struct Look {
        std::string Icon, Background;   // a picture, a style
    };
    Look GetSprites(meta::DungeonLevelType type, LevelModelStatus status) const;
    /// `achieved`: the hero stands before it.
    Look GetSprites(meta::DungeonLevelType type, bool passed, bool open, bool achieved) const;

    struct DungeonLevelIconConfig {
        meta::DungeonLevelType LevelType{};
        PictureName LockIcon, OpenIcon;
        StyleName EnableBack;
        BOOST_DESCRIBE_CLASS(DungeonLevelIconConfig, (), (LevelType, LockIcon, OpenIcon, EnableBack), (), ())
    };
    std::vector<DungeonLevelIconConfig> DungeonLevelIconConfigs;
    PictureName NotAchievedIcon;
    StyleName LockBackground, PassedBackground;
    BOOST_DESCRIBE_CLASS(DungeonLevelControllerConfig, (),
                         (DungeonLevelIconConfigs, NotAchievedIcon, LockBackground, PassedBackground), (), ())
};

/// A room: its door says what waits behind it and whether the hero may go there.
class DungeonLevelController final : public engine::CollectionItemController<Ref<meta::IDungeonLevelModel>> {
public:
    DungeonLevelController(const DungeonLevelControllerConfig& config, platform::Tweens& tweens, platform::Audio& audio)
        : _config(config), _tweens(tweens), _audio(audio) {}

    void SetModel(Ref<meta::IDungeonLevelModel> room) override;   // as it is now, without a word
    /// What is shown, which follows the room only by the animation below.
    LevelModelStatus Status() const noexcept { return _status; }
    Task<> ProgressAnimationAsync(CancellationToken ct);

    platform::Button& DoorButton() const { return *_button; }
    platform::SceneObject& HeroIconPivot() const { return *_heroIconPivot; }

    // For lessons
    void ShowAttentionHint();
    void HideAttentionHint();
    void ShowTapHint();
    void HideTapHint();

private:
    void UpdateSprites();

    const DungeonLevelControllerConfig& _config;
    platform::Tweens& _tweens;
    platform::Audio& _audio;

    platform::Handle<platform::Button> _button;
    platform::Handle<platform::Image> _icon, _iconDummy;
    platform::Handle<platform::Panel> _background, _backgroundDummy;
    platform::Handle<platform::CanvasGroup> _dummy;   // the old look, while it fades
    platform::Handle<platform::SceneObject> _passedBadge, _idleEffect, _heroIconPivot, _hint, _arrow, _tapText;
    bool _enableTapText = true;   // false: the arrow says enough, or there is no room for words
    platform::Handle<platform::Moves> _moves, _shiny;
    platform::Handle<platform::Particles> _backSparks, _frontSparks;
    platform::Handle<platform::Canvas> _layer;
    platform::Handle<platform::CanvasGroup> _touches;
    float _transitionAnimationTime = 0.5f;
    platform::SoundName _locationUnlockEvent, _locationCompleteEvent;

    DungeonLevelControllerConfig::Look _look;
    LevelModelStatus _status{};
    BOOST_DESCRIBE_CLASS(DungeonLevelController, (), (), (),
                         (_button, _icon, _iconDummy, _background, _backgroundDummy, _dummy, _passedBadge, _idleEffect,
                          _heroIconPivot, _hint, _arrow, _tapText, _enableTapText, _moves, _shiny, _backSparks,
                          _frontSparks, _layer, _touches, _transitionAnimationTime, _locationUnlockEvent,
                          _locationCompleteEvent))
};

/// The sign of such a room, wherever there is no door: in a legend.
class RoomSign final : public platform::Component {
public:
    explicit RoomSign(const DungeonLevelControllerConfig& config) : _config(config) {}

protected:
    void OnEnable() override;

private:
    const DungeonLevelControllerConfig& _config;
    meta::DungeonLevelType _room{};
    BOOST_DESCRIBE_CLASS(RoomSign, (), (), (), (_room))
};

/// The rooms of a run at the doors of its structure, in the same order.
class DungeonLevelCollection final
    : public engine::StaticCollectionController<DungeonLevelController, Ref<meta::IDungeonLevelModel>> {
public:
    using StaticCollectionController::StaticCollectionController;

    /// Until the token ends it, whoever listens hears of each door that is touched.
    void Bind(const meta::IDungeonInProgressModel& run, const CancellationToken& ct);
    engine::AsyncBus<Ref<meta::IDungeonLevelModel>> LevelClick;

    /// From what the doors show to what the rooms are now: first those that the hero has left behind, then the one that
    /// he has passed (there must be one), after `onPassed` those that it opens.
    Task<> ProgressAnimationAsync(std::function<void()> onPassed, CancellationToken ct);
};

/// The hero's portrait. It stays at its place when the map changes its size.
class HeroIconView final : public platform::Component, public platform::ILayout {
public:
    explicit HeroIconView(platform::Tweens& tweens) : _tweens(tweens) {}

    void SetIcon(const std::string& portrait) { _image->SetSprite(portrait); }
    void SetPosition(platform::SceneObject& target);
    /// `setAsChild`: from then on he moves with it.
    Task<> MoveAsync(Ref<platform::SceneObject> target, CancellationToken ct, bool setAsChild);

    bool Arrange() override;

private:
    glm::vec3 PlaceOf(const platform::SceneObject& target) const;

    platform::Tweens& _tweens;
    platform::Handle<platform::Image> _image;
    float _moveDuration = 1;
    platform::Handle<platform::SceneObject> _target;   // none while he walks
    BOOST_DESCRIBE_CLASS(HeroIconView, (), (), (), (_image, _moveDuration))
};

/// The chest at the end.
class ChestView final : public platform::Component {
public:
    ChestView(platform::Tweens& tweens, platform::Audio& audio, Frames& frames)
        : _tweens(tweens), _audio(audio), _frames(frames) {}

    platform::SceneObject& HeroIconPivot() const { return *_heroIconPivot; }
    void EnableTutorialCanvas();
    void DisableTutorialCanvas();
    /// Ends when it is open; the sparks go on.
    Task<> PlayOpenAnimation(CancellationToken ct);

private:
    platform::Tweens& _tweens;
    platform::Audio& _audio;
    Frames& _frames;

    platform::Handle<platform::Image> _image, _imageDummy;   // open, shut
    platform::Handle<platform::SceneObject> _heroIconPivot;
    platform::Handle<platform::Moves> _shiny, _glow;
    platform::Handle<platform::Particles> _backSparks, _frontSparks;
    platform::Handle<platform::Canvas> _layer;
    float _transitionAnimationTime = 0.5f, _openTime = 0.7f;
    platform::SoundName _openChestSoundEvent;
    BOOST_DESCRIBE_CLASS(ChestView, (), (), (),
                         (_image, _imageDummy, _heroIconPivot, _shiny, _glow, _backSparks, _frontSparks, _layer,
                          _transitionAnimationTime, _openTime, _openChestSoundEvent))
};

/// The map of one structure: content/templates/run/STRUCTURE.xml. It stands on a wall (a Scenery) whose ledges are its
/// floors, and makes it as high as it needs.
class DungeonStructureView final : public platform::Component, public platform::ILayout {
public:
    explicit DungeonStructureView(platform::Templates& templates) : _templates(templates) {}

    const std::vector<platform::Handle<DungeonLevelController>>& Levels() const noexcept { return _levels; }
    DungeonLevelController* GetLevelControllerById(int id) const;   // or none
    ChestView& Chest() const { return *_chestView; }
    HeroIconView& HeroIcon() const { return *_heroIconView; }

    /// Lays the ways between the doors, once they have their rooms.
    void Connect(const meta::IDungeonInProgressModel& run);
    /// Lights the ways that were walked, those that are open now, and the candles of the floors.
    void ShowWay(const meta::IDungeonInProgressModel& run);

    bool Arrange() override;

private:
    struct Step {
        platform::Handle<platform::Way> View;
        Ref<meta::IDungeonLevelModel> From, To;   // `To` is none for the chest
    };
    void AddWay(const DungeonLevelController& from, platform::SceneObject& to, Ref<meta::IDungeonLevelModel> room);

    platform::Templates& _templates;
    std::vector<platform::Handle<DungeonLevelController>> _levels;
    platform::Handle<ChestView> _chestView;
    platform::Handle<HeroIconView> _heroIconView;
    platform::Handle<platform::SceneObject> _ways;
    platform::TemplateName _wayTemplate = "run/Way";
    int _firstLedge = 0;   // on which the first room stands
    float _height = 0;     // units, the page's upper row included
    platform::Colour _walkedColour, _openColour, _shutColour;
    std::vector<Step> _steps;
    BOOST_DESCRIBE_CLASS(DungeonStructureView, (), (), (),
                         (_levels, _chestView, _heroIconView, _ways, _wayTemplate, _firstLedge, _height, _walkedColour,
                          _openColour, _shutColour))
};

}   // namespace screens
