#pragma once
#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/class.hpp>

#include "base/ContentName.h"
#include "base/Object.h"
#include "meta/Fwd.h"

namespace meta {

/// Messages that tell a piece of the story, one after the other.
struct DialogConfig {
    std::string Id;
    std::vector<MessageName> MessageIds;
    DungeonName DungeonId = "None";
    bool TriggerAfterPassing = false;   // when the player comes back from that dungeon
    bool BlockInput = false;
    bool ContinueByClick = false;   // otherwise each message stays for three seconds
    bool EnableTypeAnimation = true;
    BOOST_DESCRIBE_CLASS(DialogConfig, (),
                         (Id, MessageIds, DungeonId, TriggerAfterPassing, BlockInput, ContinueByClick,
                          EnableTypeAnimation),
                         (), ())
};

/// content/config/Dialogs.json. Of several for one dungeon, the first one counts.
class DialogGlobalConfig final : public virtual Object {
public:
    static constexpr bool kIsRegistered = true;

    const DialogConfig* TryGetDialog(std::string_view id) const { return Find(id, &DialogConfig::Id); }
    const DialogConfig* TryGetDialogByDungeonId(std::string_view id) const {
        return Find(id, &DialogConfig::DungeonId);
    }

    std::vector<DialogConfig> Configs;
    BOOST_DESCRIBE_CLASS(DialogGlobalConfig, (), (Configs), (), ())

private:
    const DialogConfig* Find(std::string_view value, auto member) const {
        const auto found = std::ranges::find(Configs, value, member);
        return found == Configs.end() ? nullptr : &*found;
    }
};

}   // namespace meta
