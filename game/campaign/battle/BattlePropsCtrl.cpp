#include "game/campaign/battle/BattlePropsCtrl.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/World.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/aim/BreakableTipIcon.h"
#include "game/campaign/levels/ScenePlaces.h"
#include "game/campaign/scenery/PropObject.h"
#include "game/core/EventCenter.h"
#include "game/core/Util.h"
#include "game/spare/core/Conversions.h"

namespace game {

static void TintProp(SceneObject& prop, const std::string& colorText) {
    Color color = Util::ToColor(colorText, '_');
    if (color.r == 0 && color.g == 0 && color.b == 0 && color.a == 0) color = {1, 1, 1, 1};
    Ref<Renderer> renderer = prop.FirstBelow<Renderer>();
    if (!renderer || renderer->Get<IgnoreChangeMeshColor>()) return;
    if (auto material = renderer->OwnMaterial()) material->SetTint(color);
}

BattlePropsCtrl::Prop& BattlePropsCtrl::Add(const PropItem& propEntry, Ref<SceneObject> original) {
    Prop& prop = propsList[propEntry.ID];
    if (prop.view) Destroy(prop.view);
    prop = {propEntry.ID, propEntry.propModel, propEntry.nodeHandle,
            Instantiate(original, ScenePlaces::propsTransform()), propEntry.parameter1};
    if (Ref<PropObject> propObject = prop.view->Get<PropObject>()) {
        propObject->ID = propEntry.ID;
        propObject->Parameter1 = propEntry.parameter1;
        propObject->soundParameter = propEntry.soundParameter;
    }
    prop.view->transform->SetPosition(Util::ToVector(propEntry.createPoint, '_'));
    prop.view->transform->SetLocalEulerAngles(Util::ToVector(propEntry.createDir, '_'));
    TintProp(*prop.view, propEntry.propColor);
    return prop;
}

void BattlePropsCtrl::DeleteProps() {
    for (const auto& [ID, prop] : std::exchange(propsList, {}))
        if (prop.view) Destroy(prop.view);
    for (const Ref<SceneObject>& droppedProp : std::exchange(dropProps, {}))
        if (droppedProp) Destroy(droppedProp);
}

void BattlePropsCtrl::DeleteLastNodeProp() {
    std::erase_if(propsList, [](const auto& idAndProp) {
        const Prop& prop = idAndProp.second;
        if (prop.nextHandle != NodeHandle::Delete) return false;
        if (prop.view) Destroy(prop.view);
        return true;
    });
}

void BattlePropsCtrl::DeletePropsAndIcons() {
    BreakableTipIconController::UnRegistAll();
    DeleteProps();
}

void BattlePropsCtrl::PropsSendEvent(int, Ref<PropsModel> prop, const std::string& event) {
    EventCenter::Dispatch(ConstKey::Event_PropsEvent, event, prop);
}

void BattlePropsCtrl::OnPropsCreat(int, Ref<PropsModel> prop) {
    EventCenter::Dispatch(ConstKey::Event_PropsCreat, prop);
}

} // namespace game
