#include "engine/text/TextManager.h"

#include <system_error>

#include "base/text/TextManagerUtils.h"
#include "platform/assets/TextLines.h"

namespace engine {

TextManager::TextManager(std::filesystem::path folder, std::string_view language, std::string defaultLanguage)
    : _folder(std::move(folder)), _defaultLanguage(std::move(defaultLanguage)) {
    SetCurrentLanguage(language);
}

std::filesystem::path TextManager::PathOf(std::string_view language) const {
    return _folder / (std::string(language) + ".xml");
}

bool TextManager::HasLanguage(std::string_view language) const {
    std::error_code none;
    return std::filesystem::is_regular_file(PathOf(language), none);
}

void TextManager::SetCurrentLanguage(std::string_view language) {
    const std::string chosen = HasLanguage(language) ? std::string(language) : _defaultLanguage;
    if (chosen == _currentLanguage) return;
    const std::filesystem::path path = PathOf(chosen);
    TextManagerUtils::ParseXML(platform::ReadWholeFile(path, path.string()), _textTable);
    _currentLanguage = chosen;
    EventLanguageChanged.Raise(_currentLanguage);
}

void TextManager::LoadXML(std::string_view xmlContent) {
    ZKDictionary<std::string, std::string> added;
    TextManagerUtils::ParseXML(xmlContent, added);
    for (const auto& [id, text] : added) _textTable.Set(id, text);
}

std::string TextManager::Translate(const std::string& id) const {
    const std::string* text = _textTable.Find(id);
    return text ? *text : ">" + id + "<";
}

bool TextManager::HasTranslate(const std::string& id) const { return _textTable.ContainsKey(id); }

}   // namespace engine
