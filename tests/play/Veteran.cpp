/*
 * Starts the game on a save in which the lessons are passed and two worlds have cleared dungeons,
 * then plays through whatever stands between the player and a wanted button. LearnEverything runs
 * before the test's own `prepare`, which can therefore undo parts of it. GoOnTo needs the running
 * program, since it works by touches alone.
 */
#include "play/Veteran.h"

#include "base/Json.h"
#include "meta/lobby/Launcher.h"
#include "meta/save/MetaSaveStorage.h"

namespace {

void LearnEverything(meta::MetaState& state) {
    using namespace boost;
    // Boost.Describe lists the public members, so each one described there must accept true.
    mp11::mp_for_each<describe::describe_members<meta::TutorialState, describe::mod_public>>(
        [&](auto lesson) { state.TutorialState.*lesson.pointer = true; });
    state.NotificationState.PolicyApplied = true;
    state.DecksState.HasNotDefaultChange = true;
    for (const auto& [world, dungeons] :
         {std::pair{"TutorialWorld", std::vector{"TutorialDungeon0"}},
          std::pair{"World1", std::vector{"Dungeon0.1", "Dungeon0.2", "Dungeon0.3", "Dungeon0.4"}}}) {
        auto& known = state.UniverseState.States;
        auto found = std::ranges::find(known, world, &meta::WorldState::Id);
        // insert may move the elements, so `found` is taken from its result.
        if (found == known.end()) found = known.insert(known.end(), meta::WorldState{.Id = world});
        for (const char* id : dungeons) found->DungeonStates.push_back({.Id = id, .Pass = true});
    }
}

}   // namespace

Veteran::Veteran(std::function<void(engine::Host&, meta::MetaState&)> prepare, std::uint32_t seed, glm::ivec2 phone)
    : Player(
          [prepare = std::move(prepare)](engine::Host& host) {
              auto& state = host.Services->Get<meta::MetaSaveStorage>().Data();
              // LearnEverything sets this flag too, so a reopened program with a stored save keeps
              // its progress.
              if (!state.TutorialState.BattleTutorialPassed) {   // else he has been here before
                  LearnEverything(state);
                  prepare(host, state);
              }
              return meta::Launcher::Play(host);
          },
          seed, phone) {}

void Veteran::GoOnTo(const std::string& sight) {
    // 600 rounds of 0.3 seconds give him at least 180 seconds.
    for (int i = 0; i < 600 && !CanTouch(sight); ++i) {
        if (CanAct()) PlayTurn({});
        for (const char* thing : {"DungeonResultScreen/Ok", "RewardScreen/Next", "DailyRewardScreen/Take",
                                  "WorldScreen/Sale/Close", "ResurrectionScreen/No", "NotificationScreen/Tap",
                                  "TutorialMessageScreen/Tap", "ComicsScreen/Skip", "ChangeDeckPopup/Close"}) {
            if (CanTouch(thing)) Tap(Where(thing));
        }
        Wait(0.3f);
    }
    if (CanTouch(sight)) return;
    Keep("stuck");
    throw std::runtime_error("The player never comes to " + sight);
}
