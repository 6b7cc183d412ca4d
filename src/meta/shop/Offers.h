#pragma once
// The shop as the rest of the game sees it.
#include <string_view>

#include "base/Object.h"
#include "meta/Fwd.h"
#include "rules/Enums.h"

namespace meta {

class IOfferMetaService : public virtual Object {
public:
    virtual void OnDungeonPass(std::string_view dungeonId) = 0;
    virtual int PacksPurchasedCount() const = 0;
    virtual bool FreeOfferAvailable() const = 0;   // the badge of the shop's tab
    virtual void OnFreeOfferSeen() = 0;            // the player has opened the shop
};
/// Watches how the player fights, to offer what fits.
class IPersonalOfferCalculationService : public virtual Object {
public:
    virtual void OnUseAbility(CardType card) = 0;
    virtual void OnLevelComplete(bool win) = 0;
};
/// Nothing is for sale, and nothing is given away.
class NoOffers final : public virtual IOfferMetaService, public virtual IPersonalOfferCalculationService {
public:
    void OnDungeonPass(std::string_view) override {}
    int PacksPurchasedCount() const override { return 0; }
    bool FreeOfferAvailable() const override { return false; }
    void OnFreeOfferSeen() override {}
    void OnUseAbility(CardType) override {}
    void OnLevelComplete(bool) override {}
};

}   // namespace meta
