#pragma once
#include "platform/content/ContentCheck.h"

namespace platform {

/// Icons with unknown words, which would be passed over in silence, and those that draw nothing.
void CheckIcons(const ContentPaths& paths, const ContentCheck::Report& report);
/// Compiles all shaders, as a renderer does when it starts.
void CheckShaders(const ContentPaths& paths, const ContentCheck::Report& report);
/// The small pictures inside a text, `<sprite name=...>`.
std::vector<ContentMention> SpritesIn(std::string_view text, const TextPlace& place);
/// What looks like a tag but would be shown as it stands, such as one with a misspelt colour.
std::vector<std::string> UnknownTagsIn(const std::string& text);

}   // namespace platform
