#pragma once
#include <filesystem>

#include "base/configuration/ConfigReloader.h"

namespace platform {

/// Settings in an XML file:
///
///     <configuration>
///         <appSettings>
///             <add key="ConfigReloadTime" value="500"/>
///         </appSettings>
///     </configuration>
class AppSettingsLoader final : public base::IConfigLoader {
public:
    /// Without a path it is the program's own file with ".config" behind its name.
    explicit AppSettingsLoader(std::filesystem::path configPath = {});

    /// Raises an error for a file that is missing, no XML or something else. A file without "appSettings" has no
    /// values.
    base::ConfigCached::ValueGetter LoadConfig() override;
    /// Goes by the time at which the file was written.
    bool IsConfigUpdated() override;

private:
    std::filesystem::path m_configPath;
    std::filesystem::file_time_type m_lastLoadWriteTime{};
};

}   // namespace platform
