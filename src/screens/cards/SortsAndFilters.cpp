/*
 * Drives the buttons and drop-down panels that choose a sort mode and switch filters. Buttons take
 * their titles and icons from the configs by mode. The views only raise an event on a click; the
 * current mode or filters come back through SetMode and SetFilters, which also write the caption.
 */
#include "screens/cards/SortsAndFilters.h"

#include <algorithm>
#include <stdexcept>

#include "platform/localization/Localization.h"
#include "rules/EnumText.h"

namespace screens {

namespace {

// The first entry with the mode wins, and a missing one throws. The result refers into the list
// itself, so it must not outlive it.
template <class Configs, class Mode>
const auto& Find(const Configs& configs, Mode mode) {
    const auto found = std::ranges::find(configs, mode, [](const auto& config) { return config.Mode; });
    if (found != configs.end()) return *found;
    throw std::out_of_range("config/SortsAndFiltersConfigs.json has no entry for " + EnumText(mode));
}

}   // namespace

const SortsAndFiltersConfigs::Sort& SortsAndFiltersConfigs::GetConfig(CardsSortMode mode) const {
    return Find(Sorts, mode);
}
const SortsAndFiltersConfigs::Filter& SortsAndFiltersConfigs::GetConfig(CardsFilterMode mode) const {
    return Find(Filters, mode);
}

void SortButton::OnCreate() {
    _title->SetTerm(_configs.GetConfig(_mode).Title);
    _icon->SetSprite(_configs.GetConfig(_mode).Sprite);
}
void SortButton::SetCurrent(bool current) { _panel->SetStyle(current ? _currentStyle : _usualStyle); }

void FilterButton::OnCreate() {
    _name->SetTerm(_configs.GetConfig(_mode).Name);
    _icon->SetSprite(_configs.GetConfig(_mode).Icon);
}
void FilterButton::SetOn(bool on) {
    _panel->SetStyle(on ? _onStyle : _offStyle);
    if (_check) _check->SetActive(on);
}

void PanelOfButton::OnCreate() {
    _clicks.push_back(_showButton->Clicked.Subscribe([this] { Toggle(); }));
    _clicks.push_back(_elsewhere->Clicked.Subscribe([this] { Hide(); }));
}
// The panel is made active before OnShow, where a derived view brings its contents up to date.
void PanelOfButton::Toggle() {
    if (_panel->IsActive()) return Hide();
    _panel->SetActive(true);
    _sheet->PointAt(_showButton->Owner());
    OnShow();
}
void PanelOfButton::Hide() { _panel->SetActive(false); }
// The panel is closed in both cases, so switching the button back on never brings up an open
// panel.
void PanelOfButton::SetActive(bool active) {
    Hide();
    _showButton->Owner().SetActive(active);
}

void SortsView::OnCreate() {
    PanelOfButton::OnCreate();
    for (const auto& button : _sortButtons)
        _clicks.push_back(button->Button().Clicked.Subscribe([this, mode = button->Mode()] {
            // A choice of sort closes the panel before listeners hear of it; a filter click leaves
            // it open, so several can be switched in a row.
            Hide();
            Chosen.Raise(mode);
        }));
}
void SortsView::SetMode(CardsSortMode mode) {
    _mode = mode;
    _current->SetTerm(_configs.GetConfig(mode).Title);
}
void SortsView::OnShow() {
    for (const auto& button : _sortButtons) {
        button->SetCurrent(button->Mode() == _mode);
        if (button->Mode() == _mode) _list->ShowObject(button->Owner());
    }
}

void FiltersView::OnCreate() {
    PanelOfButton::OnCreate();
    for (const auto& button : _filterButtons)
        _clicks.push_back(button->Button().Clicked.Subscribe([this, mode = button->Mode()] { Toggled.Raise(mode); }));
}
void FiltersView::SetFilters(const std::vector<CardsFilterMode>& active) {
    for (const auto& button : _filterButtons) button->SetOn(std::ranges::count(active, button->Mode()) > 0);
    // With 2 filters active and 7 buttons this reads 2/7.
    _current->SetText(active.empty() ? _texts.Text(_all)
                                     : std::to_string(active.size()) + "/" + std::to_string(_filterButtons.size()));
}

}   // namespace screens
