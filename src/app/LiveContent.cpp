/*
 * Turns edits of the .json files in two content folders into a flag that TakeChange reads and
 * clears. FileTimes compares write times for the reloader, whose event sets the flag.
 */
#include "app/LiveContent.h"

#include "platform/assets/ContentPaths.h"

namespace app {
namespace {

namespace fs = std::filesystem;

/// Sees changes by the times at which files were written. What they say is read by the game itself.
class FileTimes final : public base::IConfigLoader {
public:
    explicit FileTimes(std::vector<fs::path> folders) : _folders(std::move(folders)) {}

    base::ConfigCached::ValueGetter LoadConfig() override {
        // This snapshot becomes the new baseline for IsConfigUpdated.
        _seen = Look();
        return [](const std::string& key) {
            return key == "ConfigReloadTime" ? std::optional<std::string>("500") : std::nullopt;
        };
    }
    bool IsConfigUpdated() override { return Look() != _seen; }

private:
    using Times = std::map<fs::path, fs::file_time_type>;
    // Whole maps are compared, so an added or deleted file counts as a change too. Subfolders are
    // not entered.
    Times Look() const {
        Times times;
        for (const fs::path& folder : _folders)
            for (const auto& entry : fs::directory_iterator(folder))
                if (entry.path().extension() == ".json") times[entry.path()] = entry.last_write_time();
        return times;
    }

    std::vector<fs::path> _folders;
    Times _seen;
};

}   // namespace

LiveContent::LiveContent(const platform::ContentPaths& paths) {
    // The callback copies the shared pointer, so the flag outlives this object if need be.
    // Subscribing before Init leaves no reload unheard.
    _reloader.EventConfigReloaded().SubscribeForever([hasChanged = _hasChanged] { *hasChanged = true; });
    _reloader.Init(std::make_unique<FileTimes>(std::vector{paths.Content / "balance", paths.Content / "config"}));
}

}   // namespace app
