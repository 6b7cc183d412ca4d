/*
 * Runs the map tab: it shows a world, slides to its neighbours, opens dungeons from it and keeps
 * the offers and their clock up to date. Two maps take turns, one in front and one waiting for the
 * next slide, and `_world` is the world that the front one shows. Show binds the buttons and
 * gathers the offer views, so it comes before Focus. Touch is answered while the tab has the focus
 * and no Movement lives. The lessons wait on a hint that the opening of a dungeon or of the
 * endless one completes.
 */
#include "screens/worlds/WorldScreen.h"

#include <algorithm>

#include "base/tasks/Combine.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/endless/Endless.h"
#include "meta/lobby/ScrollUtils.h"
#include "meta/shop/UiFormatConfig.h"
#include "platform/localization/Localization.h"
#include "rules/turns/PlayStep.h"

namespace screens {
namespace {

constexpr TimeSpan kUrgent = TimeSpan::FromMinutes(10);   // then the clock blinks
constexpr float kMapSeconds = 0.6f;                       // until the light has reached the next dungeon
/// Offers come by themselves, below a finger that may still be tapping somebody's words away, and cost real money.
constexpr float kRestOfOffers = 1;

/// How many dungeons the journey has reached, as the map's pictures are counted.
std::size_t Reached(const meta::IWorldModel& world) {
    // Pictures count from 1: three open dungeons give 3, and a world with none open still gets
    // picture 1.
    const auto open = std::ranges::count_if(world.Dungeons(), [](const auto& dungeon) { return dungeon->Open(); });
    return std::max<std::size_t>(static_cast<std::size_t>(open), 1);
}

}   // namespace

// `_world` is set from the start, to the last open world if none was selected before, so Show can
// draw it without asking.
WorldScreenPresenter::WorldScreenPresenter(meta::IUniverseService& universe, meta::IMetaGameplay& gameplay,
                                           meta::IEndlessDungeonService& endlessDungeonService,
                                           meta::IOfferMetaService& offers, OfferBuyer& offerBuyer,
                                           WareTexts& wareTexts, platform::Localization& texts,
                                           platform::Tweens& tweens, Frames& frames, engine::IUiInteractableGate& gate)
    : _universe(universe),
      _gameplay(gameplay),
      _endlessDungeonService(endlessDungeonService),
      _offers(offers),
      _offerBuyer(offerBuyer),
      _wareTexts(wareTexts),
      _texts(texts),
      _tweens(tweens),
      _frames(frames),
      _gate(gate),
      _world(universe.LastSelectedWorld() ? universe.LastSelectedWorld() : &universe.LastOpenWorld()) {}

void WorldScreenPresenter::Show() {
    auto& view = View();
    Bind();
    _offerViews = OfferView::AllOf(*view.OfferPanel);
    for (const auto& offer : _offerViews) {
        engine::OnClickForeach(
            *offer->Button, [this, &offer = *offer] { return BuyOffer(*offer.Shown()); }, VisibilityCt());
    }
    for (const auto& close : view.OfferCloseButtons) {
        engine::OnClickForeach(
            *close,
            [this] {
                // One close button puts all the open offers away, not just its own.
                _openOffers.clear();
                FillOffers();
            },
            VisibilityCt());
    }
    // The boss's name is put into the label as finished text, so a new language needs the whole
    // world drawn again.
    _onLanguage = _texts.Changed.Subscribe([this] { DisplayActualWorldState(*_world); });
    Forget(FollowOffers(), "the offers of the map");
    view.TutorialBack->SetActive(false);
    view.TapArrow->SetActive(false);
    view.EndlessDungeonTapArrow->SetActive(false);
    UpdateTouch();
    DisplayActualWorldState(*_world);
}

void WorldScreenPresenter::Bind() {
    Unbind();
    // The controls get a source of their own below VisibilityCt, so they can be let go while the
    // offers' buttons, bound in Show, stay alive.
    _controls = CancellationSource(VisibilityCt());
    const auto onClick = [ct = _controls.Token()](platform::Button& button, auto action) {
        engine::OnClickForeach(button, std::move(action), ct);
    };
    auto& view = View();
    for (const auto& map : view.Worlds) {
        for (std::size_t i = 0; i < map->Controllers.size(); ++i) {
            // The index is captured and not the dungeon: the maps are reused, and `_world` at the
            // moment of the tap tells whose plate it is.
            onClick(*map->Controllers[i]->Button,
                    [this, i] { return ShowDungeonInfoScreen(_world->Dungeons().at(i)); });
            onClick(*map->Controllers[i]->ComicsButton,
                    [this, i] { return ShowDungeonComics(_world->Dungeons().at(i)->Def().Id); });
        }
    }
    onClick(*view.NextWorldButton, [this] { return SwitchWorld(Ref(_world->Next())); });
    onClick(*view.PrevWorldButton, [this] { return SwitchWorld(Ref(_world->Prev())); });
    onClick(*view.PlayButton, [this] { return Play(); });
    onClick(*view.EndlessDungeonButton, [this] { return OpenEndlessDungeonScreen(); });
    onClick(*view.OfferButton, [this] { OpenOffers(); });
}

Task<> WorldScreenPresenter::Focus(meta::TabFocus focus) {
    _isFocused = true;
    UpdateTouch();
    View().EndlessDungeonButton->Owner().SetActive(_endlessDungeonService.IsUnlocked());
    // A passed dungeon that is null falls through to the other branch, which then draws the
    // current world.
    if (auto* passed = std::get_if<meta::PassedDungeon>(&focus); passed && passed->Dungeon) {
        co_await OpenDungeonAnimation(std::move(*passed));
    } else {
        auto* world = std::get_if<Ref<meta::IWorldModel>>(&focus);
        DisplayActualWorldState(world && *world ? **world : *_world);
    }
    const auto offer = FirstOffer();
    // An offer that was not suggested may have no time running yet, so little time left does not
    // mean that it is about to end.
    if (offer && offer->WasSuggested && offer->TimeLeft < TimeSpan::FromSeconds(1)) OpenOffers();   // the last chance
}

void WorldScreenPresenter::UnFocus() {
    _isFocused = false;
    UpdateTouch();
}

/// While there is one, no finger is answered. It ends with its block, however that is left.
class WorldScreenPresenter::Movement {
public:
    explicit Movement(WorldScreenPresenter& tab) : _tab(tab) { Add(1); }
    // A copy would take away one more than was added.
    Movement(const Movement&) = delete;
    ~Movement() { Add(-1); }

private:
    void Add(int count) {
        // A count and not a flag, as movements may overlap: from 2 to 1 the touch stays off, and
        // at 0 it comes back.
        _tab._movements += count;
        _tab.UpdateTouch();
    }
    WorldScreenPresenter& _tab;
};

void WorldScreenPresenter::UpdateTouch() {
    // A Movement can end after the view has gone, hence the question.
    if (HasView()) View().CanvasGroup->SetInteractable(_isFocused && _movements == 0);
}

// The map

DungeonController* WorldScreenPresenter::ControllerOf(const meta::IDungeonModel& dungeon) const {
    const auto& all = _world->Dungeons();
    // Compared by address, so it has to be the very object that the current world holds.
    const auto found = std::ranges::find(all, &dungeon, [](const auto& one) -> const auto* { return one.Get(); });
    // Null for a dungeon of another world. The callers use the result unasked, so the dungeon's
    // world has to be displayed first.
    return found == all.end() ? nullptr : Map().Controllers.at(static_cast<std::size_t>(found - all.begin())).Get();
}

void WorldScreenPresenter::DisplayWorld(meta::IWorldModel& world, std::size_t reached) {
    // Set together with the drawing, since taps and ControllerOf find their dungeons through it.
    _world = Ref(&world);
    Map().SetWorld(world, reached, _gameplay, _texts);
    View().NextWorldButton->Owner().SetActive(world.Next() != nullptr);
    View().PrevWorldButton->Owner().SetActive(world.Prev() != nullptr);
}

void WorldScreenPresenter::DisplayActualWorldState(meta::IWorldModel& world) {
    DisplayWorld(world, Reached(world));
    const auto* next = world.LastOpenDungeon();
    // SetWorld has just drawn the plates unselected. If the last open dungeon is passed already,
    // none is marked.
    if (next && world.Open() && !next->Passed()) ControllerOf(*next)->SetSelected(true);
}

/// After a first pass: the dungeon is ticked off, and the light goes on to the next one, perhaps in the next world.
Task<> WorldScreenPresenter::OpenDungeonAnimation(meta::PassedDungeon passed) {
    const Movement movement(*this);
    auto& world = passed.Dungeon->World();
    // The next world matters after the last dungeon of this one; otherwise the journey goes on
    // here.
    auto* nextWorld = passed.Dungeon == world.Dungeons().back() ? world.Next() : nullptr;
    auto* next = nextWorld ? nextWorld->LastOpenDungeon() : world.LastOpenDungeon();
    if (next && next->Passed()) next = nullptr;

    // The model is already ahead of what the player has seen. If the third dungeon has just
    // opened, Reached gives 3, but the map starts at 2 and gets picture 3 after the passing
    // animation. When the light goes to the next world, this one is shown as it is.
    DisplayWorld(world, nextWorld ? Reached(world) : std::max<std::size_t>(Reached(world) - (next ? 1 : 0), 1));
    // Its model says open, so SetWorld drew it that way; it has to look closed until its turn.
    if (next && !nextWorld) ControllerOf(*next)->ShowClosed();
    if (passed.Before) co_await battle::PlayStep(std::move(passed.Before), VisibilityCt(), "the story of a dungeon");
    co_await ControllerOf(*passed.Dungeon)->PassingAnimationAsync(VisibilityCt());
    if (nextWorld) {
        // DisplayWorld and not DisplayActualWorldState, which would mark the next plate before its
        // animation.
        co_await SlideTo(Ref(nextWorld), [this](auto& coming) { DisplayWorld(coming, Reached(coming)); });
    } else if (next) {
        DisplayWorld(world, Reached(world));
        ControllerOf(*next)->ShowClosed();   // until the light is there
        co_await _frames.DelayAsync(kMapSeconds, VisibilityCt());
    }
    // By now `_world` is the world of `next` in both cases, so its plate is found.
    if (next) co_await ControllerOf(*next)->OpenAnimationAsync(VisibilityCt());
}

Task<> WorldScreenPresenter::SwitchWorld(Ref<meta::IWorldModel> world) {
    // Null comes from a neighbour that is not there, and the same world from Play when it is on
    // the screen already.
    if (!world || world == _world) co_return;
    const Movement movement(*this);
    co_await SlideTo(std::move(world), [this](auto& coming) { DisplayActualWorldState(coming); });
}

/// The next worlds come from the right. `display` draws the new one on the map that was not seen.
template <class Display>
Task<> WorldScreenPresenter::SlideTo(Ref<meta::IWorldModel> world, Display display) {
    const auto ct = VisibilityCt();
    const auto& window = View().Owner();
    const auto& all = _universe.Worlds();
    // Has to be worked out before `display` changes `_world`. From the second world to the third,
    // the new map goes from 1 to 0.5 and the old one from 0.5 to 0; on the way back, from 0 to 0.5
    // and from 0.5 to 1.
    const float from = std::ranges::find(all, world) > std::ranges::find(all, _world) ? 1 : 0;

    auto& leaving = Map().Owner();
    // Map() means the other map from here on, so `leaving` is taken before this line and `coming`
    // after it.
    _front = 1 - _front;
    auto& coming = Map().Owner();
    // Put in its starting place before it is switched on, or it would appear where it last stood.
    meta::ScrollUtils::Place(coming, window, from);
    coming.SetActive(true);
    display(*world);
    co_await _frames.NextAsync(ct);   // what its picture is made of is loaded in this one
    co_await WhenAll(meta::ScrollUtils::ScrollAsync(_tweens, leaving, window, 0.5f, 1 - from, ct),
                     meta::ScrollUtils::ScrollAsync(_tweens, coming, window, from, 0.5f, ct));
    leaving.SetActive(false);
}

// From here

Task<> WorldScreenPresenter::Play() {
    // The journey goes on in the last open world, which need not be the one on the screen.
    const auto* world = &_universe.LastOpenWorld();
    const Ref<meta::IDungeonModel> dungeon(world->LastOpenDungeon());
    // With nothing left to pass here, the endless dungeon is the way on, if it is unlocked.
    if (!dungeon || dungeon->Passed()) co_return co_await OpenEndlessDungeonScreen();
    co_await SwitchWorld(Ref(&dungeon->World()));
    co_await ShowDungeonInfoScreen(dungeon);
}

Task<> WorldScreenPresenter::ShowDungeonInfoScreen(Ref<meta::IDungeonModel> dungeon) {
    // Remembered, as it may have been off before; putting back a plain true would switch it on for
    // somebody else.
    const bool wasInteractable = _gameplay.PlayerStatsInteractable();
    _gameplay.SetPlayerStatsInteractable(false);
    // The hint goes before the page comes, but `_firstLevelHint` keeps its value, which makes the
    // page one that cannot be closed.
    if (_firstLevelHint) SetHint(*View().PlayPanel, *View().TapArrow, false);
    const auto popup =
        meta::DungeonInfoScreen.AskAsync(Navigation(), Ct(), std::move(dungeon), _firstLevelHint.has_value());
    co_await popup.EndAsync();   // closed or failed: the lobby goes on
    _gameplay.SetPlayerStatsInteractable(wasInteractable);
    if (_firstLevelHint) _firstLevelHint->TrySetResult();
    // Awaited again for its outcome, after the lobby has been put in order and the lesson
    // released.
    co_await popup;
}

// The id is taken by value, so the coroutine has its own while it waits.
Task<> WorldScreenPresenter::ShowDungeonComics(std::string dungeonId) {
    co_await _gameplay.TryShowComicsByDungeonId(dungeonId, false);
}

Task<> WorldScreenPresenter::OpenEndlessDungeonScreen() {
    if (!_endlessDungeonService.IsUnlocked()) co_return;
    if (_endlessDungeonHint) SetHint(*View().EndlessDungeonPanel, *View().EndlessDungeonTapArrow, false);
    const auto opening = _gameplay.ShowEndlessDungeonScreen();
    co_await opening.EndAsync();
    // Completed whatever the outcome, or the lesson would go on waiting.
    if (_endlessDungeonHint) _endlessDungeonHint->TrySetResult();
    co_await opening;
}

// Offers

/// What the clock shows. An offer may end between two questions about it, so each is asked once.
auto WorldScreenPresenter::FirstOffer() const -> std::optional<RunningOffer> {
    // The order of the views decides, not the time left: the first that has a running offer gives
    // the clock its time.
    for (const auto& view : _offerViews) {
        auto& offer = OfferOf(*view);
        if (const auto model = offer.CurrentModel()) return RunningOffer{model->TimeLeft, offer.Suggested()};
    }
    return std::nullopt;
}

/// Each shows itself once; later they stand behind the clock.
void WorldScreenPresenter::UpdateOfferViews() {
    _openOffers.clear();
    for (const auto& view : _offerViews) {
        auto& offer = OfferOf(*view);
        if (offer.Suggested() || !offer.CurrentModel()) continue;
        _openOffers.insert(view.Get());
        // Marks it as seen, so the next call passes it over.
        offer.OnSuggested();
    }
    FillOffers();
    if (!_openOffers.empty())
        Forget(engine::RestFingersAsync(_gate, _frames, kRestOfOffers, VisibilityCt()), "the rest after an offer");
}

void WorldScreenPresenter::OpenOffers() {
    // All are put in, and FillOffers takes out those that have no running offer.
    for (const auto& view : _offerViews) _openOffers.insert(view.Get());
    FillOffers();
}

/// Offers end while the player looks at them, and the store tells its prices when it likes.
void WorldScreenPresenter::FillOffers() {
    // Ended offers leave the set first, so that the views and the panel below agree: when the last
    // one ends, the panel closes with it.
    std::erase_if(_openOffers, [this](const auto* view) { return !OfferOf(*view).CurrentModel(); });
    for (const auto& view : _offerViews) {
        if (_openOffers.contains(view.Get())) view->Show(_offers, _wareTexts);
        else view->Owner().SetActive(false);
    }
    View().OfferPanel->SetActive(!_openOffers.empty());
}

Task<> WorldScreenPresenter::BuyOffer(meta::OfferModel shown) {
    co_await _offerBuyer.BuyAtOnce(
        Navigation(), std::move(shown), [this] { _gameplay.SwitchToShop(meta::CurrencyType::Soft); }, Ct());
    // Starts the set afresh: the bought offer and its neighbours close, and one not yet suggested
    // may open.
    UpdateOfferViews();
}

Task<> WorldScreenPresenter::FollowOffers() {
    const auto ct = VisibilityCt();
    // The wait stands in the loop's step, so the first filling comes at once and the next ones
    // after each period. The token ends it.
    for (;; co_await _frames.DelayAsync(meta::kClockPeriod, ct)) {
        FillOffers();
        UpdateOfferTime();
    }
}

void WorldScreenPresenter::UpdateOfferTime() {
    const auto offer = FirstOffer();
    View().OfferButton->Owner().SetActive(offer.has_value());
    if (!offer) return;
    const TimeSpan left = offer->TimeLeft;
    View().OfferTime->SetText(_wareTexts.Time(left));
    View().OfferTime->Owner().SetActive(left > TimeSpan());   // some offers' time begins when he has seen them
    // With 9:59 left the clock blinks, with 10:00 it does not yet.
    const bool isUrgent = left < kUrgent && offer->WasSuggested;
    auto& call = *View().OfferCall;
    // Called at every period, so a blink that is running is left alone and not begun anew.
    if (isUrgent && !call.IsPlaying()) call.Play("Blink");
    else if (!isUrgent) call.Stop();
}

// Lessons

void WorldScreenPresenter::SetHint(platform::Canvas& panel, platform::SceneObject& arrow, bool shown) {
    View().TutorialBack->SetActive(shown);
    arrow.SetActive(shown);
    // The former panel is let go before another is raised, so one at most is on top.
    _hinted.Dispose();
    if (shown) _hinted = engine::UiRenderOnTopSession(panel);
}

Task<> WorldScreenPresenter::WaitForOpenFirstDungeon() {
    SetHint(*View().PlayPanel, *View().TapArrow, true);
    // The source has to exist before the tap: ShowDungeonInfoScreen looks for it and completes it
    // when the page has ended. After that it is emptied, and later pages can be closed again.
    co_await _firstLevelHint.emplace().WaitAsync(Ct());
    _firstLevelHint.reset();
}

Task<> WorldScreenPresenter::WaitForOpenEndlessDungeon() {
    SetHint(*View().EndlessDungeonPanel, *View().EndlessDungeonTapArrow, true);
    // Completed by OpenEndlessDungeonScreen, which returns before that while the dungeon is
    // locked, so it has to be unlocked for this lesson to end by a tap.
    co_await _endlessDungeonHint.emplace().WaitAsync(Ct());
    _endlessDungeonHint.reset();
}

}   // namespace screens
