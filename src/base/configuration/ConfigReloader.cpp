#include "base/configuration/ConfigReloader.h"

#include "base/log/EngineLog.h"
#include "base/log/Logger.h"
#include "base/threads/Locks.h"

namespace base {

std::shared_ptr<ConfigCached> ConfigReloader::State::Read() const {
    const std::lock_guard lock(_lock);
    return _config;
}
void ConfigReloader::State::Write(std::shared_ptr<ConfigCached> config) {
    const std::lock_guard lock(_lock);
    _config.swap(config);   // the old one ends outside the lock
}

void ConfigReloader::State::TakeInterval() {
    const auto config = Read();
    if (!config) return;   // a listener, or another thread, has ended the reloader
    const int interval = config->GetInt("ConfigReloadTime", 10000);
    if (interval < 0)
        throw std::out_of_range("ConfigReloadTime is " + std::to_string(interval) + "; it cannot be negative");
    IntervalMilliseconds = interval;
}

void ConfigReloader::Init(std::unique_ptr<IConfigLoader> configLoader, const std::function<void()>& checkAllFields) {
    {
        const auto cookie = DdMonitor::Lock(_state->SyncObject);
        _state->Write(std::make_shared<ConfigCached>(configLoader->LoadConfig()));
        _state->Loader = std::move(configLoader);
    }
    if (checkAllFields) checkAllFields();
    _state->TakeInterval();
    LookLater(_state);
}

void ConfigReloader::DeInit() {
    const auto cookie = DdMonitor::Lock(_state->SyncObject);
    _state->Loader = nullptr;
    _state->Write(nullptr);
}

bool ConfigReloader::State::TryReload() {
    if (!Loader->IsConfigUpdated()) return false;
    const auto config = std::make_shared<ConfigCached>(Loader->LoadConfig());
    config->CacheValuesLike(*Read());
    Write(config);
    return true;
}

void ConfigReloader::LookLater(const std::shared_ptr<State>& state) {
    const std::weak_ptr<State> weak = state;
    ThreadingUtils::RunDelayedAction(state->IntervalMilliseconds, [weak] {
        const auto state = weak.lock();
        if (!state) return;
        const auto guarded = [](auto action) {
            try {
                return action();
            } catch (const std::exception& error) {
                Logger::LogError("Config.TryRead ignored! Exception: " + MessageOf(std::current_exception()));
                return false;
            }
        };
        bool isReloaded = false;
        {
            const auto cookie = DdMonitor::Lock(state->SyncObject);
            if (!state->Loader) return;
            isReloaded = guarded([&] { return state->TryReload(); });
        }
        if (isReloaded) {
            guarded([&] { return state->Reloaded.Invoke(), true; });
            // A wrong interval is told once, and the old one goes on.
            guarded([&] { return state->TakeInterval(), true; });
        }
        if (state->Read()) LookLater(state);
    });
}

}   // namespace base
