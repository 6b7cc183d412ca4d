#pragma once
#include <string>

#include "base/JsonFwd.h"
#include "base/TypeName.h"
#include "engine/precedents/Precedent.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Templates;
}

namespace engine {

class IAssetProvider;

/// What stands at the root of a scene precedent's template.
class ISceneView : public virtual Object {
public:
    virtual void SetPresenter(IPrecedent& presenter) = 0;
    virtual platform::SceneObject& GetSceneObject() = 0;
};

/// `class BattleScene : public SceneView<BattleScenePresenter>`
template <class T>
class SceneView : public platform::Component, public ISceneView {
public:
    void SetPresenter(IPrecedent& presenter) final {
        _presenter = &dynamic_cast<T&>(presenter);
        OnPresenterSet();
    }
    platform::SceneObject& GetSceneObject() final { return Owner(); }

protected:
    T& Presenter() const noexcept { return *_presenter; }
    virtual void OnPresenterSet() {}

private:
    T* _presenter = nullptr;
};

class ISceneViewLoader : public virtual Object {
public:
    /// A new instance of the template with the name of the view's class. Its components get their `Inject` from
    /// `services`.
    virtual ISceneView& Load(std::string_view viewName, Container& services) = 0;
    virtual void Free(ISceneView& view) = 0;
};

/// Written in content/config/ViewLoaderConfig.json.
class ViewLoaderConfig : public virtual Object {
public:
    std::string TemplatesPath;
    BOOST_DESCRIBE_CLASS(ViewLoaderConfig, (), (TemplatesPath), (), ())
};

/// Registered with `registry.System<SceneViewLoader, ISceneViewLoader>()`.
class SceneViewLoader final : public ISceneViewLoader {
public:
    SceneViewLoader(ViewLoaderConfig& config, IAssetProvider& assets, platform::Templates& templates)
        : _config(config), _assets(assets), _templates(templates) {}
    ISceneView& Load(std::string_view viewName, Container& services) override;
    void Free(ISceneView& view) override;

private:
    ViewLoaderConfig& _config;
    IAssetProvider& _assets;
    platform::Templates& _templates;
};

/// A flow with a view of its own in the scene: there before the entry, gone with the end.
template <class T>
class ScenePrecedent : public Precedent {
public:
    void Dispose() override {
        if (T* view = _view.Get()) _viewLoader->Free(*view);
        Precedent::Dispose();
    }

protected:
    void AfterInitialize() override {
        base::Container& services = Container();
        _viewLoader = &services.Get<ISceneViewLoader>();
        T& view = dynamic_cast<T&>(_viewLoader->Load(WithoutNamespace(TypeName<T>()), services));
        _view = view;
        view.SetPresenter(*this);
    }
    /// None once the precedent has ended, while its entry may still be running.
    T* View() const noexcept { return _view.Get(); }

private:
    ISceneViewLoader* _viewLoader = nullptr;
    platform::Handle<T> _view;
};

}   // namespace engine
