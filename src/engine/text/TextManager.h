#pragma once
#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <filesystem>
#include <string>
#include <string_view>

#include "base/Collections.h"
#include "base/Container.h"
#include "base/Event.h"
#include "base/objects/Singleton.h"
#include "engine/runtime/SceneSingletons.h"
#include "platform/assets/ContentPaths.h"

namespace platform {
class ContentCheck;
}   // namespace platform

namespace engine {

/// Word tables, one XML file for each language, for tools and hosts that bring their own words. The game's texts live
/// in the platform's Localization. `SceneSingletons::Get<TextManager>()` begins it; from then on `StringExt::Translate`
/// knows the words.
class TextManager : public SingletonSceneObject, public SingletonManual<TextManager> {
public:
    /// Where the files lie: among the resources, or as files of their own that a host may replace.
    enum class LoadType { Resources = 0, RawFiles = 1 };
    BOOST_DESCRIBE_NESTED_ENUM(LoadType, Resources, RawFiles)

    TextManager(platform::ContentPaths paths, Container& services);
    ~TextManager() override;

    const std::string& DefaultLanguage() const noexcept { return _defaultLanguage; }
    const std::string& LanguagesFolder() const noexcept { return _languagesFolder; }
    LoadType CurrentLoadType() const noexcept { return _loadType; }
    const std::string& Extension() const noexcept { return _extension; }

    /// The system's, in small letters: "english". A tool that knows no system speaks the default one.
    virtual std::string GetCurrentLanguage() const;
    const std::string& CurrentLanguage() const noexcept { return _currentLanguage; }
    /// A language without a file becomes the default one. When that has none either, or a file is broken, the table
    /// stays as it was.
    void SetCurrentLanguage(std::string_view language);
    bool HasLanguage(std::string_view language) const;

    std::string GetLanguagePathFromResources(std::string_view language, bool withExtension) const;
    std::filesystem::path GetLanguagePathFromRawFiles(std::string_view language, bool withExtension) const;

    /// Adds the words of another XML text.
    void LoadXML(std::string_view xmlContent);

    /// The word, or ">id<" when the table lacks it.
    std::string Translate(const std::string& id) const;
    bool HasTranslate(const std::string& id) const;

    Event<const std::string&> EventLanguageChanged;

protected:
    void Init() override;

private:
    std::filesystem::path PathOf(std::string_view language) const;
    std::string ReadLanguage(std::string_view language) const;

    const platform::ContentPaths _paths;
    Container& _services;
    std::string _defaultLanguage = "english", _languagesFolder = "config/languages", _extension = "xml";
    LoadType _loadType = LoadType::Resources;
    std::string _currentLanguage;
    ZKDictionary<std::string, std::string> _textTable;

    BOOST_DESCRIBE_CLASS(TextManager, (), (), (), (_defaultLanguage, _languagesFolder, _extension, _loadType))
};

/// Whether the words of every language can be read.
void AddWordCheck(platform::ContentCheck& check, Container& services);

}   // namespace engine
