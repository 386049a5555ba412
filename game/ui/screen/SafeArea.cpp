#include "game/ui/screen/SafeArea.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/scene/SceneObject.h"
#include "engine/services/Screen.h"
#include "game/core/EventCenter.h"
#include "game/core/GameDebug.h"
#include "game/core/GamePlay.h"
#include "game/online/phone/SDKManager.h"
#include "game/ui/WindowEvents.h"

namespace game {

REGISTER_COMPONENT(SafeArea)
REGISTER_COMPONENT(UnsafeArea)
REGISTER_COMPONENT(RuntimeSafeAreaUpdater)

Rect SafeScreen::safeArea() {
    std::string notch = SDKManager::Instance().MyCommonSDK.GetNotchParams();
    GameDebug::Log("刘海屏参数:  " + notch);
    float bottom = 0, side = 0;
    auto insets = nlohmann::json::parse(notch, nullptr, false);
    if (insets.is_object()) {
        auto inset = [&](const char* name) {
            auto found = insets.find(name);
            return found != insets.end() && found->is_number() ? found->get<float>() : 0.0f;
        };
        bottom = inset("safeInsetBottom");
        side = inset("safeInsetRight") > 0 ? inset("safeInsetRight") : std::max(inset("safeInsetLeft"), 0.0f);
    }
    Vector2 screen(Screen::Width(), Screen::Height());
    bool turnedLeft = Screen::Orientation() == ScreenOrientation::Landscape;
    return {turnedLeft ? side : 0, bottom, screen.x - side, screen.y - bottom};
}

RectTransform& SafeAreaBase::Rectangle() {
    return *RectOf(object);
}

void SafeAreaBase::ResetRect() {
    RectTransform& rect = Rectangle();
    rect.SetAnchors(Vector2(0.5f), Vector2(0.5f));
    rect.SetPivot(Vector2(0.5f));
    rect.SetSizeDelta(Vector2(0));
    rect.SetAnchoredPosition(Vector2(0));
    transform->SetLocalRotation(kIdentity);
    transform->SetLocalScale(Vector3(1));
}

void SafeAreaBase::Fill(Vector2 anchorMin, Vector2 anchorMax) {
    RectTransform& rect = Rectangle();
    rect.SetAnchors(anchorMin, anchorMax);
    rect.SetSizeDelta(Vector2(0));
    rect.SetAnchoredPosition(Vector2(0));
}

void SafeAreaBase::UpdateRect() {
    Vector2 screen(Screen::Width(), Screen::Height());
    UpdateRect(SafeScreen::safeArea(), screen.x, screen.y);
}

void SafeArea::ResetRect() {
    SafeAreaBase::ResetRect();
    Rectangle().SetAnchors(Vector2(0), Vector2(1));
}

void SafeArea::UpdateRect(const Rect&, float width, float height) {
    GameDebug::Log("适配刷新");
    Vector2 screen(Screen::Width(), Screen::Height());
    auto inset = static_cast<float>(GamePlay::Instance() ? GamePlay::Instance()->barHeight : 0);
    Rect usable{0, 0, screen.x, screen.y};
    ScreenOrientation orientation = Screen::Orientation();
    if (orientation == ScreenOrientation::LandscapeRight || orientation == ScreenOrientation::Landscape)
        usable.width -= inset;
    if (orientation == ScreenOrientation::Landscape) usable.x = inset;
    if (usable.width == width && usable.height == height) return ResetRect();
    float top = padding & Top ? height - (usable.height + usable.y) : 0;
    float right = padding & Right ? width - (usable.width + usable.x) : 0;
    float bottom = padding & Bottom ? usable.y : 0;
    float left = padding & Left ? usable.x : 0;
    Fill({left / width, bottom / height}, {(width - right) / width, (height - top) / height});
}

void UnsafeArea::UpdateRect(const Rect& safe, float width, float height) {
    if (safe.width == width && safe.height == height) return ResetRect();
    Vector2 min(0), max(1);
    switch (position) {
    case UnsafePosition::Top: min.y = (safe.y + safe.height) / height; break;
    case UnsafePosition::Bottom: max.y = safe.y / height; break;
    case UnsafePosition::Left: max.x = safe.x / width; break;
    case UnsafePosition::Right: min.x = (safe.x + safe.width) / width; break;
    }
    Fill(min, max);
}

void RuntimeSafeAreaUpdater::OnStarted() {
    if (auto target = object->Get<SafeAreaBase>()) target->UpdateRect();
    EventCenter::GetEvent(ConstKey::Event_ScreenOrientationChange)
        ->Register(this, &RuntimeSafeAreaUpdater::OnScreenOrientationChange);
}

void RuntimeSafeAreaUpdater::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_ScreenOrientationChange)
        ->Unregister(this, &RuntimeSafeAreaUpdater::OnScreenOrientationChange);
}

void RuntimeSafeAreaUpdater::OnScreenOrientationChange(ScreenOrientation) {
    if (auto target = object->Get<SafeAreaBase>()) target->UpdateRect();
}

} // namespace game
