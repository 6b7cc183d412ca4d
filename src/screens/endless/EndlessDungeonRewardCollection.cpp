/*
 * Lays reward cards in a row around a middle that may lie between two of them. CreateControllers
 * has to come first: it takes one card per booster from the pool and keeps the span that the later
 * index arithmetic rests on. RewardMoveToPlacesAsync then chooses the middle and spreads the row.
 * Scrolling slides _currentIndex, and the place, size and depth of each card follow from its
 * distance to that index. Dispose stops all movement and gives the cards back.
 */
#include "screens/endless/EndlessDungeonRewardCollection.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/runtime/AsyncUpdate.h"
#include "engine/runtime/Cancel.h"
#include "meta/endless/Endless.h"

namespace screens {
namespace {

constexpr float kMoveSeconds = 0.1f, kGrowSeconds = 0.5f;
constexpr platform::TweenOptions kUnscaled{.Clock = TimeKind::Unscaled};

platform::Colour Parse(const std::string& colour) {
    // Text that is no colour gives the default colour instead of an error.
    return platform::Colour::Parse(colour).value_or(platform::Colour());
}

}   // namespace

const LeagueConfig& EndlessDungeonRewardUiConfig::GetConfig(const std::string& boosterId) const {
    // Two lookups in a row: the booster's id leads to the name of a league, and the name to its
    // entry. A miss in either ends in the throw below.
    const auto reward = std::ranges::find(RewardConfigs, boosterId, &RewardConfig::BoosterId);
    if (reward != RewardConfigs.end()) {
        const auto league = std::ranges::find(LeagueConfigs, reward->RewardLeague, &LeagueConfig::RewardLeague);
        if (league != LeagueConfigs.end()) return *league;
    }
    throw std::out_of_range("EndlessDungeonRewardUiConfig.json has no league for the booster " + boosterId);
}

void EndlessDungeonRewardController::SetModel(const meta::EndlessBooster& model, const LeagueConfig& league,
                                              int rating) {
    // Both states are written out in full below, because a pooled card may still carry the look of
    // its last use.
    const bool isBlocked = !model.Holds(rating);
    _leagueName->SetTerm(league.RewardLeague);
    _cardCount->SetText(std::to_string(model.Def.RandomCardCount));
    _currencyValue->SetText(std::to_string(model.Def.Soft));
    _rewardPanelImage->SetSprite(league.RewardPanel);
    _rewardPanelBlockImage->SetSprite(league.BlockedPanel);
    _cardRewardBlock->SetActive(isBlocked);
    _face->SetTone(platform::Colour(isBlocked ? 0x9E9EA8 : 0xFFFFFF), isBlocked ? 0.85f : 0);
    for (const auto& glow : _cardGlows) {
        glow->SetAccent(Parse(league.CardGlowColor));
        glow->Owner().SetActive(!isBlocked);
    }
}

EndlessDungeonRewardCollection::EndlessDungeonRewardCollection(EndlessDungeonRewardConfig& config,
                                                               const EndlessDungeonRewardUiConfig& leagues,
                                                               engine::ISceneObjectPool& pool, platform::Tweens& tweens,
                                                               Frames& frames, const CancellationToken& visibility)
    : _config(config), _leagues(leagues), _pool(pool), _tweens(tweens), _frames(frames), _life(visibility) {}

void EndlessDungeonRewardCollection::CreateControllers(std::span<const meta::EndlessBooster> rewards, int rating) {
    _rewards = rewards;
    for (const auto& reward : rewards) {
        platform::SceneObject& card = _pool.Rent(_config->Template, &_config->Owner());
        card.SetActive(true);
        card.Place().SetPosition(_config->SpawnTransform->Place().Position());
        // A card that was used before may come back with the scale of its last place in the row.
        card.Place().SetLocalScale(glm::vec3(1));
        // The template must carry this component, as the result is dereferenced untested.
        _rewardControllers.push_back(*card.Get<EndlessDungeonRewardController>());
        _rewardControllers.back()->SetModel(reward, _leagues.GetConfig(reward.Def.Id), rating);
    }
}

Task<> EndlessDungeonRewardCollection::RewardMoveToPlacesAsync(const meta::EndlessBooster& current) {
    const CancellationToken ct = _life.Token();
    // The distance between the addresses is the index: the third booster gives 2. So `current`
    // must be an element of the very span given to CreateControllers; a copy of it would give a
    // meaningless number.
    _currentIndex = static_cast<float>(&current - _rewards.data());
    platform::Tween growth;
    for (std::size_t i = 0; i < _rewardControllers.size(); ++i) {
        const float offset = static_cast<float>(i) - _currentIndex;
        auto& card = _rewardControllers[i]->Owner();
        std::ignore = _tweens.MoveLocal(card, GetPosition(offset), kMoveSeconds, ct, kUnscaled);
        // All growths start together and last equally long, and the moves are shorter, so waiting
        // for the last growth covers the whole row.
        growth = _tweens.Scale(card, GetScale(offset), kGrowSeconds, ct, kUnscaled);
    }
    UpdateOrder();
    co_await growth;
}

// Both neighbours are held inside the row. With five cards and the middle at 4, the next index is
// again 4, which is how HasNext finds the end. Between cards the fraction is cut off: at 1.6 the
// neighbours are 0 and 2.
int EndlessDungeonRewardCollection::PrevIndex() const { return static_cast<int>(std::max(_currentIndex - 1, 0.f)); }
int EndlessDungeonRewardCollection::NextIndex() const {
    return static_cast<int>(std::min(_currentIndex + 1, static_cast<float>(_rewards.size()) - 1));
}

/// A newer one takes over where it stands.
Task<> EndlessDungeonRewardCollection::ScrollToIndexAsync(int index) {
    // The running scroll has to stop before the new one starts, or both would write _currentIndex.
    // The new source hangs on _life, so Dispose ends it too.
    engine::TryCancelDisposeNull(_scroll);
    _scroll.emplace(_life.Token());
    const Task<> scroll = engine::AsyncUpdate::ProgressUpdateAsync(
        _frames,
        [this, index, start = _currentIndex](float share) {
            // Counts from the start caught at the beginning, not from the last step: from 2 to 3,
            // a share of 0.5 gives 2.5.
            _currentIndex = start + (static_cast<float>(index) - start) * share;
            UpdateRewards();
        },
        _config->ScrollDuration, _scroll->Token(), Timing::Update, TimeKind::Unscaled);
    co_await scroll.EndAsync();
    // Only a failure is passed on. A scroll that was cancelled, as by a newer one, ends quietly.
    if (scroll.Status() == TaskStatus::Failed) co_await scroll;
}

void EndlessDungeonRewardCollection::UpdateRewards() {
    for (std::size_t i = 0; i < _rewardControllers.size(); ++i) {
        const float offset = static_cast<float>(i) - _currentIndex;
        auto& place = _rewardControllers[i]->Owner().Place();
        place.SetLocalPosition(GetPosition(offset));
        place.SetLocalScale(GetScale(offset));
    }
    UpdateOrder();
}

/// The nearer to the middle, the further in front.
void EndlessDungeonRewardCollection::UpdateOrder() {
    std::vector<std::pair<float, platform::SceneObject*>> order;
    for (std::size_t i = 0; i < _rewardControllers.size(); ++i)
        order.emplace_back(std::abs(static_cast<float>(i) - _currentIndex), &_rewardControllers[i]->Owner());
    // The farthest comes first and gets the lowest sibling index. With three cards and the middle
    // at 1 the order is 0, 2, 1. The stable sort keeps equally distant cards in the order of the
    // row.
    std::ranges::stable_sort(order, std::greater(), &std::pair<float, platform::SceneObject*>::first);
    for (std::size_t i = 0; i < order.size(); ++i) order[i].second->SetSiblingIndex(static_cast<int>(i));
}

glm::vec3 EndlessDungeonRewardCollection::GetPosition(float offset) const {
    // The curves are read by distance alone, so both sides mirror each other: with MaxIndex 10,
    // offsets -5 and 5 both read at 0.5. MaxIndex must not be zero.
    const float time = offset / static_cast<float>(_config->MaxIndex), away = std::abs(time);
    const glm::vec2 share{std::clamp(_config->DistanceXCurve(away), 0.f, 1.f),
                          std::clamp(_config->DistanceYCurve(away), 0.f, 1.f)};
    // The sign turns both axes. Shares of 0.5 and 0.2 with a MaxDistance of (800, 100) give (400,
    // 20) on one side and (-400, -20) on the other.
    return {(time >= 0 ? 1.f : -1.f) * share * _config->MaxDistance, 0};
}
glm::vec3 EndlessDungeonRewardCollection::GetScale(float offset) const {
    const float away = std::abs(offset / static_cast<float>(_config->MaxIndex));
    const float share = std::clamp(_config->ScaleCurve(away), 0.f, 1.f);
    // A share of 0 gives MinScale and 1 gives MaxScale; from 0.6 to 1, a share of 0.5 gives 0.8.
    return glm::vec3(_config->MinScale + (_config->MaxScale - _config->MinScale) * share);
}

const meta::EndlessBooster& EndlessDungeonRewardCollection::CurrentModel() const {
    // Cuts the fraction off, so during a scroll it names the card at the lower index. The row must
    // not be empty.
    return _rewards[static_cast<std::size_t>(_currentIndex)];
}
platform::Colour EndlessDungeonRewardCollection::GetCurrentGlowColor() const {
    return Parse(_leagues.GetConfig(CurrentModel().Def.Id).RewardGlowColor);
}

void EndlessDungeonRewardCollection::Dispose() {
    // Cancelling comes first, so that nothing goes on moving a card that is back in the pool. The
    // list is then emptied as it is taken, and a second call finds nothing to return.
    _life.Cancel();
    for (const auto& card : std::exchange(_rewardControllers, {}))
        if (card) _pool.Return(_config->Template, card->Owner());
}

}   // namespace screens
