#include "engine/render/light/LightMaps.h"

#include "engine/frame/Runtime.h"
#include "engine/render/pictures/Texture.h"

namespace engine {

std::vector<LightMap>& LightMaps() {
    struct Set {
        std::vector<LightMap> maps;
    };
    return Runtime::Current().Part<Set>().maps;
}

} // namespace engine
