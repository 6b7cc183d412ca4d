#pragma once
#include <string>

#include "engine/precedents/IPrecedent.h"

namespace meta::ComicsUtils {

/// Plays a comic and fades into whatever lies behind it.
base::Task<> ShowComics(engine::IPrecedentNavigation& navigation, std::string id, base::CancellationToken ct);

}   // namespace meta::ComicsUtils
