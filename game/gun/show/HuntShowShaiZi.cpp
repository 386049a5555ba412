#include "game/gun/show/HuntShowShaiZi.h"

#include <string>

#include "game/player/HunterGuideSystam.h"

namespace game {

REGISTER_COMPONENT(HuntShowShaiZi)

// The tutorial has no dice; it shows help pages in their place.
void HuntShowShaiZi::OnStarted() {
    if (IsTutorial() && !dicePicture_) object->SetActive(false);
}

std::shared_ptr<RenderTexture> HuntShowShaiZi::ShowShaizi(int ThrowNum) {
    diceCamera->SetEnabled(false);
    _CorShow.Stop();
    if (!dicePicture_) dicePicture_ = std::make_shared<RenderTexture>(512, 512, 2);
    object->SetActive(true); // a routine needs an active object
    _CorShow = StartRoutine(this, IEShow(ThrowNum));
    return dicePicture_;
}

Routine HuntShowShaiZi::IEShow(int ThrowNum) {
    co_await EndOfFrame();
    if (!dicePicture_->Exists()) dicePicture_->Create();
    diceCamera->target = dicePicture_;
    diceCamera->SetEnabled(true);
    Shaizi->SetActive(true);
    ShaoziAnim->Play("reng");
    ShaoziAnim->Trigger(std::to_string(ThrowNum));
}

void HuntShowShaiZi::Hide() {
    if (!dicePicture_) return;
    if (diceCamera) {
        diceCamera->SetEnabled(false);
        diceCamera->target = nullptr;
    }
    _CorShow.Stop();
    dicePicture_->Release(); // frees the memory, even if the panel still has the texture
    dicePicture_ = nullptr;
    if (object->ActiveSelf()) object->SetActive(false);
}

void HuntShowShaiZi::WarmUp() {
    if (dicePicture_ || !object->ActiveSelf()) return;
    diceCamera->target = std::make_shared<RenderTexture>(512, 512, 2);
    diceCamera->Render();
    diceCamera->target = nullptr;
}

} // namespace game
