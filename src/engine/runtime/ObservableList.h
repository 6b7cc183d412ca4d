#pragma once
#include <cstddef>
#include <utility>
#include <vector>

#include "base/Event.h"
#include "base/Object.h"
#include "engine/Fwd.h"

namespace engine {

/// A list that tells what happens to it. What is shown of it follows by itself.
template <class T>
class ObservableList : public virtual Object {
public:
    ObservableList() = default;
    explicit ObservableList(std::vector<T> items) : _items(std::move(items)) {}
    const std::vector<T>& Items() const noexcept { return _items; }

    void Insert(std::size_t index, T item) {
        _items.insert(_items.begin() + static_cast<std::ptrdiff_t>(index), std::move(item));
        Changed.Raise(index);
    }
    void Add(T item) { Insert(_items.size(), std::move(item)); }
    void Replace(std::size_t index, T item) {
        _items.at(index) = std::move(item);
        Replaced.Raise(index);
    }
    void RemoveAt(std::size_t index) {
        _items.erase(_items.begin() + static_cast<std::ptrdiff_t>(index));
        Changed.Raise(index);
    }
    void Clear() {
        _items.clear();
        Changed.Raise(0);
    }

    Event<std::size_t> Replaced;   // one item
    Event<std::size_t> Changed;    // everything from that index on

private:
    std::vector<T> _items;
};

}   // namespace engine
