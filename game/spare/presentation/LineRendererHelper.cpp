#include "game/spare/presentation/LineRendererHelper.h"

namespace game {

REGISTER_COMPONENT(LineRendererHelper)

void LineRendererHelper::SetWidth(float startWidth, float endWidth) {
    Ref<LineRenderer> line = Get<LineRenderer>();
    if (!line) return;
    line->startWidth = startWidth;
    line->endWidth = endWidth;
}

void LineRendererHelper::OnUpdate() {
    Ref<LineRenderer> line = Get<LineRenderer>();
    if (!line || !startTrans || !endTrans) return;
    const float distance = glm::distance(startTrans->Position(), endTrans->Position());
    Length.x = MainTextureLength * distance;
    Length.z = NoiseTextureLength * distance;
    if (auto material = line->OwnMaterial()) {
        material->SetTextureScale("_MainTex", {Length.x, Length.y});
        material->SetTextureScale("_Noise", {Length.z, Length.w});
    }
    line->inWorld = true;
    line->points = {startTrans->Position(), endTrans->Position()};
}

} // namespace game
