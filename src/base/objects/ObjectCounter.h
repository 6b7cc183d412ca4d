#pragma once
#include <functional>
#include <map>
#include <memory>
#include <source_location>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeindex>
#include <typeinfo>
#include <utility>
#include <vector>

namespace base {

/// Hunts leaks in code that reports what it makes and releases: objects by type, handlers by name, pointers by place
/// and collections with their size. `DoSnapshot` marks a moment, and the reports say what has changed since. Any thread
/// may count; each table has a lock of its own. Counts may fall below 0 and are never removed.
class ObjectCounter {
public:
    ObjectCounter() = delete;

    /// Counts the objects that hold it: `ObjectCounter::Link _link{typeid(Bat)};`
    class Link {
    public:
        explicit Link(std::type_index type);
        Link(const Link& other) : Link(other._type) {}
        Link& operator=(const Link&) noexcept { return *this; }   // the holder's type stays
        ~Link();

    private:
        std::type_index _type;
    };

    // Handlers, under names such as "Bat::OnWake". A list counts each of them.
    static void IncMethodInfo(std::string_view method);
    static void DecMethodInfo(std::string_view method);
    static void IncMethodInfo(std::span<const std::string> methods);
    static void DecMethodInfo(std::span<const std::string> methods);
    static void DecMethodInfo(std::span<const std::string> methods, std::span<const std::string> existing);

    /// Who made a pointer, and to what.
    struct PointerInfo {
        std::string Name;   // "the function that made it.the type it leads to"
        std::type_index DataType;
        auto operator<=>(const PointerInfo&) const = default;
    };
    /// The constructor of a pointer class takes the place as a default argument of its own and hands it on.
    template <template <class...> class Pointer, class T, class... More>
    static PointerInfo IncPointer(const Pointer<T, More...>&,
                                  std::source_location place = std::source_location::current()) {
        return CountPointer(place, typeid(T), typeid(Pointer<T, More...>));
    }
    static void DecPointer(const PointerInfo& pointer);   // raises for one that was never counted

    /// A collection that somebody else owns.
    class WeakReferenceInfo;
    template <class Collection>
    static std::shared_ptr<WeakReferenceInfo> AddWeakObject(
        const std::shared_ptr<Collection>& target, std::source_location place = std::source_location::current());
    static void RemoveWeakObject(const std::shared_ptr<WeakReferenceInfo>& reference);

    // What is counted now
    static std::map<PointerInfo, int> GetPointerCounterCopy();
    static std::map<std::type_index, int> GetTypeCounterCopy();
    static std::map<std::string, int> GetMethodCounterCopy();
    /// Those that are still there, with their size. Warns of the others.
    static std::vector<std::pair<std::shared_ptr<WeakReferenceInfo>, int>> GetCollectionsCopy();

    static void DoSnapshot();

    // Title, number of rows, then one line for each: with `orderByName` by name, else the largest first. At most
    // `limit` rows (0: one), or all with -1.
    static std::string ToStringType(bool orderByName, int limit);
    static std::string CompareTypeWithSnapshot(bool orderByName, int limit);
    static std::string ToStringPointer(bool orderByName, int limit);
    static std::string ComparePointerWithSnapshot(bool orderByName, int limit);
    static std::string ToStringMethod(bool orderByName, int limit);
    static std::string CompareMethodWithSnapshot(bool orderByName, int limit);
    /// -1 stands for a collection that was not there at that time.
    static std::string CompareCollectionsSizeWithSnapshot(bool ignoreCreatedDestroyed, bool orderByName, int limit);
    /// How many objects of each type all collections hold together.
    static std::string CompareTotalObjectCountInCollectionsWithSnapshot(bool orderByName, int limit);

    class WeakReferenceInfo {
    public:
        std::string Name;
        std::type_index DataType;
        std::vector<std::type_index> ElementTypes;
        std::function<int()> CollectionCount;   // below 0: the collection has gone
    };

private:
    template <class T>
    struct ElementsOf {
        static std::vector<std::type_index> Types() { return {}; }
    };
    static PointerInfo CountPointer(const std::source_location& place, std::type_index to, std::type_index pointer);
    static std::shared_ptr<WeakReferenceInfo> Track(WeakReferenceInfo info, const std::source_location& place);
};

template <class T>
    requires requires { typename T::value_type; }
struct ObjectCounter::ElementsOf<T> {
    static std::vector<std::type_index> Types() {
        if constexpr (requires { typename T::mapped_type; })
            return {typeid(typename T::key_type), typeid(typename T::mapped_type)};
        else return {typeid(typename T::value_type)};
    }
};

template <class Collection>
std::shared_ptr<ObjectCounter::WeakReferenceInfo> ObjectCounter::AddWeakObject(
    const std::shared_ptr<Collection>& target, std::source_location place) {
    if (!target) throw std::invalid_argument("target");
    const auto count = [seen = std::weak_ptr(target)] {
        const auto collection = seen.lock();
        return collection ? static_cast<int>(collection->size()) : -1;
    };
    return Track({{}, typeid(Collection), ElementsOf<Collection>::Types(), count}, place);
}

}   // namespace base
