/*
 * Gives each small saved record a service of its own: getters read the state in a SaveProvider,
 * and setters change it and save. The providers are held by reference and must outlive the
 * services. UserService differs in keeping nickname and rating a second time, as properties that
 * can be watched.
 */
#pragma once
// The services that keep one small record of the save each.
#include "engine/save/SaveProvider.h"
#include "meta/player/Player.h"
#include "meta/player/State.h"

namespace platform {
class IRemoteConfiguration;
}

namespace meta {

class SettingService final : public virtual ISettingService {
public:
    explicit SettingService(engine::SaveProvider<SettingsState>& save) : _save(save) {}
    bool UseConforms() const override { return _save.State.UseConforms; }
    void SetUseConforms(bool use) override;
    bool AutoPlay() const override { return _save.State.AutoPlay; }
    void SetAutoPlay(bool play) override;

private:
    engine::SaveProvider<SettingsState>& _save;
};

// WasUpdate is a saved flag that OnUpdateShow clears. HasUpdate asks the remote configuration
// instead and leaves the save as it is.
class UpdateHandleService final : public virtual IUpdateHandleService {
public:
    UpdateHandleService(engine::SaveProvider<UpdateState>& save, platform::IRemoteConfiguration& remote)
        : _save(save), _remote(remote) {}
    bool WasUpdate() const override { return _save.State.WasUpdate; }
    void OnUpdateShow() override;
    Task<bool> HasUpdate() override;

private:
    engine::SaveProvider<UpdateState>& _save;
    platform::IRemoteConfiguration& _remote;
};

// The consent is kept in NotificationState, the record in which the reminders also count
// deliveries of the free cards.
class PolicyService final : public virtual IPolicyService {
public:
    explicit PolicyService(engine::SaveProvider<NotificationState>& save) : _save(save) {}
    bool PolicyApplied() const override { return _save.State.PolicyApplied; }
    void ApplyPolicy() override;
    Event<>& EventPolicyApplied() override { return _applied; }

private:
    engine::SaveProvider<NotificationState>& _save;
    Event<> _applied;
};

// Remembers of two pages whether they were opened. ScreenOpened accepts LegendScreen without
// noting it, whereas ScreenWasOpen throws for it.
class ScreenInfoService final : public virtual IScreenInfoService {
public:
    explicit ScreenInfoService(engine::SaveProvider<ScreensState>& save) : _save(save) {}
    bool ScreenWasOpen(ScreenType type) const override;   // raises for a page that nobody counts
    void ScreenOpened(ScreenType type) override;

private:
    engine::SaveProvider<ScreensState>& _save;
};

class UserService : public virtual IUserService {
public:
    // The properties take their first values from the save, so its state must be loaded before
    // this is built.
    explicit UserService(engine::SaveProvider<UserState>& save)
        : _save(save), _nickname(save.State.Nickname), _rating(save.State.Rating) {}
    const ReactiveProperty<std::string>& Nickname() const override { return _nickname; }
    const ReactiveProperty<int>& Rating() const override { return _rating; }
    void SetNickname(std::string nickname) override;
    void AddRating(int change) override;   // it never falls below 0
    const std::string& CloudDocumentId() const override { return _save.State.LeaderboardDocumentId; }
    void SetCloudDocumentId(std::string id) override;

private:
    engine::SaveProvider<UserState>& _save;
    // Copies of two saved fields. Code that changes the state must set these too, or the getters
    // go on giving the old value.
    ReactiveProperty<std::string> _nickname;
    ReactiveProperty<int> _rating;
};

}   // namespace meta
