#pragma once
#include <gtest/gtest.h>

#include "engine/Host.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScreenConfigs.h"
#include "engine/ui/ScreenSystem.h"

/// While a program is played: nothing may come where its opener hides it, or what the same flow has opened beside it.
class LayerWatch {
public:
    explicit LayerWatch(engine::Host& program)
        : _layers(program.Services->Get<engine::ScreenSystemConfig>().LayerConfigs),
          _listening(program.Services->Get<engine::ScreenConfigs>().Opened.Subscribe(
              [this](const engine::ScreenOpening& opening) { Check(opening); })) {}

private:
    struct Open {
        base::WeakRef<engine::IScreen> Screen;
        std::string Id, Opener;
        engine::LayerConfig Layer;
    };
    /// Covers, messages and toasts stand above the rest by design, whoever came first.
    static bool HidesOthers(engine::UiLayers layer) {
        using enum engine::UiLayers;
        return layer != TurnNotifications && layer != Loading && layer != DefaultOverlay && layer != Fade;
    }
    void Check(const engine::ScreenOpening& opening) {
        std::erase_if(_open,
                      [](const Open& one) { return !one.Screen.Get() || one.Screen.Get()->ResultTask().IsDone(); });
        const engine::LayerConfig& layer = *std::ranges::find(_layers, opening.Layer, &engine::LayerConfig::Id);
        const bool isStack = layer.LayerType == engine::LayerType::Stack;
        for (const Open& other : _open) {
            // The bars and tabs of a flow come in any order.
            const bool isOpener = other.Id == opening.Opener, isBeside = isStack && other.Opener == opening.Opener;
            if ((!isOpener && !isBeside) || !HidesOthers(other.Layer.Id)) continue;
            EXPECT_TRUE(layer.Order > other.Layer.Order || (isStack && layer.Id == other.Layer.Id))
                << other.Id << " covers " << opening.Id;
        }
        _open.push_back({&opening.Screen, opening.Id, opening.Opener, layer});
    }

    const std::vector<engine::LayerConfig>& _layers;
    std::vector<Open> _open;
    base::Subscription _listening;
};
