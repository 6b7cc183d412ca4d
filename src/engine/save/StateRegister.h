#pragma once
// Costs as much as "base/Json.h": only for the .cpp file that registers the save slot.
#include "base/Container.h"
#include "base/Json.h"
#include "engine/save/SaveProvider.h"

namespace engine {

/// Registers a save slot and a provider for its document and for each record in it that is marked as ISingletonState,
/// also behind an optional. The first use of any of them loads the document.
template <class Storage>
void RegisterState(Container& container) {
    using Document = typename Storage::Document;
    container.Single<Storage, SaveStorage<Document>, SaveSlot>();
    const auto provide = [&]<class Record>(Record& (*find)(Document&)) {
        container.Factory<SaveProvider<Record>>([find](Container& services) {
            Storage& storage = services.Get<Storage>();
            return New<SaveProvider<Record>>(storage, find(storage.Data()), services.Get<PendingSaves>());
        });
    };
    provide(+[](Document& document) -> Document& { return document; });
    boost::mp11::mp_for_each<base::detail::MembersOf<Document>>([&]<class Member>(Member) {
        using Record = std::remove_reference_t<decltype(std::declval<Document&>().*Member::pointer)>;
        constexpr bool isRecord = [] {
            if constexpr (base::detail::IsOptional<Record>::value)
                return std::is_base_of_v<ISingletonState, typename Record::value_type>;
            else return std::is_base_of_v<ISingletonState, Record>;
        }();
        if constexpr (isRecord) provide(+[](Document& document) -> Record& { return document.*Member::pointer; });
    });
}

}   // namespace engine
