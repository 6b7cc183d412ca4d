#pragma once
#include "meta/Fwd.h"

namespace base {
class Container;
}
namespace platform {
class ContentCheck;
}

namespace meta {

/// Templates, generators, rewards, and the run's progress. Hero, worlds, currency and cards come from elsewhere.
void RegisterRuns(Container& services);
/// Whether all dungeons can be built and every enemy in them can be reached.
void AddRunChecks(platform::ContentCheck& check, Container& services);

}   // namespace meta
