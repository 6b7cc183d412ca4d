#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace base {

template <class T>
class IObjectPool {
public:
    virtual ~IObjectPool() = default;
    virtual std::unique_ptr<T> Rent() = 0;
    /// Takes back what was rented.
    virtual void Return(std::unique_ptr<T> object) = 0;
};

/// An object on loan; it goes back to its pool once, at the latest when this handle ends. The pool must outlive it.
template <class T>
class [[nodiscard]] PooledObject {
public:
    PooledObject(IObjectPool<T>& pool, std::unique_ptr<T> value) noexcept : _pool(&pool), _value(std::move(value)) {}
    PooledObject(PooledObject&&) noexcept = default;
    PooledObject& operator=(PooledObject&& other) {
        Dispose();
        _pool = other._pool;
        _value = std::move(other._value);
        return *this;
    }
    ~PooledObject() { Dispose(); }

    T& Value() const noexcept { return *_value; }
    T* operator->() const noexcept { return _value.get(); }

    void Dispose() {
        if (_value) _pool->Return(std::move(_value));
    }

private:
    IObjectPool<T>* _pool;
    std::unique_ptr<T> _value;
};

/// Keeps used objects for the next taker, last in, first out. Any thread may rent and return; objects are made and
/// cleared outside the lock.
template <class T>
class ObjectPool : public IObjectPool<T> {
public:
    using Creator = std::function<std::unique_ptr<T>()>;
    using Clear = std::function<void(T&)>;

    explicit ObjectPool(Clear clear = {}) : ObjectPool([] { return std::make_unique<T>(); }, std::move(clear)) {}
    ObjectPool(Creator creator, Clear clear) : _creator(std::move(creator)), _clear(std::move(clear)) {}

    std::unique_ptr<T> Rent() override {
        {
            const std::lock_guard lock(_lock);
            if (!_objects.empty()) {
                std::unique_ptr<T> object = std::move(_objects.back());
                _objects.pop_back();
                return object;
            }
        }
        return _creator();
    }
    PooledObject<T> RentFixed() { return PooledObject<T>(*this, Rent()); }

    void Return(std::unique_ptr<T> object) override {
        if (!object) return;
        if (_clear) _clear(*object);
        const std::lock_guard lock(_lock);
        _objects.push_back(std::move(object));
    }

private:
    std::mutex _lock;
    std::vector<std::unique_ptr<T>> _objects;
    Creator _creator;
    Clear _clear;
};

}   // namespace base
