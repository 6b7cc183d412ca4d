#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/player/Player.h"

namespace engine {
class IAdNetService;
}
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
                         engine::IAdNetService& ads, platform::ISocialNetwork& social, Clock& clock)
        : _constants(constants), _save(save), _ads(ads), _social(social), _clock(clock) {}

    bool IsRewardedAvailable() const override;
    Task<bool> ShowRewardAsync() override;
    int AdvertisementCounter() const override;
    TimeSpan RemainingTime() const override;
    void ResetCounter() override;

private:
    void CountView();
    Task<> ReportImpression(Task<> seen);

    const IConstantBalanceService& _constants;
    engine::SaveProvider<AdvertisementState>& _save;
    engine::IAdNetService& _ads;
    platform::ISocialNetwork& _social;
    Clock& _clock;
};

}   // namespace meta
