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

const char* LightOf(int hour) {
    return hour >= 5 && hour < 17 ? "Morn" : hour >= 17 && hour < 21 ? "Dusk" : "Night";
}

} // namespace

void LivingGround::Show(const std::string& ground) {
    if (ground == requested_) return;
    requested_ = ground;
    if (Ref<SceneObject> known = grounds_[ground]) return SwitchTo(known);
    AssetKit::ResMgr::Instance().PreloadPrefabWithRelease<ObjectTree>(
        "Scene/Menu/" + ground, [self = Ref(this), ground](std::shared_ptr<ObjectTree> place) {
            if (!self || !place || self->grounds_[ground]) return;
            self->grounds_[ground] = Instantiate(place);
            self->grounds_[ground]->SetActive(false);
            if (self->requested_ == ground) self->SwitchTo(self->grounds_[ground]);
        });
}

void LivingGround::SwitchTo(Ref<SceneObject> place) {
    StopScene();
    ground_ = place;
    Before->texture = Now->texture; // keeps the last picture of the previous ground
    Before->object->SetActive(Before->texture != nullptr);
    Now->texture = picture_ = std::make_shared<RenderTexture>(16, 16, 1, RenderTexture::Format::Opaque);
    Now->object->SetActive(true);
    if (Enabled() && object->ActiveInScene()) StartScene();

    constexpr float kSeconds = 0.6f, kWay = 120;
    auto group = Now->object->GetOrAdd<CanvasGroup>();
    auto rect = Ref(RectOf(Now->object));
    group->alpha = 0;
    rect->SetAnchoredPosition({Before->texture ? kWay : 0, 0});
    TweenAlpha(group, 1, kSeconds).RealTime();
    TweenAnchoredPosition(rect, {0, 0}, kSeconds)
        .Eased(Ease::OutCubic)
        .RealTime()
        .OnComplete([self = Ref(this)] {
            if (!self) return;
            self->Before->object->SetActive(false);
            self->Before->texture = nullptr;
        });
}

void LivingGround::StartScene() {
    if (!ground_) return;
    const std::string light = LightOf(DateTime::Now().Hour());
    for (const char* each : {"Morn", "Dusk", "Night"}) ground_->Child(each)->SetActive(each == light);
    ground_->SetActive(true);
    camera_ = ground_->FirstBelow<Camera>(true);
    if (!camera_) return Reload();
    camera_->target = picture_;
    camera_->object->SetActive(true);
    LoadCameraCtrl::Instance().currentCamera = camera_->object; // `StopScene` resets it
    animals_ = StartRoutine(this, PlayAnimals(ground_));
}

void LivingGround::StopScene() {
    animals_.Stop();
    if (camera_) {
        camera_->SetEnabled(false);
        Ref<SceneObject>& shown = LoadCameraCtrl::Instance().currentCamera;
        if (shown == camera_->object) shown = nullptr;
    }
    camera_ = nullptr;
    if (ground_) ground_->SetActive(false);
}

// Loads the ground again. Needed after a battle that began while the main screen was open, because
// `BattleControllerBase::GoTo` destroys the menu's camera.
void LivingGround::Reload() {
    Destroy(ground_);
    ground_ = nullptr;
    const std::string ground = std::exchange(requested_, "");
    grounds_.erase(ground);
    Show(ground);
}

void LivingGround::OnEnabled() {
    StartScene();
}
void LivingGround::OnDisabled() {
    StopScene();
}
void LivingGround::OnDestroyed() {
    for (auto& [name, place] : grounds_)
        if (place) Destroy(place);
}

// Returns the maximum length of the picture's shorter side. Weak devices draw fewer pixels, because the
// picture is only a background.
static int MaxShortSide() {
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
    const int all = std::min(display->Width(), display->Height()), drawn = std::min(all, MaxShortSide()),
              width = display->Width() * drawn / all, height = display->Height() * drawn / all;
    if (picture_->Width() != width || picture_->Height() != height) picture_->Resize(width, height);
    picture_->SetSamples(display->Screen().Samples()); // the same anti-aliasing as in the hunt
    using Filter = Texture::Filter;
    picture_->SetFilter(drawn == all ? Filter::Nearest : Filter::Linear);
    constexpr float kBusy = 0.019f;
    const int every = Hardware::This().softwareRendering ? 3 : Time::realDt >= kBusy ? 2 : 1;
    const bool draws = ++undrawn_ >= every || !picture_->Exists(); // the first picture is drawn at once
    if (draws) undrawn_ = 0;
    camera_->SetEnabled(draws);
}

// Lets an animal pass on one of its routes, then waits for half a minute and starts over.
Routine LivingGround::PlayAnimals(Ref<SceneObject> place) {
    const auto ways = place->AllBelow<PlayPreyAnim>(true);
    for (const auto& signals : ways) signals->object->Parent()->SetActive(false);
    if (ways.empty()) co_return;
    for (float quiet = 4;; quiet = 30) {
        co_await Seconds(quiet);
        Ref<PlayPreyAnim> signals = Random::Pick(ways);
        Ref<SceneObject> route = signals->object->Parent();
        signals->CurPreyId = Util::ToInt(route->name.substr(0, 3));
        signals->ai = route->FirstBelow<HuntAITransform>(true);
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
