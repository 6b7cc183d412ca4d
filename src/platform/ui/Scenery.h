#pragma once
#include <memory>
#include <optional>

#include "base/tasks/Frames.h"
#include "platform/assets/ContentPaths.h"
#include "platform/render/ModelStore.h"
#include "platform/render/SceneRenderer.h"
#include "platform/scenery/SceneStage.h"
#include "platform/templates/ContentName.h"
#include "platform/ui/Graphic.h"

namespace platform {

/// A scene of content/scenes in its rectangle: behind a page, in a panel, as a comic's picture. What stands still is
/// drawn once; flames, dust and figures live. All that it takes is loaded when it is first seen and given back when it
/// goes. As long as it covers the screen, nothing behind it costs anything. Where the renderer opens pages in steps,
/// the last picture stays, or a small one is seen, until the new one is ready.
///
///     <Rect name="Ground"> <FitScreen fit="screen"/> <Scenery scene="Pages/Hero"/> </Rect>
///
/// In a rectangle that is taller than the screen it can be scrolled: only what is seen is drawn.
class Scenery final : public Graphic {
public:
    Scenery(UserInterface& ui, const ContentPaths& paths, base::Frames& frames)
        : Graphic(ui), _paths(paths), _frames(frames) {}

    /// Another picture, from its beginning; the last one fades away over it. Empty: none.
    void SetScene(std::string scene);
    const std::string& Scene() const noexcept { return _scene; }
    /// Before the scene: the shape for which it is composed, see `ScenePicture::Viewport`.
    void SetViewport(glm::vec2 shape) { _viewport = shape; }
    /// Its first picture is on its way: until it stands, a small one is seen.
    bool IsOpening() const noexcept { return (_stage || _isSketched) && !_picture.Picture(); }
    /// As it was last drawn; empty until then.
    const RenderTarget& Drawn() const noexcept { return _picture; }
    /// What its text says: how long a comic shows it, its subtitles. There must be a scene.
    const ScenePicture& Picture() const;

    /// Another figure in place of one that the scene names with `as`: "hero", "Mage". It stays when the scene changes.
    void SetFigure(std::string_view role, std::string figure);
    void SetTurn(std::string_view role, float degrees);   // beyond the scene's own: a finger turns the hero
    void SetSize(std::string_view role, float times);     // 0: it is not there

    /// Where a point is seen, in the rectangle's own space: `shift` tiles (x right, y up, z to the viewer) from a joint
    /// of the scene's place, such as a dungeon on a map. Needs no graphics card.
    glm::vec2 PointOf(std::string_view joint, const glm::vec3& shift = {}) const;

    void Draw(Painter& painter, const Colour& label) override;
    bool CoversScreen() const override;

protected:
    void OnTick() override;
    bool WantsTick() const override { return true; }
    void OnDisable() override;
    void OnRestored() override;

private:
    /// The part of the rectangle that is on the screen.
    struct Window {
        glm::ivec2 Size;   // pixels
        Camera View;
        RectArea Area;
    };
    Window WindowOf(const Painter& painter);
    void Forget();
    void Rest();
    void DrawStage(SceneRenderer& renderer, const Camera& camera);
    void DrawSketch(Painter& painter);
    void DrawShades(Painter& painter, const RectArea& area) const;
    glm::vec4 SeenPart() const;

    ContentPaths _paths;
    base::Frames& _frames;

    // Authored
    SceneName _scene;
    float _radius = 0, _fadeFoot = 0;
    float _fade = .3f;     // seconds for which the last picture is still seen
    bool _shaded = true;   // a page's picture darkens behind the bars

    glm::vec2 _viewport{0};
    SceneRoles _roles;
    mutable std::optional<ScenePicture> _text;
    mutable std::vector<Joint> _joints;   // of the place, once somebody has asked for a point

    // While it is seen
    std::unique_ptr<ModelStore> _models;
    std::unique_ptr<SceneStage> _stage;
    SceneRenderer::Memory _memory;
    RenderTarget _picture, _before;
    glm::vec4 _partBefore{0};
    double _drawnAt = 0;
    Camera _view;           // with which the picture was drawn
    bool _isStale = true;   // it must be drawn in this frame
    bool _opens = true;     // what stands still is not there yet
    bool _isSketched = false;
    float _sinceChange = 0;
    RestingScale _scale;
    glm::ivec2 _screen{0};   // for which it is

    BOOST_DESCRIBE_CLASS(Scenery, (Graphic), (), (), (_scene, _radius, _fadeFoot, _fade, _shaded))
};

/// Keeps its rectangle at a place of the Scenery above it, on every screen: a dungeon's plate on the map.
///
///     <Rect name="Plate"> <OnScenery place="Dungeon0.3" shift="0 -.06 1.05"/> ... </Rect>
class OnScenery final : public Component, public ILayout {
public:
    explicit OnScenery(UserInterface& ui) : _ui(ui) {}
    void SetPlace(std::string joint, const glm::vec3& shift);
    bool Arrange() override;

protected:
    void OnCreate() override { Arrange(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    UserInterface& _ui;
    std::string _place;
    glm::vec3 _shift{0};

    BOOST_DESCRIBE_CLASS(OnScenery, (), (), (), (_place, _shift))
};

}   // namespace platform
