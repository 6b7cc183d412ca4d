/*
 * Keeps one record for each registered class: _infos owns them in the order of registration,
 * _typeById finds them by id.
 */
#include "engine/precedents/PrecedentRegistry.h"

#include <stdexcept>

namespace engine {

PrecedentInfo::PrecedentInfo(std::string_view id)
    : Id(id), ShortName(WithoutNamespace(id)), Entry("Entry", id), Show("Show", id), Hide("Hide", id) {}

void PrecedentRegistry::Keep(std::unique_ptr<PrecedentInfo> info) {
    // The key is a view, so the text behind Id must outlive the map. A duplicate throws before
    // _infos is touched, and the first registration stays.
    if (!_typeById.emplace(info->Id, info.get()).second) {
        throw std::invalid_argument(std::string(info->Id) + " is registered twice");
    }
    _infos.push_back(std::move(info));
}

const PrecedentInfo* PrecedentRegistry::Find(std::string_view id) const noexcept {
    const auto found = _typeById.find(id);
    return found == _typeById.end() ? nullptr : found->second;
}

std::vector<const PrecedentInfo*> PrecedentRegistry::All() const {
    std::vector<const PrecedentInfo*> all;
    for (const auto& info : _infos) all.push_back(info.get());
    return all;
}

}   // namespace engine
