/*
 * Switches the language of the platform's texts and fills in their parameters. The free functions
 * pass the values to the text one by one and have it written afterwards; `LocalizationSetter`
 * takes the same path through a handle.
 */
#include "engine/text/LocalizationService.h"

#include <algorithm>

#include "base/log/EngineLog.h"
#include "platform/ui/LocalizedText.h"

namespace engine {

void LocalizationService::SetLanguage(std::string_view id) {
    // Ids are compared exactly, so "english" does not find "English".
    if (std::ranges::any_of(_texts.Languages(), [&](const auto& language) { return language.Id == id; })) {
        _texts.SetLanguage(id);
    } else {
        EngineLog::Warning("There is no language \"" + std::string(id) + "\"; the texts stay " + _texts.Current().Id);
    }
}

void SetParams(platform::LocalizedText& text, const platform::TextParameters& params) {
    for (const auto& [name, value] : params) text.SetParameter(name, value);
    text.Localize();
}

LocalizationSetter::LocalizationSetter(platform::LocalizedText& text) : _localize(text) {}
LocalizationSetter GetLocalizationSetter(platform::LocalizedText& text) { return LocalizationSetter(text); }

void LocalizationSetter::SetParameters(const platform::TextParameters& params) const {
    if (platform::LocalizedText* text = _localize.Get()) SetParams(*text, params);
}

void SetLocalization(platform::LocalizedText& text, const std::string& term, const platform::TextParameters& params) {
    // The values go in before the term, so they are already there when `SetTerm` runs.
    for (const auto& [name, value] : params) text.SetParameter(name, value);
    text.SetTerm(term);
}

}   // namespace engine
