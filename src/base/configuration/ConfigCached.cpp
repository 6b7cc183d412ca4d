#include "base/configuration/ConfigCached.h"

namespace base {

bool ConfigCached::HasKey(const std::string& key) {
    const auto cookie = DdMonitor::Lock(m_valueCacheLock);
    return m_valueCache.ContainsKey(key) || m_configValueGetter(key).has_value();
}

void ConfigCached::Remove(const std::string& key) {
    const auto cookie = DdMonitor::Lock(m_valueCacheLock);
    m_valueCache.Remove(key);
}

void ConfigCached::RemoveAll() {
    const auto cookie = DdMonitor::Lock(m_valueCacheLock);
    m_valueCache.Clear();
}

void ConfigCached::LoadFrom(ValueGetter configGetter) {
    const auto cookie = DdMonitor::Lock(m_valueCacheLock);
    m_valueCache.Clear();
    m_configValueGetter = std::move(configGetter);
}

void ConfigCached::CacheValuesLike(const ConfigCached& other) {
    const auto cookie = DdMonitor::Lock(m_valueCacheLock);
    auto others = DdMonitor::Lock(other.m_valueCacheLock);
    const auto values = other.m_valueCache;
    others.Dispose();
    for (const auto& [key, entry] : values) {
        if (entry.ReadAgain) entry.ReadAgain(*this);
        else m_valueCache.Set(key, entry);
    }
}

std::vector<std::string> ConfigCached::Split(const std::string& text, char separator) {
    std::vector<std::string> parts;
    std::string part;
    for (const char letter : text + separator) {
        if (letter != separator) part += letter;
        else if (!part.empty()) parts.push_back(std::exchange(part, {}));
    }
    return parts;
}

}   // namespace base
