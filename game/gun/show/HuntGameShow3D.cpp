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

// `info` is the shot, `obj` the copied animal, `aiKey` its route.
std::shared_ptr<RenderTexture> HuntGameShow3D::InitShow(const std::string& aiKey, const HuntShootMath& info,
                                                        Ref<SceneObject> obj, Ref<HuntBullet> bullet,
                                                        float dis, bool test) {
    Ref<HuntHitShow3D> replay = TakeReplay();
    replay->InitShow(info, obj, bullet, dis, test);
    replay->object->SetActive(false);
    if (Ref<HuntHitShow3D> oldReplay = std::exchange(_Ai3D[aiKey], replay)) RecycleReplay(oldReplay);
    replay->transform->SetLocalPosition(_PosOffset * static_cast<float>(_ShowCount++));
    return replay->picture;
}

void HuntGameShow3D::Show(const std::string& key) {
    for (const auto& [aiKey, replay] : _Ai3D)
        if (replay && (key.empty() || key == aiKey)) replay->Show(false);
}

void HuntGameShow3D::HitHit3D() {
    for (const auto& [aiKey, replay] : std::exchange(_Ai3D, {})) RecycleReplay(replay);
    _ShowCount = 0;
}

void HuntGameShow3D::ClearHitShow3D() {
    HitHit3D();
    for (const Ref<HuntHitShow3D>& replay : std::exchange(unusedReplays_, {}))
        if (replay) DestroyNow(replay->object);
}

Ref<HuntHitShow3D> HuntGameShow3D::TakeReplay() {
    std::erase(unusedReplays_, nullptr);
    if (unusedReplays_.empty()) return Instantiate(_HitShow3DModel->object, object)->Get<HuntHitShow3D>();
    Ref<HuntHitShow3D> replay = unusedReplays_.back();
    unusedReplays_.pop_back();
    return replay;
}

// Keeps two replays with their textures for the next turn; more are rarely needed.
void HuntGameShow3D::RecycleReplay(Ref<HuntHitShow3D> replay) {
    if (!replay) return;
    replay->Close();
    if (unusedReplays_.size() < 2)
        unusedReplays_.push_back(replay);
    else
        DestroyNow(replay->object);
}

// Any animal will do, because the slow part is the dissolving skin, which is the same for all.
void HuntGameShow3D::WarmUp() {
    if (!Display::Draws()) return;
    if (auto animal = Assets::Load<ObjectTree>("Assets/HotRes/Animal/Wolf")) {
        Ref<HuntHitShow3D> replay = TakeReplay();
        replay->WarmUp(Instantiate(animal->Original(), replay->TransAnimalPoint));
        RecycleReplay(replay);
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
