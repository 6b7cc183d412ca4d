#pragma once
#include <vector>

#include "platform/audio/Audio.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/templates/ContentName.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/Moves.h"
#include "platform/ui/Particles.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "screens/cards/RewardScreenInteractor.h"

namespace battle {
class CardView;
class CardViewConfig;
class FakeCardsStackController;
}   // namespace battle
namespace meta {
class UiFormatConfig;
}
namespace platform {
class Localization;
}

namespace screens {

/// Sparks that belong to one rarity.
struct ShowParticlesByRarity {
    battle::RarityValue Rarity{};
    std::vector<platform::Handle<platform::Particles>> Particles;
    float Duration = 0;   // before the next ones of the same rarity
    BOOST_DESCRIBE_CLASS(ShowParticlesByRarity, (), (Rarity, Particles, Duration), (), ())
};

/// A card of the rewards. It lies face down until it is turned; the rarer it is, the longer it trembles before.
class RewardController final : public platform::Component {
public:
    RewardController(battle::CardViewConfig& looks, meta::UiFormatConfig& formats, platform::Localization& texts,
                     platform::Audio& audio, platform::Tweens& tweens, Frames& frames)
        : _looks(looks), _formats(formats), _texts(texts), _audio(audio), _tweens(tweens), _frames(frames) {}

    /// Face down, with everything that the face will say.
    void Show(RewardScreenCardModel model);
    const RewardScreenCardModel& Model() const noexcept { return _model; }
    platform::Button& ShowButton() const { return *_showButton; }

    /// Turns it over. Fast: without the trembling. Cancelled on its way it lies flat, with the face up if that was
    /// seen already.
    Task<> ShowAnimationAsync(CancellationToken ct, bool fast);
    void PlayMoveSound(const CancellationToken& ct) { _audio.Play(_cardMoveEvent, ct); }
    /// What the card has brought, below it: fades away from the middle of the row.
    void SetSecondaryElementsAlpha(float alpha);
    /// Before it goes back to the pool.
    void Clear();

private:
    void UpdateView();
    void FillCurrency();
    void FillCard();
    Task<> TurnAsync(CancellationToken ct, bool fast);
    Task<> TrembleAsync(CancellationToken ct);
    void Rest();
    void ShowStack();
    Task<> PlayShowParticle(bool before, CancellationToken ct);
    platform::Moves& Face() const;

    battle::CardViewConfig& _looks;
    meta::UiFormatConfig& _formats;
    platform::Localization& _texts;
    platform::Audio& _audio;
    platform::Tweens& _tweens;
    Frames& _frames;
    RewardScreenCardModel _model;

    platform::Handle<platform::Button> _showButton;
    platform::Handle<platform::Moves> _shirt;
    platform::Handle<platform::Image> _comingPicture;   // on the shirt, unseen: made in time
    platform::Handle<battle::CardView> _cardView;
    platform::Handle<platform::SceneObject> _currencyCardContainer;
    platform::Handle<platform::Image> _currencyCardIcon;
    platform::Handle<platform::Text> _currencyCardCount;
    platform::Handle<platform::SceneObject> _new, _countImage, _progress, _upgrade;
    platform::Handle<platform::Text> _count, _progressText;
    platform::Handle<platform::Slider> _progressSlider;
    platform::Handle<platform::CanvasGroup> _upgradeTone;   // grey while its price cannot be paid
    std::vector<platform::Handle<platform::CanvasGroup>> _secondaryElements;
    platform::Handle<battle::FakeCardsStackController> _fakeCardsStack;
    platform::Handle<platform::Particles> _newCardParticle, _endShowParticle;
    std::vector<ShowParticlesByRarity> _particlesBeforeTurning, _particlesAfterTurning;
    std::string _countFormat = "+{0}";
    platform::TextName _maxCardUpgradeText = "KEY_CARDPICKINFO_MAX";
    platform::SoundName _cardTrembleEvent, _cardTurnEvent, _cardMoveEvent, _cardOpenAutoEvent;
    platform::SoundName _rewardRareEvent, _rewardEpicEvent, _rewardLegendaryEvent, _rewardSpecialEvent;
    BOOST_DESCRIBE_CLASS(RewardController, (), (), (),
                         (_showButton, _shirt, _comingPicture, _cardView, _currencyCardContainer, _currencyCardIcon,
                          _currencyCardCount, _new, _countImage, _progress, _upgrade, _count, _progressText,
                          _progressSlider, _upgradeTone, _secondaryElements, _fakeCardsStack, _newCardParticle,
                          _endShowParticle, _particlesBeforeTurning, _particlesAfterTurning, _countFormat,
                          _maxCardUpgradeText, _cardTrembleEvent, _cardTurnEvent, _cardMoveEvent, _cardOpenAutoEvent,
                          _rewardRareEvent, _rewardEpicEvent, _rewardLegendaryEvent, _rewardSpecialEvent))
};

}   // namespace screens
