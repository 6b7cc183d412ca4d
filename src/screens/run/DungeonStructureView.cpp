/*
 * Builds and animates the map of a run. A door keeps the status it shows beside the real one of
 * its room: SetModel makes them equal silently, ProgressAnimationAsync plays the difference. The
 * collection compares the two to decide which doors move and in what order, while ways and candles
 * are drawn from the rooms alone. Doors must have their rooms before Connect lays the ways, and
 * ShowWay colours only ways that are laid.
 */
#include "screens/run/DungeonStructureView.h"

#include <algorithm>

#include <fmt/format.h>

#include "base/tasks/Combine.h"
#include "engine/ui/ButtonAsyncUtils.h"
#include "engine/ui/Widgets.h"
#include "platform/audio/Audio.h"
#include "platform/templates/Templates.h"
#include "platform/tween/Tweens.h"
#include "platform/ui/Scenery.h"
#include "rules/EnumText.h"

namespace screens {
namespace {

constexpr int kLedgesWithCandles = 6;                      // of the scene: floor0 to floor5
constexpr int kRoomAboveAll = 201, kChestAboveAll = 200;   // orders of what a lesson points at

// Every bit of `all` must be set, not just one of them: for 6, a status of 7 will do and a status
// of 4 will not.
bool Has(LevelModelStatus status, LevelModelStatus all) { return (int(status) & int(all)) == int(all); }

}   // namespace

// A door

DungeonLevelControllerConfig::Look DungeonLevelControllerConfig::GetSprites(meta::DungeonLevelType type,
                                                                            LevelModelStatus status) const {
    // Passed wins over next: a room with both flags is not drawn as achieved. A room on the next
    // floor counts as open even without the Open flag.
    const bool isPassed = Has(status, LevelModelStatus::Passed), isNext = Has(status, LevelModelStatus::OnNextFloor);
    return GetSprites(type, isPassed, isNext || Has(status, LevelModelStatus::Open), isNext && !isPassed);
}

// Begins with the look of a door the hero stands before and takes back what does not apply. For a
// room that is open, but neither passed nor achieved, this gives its LockIcon on LockBackground; a
// passed one keeps its OpenIcon on PassedBackground. A type without an entry in the config throws.
DungeonLevelControllerConfig::Look DungeonLevelControllerConfig::GetSprites(meta::DungeonLevelType type, bool passed,
                                                                            bool open, bool achieved) const {
    const auto config = std::ranges::find(DungeonLevelIconConfigs, type, &DungeonLevelIconConfig::LevelType);
    if (config == DungeonLevelIconConfigs.end())
        throw std::out_of_range(
            fmt::format("DungeonLevelControllerConfig.json has no icons for {} rooms", battle::EnumText(type)));
    Look look{config->OpenIcon, config->EnableBack};
    if (!achieved) look.Background = passed ? PassedBackground : LockBackground;
    if (!passed && !open) look.Icon = NotAchievedIcon;
    if (!passed && open && !achieved) look.Icon = config->LockIcon;
    return look;
}

// Asks as if the hero stood before such a room, which gives its OpenIcon, and leaves the
// background unused.
void RoomSign::OnEnable() {
    Owner().Get<platform::Image>()->SetSprite(_config.GetSprites(_room, false, true, true).Icon);
}

void DungeonLevelController::SetModel(Ref<meta::IDungeonLevelModel> room) {
    // First, because Model() gives the new room only after this.
    CollectionItemController::SetModel(std::move(room));
    _status = Model()->Status();
    UpdateSprites();
    // A fade that was cancelled leaves the old look lying over the door; this takes it away.
    _dummy->Owner().SetActive(false);
    _passedBadge->SetActive(Model()->Passed());
    _idleEffect->SetActive(Model()->Available());
}

// Keeps _look, which the next ProgressAnimationAsync needs as the old look to fade out.
void DungeonLevelController::UpdateSprites() {
    _look = _config.GetSprites(Model()->LevelType(), _status);
    _icon->SetSprite(_look.Icon);
    _background->SetStyle(_look.Background);
    _button->SetInteractable(Model()->Available());
}

// Lays the old look over the door, changes the door beneath it, then fades the old look away.
Task<> DungeonLevelController::ProgressAnimationAsync(CancellationToken ct) {
    if (_status == Model()->Status()) co_return;
    _status = Model()->Status();
    // Before UpdateSprites, which overwrites _look.
    _iconDummy->SetSprite(_look.Icon);
    _backgroundDummy->SetStyle(_look.Background);
    _dummy->SetAlpha(1);   // it is seen a frame before its fade begins
    _dummy->Owner().SetActive(true);
    UpdateSprites();
    _passedBadge->SetActive(Model()->Passed());
    const auto fade = _tweens.Change(1.f, 0.f, _transitionAnimationTime,
                                     [dummy = _dummy](float alpha) {
                                         // The door may be destroyed with its map while this runs.
                                         if (dummy) dummy->SetAlpha(alpha);
                                     },
                                     ct, {.Way = platform::EaseLinear});

    if (Model()->Passed()) {
        _audio.Play(_locationCompleteEvent, ct);
        _backSparks->Play();
        _frontSparks->Play();
        co_await fade;
        co_await _shiny->PlayAsync("Gleam", ct);
    } else {
        co_await fade;
        // A room that is neither passed nor on the next floor, such as one left behind, has only
        // the fade.
        if (Has(_status, LevelModelStatus::OnNextFloor)) {
            _audio.Play(_locationUnlockEvent, ct);
            co_await _moves->PlayAsync("Beat", ct);
            _idleEffect->SetActive(Model()->Available());   // it begins with a flare
            co_await _shiny->PlayAsync("Gleam", ct);
        }
    }
    _dummy->Owner().SetActive(false);
    // For a room passed or left behind this is where the effect goes out, as only the unlocking
    // branch has touched it so far.
    _idleEffect->SetActive(Model()->Available());
}

void DungeonLevelController::ShowAttentionHint() {
    _hint->SetActive(true);
    _layer->SetOrder(kRoomAboveAll);
    _touches->SetTakesPointer(false);   // or nobody could tap away what is said about it
}
// Undoes both the order and the block on touches; otherwise the door could not be tapped after the
// lesson.
void DungeonLevelController::HideAttentionHint() {
    _hint->SetActive(false);
    _layer->DropOrder();
    _touches->SetTakesPointer(true);
}
void DungeonLevelController::ShowTapHint() {
    _arrow->SetActive(true);
    _tapText->SetActive(_enableTapText);
}
void DungeonLevelController::HideTapHint() {
    _arrow->SetActive(false);
    _tapText->SetActive(false);
}

void DungeonLevelCollection::Bind(const meta::IDungeonInProgressModel& run, const CancellationToken& ct) {
    // The rooms come first, because the loop hands each door's Model() to its click listener.
    StaticCollectionController::Bind(run.Levels());
    for (const DungeonLevelController* door : Controllers())
        engine::OnClickAsyncEnumerable(door->DoorButton(), LevelClick, door->Model(), ct);
}

// The three steps follow each other, while the doors within a step play together. A door whose
// status has not changed returns at once.
Task<> DungeonLevelCollection::ProgressAnimationAsync(std::function<void()> onPassed, CancellationToken ct) {
    const auto& doors = Controllers();
    const auto play = [&](const auto& which) {
        std::vector<Task<>> all;
        for (DungeonLevelController* door : doors)
            if (which(*door)) all.push_back(door->ProgressAnimationAsync(ct));
        return WhenAll(std::move(all));
    };
    // The room is passed, but its door does not show it yet. Found before anything plays, because
    // playing brings the shown status up to date and would hide the difference.
    const auto passed = std::ranges::find_if(doors, [](const DungeonLevelController* door) {
        return door->Model()->Passed() && !Has(door->Status(), LevelModelStatus::Passed);
    });
    if (passed == doors.end()) throw std::logic_error("No room has been passed since the map was drawn");

    co_await play([](const DungeonLevelController& door) {
        return !door.Model()->Passed() && Has(door.Status(), LevelModelStatus::OnNextFloor);
    });
    co_await (*passed)->ProgressAnimationAsync(ct);
    onPassed();
    co_await play([](const DungeonLevelController& door) {
        return door.Model()->Available() && !Has(door.Status(), LevelModelStatus::Available);
    });
}

// The hero

glm::vec3 HeroIconView::PlaceOf(const platform::SceneObject& target) const {
    // By way of world coordinates, as the portrait and its target may have different parents.
    return Owner().Parent()->Place().PointToLocal(target.Place().Position());
}

void HeroIconView::SetPosition(platform::SceneObject& target) {
    _target = target;
    Arrange();
}

// Tells whether he was moved. Less than 0.05 counts as nothing, so rounding alone reports no
// change.
bool HeroIconView::Arrange() {
    if (!_target) return false;
    const glm::vec3 place = PlaceOf(*_target);
    if (glm::distance(place, Owner().Place().LocalPosition()) < 0.05f) return false;
    Owner().Place().SetLocalPosition(place);
    return true;
}

Task<> HeroIconView::MoveAsync(Ref<platform::SceneObject> target, CancellationToken ct, bool setAsChild) {
    // Without a target Arrange leaves him alone, so a layout in the middle of the walk does not
    // put him at its end.
    _target = {};
    const glm::vec3 from = Owner().Place().LocalPosition();
    co_await _tweens.Run(
        _moveDuration,
        [self = platform::Handle<HeroIconView>(this), target, from](float share) {
            if (!self || target->IsDestroyed()) return false;
            // The end is worked out anew at each step, so he still arrives if the map changes its
            // size on the way.
            self->Owner().Place().SetLocalPosition(glm::mix(from, self->PlaceOf(*target), share));
            return true;
        },
        ct);
    if (setAsChild) Owner().SetParent(target.Get(), true);
    // After the change of parent, since the place is reckoned in the space of the parent he has
    // now.
    SetPosition(*target);
}

// The chest

void ChestView::EnableTutorialCanvas() { _layer->SetOrder(kChestAboveAll); }
void ChestView::DisableTutorialCanvas() { _layer->DropOrder(); }

Task<> ChestView::PlayOpenAnimation(CancellationToken ct) {
    _audio.Play(_openChestSoundEvent, ct);
    co_await _tweens.ShakeRotation(Owner(), 1, {.Strength = {0, 0, 15}, .SwingsPerSecond = 15}, ct);
    // Not awaited: it runs beside the gleam, once the shake is over.
    _glow->Play("Flare");
    co_await _shiny->PlayAsync("Gleam", ct);
    _backSparks->Play();
    _frontSparks->Play();
    _image->Owner().SetActive(true);
    // Runs beside the wait below. By default the pictures change in 0.5 and the wait takes 0.7;
    // with a shorter _openTime this method would end before the change does.
    Forget(engine::ChangeImageAsync(_tweens, *_image, *_imageDummy, _transitionAnimationTime, ct), "a chest's lid");
    co_await _frames.DelayAsync(_openTime, ct);
}

// All of it

DungeonLevelController* DungeonStructureView::GetLevelControllerById(int id) const {
    // Reads the room of each door, so the doors must be bound by then.
    const auto found = std::ranges::find_if(_levels, [id](const auto& door) { return door->Model()->Id() == id; });
    return found == _levels.end() ? nullptr : found->Get();
}

void DungeonStructureView::AddWay(const DungeonLevelController& from, platform::SceneObject& to,
                                  Ref<meta::IDungeonLevelModel> room) {
    auto& way = *_templates.Instantiate(_wayTemplate, _ways.Get()).Get<platform::Way>();
    way.Connect(from.Owner(), to);
    _steps.push_back({way, from.Model(), std::move(room)});
}

// Once for each map, as a second call would lay all ways again. A next room that has no door here
// gets no way.
void DungeonStructureView::Connect(const meta::IDungeonInProgressModel& run) {
    for (const auto& door : _levels)
        for (const int next : door->Model()->NextLevels())
            if (const auto* to = GetLevelControllerById(next)) AddWay(*door, to->Owner(), to->Model());
    // The last door of the list leads to the chest, so the list must not be empty.
    AddWay(*_levels.back(), _chestView->Owner(), nullptr);
    ShowWay(run);
}

void DungeonStructureView::ShowWay(const meta::IDungeonInProgressModel& run) {
    for (const Step& step : _steps) {
        // Say room 1 leads to 2 and 3, and he passed 1, then 2. The way from 1 to 2 is walked,
        // those from 2 to available rooms are open, and that from 1 to 3 is shut, because 1 is no
        // longer the last passed. The way to the chest counts as walked once its room is passed.
        const bool isWalked = step.From->Passed() && (!step.To || step.To->Passed());
        const bool isOpen = step.From.Get() == run.LastPassed() && step.To && step.To->Available();
        step.View->SetColour(isWalked ? _walkedColour : isOpen ? _openColour : _shutColour);
    }
    // Candles burn where he has been, and at the door by which he came in.
    const auto* last = run.LastPassed();
    // With _firstLedge 1 and the last passed room on floor 2, ledges 0 to 3 burn; with none
    // passed, 0 and 1.
    const int reached = _firstLedge + (last ? last->FloorId() : 0);
    if (auto* wall = Owner().GetInParents<platform::Scenery>())
        for (int ledge = 0; ledge < kLedgesWithCandles; ++ledge)
            wall->SetSize(fmt::format("floor{}", ledge), ledge <= reached ? 1.f : 0.f);
}

bool DungeonStructureView::Arrange() {
    const platform::SceneObject* wall = Owner().Parent();
    if (!wall || !wall->Rect() || !wall->Parent() || !wall->Parent()->Rect()) return false;
    // Never lower than what the wall hangs in: within 1900 units a map of 1500 gets 1900, one of
    // 2600 keeps 2600.
    const float height = std::max(_height, wall->Parent()->Rect()->Size().y);
    if (std::abs(wall->Rect()->Size().y - height) < 0.05f) return false;
    wall->Rect()->SetHeight(height);
    return true;
}

}   // namespace screens
