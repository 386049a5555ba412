#include "game/gun/GunView.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Tween.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"
#include "game/player/weapons/WeaponInfo.h"

namespace game {

REGISTER_COMPONENT(GunPart)
REGISTER_COMPONENT(GunView)

namespace {

// For each part of the model: the part of the weapon that it represents, and the position from which it
// slides into place when it has just been fitted.
constexpr struct {
    E_GunPart part;
    WeaponPartName weaponPart;
    Vector3 slideStart;
} kFittings[] = {
    {E_GunPart::Clip, WeaponPartName::Quiver, {0, -0.4f, 0}},
    {E_GunPart::Silencer, WeaponPartName::Muffler, {0, 0, -0.5f}},
    {E_GunPart::Sight, WeaponPartName::Sight, {0, 0.5f, 0}},
    {E_GunPart::Ammunition, WeaponPartName::Arrow, {0, -0.8f, 0}},
};

const auto* FittingOf(E_GunPart part) {
    auto found = std::ranges::find_if(kFittings, [part](const auto& each) { return each.part == part; });
    return found == std::end(kFittings) ? nullptr : found;
}

// The magazine of a pistol slides in from behind the trigger.
Vector3 SlideInStart(E_GunPart part, const WeaponInfo* weapon) {
    const bool isPistol = weapon && weapon->type == WeaponType::HandArch;
    return FittingOf(part)->slideStart +
           (isPistol && part == E_GunPart::Clip ? Vector3(0, 0, 0.09f) : Vector3(0));
}

} // namespace

// ---- One part ----

Ref<SceneObject> GunPart::LoadLevelModel(int level) const {
    return level >= 0 && level < static_cast<int>(Update.size()) ? Update[static_cast<size_t>(level)]
                                                                 : nullptr;
}

void GunPart::SetLevel(int level) {
    if (level == level_) return;
    const Ref<SceneObject> model = LoadLevelModel(level);
    if (!model) return Log::Error(FormatText("Set Gun Part {0} Level Error={1}", EGunPart, level));
    level_ = level;
    if (currentModel_) Destroy(currentModel_);
    currentModel_ = Instantiate(model, object); // a copy, because the template's model is needed again
    currentModel_->SetActive(true);
}

// ---- The whole gun ----

void GunView::SetAmmunitionAct(bool isVisible) {
    if (!ammunitionRoot) return;
    for (int i = 0; i < ammunitionRoot->object->ChildCount(); ++i)
        ammunitionRoot->object->Child(i)->SetActive(isVisible);
}

Ref<Transform> GunView::GetGunPartPoint(E_GunPart part) const {
    switch (part) {
    case E_GunPart::Clip: return danJiaRoot;
    case E_GunPart::Silencer: return qiangKouRoot;
    case E_GunPart::Sight: return miaoJingRoot;
    case E_GunPart::Ammunition: return ammunitionRoot;
    case E_GunPart::Default: break;
    }
    return nullptr;
}

void GunView::OnLateUpdate() {
    if (!bolt || !boltJoint) return;
    bolt->SetLocalPosition(boltJoint->LocalPosition());
    bolt->SetLocalRotation(boltJoint->LocalRotation());
}

void GunView::LoadPart(const Levels& partLevels, WeaponPartName newPart, const Models* customModels,
                       const WeaponInfo* weapon) {
    currentWeapon = weapon;
    for (const auto& [part, level] : partLevels) {
        const auto* fitting = FittingOf(part);
        LodPart(part, level, fitting && fitting->weaponPart == newPart, customModels);
    }
    if (!bulletFirePoint) bulletFirePoint = qiangKouRoot;
}

const std::vector<Ref<SceneObject>>* GunView::ModelsOf(E_GunPart part, const Models* customModels) const {
    if (customModels) {
        auto found = customModels->find(part);
        return found == customModels->end() ? nullptr : &found->second;
    }
    auto gunPart = std::find_if(GunParts.rbegin(), GunParts.rend(),
                                [part](const Ref<GunPart>& each) { return each->EGunPart == part; });
    return gunPart == GunParts.rend() ? nullptr : &(*gunPart)->Update;
}

void GunView::LodPart(E_GunPart part, int upgradeLevel, bool isNewPart, const Models* customModels) {
    Ref<Transform> mount = GetGunPartPoint(part);
    if (!mount) return Log::Error("No Gun Part Root For=" + ToText(part));
    Util::ClearChildImmediate(mount->object);

    const auto* models = ModelsOf(part, customModels);
    if (upgradeLevel < 1 || !models || models->empty()) return;
    Ref<SceneObject> model =
        Instantiate((*models)[std::min<size_t>(upgradeLevel, models->size()) - 1], mount->object);
    model->transform->SetLocalPosition(isNewPart ? SlideInStart(part, currentWeapon) : Vector3(0));
    model->transform->SetLocalRotation(kIdentity);
    model->transform->SetLocalScale(Vector3(1));
    Util::SetLayer(model, object->layer, true);
    model->SetActive(part != E_GunPart::Ammunition || isNewPart);
    if (part == E_GunPart::Silencer) {
        Ref<SceneObject> muzzle = model->Child("zidan");
        bulletFirePoint = muzzle ? muzzle->transform : nullptr;
    }
    if (isNewPart) TweenLocalPosition(model->transform, Vector3(0), 1);
}

} // namespace game
