/*
 * Keeps running counts of objects, methods and pointers, and a list of watched collections, in
 * process-wide tables that each have a mutex of their own. Counting calls change the current side
 * of a table, and `DoSnapshot` copies it to a second side, against which the comparing reports
 * work. A report gathers its rows under the lock, releases it, and leaves sorting, cutting and
 * formatting to `Print`. The mutexes are not recursive, so code that holds one must not call a
 * function that locks the same table.
 */
#include "base/objects/ObjectCounter.h"

#include <fmt/format.h>

#include <algorithm>
#include <boost/core/demangle.hpp>
#include <mutex>
#include <vector>

#include "base/log/Logger.h"

namespace base {
namespace {

using Info = ObjectCounter::WeakReferenceInfo;

/// What is counted now, and what was at the last snapshot.
template <class Key>
struct Table {
    std::mutex Lock;
    std::map<Key, int> Now, Then;

    // A new key starts at 0, so a decrement without an earlier increment leaves -1. A key that is
    // back at 0 keeps its entry.
    void Change(const Key& key, int by) {
        const std::lock_guard lock(Lock);
        Now[key] += by;
    }
    std::map<Key, int> Copy() {
        const std::lock_guard lock(Lock);
        return Now;
    }
    // The copy is complete before this lock is taken. Changes made between `Copy` and `Keep` are
    // therefore missing from the snapshot and show up as differences later.
    void Keep(std::map<Key, int> copy) {
        const std::lock_guard lock(Lock);
        Then = std::move(copy);
    }
};
struct CollectionTable {
    std::mutex Lock;
    std::vector<std::shared_ptr<Info>> Now;   // in the order in which they were added
    // Sharing the info keeps its name and element types readable after `RemoveWeakObject`. It does
    // not keep the collection itself alive.
    std::vector<std::pair<std::shared_ptr<Info>, int>> Then;
};
struct Tables {
    Table<std::type_index> Types;
    Table<std::string> Methods;
    Table<ObjectCounter::PointerInfo> Pointers;
    CollectionTable Collections;
};
// Made on the first call, which the language makes thread-safe, so static objects of other files
// may count before `main` begins.
Tables& All() {
    static auto* tables = new Tables();   // never destroyed: links may go after it
    return *tables;
}

struct Row {
    std::string Label, SortName, Value;
    int Size;
};

std::string FullName(std::type_index type) { return boost::core::demangle(type.name()); }
// Searches backwards from the first '<', so that colons inside template arguments do not matter:
// "base::Table<std::string>" gives "Table<std::string>". Without a '<' the search starts at the
// end, and without a colon the whole name stays.
std::string ShortName(std::string_view name) {
    const auto begin = name.rfind(':', name.find('<'));
    return std::string(name.substr(begin == name.npos ? 0 : begin + 1));
}

Row RowOf(std::type_index type) { return {FullName(type), ShortName(FullName(type)), {}, 0}; }
Row RowOf(const std::string& method) { return {method, ShortName(method), {}, 0}; }
Row RowOf(const ObjectCounter::PointerInfo& pointer) { return {pointer.Name, pointer.Name, {}, 0}; }

// The title gives the number of all rows, even when `limit` cuts the list: 5 rows with a limit of
// 2 give "5" and two lines.
std::string Print(std::string_view title, std::vector<Row> rows, bool orderByName, int limit) {
    std::ranges::sort(rows, [orderByName](const Row& a, const Row& b) {
        // Rows of equal size fall back to the name. In comparisons the size is the signed change,
        // so growth comes first and shrinkage last.
        return !orderByName && a.Size != b.Size ? a.Size > b.Size : a.SortName < b.SortName;
    });
    std::string text = fmt::format("{} {}:\n", title, rows.size());
    int printed = 0;
    for (const Row& row : rows) {
        text += fmt::format("{} - {}\n", row.Label, row.Value);
        // Tested after the row has been added, which is why a limit of 0 still prints one.
        if (limit != -1 && ++printed >= limit) break;
    }
    return text;
}

// From 3 to 5 gives the text "[3, 5]" and the size 2.
Row Compared(Row row, int then, int now) {
    row.Value = fmt::format("[{}, {}]", then, now);
    row.Size = now - then;
    return row;
}

// Holds the lock only while the rows are copied, so counting threads do not wait for the sorting.
template <class Key>
std::string List(std::string_view title, Table<Key>& table, bool orderByName, int limit) {
    std::vector<Row> rows;
    {
        const std::lock_guard lock(table.Lock);
        for (const auto& [key, count] : table.Now) {
            rows.push_back(RowOf(key));
            rows.back().Value = std::to_string(count);
            rows.back().Size = count;
        }
    }
    return Print(title, std::move(rows), orderByName, limit);
}

template <class Key>
std::string Compare(std::string_view title, Table<Key>& table, bool orderByName, int limit) {
    std::vector<Row> rows;
    {
        const std::lock_guard lock(table.Lock);
        // Going through `Now` is enough: its keys are never removed, so it has every key that
        // `Then` has.
        for (const auto& [key, now] : table.Now) {
            const auto known = table.Then.find(key);
            // A key first counted after the snapshot compares with 0, and so does every key if no
            // snapshot was taken.
            const int then = known == table.Then.end() ? 0 : known->second;
            if (then != now) rows.push_back(Compared(RowOf(key), then, now));
        }
    }
    return Print(title, std::move(rows), orderByName, limit);
}

// The line is not part of the name, so two places in one function that lead to the same type share
// it.
std::string NameOf(const std::source_location& place, std::type_index subject) {
    return fmt::format("{}.{}", place.function_name(), FullName(subject));
}

}   // namespace

ObjectCounter::Link::Link(std::type_index type) : _type(type) { All().Types.Change(type, 1); }
// The entry exists since the constructor and `_type` never changes, so this takes back exactly
// what was added.
ObjectCounter::Link::~Link() { All().Types.Change(_type, -1); }

void ObjectCounter::IncMethodInfo(std::string_view method) { All().Methods.Change(std::string(method), 1); }
void ObjectCounter::DecMethodInfo(std::string_view method) { All().Methods.Change(std::string(method), -1); }
void ObjectCounter::IncMethodInfo(std::span<const std::string> methods) {
    for (const auto& method : methods) IncMethodInfo(method);
}
// Passing the list as its own filter lets every name through. A name that stands there twice is
// taken off twice.
void ObjectCounter::DecMethodInfo(std::span<const std::string> methods) { DecMethodInfo(methods, methods); }
// Names missing from `existing` are left alone: with methods A and B and only B existing, just B
// goes down.
void ObjectCounter::DecMethodInfo(std::span<const std::string> methods, std::span<const std::string> existing) {
    for (const auto& method : methods)
        if (std::ranges::find(existing, method) != existing.end()) DecMethodInfo(method);
}

ObjectCounter::PointerInfo ObjectCounter::CountPointer(const std::source_location& place, std::type_index to,
                                                       std::type_index pointer) {
    PointerInfo info{NameOf(place, to), pointer};
    All().Pointers.Change(info, 1);
    return info;
}

// Looks the key up instead of using `Change`, which would quietly create an entry at -1. A pointer
// that is known can still fall below 0 when it is released too often.
void ObjectCounter::DecPointer(const PointerInfo& pointer) {
    auto& table = All().Pointers;
    const std::lock_guard lock(table.Lock);
    const auto known = table.Now.find(pointer);
    if (known == table.Now.end()) throw std::out_of_range("This pointer was never counted: " + pointer.Name);
    --known->second;
}

// The result is the handle for `RemoveWeakObject`. The entry stays listed after its collection has
// died, until that call.
std::shared_ptr<Info> ObjectCounter::Track(WeakReferenceInfo info, const std::source_location& place) {
    info.Name = NameOf(place, info.DataType);
    auto reference = std::make_shared<WeakReferenceInfo>(std::move(info));
    const std::lock_guard lock(All().Collections.Lock);
    All().Collections.Now.push_back(reference);
    return reference;
}

void ObjectCounter::RemoveWeakObject(const std::shared_ptr<WeakReferenceInfo>& reference) {
    if (!reference) throw std::invalid_argument("wref");
    const std::lock_guard lock(All().Collections.Lock);
    // Compares the addresses of the infos, not their contents. A reference that is no longer
    // listed removes nothing and raises nothing.
    std::erase(All().Collections.Now, reference);
}

std::map<ObjectCounter::PointerInfo, int> ObjectCounter::GetPointerCounterCopy() { return All().Pointers.Copy(); }
std::map<std::type_index, int> ObjectCounter::GetTypeCounterCopy() { return All().Types.Copy(); }
std::map<std::string, int> ObjectCounter::GetMethodCounterCopy() { return All().Methods.Copy(); }

std::vector<std::pair<std::shared_ptr<Info>, int>> ObjectCounter::GetCollectionsCopy() {
    std::vector<std::pair<std::shared_ptr<Info>, int>> copy;
    std::size_t all = 0;
    {
        const std::lock_guard lock(All().Collections.Lock);
        all = All().Collections.Now.size();
        for (const auto& reference : All().Collections.Now)
            if (const int count = reference->CollectionCount(); count >= 0) copy.emplace_back(reference, count);
    }
    // Runs after the lock is released, so that the logger does not work under it.
    if (copy.size() < all)
        Logger::LogWarning(
            "StaticReferencesAnalizer",
            fmt::format("Collections has the Deads WeakReferenceInfo {} from {}! ignored.", all - copy.size(), all));
    return copy;
}

// The tables are copied one after another, so counts made meanwhile may be in one part of the
// snapshot and not in another.
void ObjectCounter::DoSnapshot() {
    All().Pointers.Keep(GetPointerCounterCopy());
    All().Types.Keep(GetTypeCounterCopy());
    All().Methods.Keep(GetMethodCounterCopy());
    // Must come before the lock below, because `GetCollectionsCopy` takes the same mutex.
    auto collections = GetCollectionsCopy();
    const std::lock_guard lock(All().Collections.Lock);
    All().Collections.Then = std::move(collections);
}

std::string ObjectCounter::ToStringType(bool orderByName, int limit) {
    return List("ToStringType", All().Types, orderByName, limit);
}
std::string ObjectCounter::CompareTypeWithSnapshot(bool orderByName, int limit) {
    return Compare("CompareTypeWithShapshot", All().Types, orderByName, limit);
}
std::string ObjectCounter::ToStringPointer(bool orderByName, int limit) {
    return List("ToStringPointer", All().Pointers, orderByName, limit);
}
std::string ObjectCounter::ComparePointerWithSnapshot(bool orderByName, int limit) {
    return Compare("ComparePointerWithShapshot", All().Pointers, orderByName, limit);
}
std::string ObjectCounter::ToStringMethod(bool orderByName, int limit) {
    return List("ToStringMethod", All().Methods, orderByName, limit);
}
std::string ObjectCounter::CompareMethodWithSnapshot(bool orderByName, int limit) {
    return Compare("CompareMethodWithShapshot", All().Methods, orderByName, limit);
}

std::string ObjectCounter::CompareCollectionsSizeWithSnapshot(bool ignoreCreatedDestroyed, bool orderByName,
                                                              int limit) {
    auto& table = All().Collections;
    std::vector<Row> rows;
    {
        const std::lock_guard lock(table.Lock);
        // A collection of 3 that has gone gives "[3, -1]", a new one of 7 gives "[-1, 7]". One
        // that came and died since the snapshot has -1 on both sides and is dropped.
        const auto add = [&](const Info& info, int then, int now) {
            const bool isNewOrGone = then < 0 || now < 0;
            if (then != now && !(ignoreCreatedDestroyed && isNewOrGone))
                rows.push_back(Compared({info.Name, info.Name, {}, 0}, then, now));
        };
        const auto known = [&](const auto& reference) {
            return std::ranges::find(table.Then, reference, [](const auto& entry) { return entry.first; });
        };
        for (const auto& reference : table.Now) {
            const auto then = known(reference);
            add(*reference, then == table.Then.end() ? -1 : then->second, reference->CollectionCount());
        }
        // Adds just those that were unregistered since the snapshot; the loop above has dealt with
        // the rest.
        for (const auto& [reference, count] : table.Then)
            if (std::ranges::find(table.Now, reference) == table.Now.end()) add(*reference, count, -1);
    }
    return Print("CompareCollectionsSizeWithShapshot", std::move(rows), orderByName, limit);
}

// Adds the size of a collection to each of its element types: a map of 4 entries adds 4 to its key
// type and 4 to its mapped type, or 8 if both are the same.
std::string ObjectCounter::CompareTotalObjectCountInCollectionsWithSnapshot(bool orderByName, int limit) {
    auto& table = All().Collections;
    std::map<std::type_index, std::pair<int, int>> totals;   // then, now
    {
        const std::lock_guard lock(table.Lock);
        // A dead collection reports -1, which must count as 0 here or it would lower the total of
        // the others. `Then` needs no such care, since `GetCollectionsCopy` keeps no negative
        // counts.
        for (const auto& reference : table.Now)
            for (const auto type : reference->ElementTypes)
                totals[type].second += std::max(reference->CollectionCount(), 0);
        for (const auto& [reference, count] : table.Then)
            for (const auto type : reference->ElementTypes) totals[type].first += count;
    }
    std::vector<Row> rows;
    for (const auto& [type, total] : totals)
        if (total.first != total.second) rows.push_back(Compared(RowOf(type), total.first, total.second));
    return Print("CompareTotalObjectCountInCollectionsWithShapshot", std::move(rows), orderByName, limit);
}

}   // namespace base
