/*
 * Fills the table it is given with the component types of the user interface, one Add for each, in
 * groups: canvases and masks, pictures and words, controls, layouts, and then the rest. It keeps
 * no state of its own.
 */
#include "platform/ui/Register.h"

#include "platform/animator/AnimationLibrary.h"
#include "platform/audio/Audio.h"
#include "platform/templates/Bind.h"
#include "platform/ui/Beside.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Chime.h"
#include "platform/ui/Image.h"
#include "platform/ui/Layouts.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Moves.h"
#include "platform/ui/Particles.h"
#include "platform/ui/Scenery.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/Slider.h"
#include "platform/ui/TextField.h"
#include "platform/ui/UserInterface.h"
#include "platform/ui/Way.h"

namespace platform {

// Add takes the type as its template argument, so a new component needs its header included above
// as well as its own line in here.
void RegisterUserInterface(ComponentTable& table) {
    table.Add<Canvas>();
    table.Add<CanvasGroup>();
    table.Add<Mask>();
    table.Add<FitScreen>();

    table.Add<Panel>();
    table.Add<Image>();
    table.Add<Backdrop>();
    table.Add<Scenery>();
    table.Add<OnScenery>();
    table.Add<Text>();
    table.Add<LocalizedText>();

    table.Add<Button>();
    table.Add<Slider>();
    table.Add<Toggle>();
    table.Add<ScrollView>();
    table.Add<Scrollbar>();
    table.Add<TextField>();

    table.Add<Row>();
    table.Add<Column>();
    table.Add<Grid>();
    table.Add<FitAround>();

    table.Add<Moves>();
    table.Add<Chime>();
    table.Add<Particles>();
    table.Add<Beside>();
    table.Add<Way>();
}

}   // namespace platform
