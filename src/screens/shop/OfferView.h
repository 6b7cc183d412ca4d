#pragma once
#include <optional>
#include <vector>

#include "looks/CardView.h"
#include "meta/shop/Offers.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/Panel.h"
#include "platform/ui/Text.h"

namespace screens {
using namespace base;

class WareTexts;

/// An offer that comes and goes, with all that is in it. The templates shop/CardOffer, shop/SmallOffer and
/// shop/PackOffer show it as large as it deserves. It stands in the shop and over the map.
class OfferView final : public platform::Component {
public:
    /// The light in which the offer of that id stands.
    struct Ground {
        std::string Id;
        platform::Colour Accent;
        BOOST_DESCRIBE_CLASS(Ground, (), (Id, Accent), (), ())
    };
    /// Of a page, in the order of its template.
    static std::vector<platform::Handle<OfferView>> AllOf(const platform::SceneObject& page);

    /// As it is now, or nothing while there is none. Call it often: offers end and turn over.
    void Show(const meta::IOfferMetaService& offers, const WareTexts& texts);
    /// What the player sees, and gets when he touches the price.
    const std::optional<meta::OfferModel>& Shown() const { return _shown; }

    std::string Offer;   // the name under which it is registered, or the id of the table `BoosterDef`
    platform::Handle<platform::Button> Button;
    platform::Handle<platform::Text> Title, Price;
    // Any of these may be missing.
    platform::Handle<platform::Text> Words;   // of the first card, which then gives its name, too
    platform::Handle<platform::Image> Picture;
    std::vector<platform::Handle<battle::CardView>> Cards;   // the fixed ones
    std::vector<platform::Handle<platform::Text>> Amounts;   // what comes on top, each in its chip
    std::vector<platform::Handle<platform::Text>> Lines;
    platform::Handle<platform::SceneObject> Time, News;
    platform::Handle<platform::Text> Timer;         // in Time
    platform::Handle<platform::CanvasGroup> Body;   // grey when it is taken
    platform::Handle<platform::Panel> Light;
    std::vector<Ground> Grounds;
    BOOST_DESCRIBE_CLASS(OfferView, (),
                         (Offer, Button, Title, Price, Words, Picture, Cards, Amounts, Lines, Time, News, Timer, Body,
                          Light, Grounds),
                         (), ())

private:
    void ShowContents(const meta::BoosterModel& booster, const WareTexts& texts);

    std::optional<meta::OfferModel> _shown;
};

}   // namespace screens
