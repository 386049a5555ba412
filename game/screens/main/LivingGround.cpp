#include "game/screens/main/LivingGround.h"

#include <algorithm>

#include "engine/assets/ObjectTree.h"
#include "engine/base/Random.h"
#include "engine/frame/Time.h"
#include "engine/render/Display.h"
#include "engine/scene/World.h"
#include "engine/services/Hardware.h"
#include "engine/ui/UiTweens.h"
#include "game/core/DateTime.h"
#include "game/core/Device.h"
#include "game/core/Util.h"
#include "game/resources/ResMgr.h"
#include "game/ui/windows/LoadCameraCtrl.h"
#include "game/world/animals/PlayPreyAnim.h"

namespace game {

REGISTER_COMPONENT(LivingGround)

namespace {

const char* LightNameAt(int hour) {
    return hour >= 5 && hour < 17 ? "Morn" : hour >= 17 && hour < 21 ? "Dusk" : "Night";
}

} // namespace

void LivingGround::Show(const std::string& groundName) {
    if (groundName == requestedGroundName_) return;
    requestedGroundName_ = groundName;
    if (Ref<SceneObject> loadedGround = grounds_[groundName]) return SwitchToGround(loadedGround);
    AssetKit::ResMgr::Instance().PreloadPrefabWithRelease<ObjectTree>(
        "Scene/Menu/" + groundName,
        [self = Ref(this), groundName](std::shared_ptr<ObjectTree> groundTemplate) {
            if (!self || !groundTemplate || self->grounds_[groundName]) return;
            self->grounds_[groundName] = Instantiate(groundTemplate);
            self->grounds_[groundName]->SetActive(false);
            if (self->requestedGroundName_ == groundName) self->SwitchToGround(self->grounds_[groundName]);
        });
}

void LivingGround::SwitchToGround(Ref<SceneObject> newGround) {
    StopScene();
    currentGround_ = newGround;
    Before->texture = Now->texture; // keeps the last picture of the previous ground
    Before->object->SetActive(Before->texture != nullptr);
    Now->texture = picture_ = std::make_shared<RenderTexture>(16, 16, 1, RenderTexture::Format::Opaque);
    Now->object->SetActive(true);
    if (Enabled() && object->ActiveInScene()) StartScene();

    constexpr float kSlideSeconds = 0.6f, kSlideDistance = 120;
    auto canvasGroup = Now->object->GetOrAdd<CanvasGroup>();
    auto pictureRect = Ref(RectOf(Now->object));
    canvasGroup->alpha = 0;
    pictureRect->SetAnchoredPosition({Before->texture ? kSlideDistance : 0, 0});
    TweenAlpha(canvasGroup, 1, kSlideSeconds).RealTime();
    TweenAnchoredPosition(pictureRect, {0, 0}, kSlideSeconds)
        .Eased(Ease::OutCubic)
        .RealTime()
        .OnComplete([self = Ref(this)] {
            if (!self) return;
            self->Before->object->SetActive(false);
            self->Before->texture = nullptr;
        });
}

void LivingGround::StartScene() {
    if (!currentGround_) return;
    const std::string lightName = LightNameAt(DateTime::Now().Hour());
    for (const char* each : {"Morn", "Dusk", "Night"})
        currentGround_->Child(each)->SetActive(each == lightName);
    currentGround_->SetActive(true);
    camera_ = currentGround_->FirstBelow<Camera>(true);
    if (!camera_) return ReloadGround();
    camera_->target = picture_;
    camera_->object->SetActive(true);
    LoadCameraCtrl::Instance().currentCamera = camera_->object; // `StopScene` resets it
    animalRoutine_ = StartRoutine(this, PlayAnimals(currentGround_));
}

void LivingGround::StopScene() {
    animalRoutine_.Stop();
    if (camera_) {
        camera_->SetEnabled(false);
        Ref<SceneObject>& currentCamera = LoadCameraCtrl::Instance().currentCamera;
        if (currentCamera == camera_->object) currentCamera = nullptr;
    }
    camera_ = nullptr;
    if (currentGround_) currentGround_->SetActive(false);
}

// Loads the ground again. Needed after a battle that began while the main screen was open, because
// `BattleControllerBase::GoTo` destroys the menu's camera.
void LivingGround::ReloadGround() {
    Destroy(currentGround_);
    currentGround_ = nullptr;
    const std::string groundName = std::exchange(requestedGroundName_, "");
    grounds_.erase(groundName);
    Show(groundName);
}

void LivingGround::OnEnabled() {
    StartScene();
}
void LivingGround::OnDisabled() {
    StopScene();
}
void LivingGround::OnDestroyed() {
    for (auto& [name, ground] : grounds_)
        if (ground) Destroy(ground);
}

// Returns the maximum length of the picture's shorter side. Weak devices draw fewer pixels, because the
// picture is only a background.
static int MaxPictureShortSide() {
    switch (Device::quality()) {
    case Quality::Low: return 540;
    case Quality::Medium: return 720;
    case Quality::High: return 1080;
    default: return 1440;
    }
}

// Draws the ground in every second frame if the machine is busy, and in every third one with software
// rendering, because the windows in front have to be redrawn each time, too.
void LivingGround::OnUpdate() {
    Display* display = Display::Current();
    if (!camera_ || !display) return;
    const int displayShortSide = std::min(display->Width(), display->Height()),
              pictureShortSide = std::min(displayShortSide, MaxPictureShortSide()),
              pictureWidth = display->Width() * pictureShortSide / displayShortSide,
              pictureHeight = display->Height() * pictureShortSide / displayShortSide;
    if (picture_->Width() != pictureWidth || picture_->Height() != pictureHeight)
        picture_->Resize(pictureWidth, pictureHeight);
    picture_->SetSamples(display->Screen().Samples()); // the same anti-aliasing as in the hunt
    using Filter = Texture::Filter;
    picture_->SetFilter(pictureShortSide == displayShortSide ? Filter::Nearest : Filter::Linear);
    constexpr float kBusyFrameSeconds = 0.019f;
    const int frameInterval = Hardware::This().softwareRendering  ? 3
                              : Time::realDt >= kBusyFrameSeconds ? 2
                                                                  : 1;
    const bool isDrawn =
        ++undrawnFrames_ >= frameInterval || !picture_->Exists(); // the first picture is drawn at once
    if (isDrawn) undrawnFrames_ = 0;
    camera_->SetEnabled(isDrawn);
}

// Lets an animal pass on one of its routes, then waits for half a minute and starts over.
Routine LivingGround::PlayAnimals(Ref<SceneObject> ground) {
    const auto preyAnimations = ground->AllBelow<PlayPreyAnim>(true);
    for (const auto& preyAnimation : preyAnimations) preyAnimation->object->Parent()->SetActive(false);
    if (preyAnimations.empty()) co_return;
    for (float pauseSeconds = 4;; pauseSeconds = 30) {
        co_await Seconds(pauseSeconds);
        Ref<PlayPreyAnim> preyAnimation = Random::Pick(preyAnimations);
        Ref<SceneObject> route = preyAnimation->object->Parent();
        preyAnimation->CurPreyId = Util::ToInt(route->name.substr(0, 3));
        preyAnimation->ai = route->FirstBelow<HuntAITransform>(true);
        route->SetActive(true);
        auto timeline = route->Get<TimelinePlayer>();
        timeline->Stop();
        timeline->Evaluate();
        timeline->Play();
        co_await Until([=] { return !timeline || !timeline->Playing(); });
        if (route) route->SetActive(false);
    }
}

} // namespace game
