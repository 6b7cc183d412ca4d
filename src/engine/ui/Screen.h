#pragma once
#include <optional>
#include <string>

#include "base/tasks/Sources.h"
#include "engine/precedents/Lifecycle.h"
#include "engine/precedents/Precedent.h"
#include "engine/ui/ScreenLayers.h"
#include "engine/ui/ScreenView.h"

namespace engine {

class IScreenPool;
class IUsingSyncGate;
class UsingToken;

/// Which layer a screen stands on.
class ScreenConfig : public virtual Object {
public:
    struct ScreenTransformPreset {
        std::string Id, LayerId;
        BOOST_DESCRIBE_CLASS(ScreenTransformPreset, (), (Id, LayerId), (), ())
    };
    std::string DefaultLayer;
    std::vector<ScreenTransformPreset> TransformPresets;   // other layers, for callers that ask for them
    BOOST_DESCRIBE_CLASS(ScreenConfig, (), (DefaultLayer, TransformPresets), (), ())

    const ScreenTransformPreset* GetTransformPresetOrDefault(std::string_view id) const;
};

/// A screen as those see it who opened it.
class IScreen : public virtual IPrecedent {
public:
    /// The latest show, a task that ends when the screen has played its way in; none before the first.
    virtual const ReactiveProperty<Task<>>& ShowEventStream() const = 0;
    virtual const ReactiveProperty<Task<>>& HideEventStream() const = 0;
    /// Lives while the screen is shown; cancelled when it is covered, leaves or ends.
    virtual CancellationToken VisibilityCt() const = 0;
};

/// Waits until the screen has been shown.
Task<> WaitShowAsync(Ref<IScreen> screen);

/// What all screens do: after its entry a screen joins its layer, which decides when it is seen. Each time it comes it
/// gets a view and a public `Show` or `ShowAsync` runs with the show arguments; each time it goes a public `Hide` or
/// `HideAsync` runs while the view is still there. `Show` comes again when what covered the screen has left, so it must
/// be repeatable; `Hide` does not come after a `Show` that failed. Ending by a result hides it at once, so an
/// asynchronous `HideAsync` is only played when the screen is covered or ended by `DisposeAsync`.
class ScreenBase : public Precedent, public virtual IScreen, public ILayerItem {
public:
    const ReactiveProperty<Task<>>& ShowEventStream() const final { return _shows; }
    const ReactiveProperty<Task<>>& HideEventStream() const final { return _hides; }
    CancellationToken VisibilityCt() const final;

    void Dispose() override;
    Task<> DisposeAsync() override;

    bool CanBeShown() const final;
    void ShowInLayer() final;
    Task<> ShowInLayerAsync() final;
    void HideInLayer() final;
    Task<> HideInLayerAsync() final;

protected:
    explicit ScreenBase(std::string viewName) : _viewName(std::move(viewName)) {}
    void AfterInitialize() override;

    [[noreturn]] void FailWithoutView() const;

    IScreenView* _view = nullptr;

private:
    bool HasFailedToShow() const;
    Task<> AddToLayerAsync();
    void ShowView();
    void ReturnView();
    UsingToken HoldFingers() const;
    using Invoke = Task<Value> (LifecycleMethods::*)(Object&, const Arguments*) const;
    Task<> ShowBy(Invoke invoke);
    Task<> PlayInAsync(Invoke invoke);
    Task<> PlayOutAsync();
    std::optional<Arguments> ShowArgs();

    std::string _viewName;
    IScreenPool* _screenPool = nullptr;
    IUsingSyncGate* _interactableGate = nullptr;
    IScreenLayer* _layer = nullptr;
    std::optional<CancellationSource> _visibilityCts;   // exactly while there is a view
    ReactiveProperty<Task<>> _shows, _hides;
};

/// The base of a screen's presenter: `class HeroScreenPresenter : public Screen<HeroScreen>`.
template <class T>
class Screen : public ScreenBase {
protected:
    Screen() : ScreenBase(std::string(WithoutNamespace(TypeName<T>()))) {}
    /// Only while the screen is shown.
    T& View() const {
        if (!_view) FailWithoutView();
        return dynamic_cast<T&>(*_view);
    }
    bool HasView() const noexcept { return _view != nullptr; }
};

}   // namespace engine
