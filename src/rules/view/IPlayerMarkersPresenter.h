#pragma once
#include <span>

#include "rules/map/TileMapArea.h"

namespace battle {

/// The player's tile marks. Each `Show` replaces what that mark showed before.
class IPlayerMarkersPresenter : public virtual Object {
public:
    virtual void ShowMoveArea(std::span<const TilePosition> tiles) = 0;
    virtual void HideMoveArea() = 0;
    virtual void ShowAimArea(const TileMapArea& area) = 0;
    virtual void HideAimArea() = 0;
    virtual void ShowUsePreview(const TileMapArea& affectedArea, bool valid) = 0;
    virtual void HideUsePreview() = 0;
    virtual void ShowDamage(const TileMapArea& area) = 0;   // while an ability plays
    virtual void HideDamage() = 0;
    virtual void HideAll() = 0;
};

}   // namespace battle
