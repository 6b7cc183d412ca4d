/*
 * A screen of packs, any of which is bought through OfferBuyer. The ids come from the balance
 * constants and the models from the offer service.
 */
#pragma once
#include <vector>

#include "engine/ui/Screen.h"
#include "meta/shop/Screens.h"
#include "screens/shop/OfferBuyer.h"

namespace screens {

class CardPackPromotionScreen final : public engine::ScreenView<CardPackPromotionScreenPresenter> {
public:
    // Filled by ShowItems from the ids in ShopCardPacksIds.
    std::vector<platform::Handle<WareView>> Packs;
    platform::Handle<platform::Button> CloseButton;
    BOOST_DESCRIBE_CLASS(CardPackPromotionScreen, (), (Packs, CloseButton), (), ())
};

/// After the first pack the next one is free: any of them.
class CardPackPromotionScreenPresenter final : public engine::Screen<CardPackPromotionScreen> {
public:
    CardPackPromotionScreenPresenter(meta::IOfferMetaService& offers, const meta::IConstantBalanceService& constants,
                                     OfferBuyer& buyer, WareTexts& texts)
        : _offers(offers), _constants(constants), _buyer(buyer), _texts(texts) {}
    void Show();

private:
    // Takes the model by value, because the coroutine needs its own copy while it waits for the
    // purchase.
    Task<> Buy(meta::OfferModel shown);

    meta::IOfferMetaService& _offers;
    const meta::IConstantBalanceService& _constants;
    OfferBuyer& _buyer;
    WareTexts& _texts;
};

}   // namespace screens
