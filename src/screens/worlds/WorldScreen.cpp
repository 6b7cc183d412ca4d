#include "screens/worlds/WorldScreen.h"

#include <algorithm>
#include <array>

#include "engine/ui/AbovePopups.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/endless/Endless.h"
#include "platform/localization/Localization.h"

namespace screens {
namespace {

constexpr float kMapSeconds = 0.6f;   // until the light has reached the next dungeon

using enum meta::TimedOffer;
constexpr std::array kOffers{Started, MiniSpecial, Personal, DailySpecial};   // the clock runs for the first

/// How many dungeons the journey has reached, as the map's pictures are counted.
std::size_t Reached(const meta::IWorldModel& world) {
    const auto open = std::ranges::count_if(world.Dungeons(), [](const auto& dungeon) { return dungeon->Open(); });
    return std::max<std::size_t>(static_cast<std::size_t>(open), 1);
}

}   // namespace

WorldScreenPresenter::WorldScreenPresenter(meta::IUniverseService& universe, meta::IMetaGameplay& gameplay,
                                           meta::IEndlessDungeonService& endlessDungeonService,
                                           meta::IOfferMetaService& offers, OfferBuyer& offerBuyer,
                                           WareTexts& wareTexts, const platform::Localization& texts, Frames& frames)
    : _universe(universe),
      _gameplay(gameplay),
      _endlessDungeonService(endlessDungeonService),
      _offers(offers),
      _offerBuyer(offerBuyer),
      _wareTexts(wareTexts),
      _texts(texts),
      _frames(frames),
      _world(universe.LastSelectedWorld() ? universe.LastSelectedWorld() : &universe.LastOpenWorld()) {}

void WorldScreenPresenter::Show() {
    auto& view = View();
    for (std::size_t i = 0; i < view.Controllers.size(); ++i) {
        engine::OnClickForeach(
            *view.Controllers[i]->Button, [this, i] { return ShowDungeonInfoScreen(_world->Dungeons().at(i)); },
            VisibilityCt());
        engine::OnClickForeach(
            *view.Controllers[i]->ComicsButton,
            [this, i] { return _gameplay.TryShowComicsByDungeonId(_world->Dungeons().at(i)->Def().Id, false); },
            VisibilityCt());
    }
    engine::OnClickForeach(
        *view.NextWorldButton, [this] { return SwitchWorld(Ref(_world->Next())); }, VisibilityCt());
    engine::OnClickForeach(
        *view.PrevWorldButton, [this] { return SwitchWorld(Ref(_world->Prev())); }, VisibilityCt());
    engine::OnClickForeach(
        *view.PlayButton, [this] { return Play(); }, VisibilityCt());
    engine::OnClickForeach(
        *view.EndlessDungeonButton, [this] { return OpenEndlessDungeonScreen(); }, VisibilityCt());
    for (std::size_t i = 0; i < view.Offers.size(); ++i) {
        engine::OnClickForeach(
            *view.Offers[i]->Button, [this, i] { return BuyOffer(i); }, VisibilityCt());
    }
    engine::OnClickForeach(
        *view.OfferButton, [this] { ShowOffers(false); }, VisibilityCt());
    engine::OnClickForeach(
        *view.OfferCloseButton, [this] { View().OfferPanel->SetActive(false); }, VisibilityCt());
    view.OfferPanel->SetActive(false);
    Forget(FollowOfferTime(), "the time of an offer");
    view.TutorialBack->SetActive(false);
    view.TapArrow->SetActive(false);
    view.EndlessDungeonTapArrow->SetActive(false);
    view.CanvasGroup->SetInteractable(false);   // until it is the chosen tab
    DisplayActualWorldState(*_world);
}

Task<> WorldScreenPresenter::Focus(meta::TabFocus focus) {
    if (auto* passed = std::get_if<meta::PassedDungeon>(&focus); passed && passed->Dungeon) {
        co_await OpenDungeonAnimation(std::move(*passed));
    } else {
        auto* world = std::get_if<Ref<meta::IWorldModel>>(&focus);
        DisplayActualWorldState(world && *world ? **world : *_world);
    }
    View().EndlessDungeonButton->Owner().SetActive(_endlessDungeonService.IsUnlocked());
    View().CanvasGroup->SetInteractable(true);
}

// The map

DungeonController* WorldScreenPresenter::ControllerOf(const meta::IDungeonModel& dungeon) const {
    const auto& all = _world->Dungeons();
    const auto found = std::ranges::find(
        all, &dungeon, [](const auto& one) -> const auto* { return one.Get(); });
    return found == all.end() ? nullptr : View().Controllers.at(static_cast<std::size_t>(found - all.begin())).Get();
}

void WorldScreenPresenter::DisplayWorld(meta::IWorldModel& world, std::size_t reached) {
    auto& view = View();
    _world = Ref(&world);
    view.Map->SetScene(world.Def().Id + "/" + std::to_string(reached));
    view.WorldName->SetTerm(world.Def().Name);
    view.InDevelopment->SetActive(world.Def().InDevelopment);
    view.NextWorldButton->Owner().SetActive(world.Next() != nullptr);
    view.PrevWorldButton->Owner().SetActive(world.Prev() != nullptr);
    for (std::size_t i = 0; i < view.Controllers.size(); ++i) {
        const bool isUsed = i < world.Dungeons().size() && !world.Def().InDevelopment;
        view.Controllers[i]->Owner().SetActive(isUsed);
        if (!isUsed) continue;
        const auto& dungeon = *world.Dungeons()[i];
        view.Controllers[i]->SetModel(dungeon, static_cast<int>(i), _gameplay.HasDungeonComics(dungeon.Def().Id),
                                      _texts);
    }
}

void WorldScreenPresenter::DisplayActualWorldState(meta::IWorldModel& world) {
    DisplayWorld(world, Reached(world));
    const auto* next = world.LastOpenDungeon();
    if (next && world.Open() && !next->Passed()) ControllerOf(*next)->SetSelected(true);
}

/// After a first pass: the dungeon is ticked off, and the light goes on to the next one, perhaps in the next world.
Task<> WorldScreenPresenter::OpenDungeonAnimation(meta::PassedDungeon passed) {
    auto& world = passed.Dungeon->World();
    auto* nextWorld = passed.Dungeon == world.Dungeons().back() ? world.Next() : nullptr;
    auto* next = nextWorld ? nextWorld->LastOpenDungeon() : world.LastOpenDungeon();
    if (next && next->Passed()) next = nullptr;

    DisplayWorld(world, nextWorld ? Reached(world) : std::max<std::size_t>(Reached(world) - (next ? 1 : 0), 1));
    if (next && !nextWorld) ControllerOf(*next)->ShowClosed();
    if (passed.Before) co_await passed.Before();
    co_await ControllerOf(*passed.Dungeon)->PlayChange();
    if (next || nextWorld) {
        DisplayActualWorldState(nextWorld ? *nextWorld : world);
        co_await _frames.DelayAsync(kMapSeconds, VisibilityCt());
    }
    if (next) {
        co_await ControllerOf(*next)->PlayChange();
        ControllerOf(*next)->SetSelected(true);
    }
}

Task<> WorldScreenPresenter::SwitchWorld(Ref<meta::IWorldModel> world) {
    if (!world || world == _world) co_return;
    DisplayActualWorldState(*world);
    co_await _frames.DelayAsync(kMapSeconds, VisibilityCt());   // further taps would only make it flicker
}

// From here

Task<> WorldScreenPresenter::Play() {
    const auto* world = &_universe.LastOpenWorld();
    const Ref<meta::IDungeonModel> dungeon(world->LastOpenDungeon());
    if (!dungeon || dungeon->Passed()) co_return co_await OpenEndlessDungeonScreen();
    co_await SwitchWorld(Ref(&dungeon->World()));
    co_await ShowDungeonInfoScreen(dungeon);
}

Task<> WorldScreenPresenter::ShowDungeonInfoScreen(Ref<meta::IDungeonModel> dungeon) {
    const bool wasInteractable = _gameplay.PlayerStatsInteractable();
    _gameplay.SetPlayerStatsInteractable(false);
    if (_firstLevelHint) SetHint(*View().PlayPanel, *View().TapArrow, false);
    co_await meta::DungeonInfoScreen.AskAsync(Navigation(), Ct(), std::move(dungeon), _firstLevelHint.has_value());
    _gameplay.SetPlayerStatsInteractable(wasInteractable);
    if (_firstLevelHint) _firstLevelHint->TrySetResult();
}

Task<> WorldScreenPresenter::OpenEndlessDungeonScreen() {
    if (!_endlessDungeonService.IsUnlocked()) co_return;
    if (_endlessDungeonHint) SetHint(*View().EndlessDungeonPanel, *View().EndlessDungeonTapArrow, false);
    co_await _gameplay.ShowEndlessDungeonScreen();
    if (_endlessDungeonHint) _endlessDungeonHint->TrySetResult();
}

// Offers

/// Each shows itself once; later they stand behind the clock.
void WorldScreenPresenter::ShowOffers(bool onlyNew) {
    const auto& views = View().Offers;
    _shownOffers.clear();
    for (const auto kind : kOffers) {
        auto& offer = _offers.GetOffer(kind);
        auto model = offer.CurrentModel();
        if (!model || !model->CanBuy || (onlyNew && offer.Suggested()) || _shownOffers.size() == views.size()) continue;
        _offers.OnOfferSuggested(kind);
        model->Cost = _offers.GetOfferModel(model->Id()).Cost;   // the next pack may be free
        _shownOffers.emplace_back(kind, *model);
    }
    for (std::size_t i = 0; i < views.size(); ++i) views[i]->Owner().SetActive(i < _shownOffers.size());
    View().OfferPanel->SetActive(!_shownOffers.empty());
    FillOffers();
}

void WorldScreenPresenter::FillOffers() {
    for (std::size_t i = 0; i < _shownOffers.size(); ++i) {
        const auto& [kind, model] = _shownOffers[i];
        View().Offers[i]->Show(model, _wareTexts);
        View().Offers[i]->ShowTime(_offers.GetOffer(kind).TimeLeft());
    }
}

Task<> WorldScreenPresenter::BuyOffer(std::size_t index) {
    co_await _offerBuyer.Buy(Navigation(), _shownOffers.at(index).second, Ct());
    ShowOffers(true);
}

Task<> WorldScreenPresenter::FollowOfferTime() {
    const auto ct = VisibilityCt();
    for (;; co_await _frames.DelayAsync(1, ct)) {
        const auto first = std::ranges::find_if(kOffers, [this](auto kind) {
            const auto model = _offers.GetOffer(kind).CurrentModel();
            return model && model->CanBuy;
        });
        FillOffers();   // the store tells its prices when it likes
        View().OfferButton->Owner().SetActive(first != kOffers.end());
        if (first != kOffers.end()) View().OfferTime->Show(_offers.GetOffer(*first).TimeLeft());
    }
}

// Lessons

void WorldScreenPresenter::SetHint(platform::Canvas& panel, platform::SceneObject& arrow, bool shown) {
    View().TutorialBack->SetActive(shown);
    arrow.SetActive(shown);
    if (shown) engine::RaiseAbovePopups(panel);
    else panel.DropOrder();
}

Task<> WorldScreenPresenter::WaitForOpenFirstDungeon() {
    SetHint(*View().PlayPanel, *View().TapArrow, true);
    co_await _firstLevelHint.emplace().WaitAsync(Ct());
    _firstLevelHint.reset();
}

Task<> WorldScreenPresenter::WaitForOpenEndlessDungeon() {
    SetHint(*View().EndlessDungeonPanel, *View().EndlessDungeonTapArrow, true);
    co_await _endlessDungeonHint.emplace().WaitAsync(Ct());
    _endlessDungeonHint.reset();
}

}   // namespace screens
