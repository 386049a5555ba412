// The layers that scenes and animals are authored on. Templates name them, so they are known before anything loads.
#include "engine/scene/Layers.h"

namespace game {

[[maybe_unused]] static const bool sceneLayersNamed = [] {
    int index = 8;
    for (const char* name : {"Ground", "Building", "SceneCollider", "NPC", "Shield", "RagDoll", "Player"})
        engine::Layers::Define(index++, name);
    return true;
}();

} // namespace game
