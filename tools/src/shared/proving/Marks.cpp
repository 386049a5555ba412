// Marks over what there is to hit, as long as this HUD is open: "mark".
#include "engine/assets/ObjectTree.h"
#include "engine/scene/World.h"
#include "game/battle/BattleAICtrl.h"
#include "game/campaign/aim/BreakableTipIcon.h"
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

Ref<SceneObject> Made(const std::string& path, Ref<SceneObject> parent) {
    return Instantiate(AssetKit::ResMgr::Instance().LoadAssets<engine::ObjectTree>(path)->Original(), parent);
}

Routine Show(Ref<SceneObject> hud) {
    const Ref<SceneObject> original = Made("UI/BreakableTip", hud);
    original->SetActive(false);
    BreakableTipIconController marks(original, hud);
    for (const Ref<Can>& can : engine::World::Current().FindAll<Can>())
        BreakableTipIconController::RegistTipIcon(can->transform, Vector3(0));
    for (const Ref<AIBase>& ai : BattleController::Instance().GetCtrl<BattleAICtrl>()->CurrentNodeAIs)
        if (ai && !ai->isDead() && ai->view()) {
            const Ref<AITransform> looks = ai->view();
            Made("UI/EagleIcon", hud)
                ->Get<EagleIcon>()
                ->Show(looks->HeadPoint ? Ref<Transform>(looks->HeadPoint) : Ref(looks->transform));
            break;
        }
    co_await engine::Until([hud] { return !hud || !hud->ActiveInScene(); });
    BreakableTipIconController::UnRegistAll();
}

Routine Mark(Program&, const Script::Step& step) {
    const Ref<UIHud_Hunt> hud = UIController::Instance().GetView<UIHud_Hunt>(WinName::HudUI);
    if (!hud || !BattleController::Instance().GetCtrl<BattleAICtrl>())
        throw ScriptError(step.where + ": there is no battle");
    StartOnRoot(Show(hud->object));
    co_return;
}

[[maybe_unused]] const bool known = Script::Register("mark", Script::kAlone, Mark);

} // namespace

} // namespace proving
