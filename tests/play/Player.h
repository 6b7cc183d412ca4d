#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "LayerWatch.h"
#include "TemporaryFolder.h"
#include "TouchRecording.h"
#include "app/Program.h"
#include "app/SingleBattle.h"
#include "base/Clock.h"
#include "base/Random.h"
#include "meta/fight/BattleGameplay.h"
#include "rules/abilities/CardHandService.h"
#include "rules/hero/HeroPresenter.h"
#include "rules/input/AutoBattlePlanner.h"
#include "rules/map/Health.h"

/// Somebody with the game on his phone. He sees what it shows, touches the glass and waits; time is simulated, and what
/// the game draws can be kept. The phone remembers him while the program is closed.
class Player {
public:
    explicit Player(std::uint32_t seed = 1, glm::ivec2 phone = {270, 585}) : Player(app::FightForever, seed, phone) {
        _canBeReplayed = true;
    }
    /// What the program plays: `meta::Launcher::Play` is the whole game. His day begins at ten in the morning.
    Player(std::function<base::Task<>(engine::Host&)> play, std::uint32_t seed = 1, glm::ivec2 phone = {270, 585});
    ~Player();

    void Open();
    void Close();   // wherever he is
    /// From one moment to the next: what is not on the disk by now is lost.
    void Kill();
    app::Program& Program() const { return *_program; }

    // Time
    static constexpr float kFrameSeconds = 0.05f;
    void Wait(float seconds);
    /// False when it does not come about in that time.
    bool WaitFor(const std::function<bool()>& sight, float seconds);

    std::function<void()> AfterFrame;   // for what passes quickly

    base::ManualClock& Clock() const { return *_clock; }   // moves with the frames

    // Eyes. Points are pixels.
    /// The middle of what the user interface shows under this name; an error when it cannot be seen.
    glm::vec2 Where(const std::string& name) const;
    bool Sees(const std::string& name) const;
    /// The words of it.
    std::string Reads(const std::string& name) const;
    glm::vec2 Where(battle::TilePosition tile) const;
    glm::vec2 Where(const battle::IHandSlot& card) const;
    /// Writes what he sees beside the tests' programs, as pictures/play/NAME.png.
    void Keep(const std::string& name) const;

    // The fight as its own objects know it
    battle::BattleGameplay* Fight() const;   // or none
    base::Container& Battle() const;
    battle::HeroPresenter& Hero() const { return Battle().Get<battle::HeroPresenter>(); }
    int Points() const { return Hero().ActionPointsService().Point(); }
    int Round() const;
    /// It is his turn, and nothing plays.
    bool CanAct() const;

    /// Another size of the window.
    void Turn(glm::ivec2 phone);

    // Fingers. The same events arrive as on a phone.
    void Down(glm::vec2 pixel, int finger = 0) const;
    void Move(glm::vec2 pixel, int finger = 0) const;
    void Up(glm::vec2 pixel, int finger = 0) const;
    void Tap(glm::vec2 pixel);
    bool CanTouch(const std::string& name) const;
    /// Waits until it can be seen and touched, then taps it.
    void Tap(const std::string& name, float patience = 20);
    void Drag(glm::vec2 from, glm::vec2 to, const std::function<void()>& beforeUp = {});
    /// All that fingers have done.
    const TouchRecording& Recording() const { return _recording; }
    /// Does it again, for a player who has just begun with the same seed and phone. With a name, it keeps a picture of
    /// every half second.
    void Replay(const TouchRecording& recording, const std::string& pictures = {});

    // Play
    /// Until he can act again or another fight has begun. He lets a fallen hero lie, and closes a card that he has
    /// read. False: the game has left him waiting.
    bool WaitForTurn(float seconds = 60);
    struct Habits {
        bool DragsCards = true, DragsHero = false;
    };
    /// One walk or card, as a sensible player would choose it. False: nothing is worth doing.
    bool Act(const Habits& habits);
    /// Acts as long as it pays and ends the turn.
    void PlayTurn(const Habits& habits);
    /// And waits for the next one, or for the next fight.
    void EndTurn();

    /// Errors that the program has logged, and what has outlived it. A test with any of them fails at its end.
    std::vector<std::string> Complaints;

private:
    void Frame();
    void Touch(std::uint32_t type, glm::vec2 pixel, int finger) const;

    std::function<base::Task<>(engine::Host&)> _play;
    mutable TouchRecording _recording;
    bool _canBeReplayed = false;   // fights alone, in one go and in one size
    std::uint32_t _seed;
    glm::ivec2 _phone;
    TemporaryFolder _storage;
    base::Ref<base::ManualClock> _clock = base::New<base::ManualClock>(base::DateTime::From(2026, 5, 1, 10));
    std::unique_ptr<platform::GraphicsDevice> _window;
    std::unique_ptr<app::Program> _program;
    std::optional<LayerWatch> _layers;
    int _frame = 0;
    base::ActionSubscription _listening;
};
