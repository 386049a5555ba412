// Script steps for aiming aids: "mark" puts marks over all targets while the HUD is open, and "ruler" shows
// the scales in the scope of a `FieldGun`. Steps.h explains the arguments.
#include "engine/assets/ObjectTree.h"
#include "engine/scene/World.h"
#include "game/battle/BattleAICtrl.h"
#include "game/campaign/aim/AimRuler.h"
#include "game/campaign/aim/BreakableTipIcon.h"
#include "game/core/WinName.h"
#include "game/hud/UIHud_Hunt.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/UIController.h"
#include "game/world/animals/AIBase.h"
#include "game/world/animals/AITransform.h"
#include "tools/src/shared/proving/Range.h"
#include "tools/src/shared/proving/Steps.h"

using namespace game;

namespace proving {

namespace {

Ref<SceneObject> CreateFromTemplate(const std::string& path, Ref<SceneObject> parent) {
    return Instantiate(AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>(path)->Original(), parent);
}

Routine ShowMarks(Ref<SceneObject> hud) {
    const Ref<SceneObject> originalMark = CreateFromTemplate("UI/BreakableTip", hud);
    originalMark->SetActive(false);
    BreakableTipIconController marks(originalMark, hud);
    for (const Ref<Can>& can : World::Current().FindAll<Can>())
        BreakableTipIconController::RegistTipIcon(can->transform, Vector3(0));
    for (const Ref<AIBase>& creature : Battle().animals->CurrentNodeAIs)
        if (creature && !creature->isDead() && creature->view()) {
            const Ref<AITransform> creatureView = creature->view();
            CreateFromTemplate("UI/EagleIcon", hud)
                ->Get<EagleIcon>()
                ->Show(creatureView->HeadPoint ? Ref<Transform>(creatureView->HeadPoint)
                                               : Ref(creatureView->transform));
            break;
        }
    co_await Until([hud] { return !hud || !hud->ActiveInScene(); });
    BreakableTipIconController::UnRegistAll();
}

Routine MarkTargets(Program&, const Script::Step& step) {
    const Ref<UIHud_Hunt> hud = UIController::Instance().GetView<UIHud_Hunt>(WinName::HudUI);
    if (!hud || !Battle().animals) throw ScriptError(step.where + ": there is no battle");
    StartOnRoot(ShowMarks(hud->object));
    co_return;
}

Routine ShowScopeScales(Program&, const Script::Step& step) {
    const Ref<AimRuler> ruler = World::Current().FindFirst<AimRuler>();
    if (!ruler) throw ScriptError(step.where + ": the hunter's gun has no scales");
    ruler->activeDistance = ruler->activeWind = true;
    ruler->magnification = 1;
    ruler->windValue = static_cast<int>(step.numbers[0]);
    ruler->isGuideGravity = ruler->isGuideWind = step.numbers[1] != 0;
    co_return;
}

[[maybe_unused]] const bool areAimingStepsRegistered =
    Script::Register("mark", Script::kNoArguments, MarkTargets) &&
    Script::Register("ruler", 2, ShowScopeScales);

} // namespace

} // namespace proving
