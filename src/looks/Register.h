#pragma once

namespace engine {
class Host;
}

namespace battle {

/// What the templates of the fight and of other screens name, with its configurations. Call it before the program
/// starts.
void AddLooks(engine::Host& host);

}   // namespace battle
