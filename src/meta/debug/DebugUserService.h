#pragma once
#include "base/Container.h"
#include "meta/player/PlayerServices.h"
#include "meta/save/MetaSaveStorage.h"

namespace platform {
class IDevice;
}

namespace meta {

/// Takes the player's saved game out, and puts another one in. Only developers' builds have it.
class DebugUserService final : public UserService {
public:
    DebugUserService(engine::SaveProvider<UserState>& save, MetaSaveStorage& metaSaveStorage,
                     Lazy<platform::IDevice> device, Clock& clock)
        : UserService(save), _metaSaveStorage(metaSaveStorage), _device(device), _clock(clock) {}

    std::string DebugUserId = "DefaultDebugUser";

    /// To FILENAME.json among the game's data. Without a name it is made of the user's id and the time. A name that
    /// leads into another folder is refused.
    void ExportToFile(std::string fileName = {});
    void CopyStateToClipboard();
    std::string GetStateJson();   // the game as it stands now
    StateData GetStateFromPrefs();

    /// The next start begins with that game, if nothing is saved until then. Raises an error and writes nothing if the
    /// text is no game that this program can read.
    void ApplyState(const std::string& data);
    void ApplyState(const StateData& data);
    void CheckState(const std::string& data) { GetStateFromString(data); }
    StateData GetStateFromString(const std::string& data);

private:
    void Check(const StateData& data) const;

    MetaSaveStorage& _metaSaveStorage;
    Lazy<platform::IDevice> _device;
    Clock& _clock;
};

}   // namespace meta
