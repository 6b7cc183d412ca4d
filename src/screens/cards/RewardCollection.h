#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/runtime/SceneObjectPool.h"
#include "platform/input/PointerEvents.h"
#include "platform/templates/ContentName.h"
#include "platform/tween/Curve.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/UserInterface.h"
#include "screens/cards/RewardController.h"

namespace screens {

/// How the row of rewards is laid out. It stands on the row's own rectangle, which a finger drags.
class RewardCollectionView final : public platform::Component,
                                   public platform::IDragBegin,
                                   public platform::IDrag,
                                   public platform::IDragEnd {
public:
    explicit RewardCollectionView(platform::UserInterface& ui) : _ui(ui) {}

    Event<> DragBegan;
    Event<float> Dragged;   // to the right, in units
    Event<> DragEnded;

    bool OnDragBegin(const platform::PointerEvent& event) override;
    void OnDrag(const platform::PointerEvent& event) override;
    void OnDragEnd(const platform::PointerEvent& event) override;

    platform::Handle<platform::SceneObject> Spawn, Deck;   // where cards appear, where they are dealt
    int MaxIndex = 10;                                     // the curves are read at: cards from the middle / MaxIndex
    float ScrollIntensive = 4;                             // cards that a drag over half of the row moves
    platform::Curve DistanceXCurve, DistanceYCurve;        // how far aside, as a share of MaxDistance
    glm::vec2 MaxDistance{0};
    platform::Curve ScaleCurve;   // between the scales
    float MinScale = 1, MaxScale = 1;
    platform::Curve SecondaryElementsAlpha;   // read at: cards from the middle / SecondaryElementsAlphaDistance
    float SecondaryElementsAlphaDistance = 1;
    platform::TemplateName Template;

private:
    platform::UserInterface& _ui;
    BOOST_DESCRIBE_CLASS(RewardCollectionView, (),
                         (Spawn, Deck, MaxIndex, ScrollIntensive, DistanceXCurve, DistanceYCurve, MaxDistance,
                          ScaleCurve, MinScale, MaxScale, SecondaryElementsAlpha, SecondaryElementsAlphaDistance,
                          Template),
                         (), ())
};

/// The rewards of one show: dealt face down onto a pile, spread into a row, turned one after the other, and then free
/// to be looked through. The first reward is the last card here, on top of the pile.
class RewardCollection final : public virtual Object {
public:
    /// `onScrolled` is called when the row passes or reaches a card.
    RewardCollection(RewardCollectionView& view, engine::ISceneObjectPool& pool, platform::Tweens& tweens,
                     Frames& frames, std::function<void()> onScrolled, float scrollThreshold,
                     const CancellationToken& visibility);

    Task<> ShowDeckAsync(std::vector<RewardScreenCardModel> rewards);
    Task<> RewardMoveToPlacesAsync();
    /// The card in the middle turns when it is tapped, then the next one comes; a click on `openAll` turns all that are
    /// left. True: it was clicked.
    Task<bool> OpenRewardAsync(Ref<platform::Button> openAll, std::function<void()> onOpenAll);
    /// From now on the row can be dragged, and a tap on a card brings it to the middle.
    void Bind();
    /// Gives the cards back. Whatever still moves stops.
    void Dispose();

    float CurrentIndex() const noexcept { return _currentIndex; }
    const std::vector<platform::Handle<RewardController>>& Cards() const noexcept { return _cards; }

private:
    void SetCurrentIndex(float index);
    Task<> ShowRewardsAsync(CancellationToken ct);
    void OpenAll();
    Task<> ScrollToIndexAsync(float index, float seconds);
    void Drag(float distance);
    void UpdateRewards();
    void UpdateOrder();
    glm::vec3 GetPosition(float offset) const;
    glm::vec3 GetScale(float offset) const;
    float LastIndex() const noexcept { return float(_cards.size()) - 1; }

    platform::Handle<RewardCollectionView> _view;
    engine::ISceneObjectPool& _pool;
    platform::Tweens& _tweens;
    Frames& _frames;
    std::function<void()> _onScrolled;
    float _scrollThreshold;
    CancellationSource _life;   // of the row: ends with the screen, or before it
    std::optional<CancellationSource> _scroll;
    std::vector<platform::Handle<RewardController>> _cards;
    std::vector<std::pair<float, int>> _order;   // kept for its memory: it is sorted in each frame of a scroll
    float _currentIndex = 0;                     // the card in the middle
    Subscription _onDragBegan, _onDragged, _onDragEnded;
};

}   // namespace screens
