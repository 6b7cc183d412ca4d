/*
 * Fills one reward card from its model and turns it from the shirt to the face. The model's
 * IsShown flag decides which side is visible, so a turn plays the shirt away, sets the flag and
 * only then brings the face in. Show has to come first, because the fills, the choice of face and
 * the rarity effects all read the stored model. A turn that is cut short is tidied up before its
 * failure goes on to the caller.
 */
#include "screens/cards/RewardController.h"

#include <algorithm>

#include "looks/CardView.h"
#include "looks/CardViewConfig.h"
#include "looks/FakeCardsStackController.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/localization/Localization.h"

namespace screens {

namespace {

constexpr float kTrembleSecondsPerRarity = 0.5f;
constexpr float kSoundBeforeTurn = 0.5f;
constexpr float kSecondsAfterTurn = 0.35f;

// An empty handle is skipped, so a card may go without some of its particles.
void Burst(const platform::Handle<platform::Particles>& particles) {
    if (!particles) return;
    particles->Owner().SetActive(true);
    particles->Play();
}

}   // namespace

void RewardController::Show(RewardScreenCardModel model) {
    _model = std::move(model);
    _comingPicture->SetSprite(_looks.GetPreview(_model.Stats.Type));
    if (_model.IsCurrency()) FillCurrency();
    else FillCard();
    UpdateView();
}

void RewardController::FillCurrency() {
    _currencyCardIcon->SetSprite(_looks.GetPreview(_model.Stats.Type));
    _currencyCardCount->SetText(platform::FillNumbered(_formats.GetFormat(meta::ConvertToCurrency(_model.Stats.Type)),
                                                       {std::to_string(_model.RewardCount)}));
}

void RewardController::FillCard() {
    const meta::CardUpgradeInfo& info = _model.Info;
    _cardView->SetAllData(_model.Stats);
    _count->SetText(platform::FillNumbered(_countFormat, {std::to_string(_model.RewardCount)}));

    const int most = std::max(info.CurrentCount, info.CardToUpgrade);
    // With 3 of 10 copies the bar stands at 0.3; with 12 of 10 it is divided by 12 and stays full,
    // though the text still says 12/10. The highest level fills it too, and so does 0 of 0, which
    // would otherwise divide by zero.
    _progressSlider->SetValue(info.MaxLevel || most == 0 ? 1 : float(info.CurrentCount) / float(most));
    _progressText->SetText(std::to_string(info.CurrentCount) + "/" +
                           (info.MaxLevel ? _texts.Text(_maxCardUpgradeText) : std::to_string(info.CardToUpgrade)));
    _upgradeTone->SetTone(platform::Colour(0xFFFFFF), _model.CanPayUpgrade ? 0.f : 1.f);
}

// What a card has brought would give it away, so all of it comes with the face.
void RewardController::UpdateView() {
    // At most one of the new mark, the upgrade mark and the progress is up: new wins over
    // upgradable, and progress is left for the rest.
    const bool isShown = _model.IsShown, isCard = isShown && !_model.IsCurrency();
    _shirt->Owner().SetActive(!isShown);
    _cardView->Owner().SetActive(isCard);
    _currencyCardContainer->SetActive(isShown && !isCard);
    _countImage->SetActive(isCard && _model.RewardCount > 1);
    _new->SetActive(isCard && _model.IsNew);
    _upgrade->SetActive(isCard && !_model.IsNew && _model.CanUpgrade);
    _progress->SetActive(isCard && !_model.IsNew && !_model.CanUpgrade);
}

platform::Moves& RewardController::Face() const {
    return *(_model.IsCurrency() ? *_currencyCardContainer : _cardView->Owner()).Get<platform::Moves>();
}

Task<> RewardController::ShowAnimationAsync(CancellationToken ct, bool fast) {
    // The end is awaited apart from the result, so that the card can be laid flat first; the last
    // co_await then passes on a cancellation or failure. A turn that succeeds has shown the stack
    // itself.
    const Task<> turn = TurnAsync(ct, fast);
    co_await turn.EndAsync();
    if (turn.Status() != TaskStatus::Succeeded) {
        Rest();
        if (_model.IsShown) ShowStack();
    }
    co_await turn;
}

Task<> RewardController::TurnAsync(CancellationToken ct, bool fast) {
    if (_model.IsNew) Burst(_newCardParticle);
    if (fast) {
        _audio.Play(_cardOpenAutoEvent, ct);
        ForgetCosmetic(PlayShowParticle(true, ct), "a card's sparks");
    } else {
        co_await TrembleAsync(ct);
        _audio.Play(_cardTurnEvent, ct);
    }
    co_await _shirt->PlayAsync("TurnAway", ct);

    _shirt->Stop();
    // Set between the two halves: a turn cut short before this leaves the card face down, one cut
    // short later leaves the face up.
    _model.IsShown = true;
    UpdateView();
    ForgetCosmetic(PlayShowParticle(false, ct), "a card's sparks");
    co_await Face().PlayAsync("TurnIn", ct);

    Burst(_endShowParticle);
    co_await _frames.DelayAsync(kSecondsAfterTurn, ct, TimeKind::Unscaled);
    ShowStack();
}

/// Its sound and its sparks come half a second before it turns.
Task<> RewardController::TrembleAsync(CancellationToken ct) {
    // A rarity value of 3 gives 1.5 s of shaking at strength 19, with the sparks after 1 s. A
    // value of 1 gives 0.5 s, so they come at once, and 0 skips both the shake and the wait.
    const float rarity = float(_model.Stats.RarityValue), seconds = kTrembleSecondsPerRarity * rarity;
    platform::Tween shake;
    if (seconds > 0) {
        _audio.Play(_cardTrembleEvent, ct);
        shake = _tweens.ShakeRotation(Owner(), seconds, {.Strength = {0, 0, 10 + 3 * rarity}, .SwingsPerSecond = 15},
                                      ct, {.Clock = TimeKind::Unscaled});
    }
    if (seconds > kSoundBeforeTurn) co_await _frames.DelayAsync(seconds - kSoundBeforeTurn, ct, TimeKind::Unscaled);

    switch (_model.Stats.RarityValue) {
        case RarityValue::Rare:
            _audio.Play(_rewardRareEvent, ct);
            break;
        case RarityValue::Epic:
            _audio.Play(_rewardEpicEvent, ct);
            break;
        case RarityValue::Legendary:
            _audio.Play(_rewardLegendaryEvent, ct);
            break;
        case RarityValue::Special:
            _audio.Play(_rewardSpecialEvent, ct);
            break;
        case RarityValue::Common:
        case RarityValue::Currency:
            break;
    }
    ForgetCosmetic(PlayShowParticle(true, ct), "a card's sparks");
    if (seconds > 0) co_await shake;
}

Task<> RewardController::PlayShowParticle(bool before, CancellationToken ct) {
    for (const auto& [rarity, particles, seconds] : before ? _particlesBeforeTurning : _particlesAfterTurning) {
        // Entries of one rarity follow each other, each after the seconds of the one before; the
        // turn does not wait for them.
        if (rarity != _model.Stats.RarityValue) continue;
        for (const auto& sparks : particles) Burst(sparks);
        co_await _frames.DelayAsync(seconds, ct, TimeKind::Unscaled);
    }
}

void RewardController::Rest() {
    // An interrupted turn may get here after the card itself is gone.
    if (IsDestroyed()) return;
    Owner().Place().SetLocalRotation(glm::quat(1, 0, 0, 0));
    _shirt->Stop();
    Face().Stop();
    UpdateView();
}

void RewardController::ShowStack() {
    if (IsDestroyed() || _model.IsCurrency()) return;
    _fakeCardsStack->Owner().SetActive(true);
    _fakeCardsStack->Initialize(_model.RewardCount, _model.Stats.RarityValue);
}

void RewardController::SetSecondaryElementsAlpha(float alpha) {
    for (const auto& group : _secondaryElements) group->SetAlpha(alpha);
}

void RewardController::Clear() {
    _fakeCardsStack->DestroyInstances();
    Rest();
}

}   // namespace screens
