/*
 * Shows what a unit holds as a row of pills, with looks read once from a JSON file. While enabled,
 * the row asks the unit again at every late update, leaves out statuses without a look, and
 * touches its pills only if the list has changed. Statuses beyond the last pill become a number.
 */
#include "looks/StatusRow.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/Json.h"
#include "platform/assets/Records.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Image.h"
#include "platform/ui/Layouts.h"
#include "platform/ui/Text.h"

namespace battle {

StatusLooks::StatusLooks(platform::ContentPaths paths) {
    _looks = platform::ReadRecords<std::vector<StatusLook>>(paths.Content / "config/StatusLooks.json");
}

// Null if the status has no look; of two lines for one status the first wins. The pointer leads
// into the list itself and is good as long as this object lives.
const StatusLook* StatusLooks::Find(std::string_view status) const {
    const auto found = std::ranges::find(_looks, status, &StatusLook::Status);
    return found == _looks.end() ? nullptr : &*found;
}

/// The heroes' skills are statuses that outlast every battle.
static constexpr int kForever = 500;

// With 3 turns left the pill shows "3"; at 0 or below, and from kForever on, it shows the icon
// alone.
void StatusPill::Show(const StatusLook& look, int turnsLeft) {
    const platform::Colour& colour = look.Harms ? _harms : _helps;
    _icon->SetSprite(look.Icon);
    _icon->SetColour(colour);
    const bool ends = turnsLeft > 0 && turnsLeft < kForever;
    _turns->SetText(ends ? std::to_string(turnsLeft) : std::string());
    _turns->Owner().SetActive(ends);
}

void StatusRow::Follow(const IStatusable* unit) {
    _unit = unit;
    Update();
}

void StatusRow::OnEnable() {
    // Once in each frame, after all that happened in it.
    _onLateUpdate = GetScene().Loop().LateUpdate.Subscribe([this] { Update(); });
    // Must be cleared together with the pills: otherwise an unchanged list would end Update early
    // and the pills would stay hidden.
    _shown.clear();
    for (const auto& pill : _pills) pill->Owner().SetActive(false);
    _more->Owner().SetActive(false);
    platform::RebuildLayout(Owner());
}

void StatusRow::Update() {
    std::vector<HeldStatus> held;
    if (_unit) held = _unit->HeldStatuses();
    // This also makes it certain that Find gives no null for the pills below.
    std::erase_if(held, [this](const HeldStatus& status) { return !_looks.Find(status.ClassName); });
    if (held == _shown) return;
    _shown = std::move(held);
    for (std::size_t i = 0; i < _pills.size(); ++i) {
        const bool isUsed = i < _shown.size();
        _pills[i]->Owner().SetActive(isUsed);
        if (isUsed) _pills[i]->Show(*_looks.Find(_shown[i].ClassName), _shown[i].TurnsLeft);
    }
    // Seven statuses on five pills give "+2".
    const bool areMore = _shown.size() > _pills.size();
    _more->Owner().SetActive(areMore);
    if (areMore) _more->SetText(fmt::format("+{}", _shown.size() - _pills.size()));
    platform::RebuildLayout(Owner());   // at once: its width keeps other plates off
}

}   // namespace battle
