/*
 * Spreads a list of cards over a fixed set of widgets, one page at a time. Show stores the list,
 * the two buttons go through SelectTier, which may refuse, and a page change ends in SetTier,
 * which fills the widgets and refreshes the buttons. The page size is the number of widgets, and
 * the page arithmetic divides by it, so there has to be at least one.
 */
#include "screens/cards/CardLibraryController.h"

#include <algorithm>

namespace screens {

void CardLibraryController::OnCreate() {
    _onPrev = _prevTierButton->Clicked.Subscribe([this] { SelectPrevTier(); });
    _onNext = _nextTierButton->Clicked.Subscribe([this] { SelectNextTier(); });
}

void CardLibraryController::Show(std::vector<Ref<CardInLibrary>> cards, bool resetTier) {
    _cards = std::move(cards);
    // A filter or an upgrade may have left fewer pages.
    SetTier(resetTier ? 0 : std::clamp(_currentTier, 0, std::max(LastTier(), 0)));
}

void CardLibraryController::Release() {
    for (const auto& card : _cardControllers) card->SetSeen();
    _cards.clear();
}

int CardLibraryController::LastTier() const {   // -1 without cards
    const int count = int(_cards.size()), inTier = int(_cardControllers.size());
    // Rounds up to whole pages: 13 cards on 6 widgets give 18 / 6 - 1 = 2, so the pages are 0 to
    // 2.
    return (count + inTier - 1) / inTier - 1;
}

void CardLibraryController::SelectTier(int tier) {
    // Turning the page would give the dragged widget another card, so the request is dropped
    // during a drag.
    const bool isDragged = std::ranges::any_of(
        _cardControllers, [](const auto& card) { return card->Card() && card->Gestures().IsDragged(); });
    if (!isDragged && tier >= 0 && tier <= LastTier()) SetTier(tier);
}

void CardLibraryController::SetTier(int tier) {
    _currentTier = tier;
    // Hidden first, because a last page that is not full leaves some widgets without a card.
    for (const auto& card : _cardControllers) card->Hide();
    const std::size_t first = std::size_t(tier) * _cardControllers.size();
    for (std::size_t i = 0; i < _cardControllers.size() && first + i < _cards.size(); ++i)
        _cardControllers[i]->Show(_cards[first + i]);
    _emptyNotice->SetActive(_cards.empty());
    UpdateTierButtons();
}

void CardLibraryController::UpdateTierButtons() {
    _prevTierButton->Owner().SetActive(_areTierButtonsActive && _currentTier > 0);
    _nextTierButton->Owner().SetActive(_areTierButtonsActive && _currentTier < LastTier());
}

void CardLibraryController::SetActiveTierButtons(bool active) {
    _areTierButtonsActive = active;
    UpdateTierButtons();
}

void CardLibraryController::SetBlocked(bool blocked) {
    for (const auto& card : _cardControllers) card->Gestures().SetBlockInput(blocked);
    UpdateAllControllers();
}

void CardLibraryController::UpdateAllControllers() {
    for (const auto& card : _cardControllers) card->UpdateProgress();
}

CardController* CardLibraryController::FindCard(const std::function<bool(const CardInLibrary&)>& fits) {
    for (auto shown = _cardControllers.rbegin(); shown != _cardControllers.rend(); ++shown)
        if ((*shown)->Card() && fits(*(*shown)->Card())) return shown->Get();
    const auto last = std::find_if(_cards.rbegin(), _cards.rend(), [&](const auto& card) { return fits(*card); });
    if (last == _cards.rend()) return nullptr;
    // Turns the reverse iterator into a forward index. For a match at index 7 of 10 cards the
    // distance is 8, so the index is 7; with 4 widgets that is widget 3 on page 1.
    const int index = int(_cards.rend() - last) - 1, inTier = int(_cardControllers.size());
    SetTier(index / inTier);
    return _cardControllers[index % inTier].Get();
}

}   // namespace screens
