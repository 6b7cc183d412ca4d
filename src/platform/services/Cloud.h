#pragma once
#include <map>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

#include "base/Clock.h"
#include "base/Tasks.h"

namespace platform {
using namespace base;

/// What an outside service could not do: no network, no permission, an answer that makes no sense.
struct ServiceError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

class ICloudPlatform : public virtual Object {
public:
    /// The other cloud services work only if this gives an empty text; otherwise it says what is missing, as a
    /// ServiceError does.
    virtual Task<std::string> CheckDependenciesAsync() = 0;
};

/// Values that are changed without a new version of the game. Failures are ServiceErrors.
class IRemoteConfiguration : public virtual Object {
public:
    /// Values that were fetched within `cachedFor` are good enough.
    virtual Task<> FetchAsync(TimeSpan cachedFor) = 0;
    /// Makes what was fetched valid.
    virtual Task<> ActivateAsync() = 0;
    /// Empty for an unknown key.
    virtual std::string GetText(const std::string& key) const = 0;
};

struct CloudDocument {
    using Value = std::variant<std::int64_t, std::string>;
    std::string Id;
    std::map<std::string, Value> Fields;
};

/// Collections of documents that all players share. Failures are ServiceErrors.
class IDocumentStore : public virtual Object {
public:
    /// An id that no document of the collection has.
    virtual std::string NewDocumentId(const std::string& collection) = 0;
    /// Replaces the whole document, or makes it.
    virtual Task<> WriteAsync(std::string collection, CloudDocument document) = 0;
    virtual Task<std::vector<CloudDocument>> ReadAllAsync(std::string collection) = 0;
};

}   // namespace platform
