/*
 * Keeps one table of words, filled from the XML file of the current language. `Init` picks the
 * system's language and loads it, then publishes the object as the instance that `StringExt` asks.
 * Changing the language goes from the file test through reading and parsing to the event, while
 * `LoadXML` adds words to the same table without touching the language. The check at the end tries
 * the language files one after another.
 */
#include "engine/text/TextManager.h"

#include <algorithm>
#include <system_error>

#include "base/log/EngineLog.h"
#include "base/text/TextManagerUtils.h"
#include "platform/assets/TextLines.h"
#include "platform/content/ContentCheck.h"
#include "platform/device/IDevice.h"

namespace engine {
namespace {

/// The system's codes, and the ids that go with them.
constexpr std::pair<std::string_view, std::string_view> kLanguages[] = {
    {"af", "afrikaans"}, {"ar", "arabic"},    {"be", "belarusian"}, {"bg", "bulgarian"},  {"ca", "catalan"},
    {"cs", "czech"},     {"da", "danish"},    {"de", "german"},     {"el", "greek"},      {"en", "english"},
    {"es", "spanish"},   {"et", "estonian"},  {"eu", "basque"},     {"fi", "finnish"},    {"fr", "french"},
    {"he", "hebrew"},    {"hu", "hungarian"}, {"id", "indonesian"}, {"is", "icelandic"},  {"it", "italian"},
    {"ja", "japanese"},  {"ko", "korean"},    {"lt", "lithuanian"}, {"lv", "latvian"},    {"nb", "norwegian"},
    {"nl", "dutch"},     {"nn", "norwegian"}, {"no", "norwegian"},  {"pl", "polish"},     {"pt", "portuguese"},
    {"ro", "romanian"},  {"ru", "russian"},   {"sk", "slovak"},     {"sl", "slovenian"},  {"sv", "swedish"},
    {"th", "thai"},      {"tr", "turkish"},   {"uk", "ukrainian"},  {"vi", "vietnamese"}, {"zh", "chinese"},
};

}   // namespace

TextManager::TextManager(platform::ContentPaths paths, Container& services)
    : _paths(std::move(paths)), _services(services) {}

TextManager::~TextManager() {
    // Another manager may be the instance by now, and it must stay registered when this one goes.
    if (TryInstance() == this) FreeInstance();
}

void TextManager::Init() {
    // Loading comes first: if it throws, this object is not published as the instance.
    SetCurrentLanguage(GetCurrentLanguage());
    SetInstance(this);
}

std::string TextManager::GetCurrentLanguage() const {
    const auto* device = _services.TryGet<platform::IDevice>();
    // Without a device the code is empty, which matches no entry and so leads to the default
    // language. The match is exact: "nb", "nn" and "no" each give "norwegian", but a longer code
    // such as "en-US" finds nothing.
    const std::string code = device ? device->SystemLanguage() : "";
    const auto* const known =
        std::ranges::find(kLanguages, code, &std::pair<std::string_view, std::string_view>::first);
    return known == std::end(kLanguages) ? _defaultLanguage : std::string(known->second);
}

std::string TextManager::GetLanguagePathFromResources(std::string_view language, bool withExtension) const {
    // With the default settings "german" becomes "config/languages/german.xml". The folder is a
    // described setting and may be written with backslashes, hence the replacement below.
    std::string path = _languagesFolder + "/" + std::string(language) + (withExtension ? "." + _extension : "");
    std::ranges::replace(path, '\\', '/');
    return path;
}

std::filesystem::path TextManager::GetLanguagePathFromRawFiles(std::string_view language, bool withExtension) const {
    return _paths.Content / _languagesFolder / (std::string(language) + (withExtension ? "." + _extension : ""));
}

std::filesystem::path TextManager::PathOf(std::string_view language) const {
    switch (_loadType) {
        case LoadType::Resources:
            return _paths.Content / GetLanguagePathFromResources(language, true);
        case LoadType::RawFiles:
            return GetLanguagePathFromRawFiles(language, true);
    }
    EngineLog::Error("Unexpected LoadType '" + std::to_string(static_cast<int>(_loadType)) + "' in TextManager");
    // `HasLanguage` answers false for this empty path, since it names no regular file.
    return {};
}

bool TextManager::HasLanguage(std::string_view language) const {
    // The overload with an error code makes a missing folder or an unreadable path count as "no
    // such language" instead of throwing.
    std::error_code none;
    return std::filesystem::is_regular_file(PathOf(language), none);
}

std::string TextManager::ReadLanguage(std::string_view language) const {
    const std::filesystem::path path = PathOf(language);
    try {
        return platform::ReadWholeFile(path, path.string());
    } catch (const std::exception& error) {
        EngineLog::Error("Error unpacking " + path.string() + "\n" + error.what());
        // The log gets the path, and the caller still gets the failure, so `SetCurrentLanguage`
        // stops before it parses anything.
        throw;
    }
}

void TextManager::SetCurrentLanguage(std::string_view language) {
    const std::string chosen = HasLanguage(language) ? std::string(language) : _defaultLanguage;
    // Compared after the fallback, so asking for an unknown language while the default is loaded
    // reads no file and raises no event.
    if (chosen == _currentLanguage) return;
    const std::string text = ReadLanguage(chosen);
    try {
        TextManagerUtils::ParseXML(text, _textTable);
    } catch (const std::exception& error) {
        throw platform::ContentError(GetLanguagePathFromResources(chosen, true) + ": " + error.what());
    }
    // The name changes only after a successful parse, so a failed load can be tried again under
    // the same name. Listeners are told last and find both the new words and the new name.
    _currentLanguage = chosen;
    EventLanguageChanged.Raise(_currentLanguage);
}

void TextManager::LoadXML(std::string_view xmlContent) {
    // Parsed into a table of its own first, so XML that throws leaves the current words untouched.
    ZKDictionary<std::string, std::string> added;
    TextManagerUtils::ParseXML(xmlContent, added);
    for (const auto& [id, text] : added) _textTable.Set(id, text);
}

std::string TextManager::Translate(const std::string& id) const {
    const std::string* text = _textTable.Find(id);
    return text ? *text : ">" + id + "<";
}

bool TextManager::HasTranslate(const std::string& id) const { return _textTable.ContainsKey(id); }

void AddWordCheck(platform::ContentCheck& check, Container& services) {
    // The container is captured by reference and must still exist when the check runs.
    check.Add("words of tools", [&services](const platform::ContentCheck::Report& report) {
        report.Try([&] {
            auto& words = services.Get<SceneSingletons>().Get<TextManager>();
            // An empty language without an extension gives the folder itself.
            const auto folder = words.GetLanguagePathFromRawFiles("", false);
            // Each file has a `Try` of its own, apart from the outer one that covers the lookup
            // and the folder. "german.xml" is loaded as "german", and the manager is left with
            // whichever language was loaded last.
            for (const auto& file : std::filesystem::directory_iterator(folder))
                report.Try([&] { words.SetCurrentLanguage(file.path().stem().string()); });
        });
    });
}

}   // namespace engine
