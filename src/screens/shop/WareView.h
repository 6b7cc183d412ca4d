#pragma once
#include <string>
#include <vector>

#include "base/Clock.h"
#include "platform/scene/Handle.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "rules/Fwd.h"

namespace meta {
class BoosterModel;
class CurrencyPackModel;
class ICardsService;
class IPlayerCardsService;
struct OfferModel;
class PricedItem;
class UiFormatConfig;
}   // namespace meta
namespace platform {
class Localization;
}

namespace screens {
using namespace base;

struct WareInfo;

/// How wares are written: their names, what is in them and what they cost.
class WareTexts final : public virtual base::Object {
public:
    static constexpr bool kIsRegistered = true;

    WareTexts(const meta::UiFormatConfig& formats, const platform::Localization& texts, meta::ICardsService& cards,
              const meta::IPlayerCardsService& playerCards)
        : _formats(formats), _texts(texts), _cards(cards), _playerCards(playerCards) {}
    std::string Text(std::string_view term) const;
    std::string Price(const meta::PricedItem& item) const;
    /// A price that is too high for the purse is coral, wherever it stands.
    static std::string Toned(std::string price, bool canPay) { return canPay ? price : "<color=coral>" + price; }
    std::string Price(const meta::OfferModel& offer) const;
    std::string Time(TimeSpan left) const;   // until an offer ends, or the next one comes
    std::string Name(const meta::BoosterModel& booster) const;
    static std::string NameTerm(std::string boosterId);
    /// Random cards, coins and gems, as far as there are any. `sign`: "+" where they come on top of something.
    std::vector<std::string> Amounts(const meta::BoosterModel& booster, std::string_view sign = {}) const;
    std::string Amount(const meta::BoosterModel& booster, std::string_view sign = {}) const;   // all in one line
    std::string Amount(const meta::CurrencyPackModel& pack) const;
    /// Fixed cards, or the chances of the better ones.
    std::vector<std::string> Lines(const meta::BoosterModel& booster) const;
    /// The kinds of its fixed cards, as they come.
    std::vector<battle::CardStatsModel> Cards(const meta::BoosterModel& booster) const;
    WareInfo Info(const meta::OfferModel& offer) const;
    WareInfo Info(const meta::CurrencyPackModel& pack) const;

private:
    const meta::UiFormatConfig& _formats;
    const platform::Localization& _texts;
    meta::ICardsService& _cards;
    const meta::IPlayerCardsService& _playerCards;
};

/// A thing on sale: the template shop/Ware.
class WareView final : public platform::Component {
public:
    void Show(const meta::OfferModel& offer, bool canPay, const WareTexts& texts);
    void Show(const meta::CurrencyPackModel& pack, const WareTexts& texts);

    platform::Handle<platform::Button> Button;
    platform::Handle<platform::Image> Picture;
    platform::Handle<platform::Text> Amount, Price;
    std::vector<platform::Handle<platform::Text>> Lines;
    BOOST_DESCRIBE_CLASS(WareView, (), (Button, Picture, Amount, Price, Lines), (), ())

private:
    void Show(const std::string& picture, std::string amount, const std::vector<std::string>& lines, std::string price);
};

}   // namespace screens
