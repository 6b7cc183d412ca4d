#pragma once
#include "engine/Fwd.h"
#include "meta/Fwd.h"
#include "rules/Disposable.h"

namespace meta {

/// Developers' builds hang rows of their menu on a part of the game while it lasts. A player's game has none of these.
class IDebugParts : public virtual Object {
public:
    /// The lobby offers its rows until the answer is disposed.
    virtual Ref<IDisposable> OpenLobby(Container& lobby, engine::IPrecedentNavigation& navigation) = 0;
    /// All its services exist now. Its container keeps the rows.
    virtual void OpenBattle(Container& battle) = 0;
};

}   // namespace meta
