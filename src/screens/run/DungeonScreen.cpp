/*
 * Draws the map page of a run and plays what it is told to: the page sliding in, doors changing,
 * the hero walking, the chest opening, the map scrolling. Show comes first, as it keeps the run,
 * spawns the structure and starts listeners that end with the visibility token. The animations
 * then work on the same _map and _collection, and hold a HeldFingers while they last. Taps go the
 * other way, from a door through LevelClick to the gameplay, which decides what follows.
 */
#include "screens/run/DungeonScreen.h"

#include <algorithm>

#include <fmt/format.h>

#include "base/tasks/Combine.h"
#include "engine/runtime/AsyncUpdate.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "looks/Questions.h"
#include "meta/heroes/Heroes.h"
#include "meta/lobby/Screens.h"
#include "platform/audio/Audio.h"
#include "platform/templates/Templates.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Scenery.h"
#include "screens/heroes/HeroPortrait.h"

namespace screens {

// In unscaled time: a slowed or stopped game does not stretch the one wait that uses it.
constexpr float kUntilSeenSeconds = 0.25f;
constexpr float kSecondsBetweenCards = 0.1f;

// The page around the map

void DungeonScreen::HealthChange(const battle::HealthPointsPack& pack) {
    // The text has the current points alone; the maximum is seen only as the slider's end. 30 of
    // 80 gives "30" and a slider at 30 on a range from 0 to 80.
    Hp->SetText(fmt::format("{}", pack.CurrentPoints));
    HpSlider->SetRange(0, static_cast<float>(pack.MaximumPoints));
    HpSlider->SetValue(static_cast<float>(pack.CurrentPoints));
}

// Writes totals, not differences, so it may be repeated. FlyCardAsync writes to the same Card
// counter, and the later of the two wins.
void DungeonScreen::RewardChange(const battle::DungeonRewards& rewards) {
    Soft->SetValues({std::to_string(rewards.Soft())});
    Hard->SetValues({std::to_string(rewards.Hard())});
    Card->SetValues({std::to_string(rewards.Cards())});
}

// The flags work apart from each other: the first swaps legend, loot and health for the tutorial
// panel, the second takes away only the exit.
void DungeonScreen::SetTutorialLock(bool battleTutorialAhead, bool dungeonTutorialAhead) {
    for (auto* part : {&LegendButton->Owner(), ShortLootInfo.Get(), HealthInfo.Get()})
        part->SetActive(!battleTutorialAhead);
    TutorialInfo->SetActive(battleTutorialAhead);
    ExitButton->Owner().SetActive(!dungeonTutorialAhead);
}

// Coming and going

void DungeonScreenPresenter::Show(Ref<meta::IDungeonInProgressModel> run) {
    auto& view = View();
    const CancellationToken ct = VisibilityCt();
    // Set before the calls below, which read it.
    _dungeon = std::move(run);
    _audio.Play(view.LobbySoundEvent, ct);
    view.DungeonBackground->SetScene(view.WallOf(_dungeon->DungeonInfo().Def().Id));
    // After SetScene, because SpawnMap ends up in ShowWay, which sizes the candles of the scene
    // that hangs there.
    SpawnMap();
    Forget(ForEachValue(
               _dungeon->Health(), [&view](const auto& health) { view.HealthChange(health); }, ct),
           "the health on the map");
    Forget(ForEachValue(
               _dungeon->Rewards(), [&view](const auto& rewards) { view.RewardChange(rewards); }, ct),
           "the loot on the map");
    view.SetTutorialLock(_gameplay.BattleTutorialAhead(), _gameplay.DungeonTutorialAhead());
    engine::OnClickForeach(
        *view.ExitButton, [this] { return Exit(); }, ct);
    engine::OnClickForeach(
        *view.LegendButton,
        [this, ct] { return meta::InfoScreen.AskAsync(Navigation(), ct, meta::ScreenType::LegendScreen); }, ct);
}

void DungeonScreenPresenter::SpawnMap() {
    auto& map = _templates.Instantiate("run/" + _dungeon->Structure().Id, &View().DungeonBackground->Owner());
    _map = map.Get<DungeonStructureView>();
    // The map sets the height of its wall first; the scroll view is arranged after it, so that it
    // measures the final size.
    _map->Arrange();
    View().ScrollRect->Arrange();

    std::vector<DungeonLevelController*> doors;
    for (const auto& door : _map->Levels()) doors.push_back(door.Get());
    _collection = New<DungeonLevelCollection>(std::move(doors));
    // Gives the doors their rooms. Connect, UpdateCurrentLevel and DoorOf read those through
    // Model(), so they have to come later.
    _collection->Bind(*_dungeon, VisibilityCt());
    Forget(ForEachChange(
               _collection->LevelClick, [this](const auto& room) { _gameplay.StartLevel(room); }, VisibilityCt()),
           "touches on doors");
    _map->Connect(*_dungeon);
    _map->HeroIcon().SetIcon(HeroPortrait(_looks, _heroService.CurrentHero().CurrentSkin()));
    // Until a room has been passed he stands at the first one of the list, which must not be
    // empty.
    UpdateCurrentLevel(_dungeon->LastPassed() ? *_dungeon->LastPassed() : *_dungeon->Levels().front());
    Forget(ScrollAsync(false, VisibilityCt()), "a map at its floor");
}

// The collection goes first, since it holds plain pointers to doors that belong to the map.
void DungeonScreenPresenter::Hide() {
    _collection = nullptr;
    if (!_map) return;
    for (const auto& door : _map->Levels()) door->HideTapHint();
    _map->Owner().Destroy();   // with all other hints, and cards that still fly
}

// Only a yes leaves the run; after a no the map stays as it was.
Task<> DungeonScreenPresenter::Exit() {
    if (co_await battle::ConfirmationScreen.AskAsync(Navigation(), VisibilityCt(), "KEY_CONFIRMATION_LEAVE_DUNGEON"))
        _gameplay.Exit();
}

// What the run lets it play

/// No door can be touched while something moves, however that ends.
class DungeonScreenPresenter::HeldFingers {
public:
    explicit HeldFingers(DungeonScreenPresenter& screen) : _screen(&screen) { Change(1); }
    ~HeldFingers() { Change(-1); }
    // A copy would lower the count once more than it was raised.
    HeldFingers(const HeldFingers&) = delete;

private:
    void Change(int by) {
        // A count and not a flag, because holds overlap: with two under way it is 2, the end of
        // one leaves 1 and the doors stay shut, and only the end of the other gives 0.
        _screen->_animations += by;
        // The destructor may run when the view has already gone. The count must go down even then.
        if (_screen->HasView()) _screen->View().Fingers->SetInteractable(_screen->_animations == 0);
    }
    Ref<DungeonScreenPresenter> _screen;
};

Task<> DungeonScreenPresenter::PlayStartAnimationAsync() {
    const HeldFingers held(*this);
    const CancellationToken ct = VisibilityCt();
    // The doors stay held until the longer of the two is over, sound or slide.
    co_await WhenAll(_audio.PlayAsync(View().OpenMapEvent, ct), SlideInAsync(ct));
}

Task<> DungeonScreenPresenter::SlideInAsync(CancellationToken ct) {
    const platform::Handle<platform::SceneObject> page = View().Owner();
    const auto shift = [page](glm::vec2 by) {
        if (!page) return;
        page->Rect()->Shift = by;
        page->Place().Changed();
    };
    const glm::vec2 from = View().AnchoredPanelPosition;
    // Moved before the tween begins, so that the page is not seen in its place first.
    shift(from);
    try {
        co_await _tweens.Change(from, glm::vec2(0), View().AnimationDuration, shift, ct);
    } catch (const OperationCancelled&) {   // it has left meanwhile, and its page comes back to another one
        shift(glm::vec2(0));
        throw;
    }
}

Task<> DungeonScreenPresenter::PlayProgressAnimationAsync() {
    const HeldFingers held(*this);
    const CancellationToken ct = VisibilityCt();
    // The ways are not lit at once: the collection calls ShowWay when the passed door has finished
    // and before the next ones open.
    co_await WhenAll(_collection->ProgressAnimationAsync([this] { _map->ShowWay(*_dungeon); }, ct),
                     ScrollAsync(true, ct));
}

Task<> DungeonScreenPresenter::PlayStartLevelAnimationAsync(Ref<meta::IDungeonLevelModel> room) {
    const HeldFingers held(*this);
    _audio.Play(View().DoorEvent);   // here, as he also goes where nobody has touched a door
    co_await _map->HeroIcon().MoveAsync(Ref(&DoorOf(*room).HeroIconPivot()), VisibilityCt(), false);
}

Task<> DungeonScreenPresenter::PlayOpenChestAsync(int rewardsCardCount) {
    const HeldFingers held(*this);
    co_await OpenChestAsync(rewardsCardCount, VisibilityCt());
}

Task<> DungeonScreenPresenter::OpenChestAsync(int cards, CancellationToken ct) {
    // Read once before the first wait, so that loot arriving meanwhile does not move the base.
    // With 4 found and 3 cards the flights show 5, 6 and 7.
    const int found = _dungeon->Rewards().Value().Cards();
    ChestView& chest = _map->Chest();
    co_await _map->HeroIcon().MoveAsync(Ref(&chest.HeroIconPivot()), ct, true);
    co_await chest.PlayOpenAnimation(ct);
    std::vector<Task<>> flights;
    for (int i = 1; i <= cards; ++i) {
        // Kept, not awaited: the next card waits a tenth of a second, not for this one to land.
        flights.push_back(FlyCardAsync(found + i, ct));
        co_await _frames.DelayAsync(kSecondsBetweenCards, ct);
    }
    co_await WhenAll(std::move(flights));
}

/// From the chest to the counter, which then shows so many.
Task<> DungeonScreenPresenter::FlyCardAsync(int total, CancellationToken ct) {
    auto& view = View();
    // It hangs on the map, so Hide removes it with the map when a flight is cut short before
    // Destroy below.
    const Ref<platform::SceneObject> card(&_templates.Instantiate(view.CardTemplate, &_map->Owner()));
    const platform::Handle<platform::CanvasGroup> look = card->Get<platform::CanvasGroup>();
    const glm::vec3 from =
        _map->Chest().Owner().Place().PointToWorld({_map->Chest().Owner().Rect()->Area().Middle(), 0});
    const glm::vec3 to = view.RewardTarget->Place().Position();
    card->Place().SetPosition(from);
    co_await _tweens.Run(
        view.RewardMoveDuration,
        [card, look, from, to](float share) {
            if (!look) return false;
            card->Place().SetPosition(glm::mix(from, to, share));
            // The cube keeps it nearly solid until late: alpha is 0.875 halfway and 0.271 at nine
            // tenths.
            look->SetAlpha(1 - share * share * share);
            return true;
        },
        ct);
    card->Destroy();
    View().Card->SetValues({std::to_string(total)});
}

Task<> DungeonScreenPresenter::ScrollToCurrentFloor(bool animated) {
    const HeldFingers held(*this);
    const CancellationToken ct = VisibilityCt();
    if (animated) {
        // 1 is the top, where ScrollAsync puts the last floor.
        View().ScrollRect->SetValue(1);   // down from the chest
        // What opens over the map next keeps a picture of it behind itself, and must not meet it before it is drawn.
        co_await _frames.DelayAsync(kUntilSeenSeconds, ct, TimeKind::Unscaled);
    }
    co_await ScrollAsync(animated, ct);
}

Task<> DungeonScreenPresenter::ScrollAsync(bool animated, CancellationToken ct) {
    auto& view = View();
    if (!view.Scrollbar->IsActiveAndEnabled()) co_return;   // all of it is seen
    const auto& rooms = _dungeon->Levels();
    // The list must not be empty, and its last room is taken to be on the highest floor.
    const int last = rooms.back()->FloorId();
    const auto next =
        std::ranges::find_if(rooms, [](const auto& room) { return room->Is(LevelModelStatus::OnNextFloor); });
    // The floor below stays in sight. Behind the boss there is only the chest, at the top.
    const int floor = next == rooms.end() ? last : std::clamp((*next)->FloorId() - 1, 0, last);
    // With 5 as the last floor and the next room on 3, floor is 2 and the target 0.4. A next room
    // on 0 would give -1, which is clamped to 0. Without a next room the target is 1. A map of a
    // single floor has last = 0, which cannot divide, and goes to 1 as well.
    const float from = view.ScrollRect->Value(), to = last > 0 ? float(floor) / float(last) : 1;
    if (!animated) co_return view.ScrollRect->SetValue(to);
    co_await engine::AsyncUpdate::ProgressUpdateAsync(
        _frames, [&view, from, to](float share) { view.ScrollRect->SetValue(glm::mix(from, to, share)); },
        view.ScrollDuration, ct);
}

void DungeonScreenPresenter::UpdateCurrentLevel(const meta::IDungeonLevelModel& room) {
    _map->HeroIcon().SetPosition(DoorOf(room).HeroIconPivot());
}

// For rooms that must be on the map: an unknown id throws, where GetLevelControllerById gives
// null.
DungeonLevelController& DungeonScreenPresenter::DoorOf(const meta::IDungeonLevelModel& room) const {
    if (auto* door = _map->GetLevelControllerById(room.Id())) return *door;
    throw std::out_of_range(fmt::format("The map has no room {}", room.Id()));
}

// Lessons

DungeonLevelController& DungeonScreenPresenter::BossDoor() const {
    for (DungeonLevelController* door : _collection->Controllers())
        if (door->Model()->LevelType() == meta::DungeonLevelType::Boss) return *door;
    throw std::logic_error("Boss Level Controller not found");
}

void DungeonScreenPresenter::ShowBossLevelHint() {
    BossDoor().ShowAttentionHint();
    _map->Chest().EnableTutorialCanvas();
}
void DungeonScreenPresenter::HideBossLevelHint() {
    BossDoor().HideAttentionHint();
    _map->Chest().DisableTutorialCanvas();
}
// Each available room gets its hint, so several may show at once. They stay until Hide.
void DungeonScreenPresenter::ShowNextLevelHint() {
    for (DungeonLevelController* door : _collection->Controllers())
        if (door->Model()->Available()) door->ShowTapHint();
}

}   // namespace screens
