/*
 * Finds the content and baked folders, from the environment first and otherwise from where the
 * program lies.
 */
#include "platform/assets/ContentPaths.h"

#include <cstdlib>
#include <stdexcept>

namespace platform {
namespace fs = std::filesystem;

static fs::path FolderAboveProgram() {
    const fs::path program = fs::read_symlink("/proc/self/exe");
    for (fs::path folder = program.parent_path();; folder = folder.parent_path()) {
        // From /game/build/debug/app it tries /game/build/debug, /game/build and then /game. The
        // root is tried too before the search gives up.
        if (fs::is_directory(folder / "content")) return folder;
        if (folder == folder.root_path())
            throw std::runtime_error(program.string() +
                                     ": no folder above the program holds `content`; set GAME_CONTENT to its place");
    }
}

ContentPaths ContentPaths::Find() {
    const char* content = std::getenv("GAME_CONTENT");
    const char* baked = std::getenv("GAME_BAKED");
    ContentPaths paths;
    paths.Content = content ? fs::path(content) : FolderAboveProgram() / "content";
    // Made absolute first, because a relative `content` has no parent to put `build` in.
    paths.Baked = baked ? fs::path(baked) : fs::absolute(paths.Content).parent_path() / "build" / "baked";
    return paths;
}

}   // namespace platform
