#pragma once
#include <ranges>
#include <stdexcept>
#include <vector>

#include "base/Collections.h"
#include "base/JsonFwd.h"
#include "base/tasks/Task.h"
#include "engine/Fwd.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class UserInterface;
}   // namespace platform

namespace engine {

/// What a layer shows and hides. A failure of either is the item's own affair and never reaches the layer.
class ILayerItem : public virtual Object {
public:
    /// False once it is at its end: then it is not shown any more.
    virtual bool CanBeShown() const = 0;
    virtual void ShowInLayer() = 0;
    /// Ends when it has played its way in.
    virtual Task<> ShowInLayerAsync() = 0;
    virtual void HideInLayer() = 0;
    virtual Task<> HideInLayerAsync() = 0;
};

/// For layers of a host's own that cannot show a screen. The two below never raise it.
class ScreenNotShownException : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

class IScreenLayer : public virtual Object {
public:
    /// The rectangle in which the views stand.
    virtual platform::SceneObject& Transform() const = 0;
    /// Whether one screen takes the place of another here. No finger may meet that moment.
    virtual bool SwitchesScreens() const = 0;
    virtual Task<> AddAsync(Ref<ILayerItem> screen) = 0;
    virtual void Add(Ref<ILayerItem> screen) = 0;
    /// Hides the screen if it is shown. One that is not here is fine.
    virtual Task<> RemoveAsync(Ref<ILayerItem> screen) = 0;
    virtual void Remove(Ref<ILayerItem> screen) = 0;
};

/// Shows only the top screen; the one below it comes back when the top leaves. The old top has gone before the new one
/// comes, unless they overlap: nobody waits for a screen that is already playing its way out.
class StackLayer final : public IScreenLayer {
public:
    explicit StackLayer(platform::SceneObject& screenParent) : _screenParent(screenParent) {}
    platform::SceneObject& Transform() const override { return *_screenParent; }
    bool SwitchesScreens() const override { return true; }
    Task<> AddAsync(Ref<ILayerItem> screen) override;
    void Add(Ref<ILayerItem> screen) override;
    Task<> RemoveAsync(Ref<ILayerItem> screen) override;
    void Remove(Ref<ILayerItem> screen) override;

private:
    enum class State { Hidden, Shown, Leaving };
    struct Entry {
        Ref<ILayerItem> Screen;
        State Is = State::Hidden;
    };
    Entry* Find(const Ref<ILayerItem>& screen);
    Entry* ShownEntry();
    /// The top, marked as shown, if it is its turn.
    Ref<ILayerItem> TakeTop();
    /// Answers whether it was shown.
    bool Take(const Ref<ILayerItem>& screen);

    platform::Handle<platform::SceneObject> _screenParent;
    std::vector<Entry> _screens;   // bottom first
};

/// Shows all its screens at once.
class OverlayLayer final : public IScreenLayer {
public:
    explicit OverlayLayer(platform::SceneObject& screenParent) : _screenParent(screenParent) {}
    platform::SceneObject& Transform() const override { return *_screenParent; }
    bool SwitchesScreens() const override { return false; }
    Task<> AddAsync(Ref<ILayerItem> screen) override;
    void Add(Ref<ILayerItem> screen) override;
    Task<> RemoveAsync(Ref<ILayerItem> screen) override { return screen->HideInLayerAsync(); }
    void Remove(Ref<ILayerItem> screen) override { screen->HideInLayer(); }

private:
    platform::Handle<platform::SceneObject> _screenParent;
};

/// The layers of the screen. src/screens/README.md says what stands where.
enum class UiLayers {
    None = 0,
    DefaultOverlay,
    DefaultStack,
    SubstrateOverlay,
    TurnNotifications,
    UnderPopupStack,
    HeaderOverlay,
    Loading,
    PopupStack,
    UpperPopupStack,
    Fade
};
BOOST_DESCRIBE_ENUM(UiLayers, None, DefaultOverlay, DefaultStack, SubstrateOverlay, TurnNotifications, UnderPopupStack,
                    HeaderOverlay, Loading, PopupStack, UpperPopupStack, Fade)

enum class LayerType { Stack = 0, Overlay = 1 };
BOOST_DESCRIBE_ENUM(LayerType, Stack, Overlay)

struct LayerConfig {
    UiLayers Id = UiLayers::None;
    engine::LayerType LayerType = engine::LayerType::Stack;
    int Order = 0;   // higher ones cover lower ones
    BOOST_DESCRIBE_CLASS(LayerConfig, (), (Id, LayerType, Order), (), ())
};

/// The same list for a host that keeps it in a file of its own. The game's stands in ScreenSystemConfig.json.
struct UiLayersFactoryConfig {
    std::vector<LayerConfig> Configs;
    BOOST_DESCRIBE_CLASS(UiLayersFactoryConfig, (), (Configs), (), ())
};

class IUiLayerService : public virtual Object {
public:
    virtual IScreenLayer& GetLayer(UiLayers id) = 0;
};

/// Makes a canvas for each layer. A missing one is an error.
class UiLayersFactory final : public IUiLayerService {
public:
    UiLayersFactory(platform::UserInterface& ui, platform::SceneObject& parent,
                    const std::vector<LayerConfig>& layerConfigs);
    IScreenLayer& GetLayer(UiLayers id) override;
    /// In the order of their configuration.
    auto Layers() const { return std::views::values(_layers); }

private:
    ZKDictionary<UiLayers, Ref<IScreenLayer>> _layers;
};

}   // namespace engine
