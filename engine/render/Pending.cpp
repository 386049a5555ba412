// Until the package can be read.
#include "engine/assets/Assets.h"

namespace engine {
[[gnu::weak]] void AssetKind::Register(AssetKind) {}
} // namespace engine
