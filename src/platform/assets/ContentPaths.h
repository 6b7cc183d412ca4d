#pragma once
#include <filesystem>

namespace platform {

/// Where the authored files lie, and where the results of slow work on them are kept.
struct ContentPaths {
    std::filesystem::path Content;   // the folder `content`
    std::filesystem::path Baked;     // what tools/bake has made of it

    /// The environment's GAME_CONTENT and GAME_BAKED where they are set; otherwise the first folder above the program
    /// that holds `content`, and `build/baked` beside it, which all kinds of builds share.
    static ContentPaths Find();
};

}   // namespace platform
