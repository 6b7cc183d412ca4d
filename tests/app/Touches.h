/*
 * Lets a test play a battle through its input alone, with a plain stage in place of the scene and
 * the screen. Touches builds the room and the deck, registers the stage and a tutorial that takes
 * notes, starts the fight and returns once the hero's turn is open. The test then touches tiles or
 * cards, lets time pass with Wait, and reads the outcome from the hero, the notes and the public
 * fields of the stage. Delays on the stage run on the same frame loop that Wait drives, so nothing
 * moves between two waits.
 */
#pragma once
// A battle that is played by touches. Pixels are tiles: x along X, y along Z.
#include "Fights.h"
#include "rules/flow/TutorialController.h"
#include "rules/still/StillScene.h"
#include "rules/still/StillScreen.h"

namespace battle {

/// Writes down what it hears.
class Listener final : public TutorialController {
public:
    std::vector<std::string> Heard;

    // Both questions are noted and answered with yes at once, so this tutorial never holds the
    // player back.
    Task<bool> CanMoveAsync(TilePosition) override {
        Heard.push_back("CanMove");
        return Task<bool>::FromResult(true);
    }
    Task<> MoveClickAsync() override { return Hear("MoveClick"); }
    Task<> ClickMoveEndAsync() override { return Hear("ClickMoveEnd"); }
    Task<> MoveDragAsync() override { return Hear("MoveDrag"); }
    Task<> MoveDragEndAsync(bool moved) override { return Hear("MoveDragEnd", moved); }
    Task<> MoveEndAsync() override { return Hear("MoveEnd"); }
    Task<bool> CanUseCardAsync(TileMapArea) override {
        Heard.push_back("CanUseCard");
        return Task<bool>::FromResult(true);
    }
    Task<> CardClickAsync() override { return Hear("CardClick"); }
    Task<> CardClickEndAsync(bool used) override { return Hear("CardClickEnd", used); }
    Task<> CardDragAsync() override { return Hear("CardDrag"); }
    Task<> CardDragEndAsync(bool used) override { return Hear("CardDragEnd", used); }
    Task<> CardUseStartAsync() override { return Hear("CardUseStart"); }
    Task<> CardUseEndAsync(bool used) override { return Hear("CardUseEnd", used); }

private:
    Task<> Hear(std::string step) {
        Heard.push_back(std::move(step));
        return Task<>::Done();
    }
    // The outcome becomes part of the note: a drag that moved the hero is written as "MoveDragEnd
    // yes", one that did not as "MoveDragEnd no".
    Task<> Hear(const std::string& step, bool done) { return Hear(step + (done ? " yes" : " no")); }
};

/// Cards fly for a while, walks take time, and the question waits for its answer.
class TouchStage final : public virtual IBattleStage {
public:
    explicit TouchStage(Frames& frames) : Screen(New<SlowScreen>(frames)), Scene(New<FlatScene>()) {}

    struct SlowScreen final : public StillScreen {
        explicit SlowScreen(Frames& frames) : Clock(frames) {}
        Task<> DropCardAsync(Ref<IHandSlot>, CancellationToken ct) override { co_await Clock.DelayAsync(0.3f, ct); }
        // The card is counted when its flight begins. NewCardIsLost is read only after the delay,
        // so a test can still set it while the card is in the air.
        Task<> TakeNewCardAsync(Ref<IHandSlot>, CancellationToken ct) override {
            ++CardsTaken;
            co_await Clock.DelayAsync(0.3f, ct);
            if (NewCardIsLost) throw std::runtime_error("no flight");
        }
        Task<> DropHandAsync(CancellationToken ct) override { co_await Clock.DelayAsync(0.3f, ct); }
        Task<> ShowDescriptionAsync(Ref<ITileMapObject>, CancellationToken) override {
            ++Descriptions;
            return Task<>::Done();
        }
        Task<> TurnStartAsync() override {
            // The action is taken out before it is called, so it runs on one turn only, and it may
            // set another for the next.
            if (const auto tap = std::exchange(OnFirstTurn, {})) tap();
            return Task<>::Done();
        }
        void UpdatePossibleAp(int value) override { PossibleAp = value; }
        void UpdatePossibleHp(int value) override { PossibleHp = value; }
        void OnSelectedSlotChange(IHandSlot* slot) override { Selected = slot; }
        // Stays open until the test completes Answer or the token is cancelled.
        Task<bool> AbilityConfirmedAsync(glm::vec2, CancellationToken ct) override {
            // Counts the question for as long as the coroutine lives. The destructor lowers
            // Prompts after an answer and also when the wait ends by an exception.
            struct Open {
                int& Count;
                // The increment yields the counter itself, so Count refers to Prompts and not to a
                // copy.
                explicit Open(int& count) : Count(++count) {}
                ~Open() { --Count; }
            } const open(Prompts);
            // Each question gets a fresh source, so an earlier answer cannot settle it. The wait
            // uses a local copy, because a later question replaces Answer.
            Answer = CompletionSource<bool>();
            const auto answer = Answer;
            co_return co_await answer.WaitAsync(ct);
        }
        Ref<ITutorialMessage> ShowTutorialMessage(std::string_view id, CancellationToken) override {
            struct Open final : public virtual ITutorialMessage {
                explicit Open(std::vector<std::string>& all, std::string id) : All(all), Id(std::move(id)) {
                    All.push_back(Id);
                }
                Task<> Closed() override { return End.GetTask(); }
                void Close() override {
                    // Only the first Close takes the id off the list. Closing an old message again
                    // must not remove a newer one that is open under the same id.
                    if (!End.IsDone()) std::erase(All, Id);
                    End.TrySetResult();
                }
                std::vector<std::string>& All;
                std::string Id;
                CompletionSource<> End;
            };
            // Kept so that a test can close the message as the player would.
            LastMessage = New<Open>(Messages, std::string(id));
            return LastMessage;
        }
        Frames& Clock;
        std::vector<std::string> Messages;   // that are open
        Ref<ITutorialMessage> LastMessage;
        int PossibleAp = 0, PossibleHp = 0, Prompts = 0, Descriptions = 0, CardsTaken = 0;
        bool NewCardIsLost = false;
        // Only points to the slot and does not keep it alive.
        IHandSlot* Selected = nullptr;
        std::function<void()> OnFirstTurn;   // before it opens
        CompletionSource<bool> Answer;
    };
    struct FlatScene final : public StillScene {
        // The map is kept for ScreenPointToTile, which needs it, so no touch can be resolved
        // before this call.
        Task<> Bind(ITileMap& map, const DungeonVisual&, IPlayerInput&, ITimeModel&) override {
            Map = &map;
            return Task<>::Done();
        }
        // The fraction is cut off: pixel (2.7, 5.2) is the tile with X 2 and Z 5. The point
        // returned is the tile's own, not the pixel's. Off the map the result is empty and names
        // no tile.
        TileTouchData ScreenPointToTile(glm::vec2 pixel) const override {
            const TilePosition tile{.Z = static_cast<int>(pixel.y), .X = static_cast<int>(pixel.x)};
            if (!Map->PositionIsValid(tile)) return {};
            return {&(*Map)[tile], tile.ToVector2()};
        }
        Ref<IAreaMarkerView> GetAreaMarker(MarkType type, MarkLayer) override {
            struct Marker final : public virtual IAreaMarkerView {
                explicit Marker(std::vector<TilePosition>& tiles) : Tiles(tiles) {}
                void MarkTiles(std::span<const TilePosition> tiles) override { Tiles = {tiles.begin(), tiles.end()}; }
                void Clear() override { Tiles.clear(); }
                void SetType(MarkType) override { Clear(); }
                void Dispose() override {}
                std::vector<TilePosition>& Tiles;
            };
            // The marker writes straight into the list for its type, where tests read it. A
            // std::map keeps its elements in place when others are added, so the reference stays
            // valid. The layer plays no part: markers of one type share one list.
            return New<Marker>(Marked[type]);
        }
        void DrawFinish(WorldPoint, float progress) override { Finish = progress; }
        void ClearFinish() override { Finish.reset(); }
        // The token is kept so that a test can see whether the sound was cancelled later. A broken
        // scene throws before that, and LastSound stays as it was.
        void PlaySound(std::string_view, CancellationToken ct) override {
            if (IsBroken) throw std::runtime_error("no sound");
            LastSound = std::move(ct);
        }
        ITileMap* Map = nullptr;
        std::map<MarkType, std::vector<TilePosition>> Marked;
        std::optional<float> Finish;
        CancellationToken LastSound;
        bool IsBroken = false;
    };

    // One screen object stands behind five interfaces, so whatever the battle calls through them
    // ends up in the fields that the test reads.
    void Prepare(Container& battle, engine::PrecedentContext&) override {
        battle.Instance<SlowScreen, IBattleScreen, IBattleScreenHints, INotificationView, IBattleUiNavigation,
                        IAbilityConfirmPresenter>(Screen);
        battle.Instance<FlatScene, IBattleScene>(Scene);
    }
    void Bind(Container&) override {}

    Ref<SlowScreen> Screen;
    Ref<FlatScene> Scene;
};

class Touches : public Fights {
public:
    // A tutorial given by addTutorial takes the place of the Listener, and Heard then stays empty.
    explicit Touches(const std::vector<std::string_view>& room, std::vector<CardType> deck, bool asks = false,
                     std::function<void(Container&)> addTutorial = {}) {
        Run->SetDeck(deck);
        Run->Battle->Settings = {.ClickHoldingThreshold = 0.2f, .ClickHoldingDuration = 0.5f, .UseConfirms = asks};
        Run->Battle->Level = Room(room);
        Battle = Run->NewServices();
        Battle->Instance<TouchStage, IBattleStage>(Stage);
        if (addTutorial) addTutorial(*Battle);
        else Battle->Instance<Listener, ITutorialController>(Tutorial);
        Result = Run->Fight(Battle);
        // Five seconds, or 50 frames, for the battle to reach the hero's first turn. If it does
        // not, the constructor throws, so no test begins with closed input.
        Wait(5);
        if (!Input().InputWork()) throw std::runtime_error("The hero's turn does not open");
    }
    // Ends a battle that the test left unfinished. Battle is inherited and would outlive this
    // class's own members, so it is let go here, while the stage and the tutorial still exist.
    ~Touches() {
        if (!Result.IsDone()) Battle->Get<BattleGameplay>().Exit();
        Battle = nullptr;
    }

    // Runs frames of 0.1 s. The margin of 0.01 absorbs rounding in the sum, which could otherwise
    // add a frame: Wait(0.3f) runs three, at 0, 0.1 and 0.2, and Wait(0) runs none.
    void Wait(float seconds) {
        for (float time = 0; time < seconds - 0.01f; time += 0.1f) Loop.RunFrame(0.1f);
    }
    TileTouchData At(int x, int z) const { return Stage->Scene->ScreenPointToTile({x, z}); }
    // A whole click in the order down, up, click. No frame runs in between, so no time passes in
    // which it could become a hold.
    void Tap(int x, int z) {
        Input().OnTilePointerDown(At(x, z));
        Input().OnTilePointerUp(At(x, z));
        Input().OnTileClick(At(x, z));
    }
    Ref<IHandSlot> Slot(std::size_t index) const { return Hero().CardHandService().GetCardByIndex(index); }

    PlayerInput& Input() const { return Battle->Get<PlayerInput>(); }
    HeroPresenter& Hero() const { return Battle->Get<HeroPresenter>(); }
    TilePosition Place() const { return Hero().Transform().ToTile(); }
    int Points() const { return Hero().ActionPointsService().Point(); }
    // Empties the list as it returns it, so each call gives only the steps since the last one.
    std::vector<std::string> Heard() const { return std::exchange(Tutorial->Heard, {}); }

    // Made before the constructor's body, which registers it, and after the base class, whose Loop
    // it uses as its clock.
    Ref<TouchStage> Stage = New<TouchStage>(Loop);
    Ref<Listener> Tutorial = New<Listener>();
};

}   // namespace battle
