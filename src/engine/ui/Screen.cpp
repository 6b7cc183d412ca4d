#include "engine/ui/Screen.h"

#include <stdexcept>

#include "base/log/EngineLog.h"
#include "engine/diagnostics/Profile.h"
#include "engine/precedents/PrecedentRegistry.h"
#include "engine/runtime/Cancel.h"
#include "engine/ui/InteractableGates.h"
#include "engine/ui/ScreenConfigs.h"
#include "engine/ui/ScreenPool.h"
#include "engine/ui/ScreenUtils.h"

namespace engine {
namespace {

/// A popup may open by itself, where a finger is just coming down for something else. `PointerInput` keeps off only the
/// second tap of a pair, but from all that has just appeared.
constexpr float kRestOfPopup = 0.3f;

bool IsPopup(IUiLayerService& layers, const IScreenLayer* layer) {
    return layer == &layers.GetLayer(UiLayers::PopupStack) || layer == &layers.GetLayer(UiLayers::UpperPopupStack);
}

}   // namespace

Task<> WaitShowAsync(Ref<IScreen> screen) {
    co_await screen->EntryTask();
    Task<> show = screen->ShowEventStream().Value();
    if (!show) show = co_await screen->ShowEventStream().NextAsync(screen->Ct());
    co_await show;
}

void ScreenBase::AfterInitialize() {
    _interactableGate = &Container().Get<IUiInteractableGate>();
    _screenPool = &Container().Get<IScreenPool>();
    auto& configs = Container().Get<ScreenConfigs>();
    const auto& config = configs.Get(Context().Info().Id);
    const auto* preset = config.GetTransformPresetOrDefault(
        DataStorage().GetOrDefault<std::string>(ScreenPrecedentArgNames::TransformPresetId));
    const UiLayers layer = preset ? preset->LayerId : config.DefaultLayer;
    _layer = &Container().Get<IUiLayerService>().GetLayer(layer);
    configs.Opened.Raise({*this, std::string(Context().Info().Id), Context().Opener(), layer});
    Forget(AddToLayerAsync(), "a screen that joins its layer");
}

Task<> ScreenBase::AddToLayerAsync() {
    if (!co_await Context().EnteredAsync()) co_return;
    try {
        co_await _layer->AddAsync(Ref<ILayerItem>(this));
    } catch (...) {
        CompletionSource().TrySetException(std::current_exception());
    }
}

CancellationToken ScreenBase::VisibilityCt() const {
    return _visibilityCts ? _visibilityCts->Token() : CancellationToken::Cancelled();
}

bool ScreenBase::CanBeShown() const { return !Ct().IsCancelled() && Context().IsOpen(); }

std::optional<Arguments> ScreenBase::ShowArgs() {
    Arguments args;
    return DataStorage().TryGet(ScreenPrecedentArgNames::ShowArgs, args) ? std::optional(std::move(args))
                                                                         : std::nullopt;
}

void ScreenBase::FailWithoutView() const {
    throw std::logic_error(_viewName + " is not shown now, so its presenter has no View(); use it from Show to Hide");
}

bool ScreenBase::HasFailedToShow() const {
    const Task<>& show = _shows.Value();
    return show && show.IsDone() && show.Status() != TaskStatus::Succeeded;
}

void ScreenBase::ShowView() {
    const OwnerGuard owner(*this);
    _visibilityCts.emplace(Ct());
    _view = &_screenPool->Rent(_viewName, _layer->Transform(), Container());
    _view->SetPresenter(this);
}

void ScreenBase::ReturnView() {
    // First, while the view is there: what plays on it may want to tidy up.
    TryCancelDisposeNull(_visibilityCts);
    if (IScreenView* view = std::exchange(_view, nullptr)) _screenPool->Return(*view);
}

// A toast that comes or goes takes no tap from the button below it.
UsingToken ScreenBase::HoldFingers() const {
    return _layer->SwitchesScreens() ? _interactableGate->Use() : UsingToken();
}

void ScreenBase::ShowInLayer() { Forget(ShowBy(&LifecycleMethods::InvokeNow), "showing a screen"); }
Task<> ScreenBase::ShowInLayerAsync() { return ShowBy(&LifecycleMethods::InvokeAsync); }

// A screen that cannot be shown ends with that failure, whoever asked for the show: it may be a popup that has just
// closed.
Task<> ScreenBase::ShowBy(Invoke invoke) {
    Task<> show;
    {
        PROFILE_NAMED(_viewName);
        const ScopedUse hold(HoldFingers());
        try {
            ShowView();
            if (IsPopup(Container().Get<IUiLayerService>(), _layer))
                Forget(RestFingersAsync(Container().Get<IUiInteractableGate>(), Container().Get<Frames>(), kRestOfPopup,
                                        VisibilityCt()),
                       "the rest after a popup has opened");
            show = PlayInAsync(invoke);
        } catch (...) {
            show = Task<>::FromError(std::current_exception());
        }
        _shows.Set(show);
    }
    co_await show.EndAsync();
    if (show.Status() != TaskStatus::Succeeded) Context().EndLike(show);
}

Task<> ScreenBase::PlayInAsync(Invoke invoke) {
    const CancellationToken visibility = VisibilityCt();
    const auto args = ShowArgs();
    try {
        co_await (Context().Info().Show.*invoke)(*this, args ? &*args : nullptr);
    } catch (const OperationCancelled&) {
        if (!visibility.IsCancelled()) throw;   // else it was covered on its way in, and will come again
    }
}

void ScreenBase::HideInLayer() {
    if (!_view) return;
    const ScopedUse hold(HoldFingers());
    try {
        const OwnerGuard owner(*this);
        if (!HasFailedToShow()) Context().Info().Hide.InvokePlainNow(*this, nullptr);
    } catch (const OperationCancelled&) {
    } catch (...) {   // it goes all the same
        EngineLog::Error(std::current_exception(), "hiding a screen");
    }
    _hides.Set(Task<>::Done());
    ReturnView();
}

Task<> ScreenBase::HideInLayerAsync() {
    if (!_view) co_return;
    const CancellationToken visibility = VisibilityCt();
    const Task<> hide = PlayOutAsync();
    _hides.Set(hide);
    try {
        co_await hide;
    } catch (const OperationCancelled&) {   // its flow ends while it slides out: it has gone, and nobody waits for it
    }
    if (visibility.IsCancelled()) co_return;   // it has ended meanwhile and gave the view back
    const ScopedUse hold(HoldFingers());
    ReturnView();
}

Task<> ScreenBase::PlayOutAsync() {
    try {
        if (!HasFailedToShow()) co_await Context().Info().Hide.InvokeAsync(*this, nullptr);
    } catch (const OperationCancelled&) {
    } catch (...) {   // it goes all the same
        EngineLog::Error(std::current_exception(), "hiding a screen");
    }
}

void ScreenBase::Dispose() {
    if (_layer) {
        _layer->Remove(Ref<ILayerItem>(this));
        ReturnView();   // it may have been on its way out
    }
    Precedent::Dispose();
}

Task<> ScreenBase::DisposeAsync() {
    if (_layer) co_await _layer->RemoveAsync(Ref<ILayerItem>(this));
    co_await Precedent::DisposeAsync();
}

}   // namespace engine
