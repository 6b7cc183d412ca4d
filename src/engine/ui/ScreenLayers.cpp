/*
 * Decides which screens of a layer are seen. A stack shows at most one, its top, and keeps the
 * covered ones to bring them back; an overlay keeps no list and shows what it is given. The
 * factory builds the layers from the configuration and hands them out by id.
 */
#include "engine/ui/ScreenLayers.h"

#include <algorithm>
#include <boost/describe/enum_to_string.hpp>
#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>
#include <stdexcept>

#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/UserInterface.h"

namespace engine {

// The pointer leads into the vector, so adding or erasing an entry, or waiting while others may do
// so, makes it useless.
StackLayer::Entry* StackLayer::Find(const Ref<ILayerItem>& screen) {
    const auto found = std::ranges::find(_screens, screen, &Entry::Screen);
    return found == _screens.end() ? nullptr : &*found;
}

StackLayer::Entry* StackLayer::ShownEntry() {
    const auto found = std::ranges::find(_screens, State::Shown, &Entry::Is);
    return found == _screens.end() ? nullptr : &*found;
}

Ref<ILayerItem> StackLayer::TakeTop() {
    // A top that is still leaving comes back when it has left, through whoever waits for that.
    if (_screens.empty() || _screens.back().Is != State::Hidden || !_screens.back().Screen->CanBeShown())
        return nullptr;
    // Marked before the caller shows it, so that a nested call does not show it a second time.
    _screens.back().Is = State::Shown;
    return _screens.back().Screen;
}

bool StackLayer::Take(const Ref<ILayerItem>& screen) {
    Entry* entry = Find(screen);
    if (!entry) return false;
    // Read before the erase, which makes the entry invalid. Callers hide the screen only on true:
    // one that is leaving is being hidden already.
    const bool isShown = entry->Is == State::Shown;
    _screens.erase(_screens.begin() + (entry - _screens.data()));
    return isShown;
}

// The list always tells how things will be; only then the screens are asked to come or go. So whatever they open or end
// meanwhile finds a list it can work with, and no animation holds anybody up.
Task<> StackLayer::AddAsync(Ref<ILayerItem> screen) {
    if (!screen->CanBeShown()) co_return;
    Entry* covered = ShownEntry();
    const Ref<ILayerItem> leaving = covered ? covered->Screen : nullptr;
    // Must come before push_back, which may move the entries and leave this pointer dangling.
    if (covered) covered->Is = State::Leaving;
    _screens.push_back({screen});
    if (leaving) {
        co_await leaving->HideInLayerAsync();
        // Looked up afresh, since the screen may have been removed while it was hiding.
        if (Entry* entry = Find(leaving)) entry->Is = State::Hidden;
    }
    // Not necessarily the screen added here. If B covers A and C is added while A still leaves, C
    // is shown at once; when A has gone, C is already Shown and B stays hidden below it.
    if (const Ref<ILayerItem> top = TakeTop()) co_await top->ShowInLayerAsync();
}

void StackLayer::Add(Ref<ILayerItem> screen) {
    if (!screen->CanBeShown()) return;
    Entry* covered = ShownEntry();
    const Ref<ILayerItem> leaving = covered ? covered->Screen : nullptr;
    if (covered) covered->Is = State::Hidden;
    _screens.push_back({screen});
    if (leaving) leaving->HideInLayer();
    if (const Ref<ILayerItem> top = TakeTop()) top->ShowInLayer();
}

Task<> StackLayer::RemoveAsync(Ref<ILayerItem> screen) {
    if (Take(screen)) co_await screen->HideInLayerAsync();
    // Taking away a covered screen changes nothing in sight, and something may have been shown
    // during the wait.
    if (ShownEntry()) co_return;
    if (const Ref<ILayerItem> top = TakeTop()) co_await top->ShowInLayerAsync();
}

void StackLayer::Remove(Ref<ILayerItem> screen) {
    if (Take(screen)) screen->HideInLayer();
    if (ShownEntry()) return;
    if (const Ref<ILayerItem> top = TakeTop()) top->ShowInLayer();
}

Task<> OverlayLayer::AddAsync(Ref<ILayerItem> screen) {
    if (screen->CanBeShown()) co_await screen->ShowInLayerAsync();
}

void OverlayLayer::Add(Ref<ILayerItem> screen) {
    if (screen->CanBeShown()) screen->ShowInLayer();
}

UiLayersFactory::UiLayersFactory(platform::UserInterface& ui, platform::SceneObject& parent,
                                 const std::vector<LayerConfig>& layerConfigs) {
    for (const LayerConfig& config : layerConfigs) {
        platform::SceneObject& layer =
            parent.GetScene().CreateRectangle(boost::describe::enum_to_string(config.Id, "?"), &parent);
        layer.Rect()->Stretch();
        layer.AddComponent<platform::Canvas>(ui).SetOrder(config.Order);
        if (config.LayerType == LayerType::Overlay) _layers.Add(config.Id, New<OverlayLayer>(layer));
        else _layers.Add(config.Id, New<StackLayer>(layer));
    }
    // Goes through the enumerators at start, so a layer forgotten in the configuration fails here
    // and not when a screen first asks for it.
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<UiLayers>>([&](auto known) {
        if (known.value == UiLayers::None || _layers.Find(known.value)) return;
        throw std::runtime_error(std::string("ScreenSystemConfig.json: the layer ") + known.name + " is missing");
    });
}

IScreenLayer& UiLayersFactory::GetLayer(UiLayers id) {
    if (const auto* layer = _layers.Find(id)) return **layer;
    throw std::out_of_range("A screen needs a layer other than None");
}

}   // namespace engine
