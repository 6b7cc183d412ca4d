#pragma once
#include <functional>
#include <iterator>
#include <list>
#include <ranges>
#include <stdexcept>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

namespace base {

/// A vector whose queries answer with new lists.
template <class T>
class ZKList : public std::vector<T> {
public:
    using std::vector<T>::vector;

    template <class Match>
    ZKList FindAll(Match match) const {
        ZKList found;
        for (const T& item : *this)
            if (match(item)) found.push_back(item);
        return found;
    }
    template <class Converter>
    auto ConvertAll(Converter converter) const {
        ZKList<std::decay_t<std::invoke_result_t<Converter&, const T&>>> converted;
        converted.reserve(this->size());
        for (const T& item : *this) converted.push_back(converter(item));
        return converted;
    }
    ZKList GetRange(std::size_t index, std::size_t count) const {
        if (index > this->size() || count > this->size() - index)
            throw std::out_of_range("GetRange: the range ends behind the list");
        const auto first = this->begin() + static_cast<std::ptrdiff_t>(index);
        return ZKList(first, first + static_cast<std::ptrdiff_t>(count));
    }
};

/// A hash map that enumerates its entries in the order in which they were added. Weighted draws, the layout of stored
/// data and the order of layers rely on that order. Entries never move in memory.
template <class TKey, class TValue, class Hash = std::hash<TKey>, class Equal = std::equal_to<TKey>>
class ZKDictionary {
    using Entries = std::list<std::pair<const TKey, TValue>>;

public:
    using key_type = TKey;
    using mapped_type = TValue;
    using value_type = typename Entries::value_type;
    using iterator = typename Entries::iterator;
    using const_iterator = typename Entries::const_iterator;

    ZKDictionary() = default;
    ZKDictionary(std::initializer_list<value_type> entries) {
        for (const auto& [key, value] : entries) Add(key, value);
    }
    ZKDictionary(const ZKDictionary& other) {
        for (const auto& [key, value] : other) Add(key, value);
    }
    ZKDictionary(ZKDictionary&& other) noexcept { Swap(other); }
    ZKDictionary& operator=(ZKDictionary other) noexcept {
        Swap(other);
        return *this;
    }

    /// Refuses a key that is there already.
    TValue& Add(TKey key, TValue value) {
        if (Find(key)) throw std::invalid_argument("Add: the dictionary holds this key already" + Shown(key));
        return Append(std::move(key), std::move(value));
    }
    /// Replaces the value of the key, or adds it.
    TValue& Set(TKey key, TValue value) {
        if (TValue* known = Find(key)) return *known = std::move(value);
        return Append(std::move(key), std::move(value));
    }
    TValue* Find(const TKey& key) {
        const auto found = _index.find(key);
        return found == _index.end() ? nullptr : &(*found)->second;
    }
    const TValue* Find(const TKey& key) const { return const_cast<ZKDictionary*>(this)->Find(key); }
    TValue& At(const TKey& key) {
        if (TValue* known = Find(key)) return *known;
        throw std::out_of_range("At: the dictionary does not hold the key" + Shown(key));
    }
    const TValue& At(const TKey& key) const { return const_cast<ZKDictionary*>(this)->At(key); }
    bool ContainsKey(const TKey& key) const { return Find(key) != nullptr; }

    bool Remove(const TKey& key) {
        const auto found = _index.find(key);
        if (found == _index.end()) return false;
        const iterator entry = *found;
        _index.erase(found);
        _entries.erase(entry);
        return true;
    }
    void Clear() noexcept {
        _index.clear();
        _entries.clear();
    }

    std::size_t Count() const noexcept { return _entries.size(); }
    bool IsEmpty() const noexcept { return _entries.empty(); }
    // As other containers say it, for what serves them all.
    std::size_t size() const noexcept { return Count(); }
    bool empty() const noexcept { return IsEmpty(); }
    iterator begin() noexcept { return _entries.begin(); }
    iterator end() noexcept { return _entries.end(); }
    const_iterator begin() const noexcept { return _entries.begin(); }
    const_iterator end() const noexcept { return _entries.end(); }

    friend bool operator==(const ZKDictionary& a, const ZKDictionary& b) { return a._entries == b._entries; }

private:
    // The index holds no second copy of a key: it hashes and compares through the entry.
    struct KeyHash : Hash {
        using is_transparent = void;
        std::size_t operator()(const TKey& key) const { return Hash::operator()(key); }
        std::size_t operator()(iterator entry) const { return Hash::operator()(entry->first); }
    };
    struct KeyEqual {
        using is_transparent = void;
        static const TKey& Of(const TKey& key) { return key; }
        static const TKey& Of(iterator entry) { return entry->first; }
        bool operator()(const auto& a, const auto& b) const { return Equal{}(Of(a), Of(b)); }
    };

    TValue& Append(TKey key, TValue value) {
        _entries.emplace_back(std::move(key), std::move(value));
        try {
            _index.insert(std::prev(_entries.end()));
        } catch (...) {
            _entries.pop_back();
            throw;
        }
        return _entries.back().second;
    }
    void Swap(ZKDictionary& other) noexcept {
        _entries.swap(other._entries);
        _index.swap(other._index);
    }
    static std::string Shown(const TKey& key) {
        if constexpr (std::is_convertible_v<const TKey&, std::string>) return " \"" + std::string(key) + "\"";
        else if constexpr (std::is_arithmetic_v<TKey>) return " " + std::to_string(key);
        else return {};
    }

    Entries _entries;
    std::unordered_set<iterator, KeyHash, KeyEqual> _index;
};

/// The items of any range, copied.
template <std::ranges::input_range Source>
auto ToZKList(const Source& source) {
    ZKList<std::ranges::range_value_t<Source>> list;
    for (const auto& item : source) list.push_back(item);
    return list;
}

/// Each item under the key that `keySelector` finds for it; two items with one key are refused. A comparer tells keys
/// apart in its own way: called with one key it gives the hash, with two whether they are equal.
template <std::ranges::input_range Source, class KeySelector, class ElementSelector = std::identity, class... Comparer>
auto ToZKDictionary(const Source& source, KeySelector keySelector, ElementSelector elementSelector = {}, Comparer...) {
    using Item = const std::ranges::range_value_t<Source>&;
    ZKDictionary<std::decay_t<std::invoke_result_t<KeySelector&, Item>>,
                 std::decay_t<std::invoke_result_t<ElementSelector&, Item>>, Comparer..., Comparer...>
        dictionary;
    for (const auto& item : source) dictionary.Add(std::invoke(keySelector, item), std::invoke(elementSelector, item));
    return dictionary;
}

}   // namespace base
