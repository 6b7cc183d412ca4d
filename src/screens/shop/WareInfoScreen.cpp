#include "screens/shop/WareInfoScreen.h"

#include "engine/ui/ButtonAsyncUtils.h"

namespace screens {

void WareInfoScreenPresenter::Show(WareInfo info) {
    auto& view = View();
    view.Picture->SetSprite(info.Picture);
    view.Name->Owner().Parent()->SetActive(!info.Name.empty());
    view.Name->SetText(info.Name);
    view.Amount->Owner().SetActive(!info.Amount.empty());
    view.Amount->SetText(info.Amount);
    view.Price->SetText(info.Price);
    for (std::size_t i = 0; i < view.Lines.size(); ++i) {
        view.Lines[i]->Owner().Parent()->SetActive(i < info.Lines.size());
        if (i < info.Lines.size()) view.Lines[i]->SetText(info.Lines[i]);
    }
    engine::OnClickForeach(
        *view.BuyButton, [this] { Answer(true); }, VisibilityCt());
    engine::OnClickForeach(
        *view.CloseButton, [this] { Answer(false); }, VisibilityCt());
}

}   // namespace screens
