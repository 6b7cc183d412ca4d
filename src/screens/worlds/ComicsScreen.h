#pragma once
#include "engine/ui/Screen.h"
#include "meta/worlds/Screens.h"
#include "platform/assets/ContentPaths.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Scenery.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"

namespace platform {
class Audio;
class Localization;
}   // namespace platform

namespace screens {
using namespace base;

class ComicsScreen final : public engine::ScreenView<ComicsScreenPresenter> {
public:
    platform::Handle<platform::Scenery> Picture;
    platform::Handle<platform::Text> Subtitles;
    platform::Handle<platform::CanvasGroup> SubtitlesGroup, Cover;   // the cover hides the beginning and the end
    platform::Handle<platform::Slider> Slider;                       // how much has been told
    platform::Handle<platform::Button> SkipButton;
    float FadeDuration = 0.6f;

    void SetInteractionLayerAlpha(float alpha) { Cover->SetAlpha(alpha); }
    BOOST_DESCRIBE_CLASS(ComicsScreen, (),
                         (Picture, Subtitles, SubtitlesGroup, Cover, Slider, SkipButton, FadeDuration), (), ())
};

/// Tells a piece of the story in pictures: all those of the scene file with the comic's name.
class ComicsScreenPresenter final : public engine::Screen<ComicsScreen> {
public:
    ComicsScreenPresenter(meta::IComicsService& comicsService, platform::Audio& audio, platform::Localization& texts,
                          Frames& frames, const platform::ContentPaths& paths)
        : _comicsService(comicsService), _audio(audio), _texts(texts), _frames(frames), _paths(paths) {}
    void Show(std::string id);
    /// The player has seen enough. What comes after the last picture comes now.
    void CancelComicsProcess();

private:
    Task<> Play(std::string id);
    Task<> PlayPictures(std::string id, CancellationToken ct);
    Task<> Uncover(CancellationToken ct);
    void ShowSubtitle(const platform::ScenePicture& picture, float time);

    meta::IComicsService& _comicsService;
    platform::Audio& _audio;
    platform::Localization& _texts;
    Frames& _frames;
    platform::ContentPaths _paths;
    CancellationSource _comic;
    platform::TextLook _ownLook;   // of subtitles that have none
};

}   // namespace screens
