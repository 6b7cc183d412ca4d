/*
 * Describes how toasts look and declares the screen that plays them. The view holds one list of
 * NotificationConfig and picks an entry by type; the presenter opens with a type and a message and
 * hands both to the view. Notification is the handle for opening the screen, and its signature
 * repeats that of the presenter's Show.
 */
#pragma once
#include <vector>

#include "battle/ui/INotificationView.h"
#include "battle/ui/widgets/TypeTextAnimationPlayer.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScreenUtils.h"
#include "platform/templates/ContentName.h"
#include "platform/tween/Tweens.h"

namespace platform {
class Audio;
class Button;
class CanvasGroup;
class Localization;
class Text;
}   // namespace platform

namespace battle {

/// How the toasts of one type look, written in the screen's template. Times are seconds.
struct NotificationConfig {
    // The type needs its namespace here, because the field takes the same name.
    battle::NotificationType NotificationType{};
    platform::TextName LocalizedMessage;   // a number fills its {0}
    platform::Handle<platform::CanvasGroup> MessagePanel;
    platform::Handle<platform::Text> NotificationInfoText;
    platform::Handle<TypeTextAnimationPlayer> TypeTextAnimation;   // or none: the words are there at once
    platform::SoundName NotificationEvent;
    // With these defaults a toast lasts 1 + 0.5 + 1 = 2.5 seconds. HoldingTime and DecreaseTime
    // play no part when HideByClick is set.
    float IncreaseTime = 1, HoldingTime = 0.5f, DecreaseTime = 1;
    float StartScale = 0, HoldScale = 1, EndScale = 0;
    bool HideByClick = false;   // stays until it is tapped
    // Reflection sees just the fields listed here, so a new field has to be added to the list as
    // well.
    BOOST_DESCRIBE_CLASS(NotificationConfig, (),
                         (NotificationType, LocalizedMessage, MessagePanel, NotificationInfoText, TypeTextAnimation,
                          NotificationEvent, IncreaseTime, HoldingTime, DecreaseTime, StartScale, HoldScale, EndScale,
                          HideByClick),
                         (), ())
};

class NotificationScreenPresenter;
class NotificationScreen final : public engine::ScreenView<NotificationScreenPresenter> {
public:
    NotificationScreen(platform::Tweens& tweens, Frames& frames, platform::Audio& audio, platform::Localization& texts)
        : _tweens(tweens), _frames(frames), _audio(audio), _texts(texts) {}

    /// Plays the toast, and ends when it may go.
    Task<> ShowAsync(NotificationType type, INotificationView::Message message, CancellationToken token);

private:
    // The result points into _configs, and ShowAsync holds it across its waits; the list must not
    // change while a toast plays.
    const NotificationConfig& GetConfig(NotificationType type) const;
    std::string TextOf(const NotificationConfig& config, const INotificationView::Message& message) const;
    // `in` picks the way: from StartScale to HoldScale, or from HoldScale to EndScale.
    platform::Tween Grow(const NotificationConfig& config, bool in, const CancellationToken& token);
    Task<> WaitTapAsync(CancellationToken token);

    platform::Tweens& _tweens;
    Frames& _frames;
    platform::Audio& _audio;
    platform::Localization& _texts;
    // Needs an entry for each type that is shown, each with its own MessagePanel set, as ShowAsync
    // switches all the panels off without checking the handles.
    std::vector<NotificationConfig> _configs;
    platform::Handle<platform::Button> _hideScreenButton;

    BOOST_DESCRIBE_CLASS(NotificationScreen, (), (), (), (_configs, _hideScreenButton))
};

/// One toast, from its opening to its end.
class NotificationScreenPresenter final : public engine::Screen<NotificationScreen> {
public:
    void Show(NotificationType type, INotificationView::Message message);

private:
    Task<> PlayAsync(NotificationType type, INotificationView::Message message);
};

inline constexpr engine::ScreenOf<NotificationScreenPresenter,
                                  void(NotificationType type, INotificationView::Message message)>
    Notification;

}   // namespace battle
