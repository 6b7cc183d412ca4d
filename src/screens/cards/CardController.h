/*
 * Declares the components that show a card in the library and a card in a deck slot. Both are
 * filled from a CardInLibrary and leave touch handling to a CardDragController, which the deck
 * screen reaches through Gestures. CardController holds on to its card between Show and Hide so
 * that it can redraw itself, while DeckSlotController is told its card anew on each change.
 */
#pragma once
#include "platform/audio/Audio.h"
#include "platform/templates/ContentName.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Text.h"
#include "screens/cards/CardDeckScreenInteractor.h"
#include "screens/cards/CardDragController.h"

namespace battle {
class CardView;
class CardViewConfig;
}   // namespace battle
namespace meta {
class ICurrencyService;
}

namespace screens {

/// A card of the library. A new one trembles and glows until it is tapped or turned away.
class CardController final : public platform::Component {
public:
    // The services are kept as references, so they have to outlive the component.
    CardController(platform::Localization& texts, platform::Audio& audio, platform::Tweens& tweens,
                   const meta::ICurrencyService& currency)
        : _texts(texts), _audio(audio), _tweens(tweens), _currency(currency) {}

    // Expects a card: it reads the model straight away to learn whether it is new.
    void Show(Ref<CardInLibrary> card);
    /// A new card that was shown is new no more.
    void Hide();
    /// Draws it again: its copies, its level, its place in the deck.
    void UpdateProgress();
    // Does nothing without a card, so it may be called again or after Hide. It also redraws,
    // because the upgrade widgets come back once the glow is gone.
    void SetSeen();

    // This is a reference to the member, so whoever needs the card past the next Show or Hide has
    // to copy the Ref.
    const Ref<CardInLibrary>& Card() const noexcept { return _card; }   // none while it is hidden
    CardDragController& Gestures() const { return *_gestures; }
    void ShowHint(bool shown) { _hint->SetActive(shown); }
    void ShowFocusHint(bool shown) { _focusHint->SetActive(shown); }
    void ShowUpgradeArrow(bool shown) { _upgradeArrow->SetActive(shown); }

    platform::SoundName CardDownEvent, CardUpEvent;

private:
    // The glow and the description exclude each other: showing one hides the other.
    void SetActiveNewEffect(bool shown);
    Task<> StartNewCardEffect(CancellationToken ct);

    platform::Localization& _texts;
    platform::Audio& _audio;
    platform::Tweens& _tweens;
    const meta::ICurrencyService& _currency;
    Ref<CardInLibrary> _card;
    // The state of this showing, not of the model. It stays true until SetSeen, even if the model
    // changes meanwhile.
    bool _isNewShown = false;
    // Replaced in Show for a new card and cancelled in SetSeen, which stops the sound and the
    // shake started with its token.
    CancellationSource _newEffect;

    platform::Handle<CardDragController> _gestures;
    platform::Handle<battle::CardView> _cardView;
    platform::Handle<platform::Text> _level, _count, _progress, _specialCardCost;
    platform::Handle<platform::Slider> _progressSlider;
    platform::Handle<platform::SceneObject> _countBack, _inDeckIndicator, _upgradeIndicator, _maxIndicator,
        _specialCardCostBack;
    platform::Handle<platform::CanvasGroup> _upgradeTone;   // grey while his own level holds the card back
    platform::Handle<platform::SceneObject> _newEffectObject, _description, _particles;
    platform::Handle<platform::LocalizedText> _newWords;
    platform::Handle<platform::SceneObject> _hint, _focusHint, _upgradeArrow;
    platform::TextName _levelFormat, _countFormat;
    // Filled by position: 3 copies of 4 needed read as 3/4.
    std::string _progressFormat = "{0}/{1}", _specialCardCostFormat = "<sprite name=hard_icon> {0}";
    platform::Colour _deactiveColor{0x808080};
    platform::SoundName _newCardEffectId;
    float _newEffectDuration = 2;
    glm::vec3 _shakeStrength{0, 0, 20};   // degrees
    // With the default duration of 2 seconds that makes 35 swings.
    float _shakeSwings = 17.5f;           // a second
    // Boost.Describe knows only the members listed here, grouped by access, so a new field that is
    // to be found by name has to be added to the right group.
    BOOST_DESCRIBE_CLASS(CardController, (), (CardDownEvent, CardUpEvent), (),
                         (_gestures, _cardView, _level, _count, _progress, _specialCardCost, _progressSlider,
                          _countBack, _inDeckIndicator, _upgradeIndicator, _maxIndicator, _specialCardCostBack,
                          _upgradeTone, _newEffectObject, _description, _particles, _newWords, _hint, _focusHint,
                          _upgradeArrow, _levelFormat, _countFormat, _progressFormat, _specialCardCostFormat,
                          _deactiveColor, _newCardEffectId, _newEffectDuration, _shakeStrength, _shakeSwings))
};

/// A place of the deck.
class DeckSlotController final : public platform::Component {
public:
    explicit DeckSlotController(battle::CardViewConfig& looks) : _looks(looks) {}

    // Null shows the place as empty. The pointer is not kept after the call.
    void SetCard(const CardInLibrary* card);
    CardDragController& Gestures() const { return *_gestures; }
    void ShowHint(bool shown) { _hint->SetActive(shown); }

    platform::SoundName CardDownEvent, CardRemoveEvent, CardUpEvent;

private:
    battle::CardViewConfig& _looks;
    platform::Handle<CardDragController> _gestures;
    platform::Handle<platform::SceneObject> _cardViewRoot, _withoutCardParent, _hint;
    platform::Handle<platform::Panel> _cardBackground;
    platform::Handle<platform::Image> _cardType, _effectPreview;
    platform::Handle<platform::LocalizedText> _name;
    platform::Handle<platform::Text> _baseValue, _cost;
    // The public sound names stand in the group before the private handles, as Boost.Describe
    // expects them by access.
    BOOST_DESCRIBE_CLASS(DeckSlotController, (), (CardDownEvent, CardRemoveEvent, CardUpEvent), (),
                         (_gestures, _cardViewRoot, _withoutCardParent, _hint, _cardBackground, _cardType,
                          _effectPreview, _name, _baseValue, _cost))
};

}   // namespace screens
