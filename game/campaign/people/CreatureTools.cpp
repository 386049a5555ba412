#include "game/campaign/people/CreatureTools.h"

#include "game/campaign/people/AiController.h"
#include "game/campaign/people/HumanBase.h"
#include "game/core/FormatText.h"
#include "game/core/GameDebug.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntPreyAnim.h"

namespace game {

Routine WaitPlayAnim(Ref<AIBase> ai, float waitTime, std::string clipName) {
    constexpr float kBlendSeconds = 0.25f;
    co_await Seconds(waitTime);
    if (!ai) co_return;
    if (const Ref<HumanBase> person = ai.As<HumanBase>()) {
        AnimController* animController = person->Ctrl() ? person->Ctrl()->AnimCtrl.get() : nullptr;
        if (animController) animController->PlayAnim(AIAnimType::Special, clipName, true, kBlendSeconds);
    } else if (ai->aiView && ai->aiView->Anim) {
        const Ref<HuntPreyAnim> preyAnim = ai->aiView->Get<HuntPreyAnim>();
        if (preyAnim) ai->aiView->Anim->Play(preyAnim->GetAnimClip(clipName), kBlendSeconds);
    }
}

void SetColorAndMeshUV(Mesh& mesh, Color color) {
    GameDebug::Log(FormatText("{0} uvs {1}  {2}  {3}", mesh.name, mesh.uvs.size(), 0, 0));
    if (color.a <= 0) return;
    mesh.colors.assign(mesh.positions.size(), Color{1, 1, 1, 1});
    for (size_t i = 0; i < std::min(mesh.uvs.size(), mesh.colors.size()); ++i)
        if (mesh.uvs[i].x >= 0.1f && mesh.uvs[i].x <= 0.7f) mesh.colors[i] = color;
    mesh.Touch();
}

} // namespace game
