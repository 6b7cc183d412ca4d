#pragma once
#include <epoxy/gl.h>

#include <chrono>

#include "app/Display.h"
#include "platform/render/ModelStore.h"
#include "platform/render/SceneRenderer.h"
#include "platform/window/GraphicsDevice.h"
#include "samples/SamplePlayer.h"

/// A small phone whose software rasteriser shows the game of somebody who has played for some days.
struct Phone {
    const TestContent Content;
    platform::GraphicsDevice Device{
        {.Size = {540, 1170}, .Offscreen = true, .ShaderFolder = (Content.Paths().Content / "shaders").string()}};
    samples::SamplePlayer Player{Content, "en", {540, 1170}};
    platform::SceneRenderer Renderer{Device};
    platform::ModelStore Models{Content.Paths()};
    app::Display Display{Device, Renderer, Models, Player};

    /// The lobby with all its tabs, and nothing that greets the player.
    base::Ref<engine::IPrecedent> OpenLobby();
    void Frame() {
        Player.Frames.RunFrame(1.f / 60);
        Display.Draw();
        Device.Present();
    }
};

double MillisecondsOf(const auto& work) {
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}
