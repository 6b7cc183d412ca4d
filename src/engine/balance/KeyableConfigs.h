#pragma once
#include "engine/balance/SettingsService.h"

namespace engine {

/// The entries of a configuration, each of which has a `Key()`. In the file they are a plain list. They are few, and
/// found by looking; of two with the same key the first one counts.
template <class Record, class KeyType>
class KeyableConfigs : public std::vector<Record> {
public:
    using std::vector<Record>::vector;

    const Record& GetConfig(const KeyType& key) const {
        if (const Record* config = TryGetConfig(key)) return *config;
        throw std::out_of_range(std::string(TypeName<Record>()) + ": there is no entry for " + detail::KeyText(key));
    }
    /// Or none.
    const Record* TryGetConfig(const KeyType& key) const {
        const auto found = std::ranges::find(*this, key, &Record::Key);
        return found == this->end() ? nullptr : &*found;
    }
};

}   // namespace engine
