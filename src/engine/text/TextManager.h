#pragma once
#include <filesystem>
#include <string>
#include <string_view>

#include "base/Collections.h"
#include "base/Event.h"
#include "base/Object.h"
#include "engine/Fwd.h"

namespace engine {

/// Word tables, one XML file for each language, for tools and hosts that bring their own words. The game's texts live
/// in the platform's Localization.
class TextManager final : public virtual Object {
public:
    /// Begins with `language` ("english"), or with the default one if that has no file.
    TextManager(std::filesystem::path folder, std::string_view language, std::string defaultLanguage = "english");

    const std::string& CurrentLanguage() const noexcept { return _currentLanguage; }
    /// A language without a file becomes the default one. Raises a sentence if that has none either; the table then
    /// stays as it was.
    void SetCurrentLanguage(std::string_view language);
    bool HasLanguage(std::string_view language) const;

    /// Adds the words of another XML text.
    void LoadXML(std::string_view xmlContent);

    /// The word, or ">id<" when the table lacks it.
    std::string Translate(const std::string& id) const;
    bool HasTranslate(const std::string& id) const;

    Event<const std::string&> EventLanguageChanged;

private:
    std::filesystem::path PathOf(std::string_view language) const;

    std::filesystem::path _folder;
    std::string _defaultLanguage, _currentLanguage;
    ZKDictionary<std::string, std::string> _textTable;
};

}   // namespace engine
