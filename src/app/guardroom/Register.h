/*
 * Declares the single call that adds the guardroom to a host.
 */
#pragma once

namespace engine {
class Host;
}

namespace app {

void RegisterGuardroom(engine::Host& host);

}   // namespace app
