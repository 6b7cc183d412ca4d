#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/Screen.h"
#include "engine/ui/ScreenUtils.h"
#include "looks/CardView.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/Text.h"
#include "rules/CardStats.h"

namespace screens {
using namespace base;

class WareInfoScreenPresenter;

/// A ware as its buyer reads it once more.
struct WareInfo {
    std::string Picture;   // none: the card takes its place
    std::string Name, Question, Amount;
    std::vector<std::string> Lines;
    std::string Price;
    std::optional<battle::CardStatsModel> Card;   // that is sold, or the best known of what is in it
    bool CanPay = true;
    bool ShowTopPanel = false;   // what the player is and has; for coins and gems, outside the shop
};

class WareInfoScreen final : public engine::ScreenView<WareInfoScreenPresenter> {
public:
    platform::Handle<platform::Image> Picture;
    platform::Handle<platform::Text> Name, Question, Amount, Price;
    platform::Handle<battle::CardView> SoldCard, FirstCard;
    platform::Handle<platform::LocalizedText> FirstCardWords;
    std::vector<platform::Handle<platform::Text>> Lines;
    platform::Handle<platform::Button> BuyButton, CloseButton;
    platform::Handle<platform::SceneObject> TopPanel;
    BOOST_DESCRIBE_CLASS(WareInfoScreen, (),
                         (Picture, Name, Question, Amount, Price, SoldCard, FirstCard, FirstCardWords, Lines, BuyButton,
                          CloseButton, TopPanel),
                         (), ())
};

/// Nothing is bought by a slip of the finger.
class WareInfoScreenPresenter final : public engine::Screen<WareInfoScreen, bool> {
public:
    void Show(WareInfo info);
};

}   // namespace screens

namespace meta {
/// True: the player wants it at that price.
inline constexpr engine::ScreenOf<screens::WareInfoScreenPresenter, bool(screens::WareInfo info)> WareInfoScreen;
}   // namespace meta
