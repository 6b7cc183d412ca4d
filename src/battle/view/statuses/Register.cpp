/*
 * Registers the components and the looks of the status row. Both functions check for an earlier
 * registration, so several callers may use them.
 */
#include "battle/view/statuses/StatusRow.h"
#include "platform/templates/Bind.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace battle {

void RegisterStatuses(platform::ComponentTable& table) {
    if (table.Find("StatusRow")) return;
    table.Add<StatusRow>();
    table.Add<StatusPill>();
}

void RegisterStatuses(Container& services) {
    if (!services.Has<StatusLooks>()) services.Single<StatusLooks>();
}

}   // namespace battle
