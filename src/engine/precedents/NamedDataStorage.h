/*
 * Two maps of Value, one keyed by name and one by type, with the same set of operations. Reads go
 * through a private Find that yields a pointer into the map or null. They differ in how they treat
 * a miss: Get raises an error, TryGet answers false, GetOrDefault makes a T().
 */
#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>

#include "base/TypeName.h"
#include "engine/precedents/Value.h"

namespace engine {

/// Things handed along under a name, from whoever starts a flow to the flow.
class NamedDataStorage : public virtual Object {
public:
    /// Raises an error when the name is missing or holds another type.
    template <class T>
    T Get(const std::string& name) const {
        if (const Value* value = Find(name)) return value->As<T>();
        FailMissing(name);
    }
    template <class T>
    bool TryGet(const std::string& name, T& data) const {
        const Value* value = Find(name);
        // On a miss the caller's variable keeps what it held.
        if (value) data = value->As<T>();
        return value != nullptr;
    }
    template <class T>
    T GetOrDefault(const std::string& name) const {
        const Value* value = Find(name);
        // The default stands in for a missing name only; a value of another type still goes
        // through As, just as in Get.
        return value ? value->As<T>() : T();
    }
    bool Has(const std::string& name) const { return Find(name) != nullptr; }
    // A second Set under the same name replaces the first.
    void Set(const std::string& name, Value data) { _dictionary[name] = std::move(data); }
    bool TryRemove(const std::string& name) { return _dictionary.erase(name) > 0; }

private:
    [[noreturn]] static void FailMissing(const std::string& name);
    const Value* Find(const std::string& name) const {
        const auto found = _dictionary.find(name);
        // The pointer outlives later insertions, since a rehash does not move the elements, but
        // not the removal of this entry.
        return found == _dictionary.end() ? nullptr : &found->second;
    }
    std::unordered_map<std::string, Value> _dictionary;
};

/// At most one thing of each type, such as the extra data of a tile.
class TypedDataStorage : public virtual Object {
public:
    template <class T>
    T Get() const {
        if (const Value* value = Find(KeyOf<T>())) return value->As<T>();
        FailMissing(TypeName<T>());
    }
    template <class T>
    bool TryGet(T& data) const {
        const Value* value = Find(KeyOf<T>());
        if (value) data = value->As<T>();
        return value != nullptr;
    }
    template <class T>
    T GetOrDefault() const {
        const Value* value = Find(KeyOf<T>());
        return value ? value->As<T>() : T();
    }
    template <class T>
    bool Has() const {
        return Find(KeyOf<T>()) != nullptr;
    }
    template <class T>
    void Set(T data) {
        // The key comes from T as the caller names it, not from the run-time type of the object,
        // so readers must ask with the same T.
        _dictionary[KeyOf<T>()] = Value(std::move(data));
    }
    template <class T>
    bool TryRemove() {
        return _dictionary.erase(KeyOf<T>()) > 0;
    }

private:
    [[noreturn]] static void FailMissing(std::string_view typeName);
    const Value* Find(TypeKey key) const {
        const auto found = _dictionary.find(key);
        return found == _dictionary.end() ? nullptr : &found->second;
    }
    std::unordered_map<TypeKey, Value> _dictionary;
};

}   // namespace engine
