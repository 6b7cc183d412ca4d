/*
 * Reads settings from an XML file and answers them by key. LoadConfig notes the file's write time,
 * parses the file and returns a getter that searches the parsed document. IsConfigUpdated compares
 * the noted time with the present one, so it tells of changes since the last load, a failed one
 * included.
 */
#include "platform/settings/AppSettingsLoader.h"

#include <pugixml.hpp>

namespace platform {
namespace {

/// A missing file was written before all others.
std::filesystem::file_time_type WriteTimeOf(const std::filesystem::path& file) {
    std::error_code isMissing;
    const auto time = std::filesystem::last_write_time(file, isMissing);
    return isMissing ? std::filesystem::file_time_type{} : time;
}

}   // namespace

AppSettingsLoader::AppSettingsLoader(std::filesystem::path configPath) : m_configPath(std::move(configPath)) {
    // On Linux this link leads to the running program, so /opt/app/run gives /opt/app/run.config.
    if (m_configPath.empty()) (m_configPath = std::filesystem::read_symlink("/proc/self/exe")) += ".config";
}

bool AppSettingsLoader::IsConfigUpdated() { return WriteTimeOf(m_configPath) != m_lastLoadWriteTime; }

base::ConfigCached::ValueGetter AppSettingsLoader::LoadConfig() {
    // Before it is read: a broken file is not read again until it has changed.
    m_lastLoadWriteTime = WriteTimeOf(m_configPath);
    const auto document = std::make_shared<pugi::xml_document>();
    if (const auto result = document->load_file(m_configPath.c_str()); !result)
        throw std::runtime_error(m_configPath.string() + ": " + result.description());
    const pugi::xml_node root = document->child("configuration");
    if (!root) throw std::runtime_error(m_configPath.string() + ": the root must be <configuration>");
    if (!root.child("appSettings")) return [](const std::string&) { return std::nullopt; };
    // The getter shares ownership of the document, so the tree lives as long as the getter, even
    // after a later load. Without a match find_node gives an empty node, whose attribute is empty
    // too, and the answer is nullopt.
    return [document](const std::string& key) -> std::optional<std::string> {
        const pugi::xml_node setting = document->find_node([&](const pugi::xml_node& node) {
            const pugi::xml_attribute name = node.attribute("key");
            return name && std::string_view(node.name()) == "add" && key == name.value();
        });
        const pugi::xml_attribute value = setting.attribute("value");
        return value ? std::optional<std::string>(value.value()) : std::nullopt;
    };
}

}   // namespace platform
