/*
 * Ties a table of fades to a view with one image and a presenter that plays a single entry of it
 * per call.
 */
#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/lobby/Screens.h"
#include "platform/ui/Canvas.h"

namespace screens {
using namespace base;

enum class FadeType { In, Out };   // covers; uncovers
BOOST_DESCRIBE_ENUM(FadeType, In, Out)

/// How long the covers take: content/config/FadeScreenConfig.json.
class FadeScreenConfig : public virtual Object {
public:
    struct Animation {
        engine::FadeScreenAnimation Id{};
        screens::FadeType FadeType{};
        float Duration = 0;   // seconds
        BOOST_DESCRIBE_CLASS(Animation, (), (Id, FadeType, Duration), (), ())
    };
    // Throws std::out_of_range for an id without an entry. The reference points into Animations,
    // so it holds only until that vector changes.
    const Animation& Get(engine::FadeScreenAnimation id) const;

    // Searched from the front: of two entries with one Id the first counts.
    std::vector<Animation> Animations;
    BOOST_DESCRIBE_CLASS(FadeScreenConfig, (), (Animations), (), ())
};

class FadeScreen final : public engine::ScreenView<FadeScreenPresenter> {
public:
    platform::Handle<platform::CanvasGroup> FadeImage;
    BOOST_DESCRIBE_CLASS(FadeScreen, (), (FadeImage), (), ())
};

/// Covers the whole picture, or uncovers it, and ends.
class FadeScreenPresenter final : public engine::Screen<FadeScreen> {
public:
    // Keeps references only, so both arguments must outlive the presenter.
    FadeScreenPresenter(FadeScreenConfig& config, Frames& frames) : _config(config), _frames(frames) {}
    Task<> ShowAsync(engine::FadeScreenAnimation animation);

private:
    FadeScreenConfig& _config;
    Frames& _frames;
};

}   // namespace screens
