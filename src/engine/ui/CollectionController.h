#pragma once
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/runtime/ObservableList.h"
#include "engine/runtime/SceneObjectPool.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace engine {

/// The view of one item of a list.
template <class TModel>
class CollectionItemController : public platform::Component {
public:
    const TModel& Model() const noexcept { return _model; }
    /// Derived views redraw themselves.
    virtual void SetModel(TModel model) { _model = std::move(model); }

private:
    TModel _model{};
};

/// Shows a list as a row of item views: the base of the two kinds below. A presenter binds it when its screen shows and
/// unbinds it when the screen hides.
template <class TController, class TModel>
class CollectionController : public virtual Object {
public:
    /// The views in the order of the items; hidden ones too.
    const std::vector<TController*>& Controllers() const noexcept { return _controllers; }

    void Bind(const std::vector<TModel>& collection) {
        Unbind();
        HideUnused(collection.size());
        ShowFrom(0, collection);
    }
    void Bind(ObservableList<TModel>& collection) {
        Bind(collection.Items());
        _onReplaced = collection.Replaced.Subscribe([this, &collection](std::size_t index) {
            if (index < _shown) Hide(index);
            Show(index, collection.Items()[index]);
        });
        _onChanged = collection.Changed.Subscribe(
            [this, &collection](std::size_t index) { ShowFrom(index, collection.Items()); });
    }
    void Unbind() {
        _onReplaced.Remove();
        _onChanged.Remove();
        HideFrom(0);
    }

protected:
    /// Before each time it shows an item.
    virtual void Initialize(TController&) {}
    virtual void OnItemShow(TController& controller) { Subscribe(controller); }
    virtual void OnItemHide(TController& controller) { Unsubscribe(controller); }
    virtual void Subscribe(TController&) {}
    virtual void Unsubscribe(TController&) {}

    /// Makes sure that there is a view for this place, and that it can be seen.
    virtual TController& Provide(std::size_t index) = 0;
    /// Before anything is shown: a template may show all its views.
    virtual void HideUnused(std::size_t /*count*/) {}
    /// The view is not needed any more. They go from the end.
    virtual void GiveBack(std::size_t index) = 0;

    std::vector<TController*> _controllers;

private:
    void Show(std::size_t index, const TModel& model) {
        TController& controller = Provide(index);
        Initialize(controller);
        controller.SetModel(model);
        OnItemShow(controller);
    }
    void Hide(std::size_t index) { OnItemHide(*_controllers[index]); }
    // Whatever changed, every view from there on gets the item that now stands at its place.
    void ShowFrom(std::size_t first, const std::vector<TModel>& items) {
        for (std::size_t i = first; i < std::min(_shown, items.size()); ++i) Hide(i);
        HideFrom(items.size());
        for (std::size_t i = first; i < items.size(); ++i) {
            Show(i, items[i]);
            _shown = std::max(_shown, i + 1);
        }
    }
    void HideFrom(std::size_t first) {
        while (_shown > first) {
            --_shown;
            Hide(_shown);
            GiveBack(_shown);
        }
    }

    std::size_t _shown = 0;
    Subscription _onReplaced, _onChanged;
};

/// Works on views that the screen's template holds. It must have as many as the longest list.
template <class TController, class TModel>
class StaticCollectionController : public CollectionController<TController, TModel> {
public:
    explicit StaticCollectionController(std::vector<TController*> controllers) {
        this->_controllers = std::move(controllers);
    }

protected:
    TController& Provide(std::size_t index) override {
        if (index >= this->_controllers.size()) {
            throw std::out_of_range("The template has views for " + std::to_string(this->_controllers.size()) +
                                    " items, but the list is longer; add more of them there");
        }
        this->_controllers[index]->Owner().SetActive(true);
        return *this->_controllers[index];
    }
    void HideUnused(std::size_t count) override {
        for (std::size_t i = count; i < this->_controllers.size(); ++i) GiveBack(i);
    }
    void GiveBack(std::size_t index) override { this->_controllers[index]->Owner().SetActive(false); }
};

/// Rents its views.
template <class TController, class TModel>
class DynamicCollectionController : public CollectionController<TController, TModel> {
public:
    DynamicCollectionController(ISceneObjectPool& pool, platform::SceneObject& root, std::string templateName)
        : _pool(pool), _root(root), _template(std::move(templateName)) {}

protected:
    TController& Provide(std::size_t index) override {
        if (index == this->_controllers.size()) {
            platform::SceneObject& object = _pool.Rent(_template, &_root);
            object.SetActive(true);
            object.SetSiblingIndex(static_cast<int>(index));
            TController* controller = object.template Get<TController>();
            if (!controller)
                throw std::runtime_error("The root of " + _template + " has no " +
                                         std::string(TypeName<TController>()));
            this->_controllers.push_back(controller);
        }
        return *this->_controllers[index];
    }
    void GiveBack(std::size_t index) override {
        _pool.Return(_template, this->_controllers[index]->Owner());
        this->_controllers.pop_back();
    }

private:
    ISceneObjectPool& _pool;
    platform::SceneObject& _root;
    std::string _template;
};

}   // namespace engine
