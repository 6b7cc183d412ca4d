/*
 * Fills the page of a dungeon and leads from it into the fight. The presenter's Show keeps the
 * dungeon, binds the buttons and hands over to Resume, which draws everything from the stored
 * dungeon and can be called again. StartDungeon checks the energy, asks for more on another screen
 * if there is too little, and reaches Enter once there is enough.
 */
#include "screens/worlds/DungeonInfoScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "meta/lobby/IMetaGameplay.h"
#include "meta/lobby/Screens.h"
#include "meta/player/Player.h"
#include "meta/player/Screens.h"
#include "platform/audio/Audio.h"
#include "platform/localization/Localization.h"
#include "platform/ui/Text.h"

namespace screens {

void DungeonInfoScreen::Show(const meta::IDungeonModel& dungeon, int energyForDungeon, bool mustOpen,
                             const platform::Localization& texts) {
    // The parameters go in first and the text is localized once after them, so it is not built
    // with half of its values.
    const auto fill = [](platform::LocalizedText& text,
                         std::initializer_list<std::pair<const char*, std::string>> values) {
        for (const auto& [name, value] : values) text.SetParameter(name, value);
        text.Localize();
    };
    const bool isBoss = dungeon.Def().Difficult == meta::DungeonDifficult::Boss;
    CloseButton->Owner().SetActive(!mustOpen);
    TapHint->SetActive(mustOpen);
    Picture->SetSprite("scene:Dungeons/" + dungeon.Def().Id);
    DungeonName->SetTerm(dungeon.Def().Name);
    DungeonDifficulty->SetTerm(isBoss ? "KEY_DUNGEON_DIFFICULTY_BOSS" : "KEY_DUNGEON_DIFFICULTY");
    // The kinds count from 1 and the colours from 0: the kind with value 1 takes colour 0. `at`
    // throws if the list has no colour for a kind.
    DungeonDifficulty->Owner().Get<platform::Text>()->SetColour(
        DifficultyColours.at(static_cast<std::size_t>(dungeon.Def().Difficult) - 1));
    fill(*DungeonDifficulty,
         {{"DungeonDifficulty", std::to_string(dungeon.Template().Floors.front().DefaultEnemyLevel)}});
    // Floors without a fight are not counted on the way, so whoever got to the end would lack them.
    const int floors = dungeon.Passed() ? dungeon.FloorsCount() : dungeon.MaxLevelsCompleted();
    fill(*DungeonLevelStatsInfo,
         {{"TotalFloors", std::to_string(dungeon.FloorsCount())}, {"CompletedFloors", std::to_string(floors)}});
    const auto turns = dungeon.MinTurnsMade();
    // Without a record there is no number, and the text for that stands in its place.
    fill(*DungeonTurnsStatsInfo, {{"MadeTurns", turns ? std::to_string(*turns) : texts.Text(UndefinedStatsText)}});
    DungeonDescription->SetTerm(dungeon.Def().Description1);
    DungeonDescription2->SetTerm(dungeon.Def().Description2);
    fill(*StartDungeonButtonText, {{"Color", "2A1330"}, {"EnergyForDungeon", std::to_string(energyForDungeon)}});
}

void DungeonInfoScreenPresenter::Show(Ref<meta::IDungeonModel> dungeon, bool mustOpen) {
    _dungeon = std::move(dungeon);
    _mustOpen = mustOpen;
    engine::OnClickForeach(
        *View().StartDungeonButton, [this] { return StartDungeon(); }, VisibilityCt());
    engine::OnClickForeach(
        *View().CloseButton, [this] { Answer(); }, VisibilityCt());
    Forget(Resume(), "the page of a dungeon");
}

Task<> DungeonInfoScreenPresenter::Resume() {
    View().Show(*_dungeon, _energyService.EnergyForDungeon(), _mustOpen, _texts);
    // Not awaited: the page is complete without the message, and whoever awaits Resume goes on at
    // once.
    Forget(TryShowTutorialMessage(), "a word about ghouls");
    return Task<>::Done();
}

Task<> DungeonInfoScreenPresenter::TryShowTutorialMessage() {
    using enum battle::TutorialFlag;
    if (_tutorialService.IsSet(GhoulBattleMessageShown) || _dungeon->Def().Id != "Dungeon1.1" || _dungeon->Passed())
        co_return;
    co_await meta::TutorialMessageScreen.AskAsync(Navigation(), Ct(), "GhoulNotification", {});
    // Set after the answer, so the message does not count as shown while it is still open.
    _tutorialService.Set(GhoulBattleMessageShown);
}

Task<> DungeonInfoScreenPresenter::StartDungeon() {
    _audio.Play(View().BattleTapEvent);
    if (!_energyService.EnoughEnergyToBattle()) {
        const auto answer = co_await meta::EnergyScreen.AskAsync(Navigation(), Ct(), true);
        if (answer == meta::EnergyScreenResult::GoToStore) co_return Answer();
        // The energy is asked about again even after StartBattle, since the answer alone does not
        // prove that there is enough now.
        if (answer != meta::EnergyScreenResult::StartBattle || !_energyService.EnoughEnergyToBattle()) {
            // The page may have lost its view during the wait. If it still has one, it is drawn
            // again with the present price.
            if (HasView()) co_await Resume();
            co_return;
        }
    }
    Enter();
}

void DungeonInfoScreenPresenter::Enter() {
    // The dungeon and the gameplay are taken into locals before Answer closes the page, so that
    // nothing after it reads a member. The copied Ref also keeps the dungeon alive through the
    // call.
    const auto dungeon = _dungeon;
    auto& gameplay = _gameplay;
    Answer();
    gameplay.StartDungeon(dungeon);   // ends the lobby, and with it this screen
}

}   // namespace screens
