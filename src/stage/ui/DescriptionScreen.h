/*
 * Declares a popup as three pieces: a view that holds handles, a presenter that fills them, and
 * the constant that ties the presenter to the arguments it is shown with. The view has no
 * behaviour of its own; its members are described to Boost.Describe, so a new one has to be added
 * to that list too.
 */
#pragma once
#include "engine/ui/Screen.h"
#include "engine/ui/ScreenUtils.h"
#include "looks/StatusRow.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "stage/ui/DescriptionModel.h"
#include "stage/ui/DescriptionParticles.h"

namespace engine {
class IUiPool;
}
namespace platform {
class Audio;
class Localization;
}   // namespace platform

namespace battle {

class DescriptionScreenPresenter;

class DescriptionScreen final : public engine::ScreenView<DescriptionScreenPresenter> {
public:
    platform::Handle<platform::Text> Title, SpecialTitle, Description, Hp, Speed, Damage, Timer;
    platform::Handle<platform::Image> Image;
    platform::Handle<platform::SceneObject> HpPanel, SpeedPanel, DamagePanel, TimerPanel;
    platform::Handle<DescriptionParticles> Particles;   // round an elite
    // `Lines`, `Pills` and `Names` are parallel: one index picks a row in all three. The presenter
    // checks the size of `Lines` alone, so the other two need at least as many entries.
    std::vector<platform::Handle<platform::SceneObject>> Lines;
    std::vector<platform::Handle<StatusPill>> Pills;
    std::vector<platform::Handle<platform::Text>> Names;
    platform::Handle<platform::Button> Close, Elsewhere;
    platform::SoundName InfoTapEvent;
    BOOST_DESCRIBE_CLASS(DescriptionScreen, (),
                         (Title, SpecialTitle, Description, Hp, Speed, Damage, Timer, Image, HpPanel, SpeedPanel,
                          DamagePanel, TimerPanel, Particles, Lines, Pills, Names, Close, Elsewhere, InfoTapEvent),
                         (), ())
};

/// Who or what stands there. The room stays in sight above it.
class DescriptionScreenPresenter final : public engine::Screen<DescriptionScreen> {
public:
    DescriptionScreenPresenter(platform::Localization& texts, platform::Audio& audio, StatusLooks& looks,
                               engine::IUiPool& pool)
        : _texts(texts), _audio(audio), _looks(looks), _pool(pool) {}
    void Show(DescriptionModel about);
    void Hide();

private:
    void ShowStatuses(const std::vector<HeldStatus>& held);

    // The four services are held by reference and must outlive the presenter.
    platform::Localization& _texts;
    platform::Audio& _audio;
    StatusLooks& _looks;
    engine::IUiPool& _pool;
    // Set only when the model names an effect, and null again after `Hide`.
    Ref<ParticleHandler> _handler;
};

// The signature here must agree with the parameter of `Show`.
inline constexpr engine::ScreenOf<DescriptionScreenPresenter, void(DescriptionModel about)> Description;

}   // namespace battle
