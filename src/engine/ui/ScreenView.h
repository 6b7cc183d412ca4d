#pragma once
#include "engine/Fwd.h"
#include "platform/scene/Component.h"

namespace engine {

class IScreen;

/// What stands at the root of a screen's template.
class IScreenView : public virtual Object {
public:
    /// The screen that shows the view, or none while it lies in the pool.
    virtual IScreen* GetPresenter() const = 0;
    virtual void SetPresenter(IScreen* presenter) = 0;
    virtual platform::SceneObject& Transform() = 0;
};

/// The base of a screen's view: `class HeroScreen : public ScreenView<HeroScreenPresenter>`. Its template is named
/// after the class. Views are used again by later screens, which each get `OnPresenterSet`.
template <class T>
class ScreenView : public platform::Component, public IScreenView {
public:
    IScreen* GetPresenter() const final { return _screen; }
    void SetPresenter(IScreen* presenter) final {
        _presenter = presenter ? &dynamic_cast<T&>(*presenter) : nullptr;
        _screen = presenter;
        if (_presenter) OnPresenterSet(*_presenter);
    }
    platform::SceneObject& Transform() final { return Owner(); }

protected:
    T* Presenter() const noexcept { return _presenter; }
    virtual void OnPresenterSet(T&) {}

private:
    IScreen* _screen = nullptr;
    T* _presenter = nullptr;
};

}   // namespace engine
