#pragma once
#include "base/objects/Singleton.h"
#include "engine/assets/IAssetProvider.h"

namespace engine {

/// The provider for whatever gets no services, such as the rows of a list. The program's `Host` sets it while it runs.
class AssetProvider final : public SingletonManual<IAssetProvider> {};

}   // namespace engine
