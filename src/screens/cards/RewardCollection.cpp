/*
 * Deals reward cards from a pool, turns them over one by one or all at once, and lets the player
 * scroll through them. ShowDeckAsync fills `_cards`, on which the other steps work, so it comes
 * first; Bind wires the cards present at that moment. The layout hangs on one number,
 * `_currentIndex`, which may lie between two cards and from which UpdateRewards derives place,
 * scale, alpha and order. `_life` covers the waiting and the animations until Dispose cancels it.
 */
#include "screens/cards/RewardCollection.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/AsyncUpdate.h"
#include "engine/runtime/Cancel.h"
#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

namespace {

constexpr float kMoveSeconds = 0.5f, kBetweenCards = 0.1f, kToNextSeconds = 0.3f, kSnapSeconds = 0.2f,
                kToLastSeconds = 1;
constexpr float kPhoneWidth = 1080;   // wider windows show more cards, not larger steps between them
constexpr platform::TweenOptions kUnscaled{.Clock = TimeKind::Unscaled};

}   // namespace

bool RewardCollectionView::OnDragBegin(const platform::PointerEvent&) {
    // Without a listener the drag is refused, so the row cannot be dragged before Bind has
    // subscribed.
    if (!Dragged.HasHandlers()) return false;
    DragBegan.Raise();
    return true;
}
void RewardCollectionView::OnDrag(const platform::PointerEvent& event) {
    Dragged.Raise(event.Delta.x / _ui.PixelsPerUnit());
}
void RewardCollectionView::OnDragEnd(const platform::PointerEvent&) { DragEnded.Raise(); }

RewardCollection::RewardCollection(RewardCollectionView& view, engine::ISceneObjectPool& pool, platform::Tweens& tweens,
                                   Frames& frames, std::function<void()> onScrolled, float scrollThreshold,
                                   const CancellationToken& visibility)
    : _view(view),
      _pool(pool),
      _tweens(tweens),
      _frames(frames),
      _onScrolled(std::move(onScrolled)),
      _scrollThreshold(scrollThreshold),
      _life(visibility) {}

// ---- Dealing

Task<> RewardCollection::ShowDeckAsync(std::vector<RewardScreenCardModel> rewards) {
    const CancellationToken ct = _life.Token();
    platform::Tween lastMove;
    // Dealt from the last reward to the first, so `_cards` runs backwards: with 3 rewards
    // `_cards[0]` shows rewards[2].
    for (int index = int(rewards.size()) - 1; index >= 0; --index) {
        platform::SceneObject& object = _pool.Rent(_view->Template, _view->Deck.Get());
        object.SetActive(true);
        object.SetSiblingIndex(int(rewards.size()));
        object.Place().SetPosition(_view->Spawn->Place().Position());
        RewardController& card = *_cards.emplace_back(*object.Get<RewardController>());
        card.Show(std::move(rewards[index]));
        card.SetSecondaryElementsAlpha(0);
        lastMove = _tweens.MoveLocal(object, {2 * index, -2 * index, 0}, kMoveSeconds, ct, kUnscaled);
        co_await _frames.DelayAsync(kBetweenCards, ct, TimeKind::Unscaled);
    }
    // The moves are equally long and start one after another, so the last one ends last. Without
    // cards there is no tween to wait for.
    if (!_cards.empty()) co_await lastMove;
}

Task<> RewardCollection::RewardMoveToPlacesAsync() {
    const CancellationToken ct = _life.Token();
    platform::Tween move, growth;
    for (std::size_t i = 0; i < _cards.size(); ++i) {
        // The row opens at its far end, because ShowRewardsAsync turns the cards from there down
        // to 0. That end holds rewards[0].
        SetCurrentIndex(LastIndex());
        platform::SceneObject& card = _cards[i]->Owner();
        card.SetParent(&_view->Owner(), true);
        const float offset = float(i) - _currentIndex;
        move = _tweens.MoveLocal(card, GetPosition(offset), kMoveSeconds, ct, kUnscaled);
        growth = _tweens.Scale(card, GetScale(offset), kMoveSeconds, ct, kUnscaled);
    }
    if (_cards.empty()) co_return;
    UpdateOrder();
    co_await move;
    co_await growth;
    // The tweens changed only place and scale; this also brings back the secondary elements,
    // hidden since the deal.
    UpdateRewards();
}

// ---- Turning

Task<bool> RewardCollection::OpenRewardAsync(Ref<platform::Button> openAll, std::function<void()> onOpenAll) {
    // A source of its own, so that the reveal can be stopped while OpenAll goes on turning cards
    // under `_life`.
    CancellationSource sequence(_life.Token());
    const Task<> reveal = ShowRewardsAsync(sequence.Token());
    const auto first = co_await FirstOf(reveal, openAll->Clicks().NextAsync(_life.Token()));
    if (first.Index == 0) co_return false;
    // Cancelled before OpenAll, or the sequence would go on waiting for clicks and scrolling
    // against it.
    sequence.Cancel();
    onOpenAll();
    OpenAll();
    co_return true;
}

Task<> RewardCollection::ShowRewardsAsync(CancellationToken ct) {
    for (int i = int(_cards.size()) - 1; i >= 0; --i) {
        RewardController& card = *_cards[i];
        card.PlayMoveSound(ct);
        co_await ScrollToIndexAsync(float(i), kToNextSeconds);
        // The scroll does not run under `ct` and ends quietly when cancelled, so the cancellation
        // has to be checked here.
        ct.ThrowIfCancelled();
        co_await card.ShowButton().Clicks().NextAsync(ct);
        co_await card.ShowAnimationAsync(ct, false);
    }
}

void RewardCollection::OpenAll() {
    for (auto card = _cards.rbegin(); card != _cards.rend(); ++card)
        if (!(*card)->Model().IsShown)
            ForgetCosmetic((*card)->ShowAnimationAsync(_life.Token(), true), "turning a card");
    ForgetCosmetic(ScrollToIndexAsync(0, kToLastSeconds), "scrolling the rewards");
}

// ---- Looking through them

void RewardCollection::Bind() {
    for (std::size_t i = 0; i < _cards.size(); ++i)
        engine::OnClickForeach(
            _cards[i]->ShowButton(),
            [this, i] { ForgetCosmetic(ScrollToIndexAsync(float(i), kToNextSeconds), "scrolling the rewards"); },
            _life.Token());
    // The finger takes over: a scroll still running would overwrite the index that Drag sets.
    _onDragBegan = _view->DragBegan.Subscribe([this] { engine::TryCancelDisposeNull(_scroll); });
    _onDragged = _view->Dragged.Subscribe([this](float distance) { Drag(distance); });
    _onDragEnded = _view->DragEnded.Subscribe([this] {
        // std::nearbyint takes halves to the even card.
        ForgetCosmetic(ScrollToIndexAsync(std::nearbyint(_currentIndex), kSnapSeconds), "scrolling the rewards");
    });
}

void RewardCollection::Drag(float distance) {
    if (_cards.empty()) return;
    const float half = std::min(_view->Owner().Rect()->Size().x, kPhoneWidth) / 2;
    // Dragging to the right lowers the index. In a window 1080 wide half is 540, so with a
    // ScrollIntensive of 1 a drag of 270 leads from index 2 to 1.5.
    SetCurrentIndex(std::clamp(_currentIndex - distance / half * _view->ScrollIntensive, 0.f, LastIndex()));
    UpdateRewards();
}

Task<> RewardCollection::ScrollToIndexAsync(float index, float seconds) {
    // One scroll at a time: the old one is cancelled first, and the new one starts from wherever
    // the index stands now.
    engine::TryCancelDisposeNull(_scroll);
    _scroll.emplace(_life.Token());
    const Task<> scroll = engine::AsyncUpdate::ProgressUpdateAsync(
        _frames,
        [this, index, start = _currentIndex](float share) {
            SetCurrentIndex(start + share * (index - start));
            UpdateRewards();
        },
        seconds, _scroll->Token(), Timing::Update, TimeKind::Unscaled);
    co_await scroll.EndAsync();   // another one may take its place
    // Awaiting the ended task again passes its failure on, while a cancelled scroll simply ends
    // for the caller.
    if (scroll.Status() == TaskStatus::Failed) co_await scroll;
}

void RewardCollection::SetCurrentIndex(float index) {
    const float before = std::exchange(_currentIndex, index);
    const auto isInside = [this](float at) { return at >= 0 && at <= LastIndex(); };
    if (!isInside(index) || !isInside(before)) return;
    // Reports a step that ends close to a card and is itself longer than the threshold. With 0.1,
    // going from 2.5 to 2.05 calls `_onScrolled`, and from 2.05 to 2 does not, so settling on a
    // card is not reported again.
    const bool isAtCard = index - std::floor(index) < _scrollThreshold || std::ceil(index) - index < _scrollThreshold;
    if (isAtCard && std::abs(before - index) > _scrollThreshold) _onScrolled();
}

void RewardCollection::UpdateRewards() {
    for (std::size_t i = 0; i < _cards.size(); ++i) {
        const float offset = float(i) - _currentIndex;
        auto& place = _cards[i]->Owner().Place();
        place.SetLocalPosition(GetPosition(offset));
        place.SetLocalScale(GetScale(offset));
        _cards[i]->SetSecondaryElementsAlpha(
            _view->SecondaryElementsAlpha(std::abs(offset / _view->SecondaryElementsAlphaDistance)));
    }
    UpdateOrder();
}

/// The nearer to the middle, the further in front.
void RewardCollection::UpdateOrder() {
    _order.clear();
    // Negated distances sort the farthest card first and the nearest last, at the highest sibling
    // index. At index 1 of 3 cards the order is 0, 2, 1; equal distances are settled by the card's
    // index.
    for (int i = 0; i < int(_cards.size()); ++i) _order.emplace_back(-std::abs(float(i) - _currentIndex), i);
    std::ranges::sort(_order);
    for (int place = 0; place < int(_order.size()); ++place) {
        platform::SceneObject& card = _cards[_order[place].second]->Owner();
        if (card.SiblingIndex() != place) card.SetSiblingIndex(place);
    }
}

glm::vec3 RewardCollection::GetPosition(float offset) const {
    // The curves get the distance without its sign, as a share of MaxIndex, and the sign then
    // turns both x and y. With a MaxIndex of 4 an offset of -2 asks the curves at 0.5; an x share
    // of 0.6 and a MaxDistance.x of 500 give -300.
    const float time = offset / float(_view->MaxIndex), away = std::abs(time);
    const glm::vec2 share{std::clamp(_view->DistanceXCurve(away), 0.f, 1.f),
                          std::clamp(_view->DistanceYCurve(away), 0.f, 1.f)};
    return {(time >= 0 ? 1.f : -1.f) * share * _view->MaxDistance, 0};
}

glm::vec3 RewardCollection::GetScale(float offset) const {
    const float share = std::clamp(_view->ScaleCurve(std::abs(offset / float(_view->MaxIndex))), 0.f, 1.f);
    // A share of 0 gives MinScale and 1 gives MaxScale; 0.4 between 0.5 and 1 gives 0.7.
    return glm::vec3(_view->MinScale + share * (_view->MaxScale - _view->MinScale));
}

void RewardCollection::Dispose() {
    // Handlers and `_life` end before the cards go back, so that no drag or scroll moves a card
    // that the pool has already taken.
    _onDragBegan.Remove();
    _onDragged.Remove();
    _onDragEnded.Remove();
    _life.Cancel();
    // The list is emptied before the loop, so a second Dispose finds nothing and no card is
    // returned twice.
    for (const auto& card : std::exchange(_cards, {})) {
        if (!card) continue;
        card->Clear();
        _pool.Return(_view->Template, card->Owner());
    }
}

}   // namespace screens
