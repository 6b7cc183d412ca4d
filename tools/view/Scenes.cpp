/*
 * Draws rooms, battles, figures, clips, effects and studio pictures onto the device's screen. A
 * room or a battle is rendered there directly. Figures, clips and effects are shown as several
 * cells side by side: a fresh stage is filled for each cell, rendered into a texture and copied to
 * the next free place from the left. Words that name an unknown clip or effect throw before any
 * cell is drawn.
 */
#include "../SampleBattle.h"
#include "Kinds.h"
#include "platform/render/Canvas2D.h"
#include "platform/render/PictureStudio.h"

namespace view {

using namespace platform;

namespace {

/// Puts a picture of its own into a part of the screen.
class Row {
public:
    // The width is divided in whole pixels, so a rest can stay free at the right: 1000 pixels in
    // three cells give 333 each and leave one. Clearing the screen first gives that rest a colour.
    Row(const Desk& desk, int cells) : _desk(desk), _canvas(desk.Device), _cells(cells) {
        _size = {desk.Device.Size().x / cells, desk.Device.Size().y};
        desk.Device.Screen().Clear({0, 0, 0, 1});
    }
    glm::ivec2 CellSize() const { return _size; }
    void Add(const SceneFrame& frame, const Camera& camera) {
        // The target lives only for this call, so the copy has to be finished by End before it
        // returns.
        const RenderTarget cell(_size, TextureFormat::Rgba);
        _desk.Renderer.Draw(frame, camera, cell);
        const glm::vec2 half = glm::vec2(_size) * .5f;
        _canvas.Begin(_desk.Device.Screen());
        _canvas.Use(cell.Picture(), {});
        // The counter moves on with each picture. With cells 360 wide the third is centred at 180
        // + 2 * 360 = 900.
        _canvas.Draw({.Centre = {half.x + float(_size.x * _next++), half.y},
                      .Right = {half.x, 0},
                      .Down = {0, half.y},
                      .Half = half,
                      .Shape = {4, -1, 0, 0},
                      .Part = RenderTarget::kWhole});
        _canvas.End();
    }
    int Cells() const { return _cells; }

private:
    // Held by reference, so the desk must outlive the row.
    const Desk& _desk;
    Canvas2D _canvas;
    glm::ivec2 _size;
    int _cells, _next = 0;
};

/// The floor of the crypt without its walls, evenly lit: for looking at one thing.
struct Stage : SampleBattle {
    // The base sets up the crypt first, and then its light is changed for an even look.
    explicit Stage(ModelStore& models) : SampleBattle(models, "RoomCrypt") {
        Light.Pool = {0, 0, 50, 60};
        Light.Vignette = 0;
        Light.Dust.Count = 0;
        Light.Lamps.clear();
    }
};

// Times in seconds from the words starting at one index, or eight spread over the length if there
// are none.
std::vector<float> Times(const Desk& desk, std::size_t from, float length) {
    std::vector<float> times;
    for (std::size_t i = from; i < desk.Words.size(); i++) times.push_back(desk.Number(i, 0) / 1000);
    // With times given the loop does not run at all. Otherwise each time lies three tenths into
    // its eighth of the length: 1.6 seconds give .06, .26 and so on up to 1.46.
    for (int i = 0; times.empty() || (from >= desk.Words.size() && i < 8); i++)
        times.push_back(length * (float(i) + .3f) / 8);
    return times;
}

}   // namespace

void Room(const Desk& desk) {
    SampleBattle room(desk.Models, desk.Word(0, "a room"));
    if (desk.Words.size() > 1) {
        // The frame keeps only a pointer to the joints and is drawn after this block has ended, so
        // they must live longer than the block. Each call fills them anew.
        static JointMatrices joints;
        joints = JointsOf(desk.Models.Get(desk.Words[0]).Shape, desk.Words[1]);
        room.Frame.Still[0].Joints = &joints;
    }
    room.Frame.Time = .3f;
    desk.Renderer.Draw(room.Frame, BattleCamera(desk.Device.Size()), desk.Device.Screen());
}

void Battle(const Desk& desk) {
    // With no words the crypt is the room; the HUD's picture relies on this and passes none.
    SampleBattle battle(desk.Models, desk.Words.empty() ? "RoomCrypt" : desk.Words[0]);
    battle.FillWithFoes();
    battle.Frame.Time = .3f;
    desk.Renderer.Draw(battle.Frame, BattleCamera(desk.Device.Size()), desk.Device.Screen());
}

void Figure(const Desk& desk) {
    const Model& model = desk.Models.Get(desk.Word(0, "a figure"));
    // The pose is worked out once, and all three cells point to it.
    const JointMatrices joints = JointsOf(model.Shape, desk.Words.size() > 1 ? desk.Words[1] : "idle");
    Row row(desk, 3);
    for (int i = 0; i < 3; i++) {
        Stage stage(desk.Models);
        // The width of the view follows the figure: 2.32 for one tile, 1.75 * 2.32 = 4.06 for
        // more.
        const float wide = (model.Shape.Tiles > 1 ? 1.75f : 1) * 2.32f;
        // Only the first cell turns the figure and passes 24 to LookAt. The other two share one
        // view, so the third is the outline of exactly what the second shows.
        DrawnFigure figure{.Mesh = &model.Mesh,
                           .Place = TurnedY(i == 0 ? 18 : 0) * Scaled(glm::vec3(model.Shape.Stand)),
                           .Joints = &joints};
        figure.Lift = kUnitLift;
        figure.FootRadius = .56f * model.Shape.Tiles;
        if (i == 2) {   // the outline alone must tell who it is
            figure.Flash = {.018f, .018f, .045f, 1};
            figure.FootRadius = 0;
            figure.CastsShadow = false;
            // With the floor gone, and no shadow or foot radius either, nothing but the dark shape
            // stands before the plain background.
            stage.Frame.Still.clear();
            stage.Light.Above = stage.Light.Below = Linear({.91f, .85f, .73f});
        }
        stage.Frame.Figures.push_back(figure);
        row.Add(stage.Frame, LookAt(row.CellSize(), {0, .24f * wide, 0}, i == 0 ? 24 : 55, wide, 20));
    }
}

void Clip(const Desk& desk) {
    const Model& model = desk.Models.Get(desk.Word(0, "a figure"));
    const FigureClips clips = ReadFigureClips(desk.Models.Paths(), model.Shape);
    const std::string& name = desk.Word(1, "a clip");
    const FigureClip* clip = clips.Find(name);
    if (!clip) throw std::invalid_argument(desk.Words[0] + " has no clip " + name);

    // Times are given as the player sees them.
    const std::vector<float> times = Times(desk, 2, clip->Length / kBattlePace);
    Row row(desk, int(times.size()));
    for (const float time : times) {
        Stage stage(desk.Models);
        // A new player for each time starts the clip from 0, so times may come in any order.
        FigurePlayer player(model.Shape, clips);
        player.Play(name, 0);
        const glm::mat4 place = TurnedY(20) * Scaled(glm::vec3(model.Shape.Stand));
        JointMatrices joints;
        std::vector<EdgePoint> edge;
        constexpr float kStep = 1 / 120.f;   // capes need the way there, not only the time
        // This runs in the clip's own time, which is the seen time multiplied by kBattlePace. The
        // last step is cut short to end on the wanted moment: .02 seconds are 2.4 steps, so two
        // whole ones and one of .4.
        for (float at = 0; at < time * kBattlePace; at += kStep * kBattlePace) {
            player.Advance(std::min(kStep * kBattlePace, time * kBattlePace - at));
            player.PlaceJoints(place, joints);
        }
        // A time of 0 skips the loop, and this call still gives the figure its joints. The weapon
        // is traced after it, at the final moment.
        player.PlaceJoints(place, joints);
        player.TraceWeapon(place, edge);
        AddRibbon(edge, {Linear({1, .79f, .36f}), .8f}, Linear({1, .95f, .86f}), stage.Frame.Effects);
        // The frame points to joints of this round of the loop, so it has to be drawn before the
        // round ends.
        stage.Frame.Figures.push_back({.Mesh = &model.Mesh,
                                       .Place = place,
                                       .Joints = &joints,
                                       .Lift = kUnitLift,
                                       .FootRadius = .56f * model.Shape.Tiles});
        row.Add(stage.Frame,
                LookAt(row.CellSize(), {0, .5f, 0}, 55, 2.6f * std::max(1.f, model.Shape.Tiles * .8f), 20));
    }
}

void Effect(const Desk& desk) {
    const Effects effects = ReadEffects(desk.Models.Paths(), "battle");
    // The pieces are loaded once, ahead of the loop, and serve every cell.
    const std::vector<FigureMesh> pieces = desk.Models.LoadPieces(effects);
    const auto found = effects.ByName.find(desk.Word(0, "an effect"));
    if (found == effects.ByName.end()) throw std::invalid_argument("there is no effect " + desk.Words[0]);

    const std::vector<float> times = Times(desk, 1, found->second.Length);
    Row row(desk, int(times.size()));
    for (const float time : times) {
        Stage stage(desk.Models);
        const Camera camera = LookAt(row.CellSize(), {0, .45f, 0}, 55, 2.6f, 20);
        DrawnFigure& unit = stage.AddUnit("SkeletonWarrior", {0, 0}, 0, MarkKind::FoeRing);
        // Tint and effect are worked out straight from the time, with no steps leading up to it,
        // unlike a clip.
        unit.Flash = TintOf(found->second, time);
        stage.Frame.Pieces = pieces;
        stage.Frame.Time = time;
        AddEffect(found->second, {}, time, EffectView::Of(camera.View), stage.Frame.Effects);
        row.Add(stage.Frame, camera);
    }
}

void Picture(const Desk& desk) {
    const std::string& name = desk.Word(0, "a model");
    PictureStudio studio(desk.Renderer, desk.Models);
    // The start of the name picks the kind of picture: "cards/" a card, "items/" a cut-out, and
    // any other name a portrait. All are made in the size of the device.
    const Bitmap picture = name.starts_with("cards/")   ? studio.MakeCard(name, desk.Device.Size())
                           : name.starts_with("items/") ? studio.MakeCutOut(name, desk.Device.Size())
                                                        : studio.MakePortrait(name, desk.Device.Size());
    const Texture texture({picture.Width, picture.Height}, TextureFormat::Rgba, picture.Pixels.data());
    const glm::vec2 half = glm::vec2(desk.Device.Size()) * .5f;
    Canvas2D canvas(desk.Device);
    desk.Device.Screen().Clear({.07f, .09f, .23f, 1});
    canvas.Begin(desk.Device.Screen());
    canvas.Use(texture, {});
    // Half the device's size on both sides of the centre fills the whole screen. The picture comes
    // from a bitmap and not from a render target, and Part keeps its default.
    canvas.Draw({.Centre = half, .Right = {half.x, 0}, .Down = {0, half.y}, .Half = half, .Shape = {4, -1, 0, 0}});
    canvas.End();
}

}   // namespace view
