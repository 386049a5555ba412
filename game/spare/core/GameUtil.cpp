#include "game/spare/core/GameUtil.h"

#include "engine/scene/Layers.h"
#include "game/core/GameDebug.h"
#include "game/resources/ResMgr.h"

namespace game {

void Util::SetParentZero(Ref<SceneObject> object, Ref<SceneObject> parent) {
    object->SetParent(parent);
    SetPosZero(object);
}

void Util::SetLayerForChildren(Ref<SceneObject> object, int layer) {
    for (Ref<Transform> node : object->AllBelow<Transform>()) node->object->layer = layer;
}

void Util::LoadSprite(Ref<Image> image, const std::string& path) {
    GameDebug::Log("加载图片" + path);
    AssetKit::ResMgr::Instance().PreloadPrefab<Sprite>(path, [image](std::shared_ptr<Sprite> sprite) {
        if (image && sprite) image->sprite = sprite;
    });
}

uint32_t Util::BuildLayer() {
    return Layers::Mask({"Ground", "Building"});
}
uint32_t Util::SceneColliderLayer() {
    return Layers::Mask({"Ground", "Building", "SceneCollider", "Water"});
}
uint32_t Util::EyeJudgeLayer() {
    return Layers::Mask({"NPC", "Shield", "RagDoll", "Default", "Ground", "Building"});
}

bool Tools::RandomValue(float chance) {
    return chance == 1 || (chance != 0 && Random::Float(0, 1) <= chance);
}

} // namespace game
