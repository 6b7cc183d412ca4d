#include "screens/worlds/ComicsScreen.h"

#include <algorithm>

#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/worlds/Worlds.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "platform/scenery/ScenePicture.h"
#include "platform/ui/Moves.h"
#include "rules/EnumText.h"

namespace screens {
namespace {

constexpr float kFadeSeconds = 0.3f;   // of a subtitle

}   // namespace

void ComicsScreenPresenter::Show(std::string id) {
    View().SetInteractionLayerAlpha(1);
    View().Slider->SetValue(0);
    // The first one follows the policy page: the loading screen below the two would flash up.
    if (id == battle::EnumText(meta::ComicsEnum::Intro)) View().Owner().Get<platform::Moves>()->Stop();
    _ownLook = View().Subtitles->Look();
    _comic = CancellationSource(VisibilityCt());
    engine::OnClickForeach(
        *View().SkipButton, [this] { CancelComicsProcess(); }, _comic.Token());
    Forget(Play(std::move(id)), "a comic");
}

void ComicsScreenPresenter::CancelComicsProcess() {
    View().Slider->SetValue(0);
    _comic.Cancel();
}

/// Seen or skipped, it counts as watched. What goes wrong must not keep the player from the game.
Task<> ComicsScreenPresenter::Play(std::string id) {
    std::exception_ptr failure;
    try {
        co_await PlayPictures(id, _comic.Token());
    } catch (const OperationCancelled&) {
        VisibilityCt().ThrowIfCancelled();
    } catch (...) {
        failure = std::current_exception();
    }
    if (failure) EngineLog::Error(failure, "a comic");
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        _frames, [this](float share) { View().SetInteractionLayerAlpha(share); }, View().FadeDuration, VisibilityCt());
    _comicsService.SetComicsAsWatched(id);
    Answer();
}

Task<> ComicsScreenPresenter::PlayPictures(std::string id, CancellationToken ct) {
    const auto& comic = _comicsService.GetComics(id);
    auto pictures = platform::ReadScenes(_paths, id);
    if (!comic.IndependentFrames) {
        pictures.resize(1);
        pictures.front().Seconds = comic.AnimationDuration;
    }
    const auto [width, height] = _comicsService.ViewportSize();
    View().Picture->SetViewport({width, height});
    float all = 0, told = 0;
    for (const auto& picture : pictures) all += picture.Seconds;
    // While the page fades in, its cover is as clear as the rest: the picture would shine through for a moment.
    while (View().Owner().Get<platform::Moves>()->IsPlaying()) co_await _frames.NextAsync(ct);
    for (const auto& picture : pictures) {
        View().Picture->SetScene(id + "/" + picture.Name);
        if (told == 0) {
            co_await Uncover(ct);
            _audio.Play(comic.SfxEvent, ct);
            _audio.Play(comic.MusicEvent, ct);
        }
        co_await engine::AsyncUpdate::ProgressUpdateAsync(
            _frames,
            [&](float share) {
                ShowSubtitle(picture, share * picture.Seconds);
                View().Slider->SetValue((told + share * picture.Seconds) / all);
            },
            picture.Seconds, ct);
        told += picture.Seconds;
    }
}

/// It takes a while to draw the first picture, and the sounds must not run ahead. In the first frame that may not have
/// begun yet.
Task<> ComicsScreenPresenter::Uncover(CancellationToken ct) {
    co_await _frames.NextAsync(ct);
    do co_await _frames.NextAsync(ct);
    while (View().Picture->IsOpening());
    View().SetInteractionLayerAlpha(0);
}

void ComicsScreenPresenter::ShowSubtitle(const platform::ScenePicture& picture, float time) {
    const auto said = std::ranges::find_if(
        picture.Subtitles, [time](const auto& one) { return one.From <= time && time < one.From + one.Seconds; });
    if (said == picture.Subtitles.end()) return View().SubtitlesGroup->SetAlpha(0);
    View().Subtitles->SetText(_texts.Text(said->Key));
    View().Subtitles->SetLook({said->FontSize > 0 ? said->FontSize : _ownLook.Size, said->Colour.value_or(_ownLook.Ink),
                               said->Alignment.value_or(_ownLook.Align)});
    const float left = said->From + said->Seconds - time;
    View().SubtitlesGroup->SetAlpha(std::clamp(std::min(time - said->From, left) / kFadeSeconds, 0.f, 1.f));
}

}   // namespace screens
