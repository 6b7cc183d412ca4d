#include "screens/shop/WareInfoScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"
#include "screens/shop/WareView.h"

namespace screens {
namespace {

void ShowText(platform::Text& view, const std::string& text) {
    view.Owner().SetActive(!text.empty());
    view.SetText(text);
}

}   // namespace

void WareInfoScreenPresenter::Show(WareInfo info) {
    auto& view = View();
    const bool isCard = info.Picture.empty();
    view.Picture->Owner().SetActive(!isCard);
    view.Picture->SetSprite(info.Picture);
    view.SoldCard->Owner().SetActive(isCard);
    view.FirstCard->Owner().Parent()->SetActive(!isCard && info.Card);
    if (info.Card) {
        (isCard ? view.SoldCard : view.FirstCard)->SetAllData(*info.Card);
        view.FirstCardWords->SetTerm(info.Card->FullDescription);
    }
    view.TopPanel->SetActive(info.ShowTopPanel);
    view.Name->SetText(info.Name);
    ShowText(*view.Question, info.Question);
    ShowText(*view.Amount, info.Amount);
    for (std::size_t i = 0; i < view.Lines.size(); ++i) {
        view.Lines[i]->Owner().Parent()->SetActive(i < info.Lines.size());
        if (i < info.Lines.size()) view.Lines[i]->SetText(info.Lines[i]);
    }
    view.Price->SetText(WareTexts::Toned(std::move(info.Price), info.CanPay));
    view.BuyButton->SetInteractable(info.CanPay);
    engine::OnClickForeach(
        *view.BuyButton, [this] { Answer(true); }, VisibilityCt());
    engine::OnClickForeach(
        *view.CloseButton, [this] { Answer(false); }, VisibilityCt());
}

}   // namespace screens
