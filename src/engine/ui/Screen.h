#pragma once
#include <optional>
#include <string>

#include "base/TypeName.h"
#include "base/tasks/Sources.h"
#include "engine/precedents/Lifecycle.h"
#include "engine/precedents/Precedent.h"
#include "engine/ui/ScreenLayers.h"
#include "engine/ui/ScreenView.h"

namespace base {
class IUsingSyncGate;
class UsingToken;
}   // namespace base

namespace engine {

class IScreenPool;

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

/// The base of a screen's presenter: `class HeroScreenPresenter : public Screen<HeroScreen>`, or
/// `Screen<ConfirmScreen, bool>` if its caller waits for an answer.
template <class T, class TAnswer = void>
class Screen : public ScreenBase {
public:
    using ViewType = T;
    using AnswerType = TAnswer;

protected:
    Screen() : ScreenBase(std::string(WithoutNamespace(TypeName<T>()))) {}
    /// Only while the screen is shown.
    T& View() const {
        if (!_view) FailWithoutView();
        return dynamic_cast<T&>(*_view);
    }
    bool HasView() const noexcept { return _view != nullptr; }

    /// Ends the screen. Its caller goes on when the view has gone. Only the first answer counts.
    void Answer()
        requires std::is_void_v<TAnswer>
    {
        ScreenBase::CompletionSource().TryComplete();
    }
    template <class A = TAnswer>
        requires(!std::is_void_v<A>)
    void Answer(std::type_identity_t<A> answer) {
        ScreenBase::CompletionSource().TrySetResult(std::move(answer));
    }
    /// Ends the screen with a failure, which its caller gets.
    void Fail(std::exception_ptr error) { ScreenBase::CompletionSource().TrySetException(std::move(error)); }

private:
    using ScreenBase::CompletionSource;   // takes a result of any type
};

}   // namespace engine
