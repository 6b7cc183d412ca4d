#pragma once
#include <functional>
#include <vector>

#include "platform/ui/Button.h"
#include "screens/cards/CardController.h"

namespace screens {

/// Shows the cards page by page, on the widgets that the template has.
class CardLibraryController final : public platform::Component {
public:
    const std::vector<platform::Handle<CardController>>& Cards() const noexcept { return _cardControllers; }

    /// `resetTier`: from the first page.
    void Show(std::vector<Ref<CardInLibrary>> cards, bool resetTier);
    /// The cards on the page stay to be seen, for it still slides away.
    void Release();
    void UpdateAllControllers();
    /// The last card of the page that fits. If it has none, the page is turned to one that has; none if there is no
    /// such card.
    CardController* FindCard(const std::function<bool(const CardInLibrary&)>& fits);

    void SelectPrevTier() { SelectTier(_currentTier - 1); }
    void SelectNextTier() { SelectTier(_currentTier + 1); }
    void SetActiveTierButtons(bool active);
    void SetBlocked(bool blocked);

protected:
    void OnCreate() override;

private:
    int LastTier() const;
    void SelectTier(int tier);
    void SetTier(int tier);
    void UpdateTierButtons();

    std::vector<platform::Handle<CardController>> _cardControllers;
    platform::Handle<platform::Button> _prevTierButton, _nextTierButton;
    platform::Handle<platform::SceneObject> _emptyNotice;   // no card passes the filters
    std::vector<Ref<CardInLibrary>> _cards;
    int _currentTier = 0;
    bool _areTierButtonsActive = true;
    Subscription _onPrev, _onNext;
    BOOST_DESCRIBE_CLASS(CardLibraryController, (), (), (),
                         (_cardControllers, _prevTierButton, _nextTierButton, _emptyNotice))
};

}   // namespace screens
