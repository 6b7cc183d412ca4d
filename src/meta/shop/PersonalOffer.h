#pragma once
#include "meta/shop/TimedOffers.h"

namespace meta {

/// A pack for how the player fights: the cards that he uses count for the packs that hold them.
class PersonalOffer final : public Offer {
public:
    struct Candidate {
        Ref<BoosterModel> Booster;
        int Threshold = 0;
    };
    PersonalOffer(std::vector<Candidate> candidates, engine::SaveProvider<PersonalOfferState>& save,
                  const OfferConstants& constants, ICardsService& cards, Clock& clock, platform::IAnalytics& analytics);

    std::optional<OfferModel> CurrentModel() override;
    TimeSpan TimeLeft() override;
    bool Suggested() const override { return _save.State.Suggested; }
    void OnSuggested() override;
    bool IsForSale(const OfferModel&) override { return true; }
    void OnPurchased(const OfferModel&) override { Reset(); }

    bool IsCandidate(std::string_view id) const;
    void OnUseAbility(CardType card);
    void OnLevelComplete(bool win);
    void Reset();

    // It keeps out of the way of the first offers, and counts from them on.
    void StartCounting();
    void WaitFor(const std::string& offerId, DateTime finish);

private:
    bool HasOffersTimers();
    int PointsOf(CardType card) const;
    const Candidate* Active() const;

    std::vector<Candidate> _candidates;
    engine::SaveProvider<PersonalOfferState>& _save;
    const OfferConstants& _constants;
    ICardsService& _cards;
    Clock& _clock;
    platform::IAnalytics& _analytics;
};

/// The text of `PersonalOfferCounters`: ids and their thresholds. Raises `std::invalid_argument` for another one.
std::vector<std::pair<std::string, int>> ParsePersonalOfferCounters(std::string text);

}   // namespace meta
