/*
 * Declares what a card list needs to be ordered and filtered by hand: a table that gives each mode
 * its text and picture, one button type per kind of mode, and two panels that open from a button
 * of their own. The panels hold handles to the mode buttons and offer an event for the player's
 * choice, while SetMode and SetFilters bring the state back in. Opening and closing belong to the
 * common base, so the two panels differ only in what they list and in how many modes can hold at
 * once.
 */
#pragma once
#include <vector>

#include "platform/templates/ContentName.h"
#include "platform/ui/Beside.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/LocalizedText.h"
#include "platform/ui/ScrollView.h"
#include "screens/cards/CardsFilter.h"

namespace screens {

/// How the orders and filters of the library are dressed: content/config/SortsAndFiltersConfigs.json.
class SortsAndFiltersConfigs final : public virtual Object {
public:
    struct Sort {
        CardsSortMode Mode{};
        TextName Title;
        PictureName Sprite;
        // Boost.Describe gives only the members named here to code that walks a class by its
        // description. A new field has to be added to the list as well, or such code passes it by.
        BOOST_DESCRIBE_CLASS(Sort, (), (Mode, Title, Sprite), (), ())
    };
    struct Filter {
        CardsFilterMode Mode{};
        TextName Name;
        PictureName Icon;
        BOOST_DESCRIBE_CLASS(Filter, (), (Mode, Name, Icon), (), ())
    };
    // The type of the argument picks the overload and with it the kind of entry that comes back.
    const Sort& GetConfig(CardsSortMode mode) const;
    const Filter& GetConfig(CardsFilterMode mode) const;

    std::vector<Sort> Sorts;
    std::vector<Filter> Filters;
    BOOST_DESCRIBE_CLASS(SortsAndFiltersConfigs, (), (Sorts, Filters), (), ())
};

class SortButton final : public platform::Component {
public:
    // The configs are kept by reference, so they must outlive the button.
    explicit SortButton(SortsAndFiltersConfigs& configs) : _configs(configs) {}
    CardsSortMode Mode() const noexcept { return _mode; }
    platform::Button& Button() const { return *_button; }
    void SetCurrent(bool current);

protected:
    void OnCreate() override;
    // A restored button goes through the same setup as a new one, so whatever OnCreate does must
    // be right in both cases.
    void OnRestored() override { OnCreate(); }

private:
    SortsAndFiltersConfigs& _configs;
    CardsSortMode _mode{};
    platform::Handle<platform::Button> _button;
    platform::Handle<platform::Panel> _panel;
    platform::Handle<platform::LocalizedText> _title;
    platform::Handle<platform::Image> _icon;
    std::string _usualStyle, _currentStyle;
    BOOST_DESCRIBE_CLASS(SortButton, (), (), (), (_mode, _button, _panel, _title, _icon, _usualStyle, _currentStyle))
};

/// A rarity or an element.
class FilterButton final : public platform::Component {
public:
    explicit FilterButton(SortsAndFiltersConfigs& configs) : _configs(configs) {}
    CardsFilterMode Mode() const noexcept { return _mode; }
    // Dereferences the handle without a test, so it may be called only once _button is set.
    platform::Button& Button() const { return *_button; }
    void SetOn(bool on);

protected:
    void OnCreate() override;
    void OnRestored() override { OnCreate(); }

private:
    SortsAndFiltersConfigs& _configs;
    CardsFilterMode _mode{};
    platform::Handle<platform::Button> _button;
    platform::Handle<platform::Panel> _panel;
    platform::Handle<platform::LocalizedText> _name;
    platform::Handle<platform::Image> _icon;
    // Needs a test before each use, unlike a handle that every button has.
    platform::Handle<platform::SceneObject> _check;   // or none
    std::string _offStyle, _onStyle;
    BOOST_DESCRIBE_CLASS(FilterButton, (), (), (), (_mode, _button, _panel, _name, _icon, _check, _offStyle, _onStyle))
};

/// A panel that hangs from its button. The button closes it, too, and so does a touch anywhere else.
class PanelOfButton : public platform::Component {
public:
    void Toggle();
    void Hide();
    /// With its button: lessons take them away.
    void SetActive(bool active);

protected:
    // SortsView and FiltersView override this. The version of the base runs for them only if they
    // call it.
    void OnCreate() override;
    // Pure, so each kind of panel has to say what showing it takes, even if that is nothing.
    virtual void OnShow() = 0;

    platform::Handle<platform::Button> _showButton, _elsewhere;
    platform::Handle<platform::SceneObject> _panel;
    platform::Handle<platform::Beside> _sheet;
    // Not among the described members below, unlike the handles.
    std::vector<Subscription> _clicks;
    BOOST_DESCRIBE_CLASS(PanelOfButton, (), (), (_showButton, _elsewhere, _panel, _sheet), ())
};

/// The orders of the library. Choosing one closes the panel.
class SortsView final : public PanelOfButton {
public:
    explicit SortsView(SortsAndFiltersConfigs& configs) : _configs(configs) {}
    void SetMode(CardsSortMode mode);
    Event<CardsSortMode> Chosen;

protected:
    void OnCreate() override;
    void OnShow() override;

private:
    SortsAndFiltersConfigs& _configs;
    std::vector<platform::Handle<SortButton>> _sortButtons;
    platform::Handle<platform::ScrollView> _list;
    platform::Handle<platform::LocalizedText> _current;   // on the button
    // Starts as the zero value of the enum and, unlike the three handles above, is not described.
    CardsSortMode _mode{};
    // Naming the base lets code that walks the description reach the four handles of PanelOfButton
    // too.
    BOOST_DESCRIBE_CLASS(SortsView, (PanelOfButton), (), (), (_sortButtons, _list, _current))
};

/// The filters of the library. The panel stays open: several can be chosen.
class FiltersView final : public PanelOfButton {
public:
    explicit FiltersView(platform::Localization& texts) : _texts(texts) {}
    void SetFilters(const std::vector<CardsFilterMode>& active);
    Event<CardsFilterMode> Toggled;

protected:
    void OnCreate() override;
    // The empty body is needed: without it the class would stay abstract and could not be created.
    void OnShow() override {}

private:
    platform::Localization& _texts;
    std::vector<platform::Handle<FilterButton>> _filterButtons;
    platform::Handle<platform::Text> _current;   // on the button: how many are chosen
    platform::TextName _all;
    BOOST_DESCRIBE_CLASS(FiltersView, (PanelOfButton), (), (), (_filterButtons, _current, _all))
};

}   // namespace screens
