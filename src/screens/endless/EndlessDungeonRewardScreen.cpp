#include "screens/endless/EndlessDungeonRewardScreen.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/Controls.h"
#include "meta/endless/Endless.h"
#include "meta/player/Player.h"
#include "platform/tween/Tweens.h"

namespace screens {

void LeagueCard::SetModel(const meta::EndlessBooster& league, int rating) {
    const bool isOpen = league.Holds(rating);
    Picture->SetSprite("item:" + league.Def.Id);
    CardCount->SetText(std::to_string(league.Def.RandomCardCount));
    CurrencyValue->SetText(std::to_string(league.Def.Soft));
    Lock->SetActive(!isOpen);
    Glow->SetActive(isOpen);
    Group->SetTone(platform::Colour(isOpen ? 0xFFFFFF : 0x9E9EA8), isOpen ? 0 : 0.85f);
}

float EndlessDungeonRewardScreen::ShareOf(int rating, const meta::EndlessBooster& league) const {
    const auto low = static_cast<double>(league.MinRating), high = static_cast<double>(league.MaxRating);
    const double half = (high - low) / 2, least = MinSliderValue, most = MaxSliderValue;
    if (half <= 0) return rating < low ? 0 : rating > high ? 1 : MinSliderValue;
    double share = least + (most - least) * (rating - low) / (high - low);
    if (rating < low) share = least * (rating - (low - half)) / half;
    if (rating > high) share = most + (1 - most) * (rating - high) / half;
    return static_cast<float>(std::clamp(share, 0., 1.));
}

void EndlessDungeonRewardScreen::Show(int rating, const meta::EndlessBooster& league) {
    const bool isLast = league.MaxRating == std::numeric_limits<int>::max();
    CurrentRate->SetText(std::to_string(rating));
    MinRate->SetText(std::to_string(league.MinRating));
    MaxRate->SetText(std::to_string(league.MaxRating));
    MaxRateMark->Owner().SetActive(!isLast);   // nothing lies beyond it
    MinRateMark->SetOff(rating < league.MinRating);
    MaxRateMark->SetOff(rating < league.MaxRating);
    ProgressSlider->SetValue(ShareOf(rating, league));
}

void EndlessDungeonRewardScreenPresenter::Show() {
    auto& view = View();
    const auto& leagues = _boosters.Models();
    const int last = static_cast<int>(leagues.size()) - 1;
    engine::ShowItems(view.Cards, leagues, [this](auto& card, const auto& league) {
        card.SetModel(league, _user.Rating().Value());
    });
    _index = static_cast<int>(&_boosters.CurrentBooster() - leagues.data());
    _middle = static_cast<float>(_index);
    // While a card is still on its way, further taps are dropped.
    engine::OnClickForeach(
        *view.PrevRewardButton, [this] { return ScrollTo(std::max(_index - 1, 0)); }, VisibilityCt());
    engine::OnClickForeach(
        *view.NextRewardButton, [this, last] { return ScrollTo(std::min(_index + 1, last)); }, VisibilityCt());
    engine::OnClickForeach(
        *view.CloseButton, [this] { Answer(); }, VisibilityCt());
    UpdateView();
    Arrange(0);
    Forget(engine::AsyncUpdate::ProgressUpdateAsync(
               _frames, [this](float share) { Arrange(platform::EaseOutQuadratic(share)); }, view.OpeningDuration,
               VisibilityCt()),
           "the leagues");
}

Task<> EndlessDungeonRewardScreenPresenter::ScrollTo(int index) {
    const float from = _middle;
    _index = index;
    UpdateView();
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        _frames,
        [this, from](float share) {
            _middle = from + (static_cast<float>(_index) - from) * platform::EaseOutQuadratic(share);
            Arrange(1);
        },
        View().ScrollDuration, VisibilityCt());
}

/// The nearer to the middle, the larger and the further in front.
void EndlessDungeonRewardScreenPresenter::Arrange(float spread) {
    auto& view = View();
    std::vector<std::pair<float, platform::SceneObject*>> order;
    for (std::size_t i = 0; i < view.Cards.size(); ++i) {
        const float offset = static_cast<float>(i) - _middle, distance = std::abs(offset);
        auto& card = view.Cards[i]->Owner();
        const float scale = 1 - (1 - view.MinScale) * std::min(distance, 1.f);
        const auto at = card.Place().LocalPosition();
        card.Place().SetLocalPosition({offset * view.Distance * spread, at.y, at.z});
        card.Place().SetLocalScale(glm::vec3(scale));
        order.emplace_back(distance, &card);
    }
    std::ranges::stable_sort(order, std::greater(), &std::pair<float, platform::SceneObject*>::first);
    for (std::size_t i = 0; i < order.size(); ++i) order[i].second->SetSiblingIndex(static_cast<int>(i));
}

void EndlessDungeonRewardScreenPresenter::UpdateView() {
    const auto& leagues = _boosters.Models();
    View().Show(_user.Rating().Value(), leagues.at(static_cast<std::size_t>(_index)));
    View().PrevRewardButton->Owner().SetActive(_index > 0);
    View().NextRewardButton->Owner().SetActive(_index + 1 < static_cast<int>(leagues.size()));
}

}   // namespace screens
