#pragma once
#include "engine/save/SaveProvider.h"
#include "meta/shop/State.h"
#include "meta/shop/offers/TimedOffer.h"

namespace platform {
class IAnalytics;
}

namespace meta {

class BoosterService;
class ICardsService;
class MiniSpecialOfferService;

/// A pack for how the player fights: the cards that he uses count for the packs that hold them. It keeps out of the way
/// of the first offers, and counts from them on.
class PersonalOfferCalculationService final : public TimedOffer, public virtual IPersonalOfferCalculationService {
public:
    PersonalOfferCalculationService(IOfferMetaService& offers, IOfferNotifier& notifier, MiniSpecialOfferService& mini,
                                    const BoosterService& boosters, engine::SaveProvider<PersonalOfferState>& save,
                                    const IConstantBalanceService& constants, const ICardsService& cards, Clock& clock,
                                    platform::IAnalytics& analytics);

    std::optional<OfferModel> CurrentModel() override;
    bool Suggested() const override { return _save.State.Suggested; }
    void OnSuggested() override;
    void OnDeclined() override { Reset(); }

    void OnUseAbility(CardType card) override;
    void OnLevelComplete(bool win) override;

private:
    struct Candidate {
        Ref<BoosterModel> Booster;
        int Threshold = 0;
    };

    void Listen(IOfferNotifier& notifier);
    void OnStartTimer(const std::string& id, DateTime finish);
    void OnOfferPurchased(const std::string& id);
    void StartCounting();

    TimeSpan TimeLeft();
    bool HasOffersTimers();
    int PointsOf(CardType card) const;
    bool IsActive() const;
    void Reset();

    const OfferConstants& _constants;
    const std::string& _miniId;
    std::vector<Candidate> _candidates;
    engine::SaveProvider<PersonalOfferState>& _save;
    const ICardsService& _cards;
    Clock& _clock;
    platform::IAnalytics& _analytics;
};

/// The text of `PersonalOfferCounters`: ids and their thresholds. Raises `std::invalid_argument` for another one.
std::vector<std::pair<std::string, int>> ParsePersonalOfferCounters(std::string text);

}   // namespace meta
