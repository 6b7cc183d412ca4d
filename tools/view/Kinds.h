#pragma once
#include <span>
#include <string>

#include "platform/render/ModelStore.h"
#include "platform/render/SceneRenderer.h"
#include "platform/window/GraphicsDevice.h"

namespace view {

/// What a kind of picture is drawn with.
struct Desk {
    platform::GraphicsDevice& Device;   // its screen has the wanted size
    platform::SceneRenderer& Renderer;
    platform::ModelStore& Models;
    std::span<const std::string> Words;   // what stands behind the kind

    const std::string& Word(std::size_t i, const char* what) const;   // throws a sentence that asks for it
    float Number(std::size_t i, float otherwise) const;
};

/// Draws onto the device's screen.
using Draw = void (*)(const Desk& desk);

// Scenes.cpp
void Room(const Desk& desk);
void Battle(const Desk& desk);
void Figure(const Desk& desk);
void Clip(const Desk& desk);
void Effect(const Desk& desk);
void Picture(const Desk& desk);

// Scenery.cpp
void ScenePictures(const Desk& desk);

// Play.cpp
void Play(const Desk& desk);

// Units.cpp
void Units(const Desk& desk);

// Template.cpp
void Template(const Desk& desk);

// Hud.cpp
void Hud(const Desk& desk);

// Fight.cpp
void Fight(const Desk& desk);

// Sound.cpp
void Sound(const Desk& desk);

// Screen.cpp
void Screen(const Desk& desk);

}   // namespace view
