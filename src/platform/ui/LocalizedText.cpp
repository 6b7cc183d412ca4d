/*
 * Looks up the term, fills in the parameters and hands the result to the Text beside it. This
 * happens on creation, enabling, restoring, a new term and a change of language, but not in
 * SetParameter.
 */
#include "platform/ui/LocalizedText.h"

#include <algorithm>

namespace platform {

void LocalizedText::SetTerm(std::string term) {
    _term = std::move(term);
    Localize();
}

void LocalizedText::SetParameter(std::string_view name, std::string value) {
    const auto known =
        std::find_if(_parameters.begin(), _parameters.end(), [&](auto& one) { return one.first == name; });
    if (known == _parameters.end()) _parameters.emplace_back(name, std::move(value));
    else known->second = std::move(value);
}

void LocalizedText::Localize() {
    // Without a term the Text keeps what it has.
    if (_term.empty()) return;
    if (Text* text = Owner().Get<Text>()) text->SetText(FillNamed(_texts.Text(_term), _parameters));
}

void LocalizedText::OnEnable() {
    // Not seen when the language changed: catch up.
    _onChange = _texts.Changed.Subscribe([this] { Localize(); });
    Localize();
}

void LocalizedText::OnRestored() {
    _parameters.clear();
    Localize();
}

}   // namespace platform
