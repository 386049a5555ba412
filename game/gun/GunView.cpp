#include "game/gun/GunView.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/frame/Tween.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"

namespace game {

REGISTER_COMPONENT(GunPart)
REGISTER_COMPONENT(GunView)

namespace {

// A kind of part, the weapon's part that it shows, and from where it slides in when that one was just fitted.
constexpr struct {
    E_GunPart part;
    WeaponPartName shows;
    Vector3 from;
} kKinds[] = {
    {E_GunPart::Clip, WeaponPartName::Quiver, {0, -0.4f, 0}},
    {E_GunPart::Silencer, WeaponPartName::Muffler, {0, 0, -0.5f}},
    {E_GunPart::Sight, WeaponPartName::Sight, {0, 0.5f, 0}},
    {E_GunPart::Ammunition, WeaponPartName::Arrow, {0, -0.8f, 0}},
};

const auto* KindOf(E_GunPart part) {
    auto found = std::ranges::find_if(kKinds, [part](const auto& each) { return each.part == part; });
    return found == std::end(kKinds) ? nullptr : found;
}

} // namespace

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

void GunView::LoadPart(const Levels& partLevel, WeaponPartName newPart) {
    for (const auto& [part, level] : partLevel) {
        const auto* kind = KindOf(part);
        LodPart(part, level, kind && kind->shows == newPart);
    }
    if (!bulletFirePoint) bulletFirePoint = qiangKouRoot;
}

void GunView::LodPart(E_GunPart part, int level, bool playAim) {
    Ref<Transform> mount = GetGunPartPoint(part);
    if (!mount) return engine::Log::Error("No Gun Part Root For=" + ToText(part));
    Util::ClearChildImmediate(mount->object);

    auto list = std::find_if(GunParts.rbegin(), GunParts.rend(),
                             [part](const Ref<GunPart>& each) { return each->EGunPart == part; });
    if (level < 1 || list == GunParts.rend() || (*list)->Update.empty()) return;
    const auto& models = (*list)->Update;
    Ref<SceneObject> model = Instantiate(models[std::min<size_t>(level, models.size()) - 1], mount->object);
    model->transform->SetLocalPosition(playAim ? KindOf(part)->from : Vector3(0));
    model->transform->SetLocalRotation(engine::kIdentity);
    model->transform->SetLocalScale(Vector3(1));
    Util::SetLayer(model, object->layer, true);
    model->SetActive(part != E_GunPart::Ammunition || playAim);
    if (part == E_GunPart::Silencer) {
        Ref<SceneObject> end = model->Child("zidan");
        bulletFirePoint = end ? end->transform : nullptr;
    }
    if (playAim) TweenLocalPosition(model->transform, Vector3(0), 1);
}

} // namespace game
