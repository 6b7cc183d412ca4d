#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "engine/ui/ScreenUtils.h"
#include "looks/TypeTextAnimationPlayer.h"
#include "platform/templates/ContentName.h"
#include "platform/tween/Tweens.h"
#include "rules/view/INotificationView.h"

namespace platform {
class Audio;
class Button;
class CanvasGroup;
class Image;
class Localization;
class Text;
}   // namespace platform

namespace battle {

/// How the toasts of one type look, written in the screen's template. Times are seconds.
struct NotificationConfig {
    battle::NotificationType NotificationType{};
    bool EnableSizeAnimation = false, EnableAlphaAnimation = false;
    bool HideByClick = false;     // stays until it is tapped
    bool IgnoreRaycast = false;   // touches go through it, unless it waits for one
    float IncreaseTime = 1, DecreaseTime = 1, HoldingTime = 0.5f;
    glm::vec2 StartScale{0}, HoldScale{1}, EndScale{0};
    platform::TextName LocalizedMessage;   // a number fills its {0}
    platform::Handle<platform::CanvasGroup> MessagePanel;
    platform::Handle<platform::Image> Image;   // of who speaks; or none
    platform::Handle<platform::Text> NotificationInfoText;
    platform::Handle<TypeTextAnimationPlayer> TypeTextAnimation;   // or none: the words are there at once
    platform::SoundName NotificationEvent;
    bool ShowDownAnimation = false;   // moves from place to place, too
    std::string StartPositionId, HoldPositionId, EndPositionId;
    BOOST_DESCRIBE_CLASS(NotificationConfig, (),
                         (NotificationType, EnableSizeAnimation, EnableAlphaAnimation, HideByClick, IgnoreRaycast,
                          IncreaseTime, DecreaseTime, HoldingTime, StartScale, HoldScale, EndScale, LocalizedMessage,
                          MessagePanel, Image, NotificationInfoText, TypeTextAnimation, NotificationEvent,
                          ShowDownAnimation, StartPositionId, HoldPositionId, EndPositionId),
                         (), ())
};

/// A place that a toast moves from or to.
struct MovePositionPreset {
    std::string Id;
    platform::Handle<platform::SceneObject> Transform;
    BOOST_DESCRIBE_CLASS(MovePositionPreset, (), (Id, Transform), (), ())
};

/// What the boss of a dungeon says before the last fight.
struct DungeonNotificationInfo {
    std::string DungeonId;
    platform::PictureName EnemySprite;
    platform::TextName EnemyMessage;
    bool TypeAnimationEnabled = true;   // nobody asks: words type wherever their panel can
    BOOST_DESCRIBE_CLASS(DungeonNotificationInfo, (), (DungeonId, EnemySprite, EnemyMessage, TypeAnimationEnabled), (),
                         ())
};

class NotificationScreenPresenter;
class NotificationScreen final : public engine::ScreenView<NotificationScreenPresenter> {
public:
    NotificationScreen(platform::Tweens& tweens, Frames& frames, platform::Audio& audio, platform::Localization& texts)
        : _tweens(tweens), _frames(frames), _audio(audio), _texts(texts) {}

    /// The panel with its words, and its sound. The panel still waits for its animation.
    void Show(NotificationType type, const INotificationView::Message& message, const CancellationToken& token);
    void StartAnimation(NotificationType type, const CancellationToken& token);
    /// From where the panel is, when so many seconds are left of its time.
    void ContinueAnimation(NotificationType type, float leftTime, const CancellationToken& token);
    /// The panel goes to its end position. Only one that moves can do that.
    Task<> HideAsync(NotificationType type, CancellationToken token);

    float GetDisplayTime(NotificationType type) const { return GetDisplayTime(GetConfig(type)); }
    bool HideByClick(NotificationType type) const { return GetConfig(type).HideByClick; }

private:
    static float GetDisplayTime(const NotificationConfig& config) {
        return config.IncreaseTime + config.HoldingTime + config.DecreaseTime;
    }
    const NotificationConfig& GetConfig(NotificationType type) const;
    const DungeonNotificationInfo& GetInfo(const std::string& dungeonId) const;
    platform::SceneObject& GetPositionPreset(const std::string& id) const;
    std::string FillIn(const NotificationConfig& config, const INotificationView::Message& message);
    void ShowPanelAnimation(const NotificationConfig& config, const CancellationToken& token);
    platform::Tween Grow(const NotificationConfig& config, bool in, const CancellationToken& token);
    Task<> FadeAsync(NotificationConfig config, CancellationToken token);
    Task<> MoveAsync(NotificationConfig config, CancellationToken token);
    Task<> WaitForTapsAsync(Ref<NotificationScreenPresenter> toast, TypeTextAnimationPlayer* typing,
                            CancellationToken token);

    platform::Tweens& _tweens;
    Frames& _frames;
    platform::Audio& _audio;
    platform::Localization& _texts;
    std::vector<MovePositionPreset> _movePositionPresets;
    std::vector<NotificationConfig> _configs;
    std::vector<DungeonNotificationInfo> _dungeons;
    platform::Handle<platform::Button> _hideScreenButton;

    BOOST_DESCRIBE_CLASS(NotificationScreen, (), (), (), (_movePositionPresets, _configs, _dungeons, _hideScreenButton))
};

/// One toast, from its opening to its end.
class NotificationScreenPresenter final : public engine::Screen<NotificationScreen> {
public:
    explicit NotificationScreenPresenter(Frames& frames) : _frames(frames) {}

    void Show(NotificationType type, INotificationView::Message message);
    void HideSelf() { Answer(); }

    // Nobody holds a toast today.
    /// Remembers how much of its time is left. It goes on until `Resume` begins that time anew.
    void Pause();
    void Resume();
    /// Slides out, then ends.
    Task<> HideAsync();

private:
    void StartTimer(float duration);
    Task<> RunTimer(float duration, CancellationToken token);

    Frames& _frames;
    NotificationType _notificationType{};
    std::optional<CancellationSource> _cts;   // of its animation, its sound and its timer
    float _leftTime = 0;                      // seconds, when the timer began
    float _spendTime = 0;                     // the share of them that has passed
};

inline constexpr engine::ScreenOf<NotificationScreenPresenter,
                                  void(NotificationType type, INotificationView::Message message)>
    Notification;

}   // namespace battle
