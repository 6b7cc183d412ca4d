#include "engine/Host.h"
#include "meta/Register.h"
#include "meta/endless/Endless.h"

namespace meta {

void AddEndless(engine::Host& host) { host.Services->Single<NoEndless, IEndlessDungeonService>(); }

}   // namespace meta
