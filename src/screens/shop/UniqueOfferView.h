#pragma once
#include "looks/CardView.h"
#include "platform/ui/Button.h"
#include "platform/ui/Text.h"

namespace meta {
class IPlayerCardsService;
struct OfferModel;
}   // namespace meta

namespace screens {
using namespace base;

class WareTexts;

/// A card of the day: the template shop/UniqueOffer.
class UniqueOfferView final : public platform::Component {
public:
    void Show(const meta::OfferModel& offer, bool canPay, const meta::IPlayerCardsService& cards,
              const WareTexts& texts);

    platform::Handle<battle::CardView> Card;
    platform::Handle<platform::SceneObject> More, Sold;
    platform::Handle<platform::Text> Count, Price, Timer;
    platform::Handle<platform::Button> Button;
    BOOST_DESCRIBE_CLASS(UniqueOfferView, (), (Card, More, Sold, Count, Price, Timer, Button), (), ())
};

}   // namespace screens
