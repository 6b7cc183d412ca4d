/*
 * Formats one spawn entry as text: type and tile share the first line, then mode, level and
 * creation method take one each.
 */
#include "rules/run/BattleRun.h"

#include <fmt/format.h>

#include "rules/EnemyType.h"
#include "rules/EnumText.h"

namespace battle {

std::string SpawnInfo::ToString() const {
    return fmt::format("Type: {} TilePosition: {}\nMode: {}\nLevel: {}\nCreationMethod: {}", EnumText(EnemyType),
                       TilePosition.ToString(), EnumText(EnemyMode), Level, EnumText(CreationMethod));
}

}   // namespace battle
