#pragma once
#include <regex>
#include <set>
#include <string>

#include "engine/Host.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/UserInterface.h"

/// Where words or a number are missing on what can be seen: an empty text, or a place for a value that never came.
inline std::set<std::string> MissingWords(engine::Host& program) {
    // Bars, purses and wares have room for more than each page has to say.
    static const std::regex spare(
        "/(Old|Delta|(Stats/Experience|Content/Health|Timer|Told|Bar|News)/Label|Casket/Line/Words|Things/.+/Amount)$");
    std::vector<platform::Text*> texts;
    program.Ui().Root().CollectInChildren(texts);
    std::set<std::string> missing;
    for (const auto* text : texts) {
        const std::string& words = text->GetText();
        std::string path;
        for (const auto* object = &text->Owner(); object; object = object->Parent()) path = "/" + object->Name() + path;
        if (words.empty() ? !std::regex_search(path, spare) : words.find('{') != std::string::npos)
            missing.insert(path + " " + words);
    }
    return missing;
}
