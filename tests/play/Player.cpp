/*
 * Plays the real program in an offscreen window through what a person has: eyes that turn names,
 * tiles and cards into pixels, and fingers that turn pixels into touches. Waits, taps and drags
 * pass time through Frame, which moves the clock, runs the program once and then calls AfterFrame.
 * Touches are recorded with the number of the frame they precede, so Replay can deliver them
 * again. Open and Close build and tear down window and program, while storage, clock and seed stay
 * with the player, so a restarted program finds what the last one saved.
 */
#include "Player.h"

#include <SDL.h>
#include <fmt/format.h>

#include <filesystem>

#include "app/SingleBattle.h"
#include "base/log/EngineLog.h"
#include "platform/input/PointerInput.h"
#include "platform/preferences/Preferences.h"
#include "platform/render/Bitmap.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"
#include "rules/abilities/AbilitiesHandler.h"
#include "rules/abilities/CardHandService.h"
#include "rules/input/PlayerInput.h"
#include "rules/map/ITileMap.h"
#include "rules/turns/TurnController.h"
#include "rules/view/IBattleScene.h"
#include "stage/ui/hand/HandSlotCollectionView.h"

using namespace battle;

namespace {

// SDL hands over the folder's name as memory the caller must free, which is done once the path has
// been copied. The folders are created on the way, so callers can write to the result at once.
std::filesystem::path FileOf(const std::string& name) {
    char* folder = SDL_GetBasePath();
    const auto file = std::filesystem::path(folder) / "pictures" / "play" / name;
    SDL_free(folder);
    std::filesystem::create_directories(file.parent_path());
    return file;
}

/// A flow keeps its container to itself and its heirs.
struct Heir : engine::Precedent {
    // Written through Heir, the pointer to the protected member may be formed, yet its type
    // belongs to Precedent. So it can be applied to any flow, though none of them is an Heir.
    static base::Container& ContainerOf(engine::Precedent& flow) { return (flow.*&Heir::Container)(); }
};

/// He looks away by hiding the window. Newer systems take its focus then, and a finger would be lifted.
int KeepFocus(void*, SDL_Event* event) {
    // SDL drops an event when its filter returns 0, which happens here only for the loss of focus.
    return event->type != SDL_WINDOWEVENT || event->window.event != SDL_WINDOWEVENT_FOCUS_LOST;
}

}   // namespace

Player::Player(std::function<base::Task<>(engine::Host&)> play, std::uint32_t seed, glm::ivec2 phone)
    : _play(std::move(play)),
      _recording{.Seed = static_cast<std::int32_t>(seed), .Phone = {phone.x, phone.y}},
      _seed(seed),
      _phone(phone) {
    // Must be set before Open, as the program is to keep its files in this player's own folder.
    // The setting holds for the whole process, so a player made later redirects it.
    setenv("XDG_DATA_HOME", _storage.Path().c_str(), 1);
    // Listening begins before Open, so errors during the start are complaints too.
    _listening = base::EngineLog::Listen([this](const base::EngineLog::Line& line) {
        if (line.Level == base::LogLevel::Exception || line.Level == base::LogLevel::Error)
            Complaints.push_back(line.Message);
    });
    Open();
}

Player::~Player() {
    // Closing comes before the check because Close itself may add complaints about what is left
    // over.
    Close();
    EXPECT_EQ(Complaints, std::vector<std::string>());
    if (testing::Test::HasFailure() && _canBeReplayed) {
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        const auto file = FileOf(std::string(test->name()) + ".touches");
        _recording.Write(file);
        std::printf("To see it again: REPLAY=%s and --gtest_filter=Replay.*\n", file.c_str());
    }
}

void Player::Open() {
    _canBeReplayed = false;
    const auto paths = platform::ContentPaths::Find();
    // The program goes before the window it was given by reference. The old window goes before the
    // new one is made; assigning alone would have both alive for a moment.
    _program.reset();
    _window.reset();
    _window = std::make_unique<platform::GraphicsDevice>(platform::GraphicsDevice::Options{
        .Size = _phone, .Offscreen = true, .ShaderFolder = (paths.Content / "shaders").string()});
    SDL_SetEventFilter(KeepFocus, nullptr);
    // Each program gets a new Random from the same seed, so chance starts over after a restart,
    // while the shared clock runs on.
    _program = std::make_unique<app::Program>(
        *_window, app::Beginning{.Play = _play, .Clock = _clock, .Chance = base::New<base::Random>(_seed)});
    _layers.emplace(_program->Host());
}

void Player::Close() {
    _layers.reset();
    _program.reset();
    _window.reset();
    // With program and window gone, no routine and no graphics object should be left. Findings
    // become complaints, which the destructor turns into a failed test.
    for (const auto& routine : base::Routine::Alive()) Complaints.push_back("still runs: " + routine);
    if (platform::GlNamesAlive() != platform::GlNameCounts()) Complaints.push_back("graphics objects are left");
}

// Imitates a sudden end: the storage is copied aside, the program closed in the ordinary way, and
// the copy put back, which undoes whatever closing wrote. Open has to follow before the player can
// do anything else.
void Player::Kill() {
    _program->Host().Services->Get<platform::Preferences>().Flush();   // his frames pass faster than the disk writes
    const TemporaryFolder disk;
    constexpr auto kOver = std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing;
    std::filesystem::copy(_storage.Path(), disk.Path(), kOver);
    Close();
    // Emptied first, since copying back only overwrites; a file created while closing would
    // otherwise survive.
    for (const auto& entry : std::filesystem::directory_iterator(_storage.Path())) std::filesystem::remove_all(entry);
    std::filesystem::copy(disk.Path(), _storage.Path(), kOver);
}

// ---- Time

void Player::Wait(float seconds) {
    // The 0.001 absorbs rounding in the sum, so Wait(kFrameSeconds) runs exactly one frame and not
    // sometimes two. Wait(0) runs none.
    for (float time = 0; time < seconds - 0.001f; time += kFrameSeconds) Frame();
}

/// Drawing takes ten times as long as all the rest, so he only looks now and then.
constexpr int kFramesPerLook = 10;

// With ten frames to a look, the window is shown for frames 10, 20 and so on and hidden in
// between. The clock moves before the program runs, so the frame already sees its new time.
void Player::Frame() {
    SDL_Window* window = _program->Window().Window();
    _recording.Frames = _frame + 1;
    (++_frame % kFramesPerLook == 0 ? SDL_ShowWindow : SDL_HideWindow)(window);
    _clock->Advance({static_cast<std::int64_t>(kFrameSeconds * base::TimeSpan::kPerSecond)});
    _program->RunFrame(kFrameSeconds);
    if (AfterFrame) AfterFrame();
}

bool Player::WaitFor(const std::function<bool()>& sight, float seconds) {
    // The sight is checked before any frame runs, so what is already true costs no time. With zero
    // seconds he still gets one frame and a second look.
    for (float time = 0; !sight(); time += kFrameSeconds) {
        if (time > seconds) return false;
        Frame();
    }
    return true;
}

// ---- Eyes

bool Player::Sees(const std::string& name) const {
    // An object under an inactive parent is not seen, but one hidden behind another is; CanTouch
    // tells these apart.
    const platform::SceneObject* object = _program->Host().Ui().Root().Find(name);
    return object && object->IsActiveInHierarchy();
}

std::string Player::Reads(const std::string& name) const {
    // Something unseen and something without text both read as an empty string.
    const auto* text = Sees(name) ? _program->Host().Ui().Root().Find(name)->GetInChildren<platform::Text>() : nullptr;
    return text ? text->GetText() : "";
}

glm::vec2 Player::Where(const std::string& name) const {
    platform::UserInterface& ui = _program->Host().Ui();
    if (!Sees(name)) throw std::runtime_error("The player sees nothing called " + name);
    // Places are asked for between frames, so the layout is brought up to date first.
    ui.Arrange();
    const platform::SceneObject& object = *ui.Root().Find(name);
    return ui.ToPixel(object.Place().PointToWorld({object.Rect()->Area().Middle(), 0}));
}

// Finds a pixel that really picks this tile. It tries the middle, then 0.4 to either side, then
// the same three points shifted by 0.35 and by -0.35. A pixel that picks another tile will do if
// the same unit occupies it. If all nine fail, the middle is returned although something covers
// it.
glm::vec2 Player::Where(TilePosition tile) const {
    const auto& toScreen = Battle().Get<ITileToScreenPoint>();
    const ITile& wanted = Battle().Get<ITileMap>()[tile];
    const ITileMapObject* unit = wanted.Object();
    // Beside and over whoever stands before it.
    for (const float back : {0.f, 0.35f, -0.35f}) {
        for (const float aside : {0.f, 0.4f, -0.4f}) {
            const auto pixel = toScreen.FloatTileToScreen(tile.ToVector2() + GridPoint{aside, back});
            const ITile* seen = toScreen.ScreenPointToTile(pixel).Seen();
            if (seen == &wanted || (seen && unit && seen->Object() == unit)) return pixel;
        }
    }
    return toScreen.TileScreenPoint(wanted);
}

glm::vec2 Player::Where(const IHandSlot& card) const {
    platform::UserInterface& ui = _program->Host().Ui();
    ui.Arrange();
    for (const HandSlotView* view : ui.Root().Find("Hand")->Get<HandSlotCollectionView>()->SlotViews()) {
        // Cards are told apart by address, not by kind, so of two equal cards the right one is
        // found.
        if (!view->Owner().IsActive() || view->Model().Get() != &card) continue;
        return ui.ToPixel(view->Owner().Place().PointToWorld({view->Owner().Rect()->Area().Middle(), 0}));
    }
    throw std::runtime_error("The player does not see this card");
}

void Player::Keep(const std::string& name) const {
    // The window is hidden in most frames, so it is shown and drawn once for the picture. This
    // bypasses Frame: clock, frame count and AfterFrame are left alone.
    SDL_ShowWindow(_program->Window().Window());
    _program->RunFrame(0.001f);
    SavePng(ReadPixels(_program->Window().Screen()), FileOf(name + ".png").string());
}

// ---- The fight

BattleGameplay* Player::Fight() const {
    for (const auto& flow : _program->Host().Module().Precedents()) {
        if (auto* fight = dynamic_cast<BattleGameplay*>(flow.Get())) return fight;
    }
    return nullptr;
}

base::Container& Player::Battle() const {
    BattleGameplay* fight = Fight();
    if (!fight) throw std::runtime_error("There is no fight");
    return Heir::ContainerOf(*fight);
}

int Player::Round() const { return Battle().Get<TurnController>().HeroTurn().RoundNumber(); }

bool Player::CanAct() const {
    const BattleGameplay* fight = Fight();
    // Asked first because Battle throws when there is no fight.
    if (!fight || fight->IsEnding()) return false;
    auto& input = Battle().Get<PlayerInput>();
    return input.InputWork() && input.InputController();
}

bool Player::WaitForTurn(float seconds) {
    return WaitFor(
        [this] {
            for (const char* way : {"ResurrectionScreen/No", "BattleCardInfoPopupScreen/Close"}) {
                // Tapping runs frames inside the condition, which WaitFor does not count, so the
                // wait can last somewhat longer than the given seconds.
                if (CanTouch(way)) Tap(Where(way));
            }
            return CanAct() && !Sees("BattleCardInfoPopupScreen");
        },
        seconds);
}

void Player::Turn(glm::ivec2 phone) {
    _canBeReplayed = false;
    SDL_SetWindowSize(_program->Window().Window(), phone.x, phone.y);
    Wait(kFrameSeconds);
}

// ---- Fingers

void Player::Touch(std::uint32_t type, glm::vec2 pixel, int finger) const {
    // SDL gives fingers as fractions of the window: pixel (270, 585) on 540 by 1170 becomes (0.5,
    // 0.5). Recorded like this, Replay can multiply them by its own window's size.
    const glm::vec2 place = pixel / glm::vec2(_program->Window().Size());
    SDL_Event event{};
    event.tfinger = {.type = type, .touchId = 1, .fingerId = finger, .x = place.x, .y = place.y, .pressure = 1};
    _program->Host().Pointer().Take(event, _program->Window().Size());
    _recording.Touches.push_back({_frame, static_cast<std::int32_t>(type), finger, {place.x, place.y}});
}

void Player::Replay(const TouchRecording& recording, const std::string& pictures) {
    auto touch = recording.Touches.begin();
    const glm::vec2 screen(_program->Window().Size());
    while (_frame < recording.Frames) {
        // Touches must be in order of frames, and the player must not yet be past the first one:
        // an entry whose frame has gone by would never match and would hold up the rest.
        for (; touch != recording.Touches.end() && touch->Frame == _frame; ++touch)
            Touch(static_cast<std::uint32_t>(touch->Kind), glm::vec2(touch->Place.X, touch->Place.Y) * screen,
                  touch->Finger);
        Frame();
        if (pictures.empty() || _frame % kFramesPerLook != 0) continue;
        SavePng(ReadPixels(_program->Window().Screen()),
                FileOf(fmt::format("{}-{:04.1f}s.png", pictures, _frame * kFrameSeconds)).string());
    }
}

void Player::Down(glm::vec2 pixel, int finger) const { Touch(SDL_FINGERDOWN, pixel, finger); }
void Player::Move(glm::vec2 pixel, int finger) const { Touch(SDL_FINGERMOTION, pixel, finger); }
void Player::Up(glm::vec2 pixel, int finger) const { Touch(SDL_FINGERUP, pixel, finger); }

void Player::Tap(glm::vec2 pixel) {
    Down(pixel);
    // A frame between Down and Up lets the program notice the press; the one after Up lets it
    // respond.
    Wait(kFrameSeconds);
    Up(pixel);
    Wait(kFrameSeconds);
}

bool Player::CanTouch(const std::string& name) const {
    if (!Sees(name)) return false;
    const glm::vec2 place = Where(name), screen(_program->Window().Size());
    if (glm::any(glm::lessThan(place, glm::vec2(0))) || glm::any(glm::greaterThan(place, screen))) return false;
    const auto hit = _program->Host().Ui().HitTest(place);
    const auto* wanted = _program->Host().Ui().Root().Find(name);
    // The finger usually meets a child, such as a button's label, so its parents are climbed until
    // the wanted object turns up. If it never does, something else lies on top.
    const platform::SceneObject* met = hit.Object;
    while (met && met != wanted) met = met->Parent();
    if (!met || (wanted->Get<platform::Button>() && !wanted->Get<platform::Button>()->IsInteractable())) return false;
    // From the wanted object upwards, a single group that keeps the pointer out is enough to
    // refuse the touch.
    for (; met; met = met->Parent()) {
        const auto* group = met->Get<platform::CanvasGroup>();
        if (group && !group->LetsPointerIn()) return false;
    }
    return true;
}

void Player::Tap(const std::string& name, float patience) {
    if (!WaitFor([&] { return CanTouch(name); }, patience)) {
        Keep("in vain");
        throw std::runtime_error("The player waits in vain for " + name);
    }
    // The place is looked up only now, as the object may have moved during the wait.
    Tap(Where(name));
}

void Player::Drag(glm::vec2 from, glm::vec2 to, const std::function<void()>& beforeUp) {
    Down(from);
    // Four even moves, one frame apart: from x = 100 to 500 the finger passes 200, 300, 400 and
    // 500. It then rests for a frame, so beforeUp sees the drag at its goal.
    for (int step = 1; step <= 4; ++step) {
        Wait(kFrameSeconds);
        Move(glm::mix(from, to, static_cast<float>(step) / 4));
    }
    Wait(kFrameSeconds);
    if (beforeUp) beforeUp();
    Up(to);
    Wait(kFrameSeconds);
}

// ---- Play

bool Player::Act(const Habits& habits) {
    auto& map = Battle().Get<ITileMap>();
    const auto planner = New<AutoBattlePlanner>(Hero(), map, Battle().Get<AbilitiesHandler>(), _program->Host().Frames);
    const auto choice = planner->ChooseAsync({});
    while (!choice.IsDone()) Wait(kFrameSeconds);
    const AutoBattleAction action = choice.GetResult();
    const Path path = action.Slot ? action.Path : planner->ChooseWalk();
    const TilePosition start = Hero().Transform().ToTile();
    const int points = Points();
    if (path.Exist()) {
        // He goes only as far as his points reach: with a path of five tiles and three points the
        // goal is Points[2].
        const auto steps = std::min(path.Points.size(), static_cast<std::size_t>(points));
        if (steps == 0) return false;
        const TilePosition goal = path.Points[steps - 1].ToTile();
        if (habits.DragsHero) Drag(Where(start), Where(goal));
        else Tap(Where(goal));
        WaitForTurn();
        return Hero().Transform().ToTile() != start;
    }
    if (!action.Slot) return false;
    const glm::vec2 card = Where(*action.Slot), target = Where(action.UseAreaTilesPosition);
    if (habits.DragsCards) {
        Drag(card, target);
    } else {
        Tap(card);
        Tap(target);
    }
    // Spent points are the sign that the card was played.
    return WaitForTurn() && Points() != points;
}

void Player::PlayTurn(const Habits& habits) {
    const base::Ref<BattleGameplay> fight(Fight());
    // Compared with the fight from the beginning, so he stops when it is over, even if another has
    // begun.
    const auto here = [&] { return Fight() == fight.Get() && CanAct(); };
    while (here() && Act(habits)) {}
    if (here()) EndTurn();
}

void Player::EndTurn() {
    const base::Ref<BattleGameplay> fight(Fight());
    // Remembered before the tap, because a changed number is how the next turn is recognised.
    const int round = Round();
    WaitFor([&] { return CanTouch("EndTurn"); }, 0.5f);   // a card may be on its way back over it
    Tap(Where("EndTurn"));
    WaitFor(
        [&] {
            if (CanTouch("ResurrectionScreen/No")) Tap(Where("ResurrectionScreen/No"));
            // The fight is compared first: once it has ended, Round might have none to ask and
            // would throw.
            return Fight() != fight.Get() || (CanAct() && Round() != round);
        },
        60);
}
