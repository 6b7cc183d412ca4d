#pragma once
#include "platform/scene/Handle.h"
#include "platform/ui/Button.h"
#include "platform/ui/Moves.h"
#include "platform/ui/Panel.h"
#include "platform/ui/Scenery.h"
#include "platform/ui/Text.h"

namespace meta {
class IDungeonModel;
}
namespace platform {
class Localization;
}

namespace screens {
using namespace base;

/// A dungeon's plate on the map: its number, or that a boss lives there, and how far the player is.
class DungeonController final : public platform::Component {
public:
    /// `index` counts from 0 within the world.
    void SetModel(const meta::IDungeonModel& dungeon, int index, bool hasComics, const platform::Localization& texts);
    /// As if it was not reached yet.
    void ShowClosed();
    /// The one where the journey goes on.
    void SetSelected(bool selected);
    Task<> PassingAnimationAsync(CancellationToken ct);
    /// It has just been reached: the journey goes on there.
    Task<> OpenAnimationAsync(CancellationToken ct);

    platform::Handle<platform::Button> Button, ComicsButton;
    platform::Handle<platform::Panel> Plate;
    platform::Handle<platform::Text> Label;
    platform::Handle<platform::OnScenery> Place;
    platform::Handle<platform::Moves> Moves;
    BOOST_DESCRIBE_CLASS(DungeonController, (), (Button, ComicsButton, Plate, Label, Place, Moves), (), ())

private:
    std::string _name;         // its number, or "Boss" in the colour that the dungeon's page has for him
    std::string _nameOnTile;   // the same, where the ground is bright
};

}   // namespace screens
