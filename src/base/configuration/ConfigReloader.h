#pragma once
#include "base/configuration/ConfigCached.h"
#include "base/log/ActionNative.h"

namespace base {

/// Where a configuration comes from.
class IConfigLoader {
public:
    virtual ~IConfigLoader() = default;
    /// Reads the source now. What the getter gives does not change any more.
    virtual ConfigCached::ValueGetter LoadConfig() = 0;
    /// Whether the source differs from what the last `LoadConfig` saw.
    virtual bool IsConfigUpdated() = 0;
};

/// Keeps a configuration up to date while the program runs: it looks at the source every few seconds and takes over a
/// changed one, if that has all that was read before. Else the log says what is wrong, and the old one stays until the
/// source changes again. The key "ConfigReloadTime" holds the milliseconds between two looks.
class ConfigReloader {
public:
    ConfigReloader() = default;
    ConfigReloader(const ConfigReloader&) = delete;
    ConfigReloader& operator=(const ConfigReloader&) = delete;
    virtual ~ConfigReloader() { DeInit(); }

    /// Loads the first configuration and begins to look. `checkAllFields` reads all settings of the program, so that
    /// a missing one is an error here; `ConfigCached::CheckAllFields` helps.
    void Init(std::unique_ptr<IConfigLoader> configLoader, const std::function<void()>& checkAllFields = {});
    /// Ends the looks and drops the configuration.
    void DeInit();

    /// One whole configuration: whoever reads several settings that belong together takes it once. None before `Init`.
    std::shared_ptr<ConfigCached> Config() const { return _state->Read(); }
    /// Raised behind each change, on a thread of the delayed actions. See `ThreadingUtils::RunDelayedAction`.
    ActionNative<>& EventConfigReloaded() noexcept { return _state->Reloaded; }

private:
    /// What a look needs, which may come when the reloader has gone.
    struct State {
        std::shared_ptr<ConfigCached> Read() const;
        void Write(std::shared_ptr<ConfigCached> config);
        /// Takes the interval from the configuration; raises an error for a negative one.
        void TakeInterval();
        bool TryReload();

        DdLock SyncObject{"ConfigReloader"};   // of the loader, and of one look at a time
        std::unique_ptr<IConfigLoader> Loader;
        int IntervalMilliseconds = 0;
        ActionNative<> Reloaded;

    private:
        mutable std::mutex _lock;
        std::shared_ptr<ConfigCached> _config;
    };
    static void LookLater(const std::shared_ptr<State>& state);

    std::shared_ptr<State> _state = std::make_shared<State>();
};

}   // namespace base
