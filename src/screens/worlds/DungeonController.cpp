/*
 * Turns the state of one dungeon into the look of its plate. SetModel works out both wordings of
 * the name and then draws the plate as closed, passed, a boss's or a plain one. ShowClosed and
 * SetSelected redraw it from those stored names, so SetModel has to come first.
 */
#include "screens/worlds/DungeonController.h"

#include "meta/worlds/Worlds.h"
#include "platform/localization/Localization.h"

namespace screens {

void DungeonController::SetModel(const meta::IDungeonModel& dungeon, int index, bool hasComics,
                                 const platform::Localization& texts) {
    const bool isBoss = dungeon.Def().Difficult == meta::DungeonDifficult::Boss;
    _name = isBoss ? "<color=coral>" + texts.Text("KEY_WORLD_BOSS") + "</color>" : std::to_string(index + 1);
    _nameOnTile = isBoss ? "<color=#8E1230>" + texts.Text("KEY_WORLD_BOSS") + "</color>" : _name;
    Place->SetPlace(dungeon.Def().Id, {0, -0.06f, 1.05f});
    Owner().SetActive(true);
    // The same plate serves other dungeons as the map changes worlds, so a pulse left by the
    // former one ends here.
    Moves->Stop();
    ComicsButton->Owner().SetActive(hasComics);
    ComicsButton->SetInteractable(dungeon.Passed());
    if (!dungeon.Open()) return ShowClosed();
    // Passed is asked first: a beaten boss gets the check, not the crown.
    const char* sign = dungeon.Passed() ? "<color=mint><sprite name=check></color> "
                       : isBoss         ? "<color=coral><sprite name=status/crown></color> "
                                        : "<color=saffron><sprite name=sword></color> ";
    Label->SetText(sign + _name);
    Plate->SetStyle("chip");
    Button->SetInteractable(true);
}

void DungeonController::ShowClosed() {
    Label->SetText("<color=mute><sprite name=lock> " + _name);
    Plate->SetStyle("chip");
    Button->SetInteractable(false);
}

void DungeonController::SetSelected(bool selected) {
    Plate->SetStyle(selected ? "tile" : "chip");
    if (!selected) return Moves->Stop();
    Label->SetText("<sprite name=sword> " + _nameOnTile);
    Moves->Play("Pulse");
}

Task<> DungeonController::PassingAnimationAsync(CancellationToken ct) { return Moves->PlayAsync("Pop", std::move(ct)); }

Task<> DungeonController::OpenAnimationAsync(CancellationToken ct) {
    SetSelected(true);
    // ShowClosed may have switched the button off, and SetSelected does not switch it on again.
    Button->SetInteractable(true);
    co_await Moves->PlayAsync("Pop", ct);
    Moves->Play("Pulse");
}

}   // namespace screens
