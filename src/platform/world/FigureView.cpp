/*
 * Enters figures, rooms and lamps in their World's lists while they are enabled, and drops a
 * figure's model pointer whenever it may be out of date, so that WorldPainter looks it up again.
 */
#include "platform/world/FigureView.h"

#include "platform/animator/FigureAnimator.h"
#include "platform/scene/SceneObject.h"
#include "platform/world/World.h"

namespace platform {

void FigureView::OnCreate() { _animator = Owner().Get<FigureAnimator>(); }
void FigureView::OnEnable() {
    _model = nullptr;   // the painter may have given it back meanwhile
    _world->_figures.push_back(this);
}
void FigureView::OnDisable() { std::erase(_world->_figures, this); }

void FigureView::OnRestored() {
    _model = nullptr;
    _outlined = false;
    _tint = glm::vec4(0);
    _dissolve.reset();
}

void FigureView::SetFigure(std::string name) {
    _figure = std::move(name);
    _model = nullptr;
}

void RoomView::OnEnable() { _world->_rooms.push_back(this); }
// Rooms stand in the order they were enabled: once the last one goes, the one before it lights the
// scene again.
void RoomView::OnDisable() { std::erase(_world->_rooms, this); }
void RoomView::Open() {
    _pose = "open";
    if (_lightBehindGate) _lightBehindGate->SetActive(true);
}
void LampView::OnEnable() { _world->_lamps.push_back(this); }
void LampView::OnDisable() { std::erase(_world->_lamps, this); }

}   // namespace platform
