#include "game/gun/show/HuntGameShow3D.h"

#include "engine/assets/ObjectTree.h"
#include "engine/render/Display.h"
#include "engine/scene/World.h"
#include "game/gun/HuntBullet.h"
#include "game/gun/show/HuntHitShow3D.h"
#include "game/gun/show/HuntShowShaiZi.h"

namespace game {

REGISTER_COMPONENT(HuntGameShow3D)

void HuntGameShow3D::OnCreated() {
    _HitShow3DModel->object->SetActive(false);
}

// ---- Kill replays ----

std::shared_ptr<RenderTexture> HuntGameShow3D::InitShow(const std::string& aiKey, const HuntShootMath& info,
                                                        Ref<SceneObject> obj, Ref<HuntBullet> bullet,
                                                        float dis, bool test) {
    Ref<HuntHitShow3D> show = Take();
    show->InitShow(info, obj, bullet, dis, test);
    show->object->SetActive(false);
    if (Ref<HuntHitShow3D> before = std::exchange(_Ai3D[aiKey], show)) Return(before);
    show->transform->SetLocalPosition(_PosOffset * static_cast<float>(_ShowCount++));
    return show->picture;
}

void HuntGameShow3D::Show(const std::string& key) {
    for (const auto& [aiKey, show] : _Ai3D)
        if (show && (key.empty() || key == aiKey)) show->Show(false);
}

void HuntGameShow3D::HitHit3D() {
    for (const auto& [aiKey, show] : std::exchange(_Ai3D, {})) Return(show);
    _ShowCount = 0;
}

void HuntGameShow3D::ClearHitShow3D() {
    HitHit3D();
    for (const Ref<HuntHitShow3D>& show : std::exchange(unused_, {}))
        if (show) DestroyNow(show->object);
}

Ref<HuntHitShow3D> HuntGameShow3D::Take() {
    std::erase(unused_, nullptr);
    if (unused_.empty()) return Instantiate(_HitShow3DModel->object, object)->Get<HuntHitShow3D>();
    Ref<HuntHitShow3D> show = unused_.back();
    unused_.pop_back();
    return show;
}

// Keeps two replays with their textures for the next turn; more are rarely needed.
void HuntGameShow3D::Return(Ref<HuntHitShow3D> show) {
    if (!show) return;
    show->Close();
    if (unused_.size() < 2)
        unused_.push_back(show);
    else
        DestroyNow(show->object);
}

// Any animal will do, because the slow part is the dissolving skin, which is the same for all.
void HuntGameShow3D::WarmUp() {
    if (!Display::Draws()) return;
    if (auto animal = Assets::Load<ObjectTree>("Assets/HotRes/Animal/Wolf")) {
        Ref<HuntHitShow3D> show = Take();
        show->WarmUp(Instantiate(animal->Original(), show->TransAnimalPoint));
        Return(show);
    }
    _ShaiZi3D->WarmUp();
}

// ---- Dice ----

std::shared_ptr<RenderTexture> HuntGameShow3D::ShowShaizi(int ThrowNum) {
    return _ShaiZi3D->ShowShaizi(ThrowNum);
}

void HuntGameShow3D::HideShaizi() {
    _ShaiZi3D->Hide();
}

} // namespace game
