#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/player/Player.h"

namespace engine {
class IAdNetService;
struct AdNetSettings;
}   // namespace engine
namespace platform {
class ISocialNetwork;
}

namespace meta {

class IConstantBalanceService;
struct AdvertisementState;

/// Lets the player watch some advertisements in a window of some hours, which the first of them opens. What he leaves
/// over stays his when the window has ended.
class AdvertisementService final : public virtual IAdvertisementService {
public:
    static constexpr bool kIsRegistered = true;

    AdvertisementService(const IConstantBalanceService& constants, engine::SaveProvider<AdvertisementState>& save,
                         engine::IAdNetService& ads, const engine::AdNetSettings& adSettings,
                         platform::ISocialNetwork& social, Clock& clock)
        : _constants(constants), _save(save), _ads(ads), _adSettings(adSettings), _social(social), _clock(clock) {}

    bool IsAdvertisementAvailable() const { return AdvertisementCounter() > 0; }   // as far as the window goes
    bool GetAdAvailability(std::string_view id) const;                             // one is loaded
    bool IsRewardedAvailable() const override;
    Task<bool> ShowRewardAsync(CancellationToken ct, float timeout) override;
    int AdvertisementCounter() const override;
    TimeSpan RemainingTime() const override;
    void ResetCounter() override;

private:
    Task<> WatchAsync(CancellationToken ct, float timeout);
    void CountView();
    Task<> ReportImpression(Task<> seen);

    const IConstantBalanceService& _constants;
    engine::SaveProvider<AdvertisementState>& _save;
    engine::IAdNetService& _ads;
    const engine::AdNetSettings& _adSettings;
    platform::ISocialNetwork& _social;
    Clock& _clock;
};

}   // namespace meta
