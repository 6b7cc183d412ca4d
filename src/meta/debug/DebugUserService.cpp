/*
 * Turns the player's saved game into JSON text for a file or the clipboard, and puts such a text
 * back into the save storage. On the way out, the storage's version and data pass through
 * GetStateFromPrefs and WriteJson. On the way in, reading and checking come before Replace, so a
 * refused text leaves the storage as it was. The version travels with the state in both
 * directions.
 */
#include "meta/debug/DebugUserService.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/Json.h"
#include "base/log/EngineLog.h"
#include "base/storage/SafeFile.h"
#include "engine/game/GameUtils.h"
#include "platform/device/IDevice.h"
#include "rules/CardType.h"

namespace meta {

void DebugUserService::ExportToFile(std::string fileName) {
    if (fileName.empty()) {
        fileName = DebugUserId + "_" + engine::TimeUtils::GetTime(_clock);
        std::ranges::replace(fileName, ' ', '_');
    }
    // Tested after the default name is made, so a DebugUserId with a slash or backslash in it is
    // refused as well.
    if (fileName.find_first_of("/\\") != std::string::npos)
        throw std::invalid_argument("A saved game is exported beside the others: \"" + fileName + "\" leads elsewhere");
    const auto folder = _device->DataFolder();
    WriteFileSafely(folder / (fileName + ".json"), GetStateJson());
    EngineLog::Info("Saved to " + folder.string());
}

void DebugUserService::CopyStateToClipboard() { _device->SetClipboard(GetStateJson()); }

std::string DebugUserService::GetStateJson() { return WriteJson(GetStateFromPrefs()); }

StateData DebugUserService::GetStateFromPrefs() {
    return {_metaSaveStorage.BuildSaveVersion(), _metaSaveStorage.Data()};
}

void DebugUserService::Check(const StateData& data) const {
    const int newest = _metaSaveStorage.BuildSaveVersion();
    if (!data.State) throw std::invalid_argument("The text holds no State");
    // Both ends are allowed: if the storage's version is 7, then 0 and 7 pass, while -1 and 8 are
    // refused.
    if (data.SaveVersion < 0 || data.SaveVersion > newest)
        throw std::invalid_argument(
            fmt::format("The saved game has version {}; this program reads 0 to {}", data.SaveVersion, newest));
}

StateData DebugUserService::GetStateFromString(const std::string& data) {
    auto state = ReadJson<StateData>(data, "an exported game");
    Check(state);
    return state;
}

void DebugUserService::ApplyState(const std::string& data) {
    if (data.empty()) throw std::invalid_argument("State is empty");
    ApplyState(GetStateFromString(data));
}

void DebugUserService::ApplyState(const StateData& data) {
    // Checked here as well, because a caller may bring a StateData that never went through
    // GetStateFromString, and the next step dereferences State.
    Check(data);
    _metaSaveStorage.Replace(WriteJson(*data.State), data.SaveVersion);
    EngineLog::Info("State applied");
}

}   // namespace meta
