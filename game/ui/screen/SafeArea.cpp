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
    std::string notchParams = SDKManager::Instance().MyCommonSDK.GetNotchParams();
    GameDebug::Log("刘海屏参数:  " + notchParams);
    float bottomInset = 0, sideInset = 0;
    auto insets = nlohmann::json::parse(notchParams, nullptr, false);
    if (insets.is_object()) {
        auto insetOf = [&](const char* name) {
            auto found = insets.find(name);
            return found != insets.end() && found->is_number() ? found->get<float>() : 0.0f;
        };
        bottomInset = insetOf("safeInsetBottom");
        sideInset = insetOf("safeInsetRight") > 0 ? insetOf("safeInsetRight")
                                                  : std::max(insetOf("safeInsetLeft"), 0.0f);
    }
    Vector2 screenSize(Screen::Width(), Screen::Height());
    bool isNotchLeft = Screen::Orientation() == ScreenOrientation::Landscape;
    return {isNotchLeft ? sideInset : 0, bottomInset, screenSize.x - sideInset, screenSize.y - bottomInset};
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

void SafeAreaBase::FillParent(Vector2 anchorMin, Vector2 anchorMax) {
    RectTransform& rect = Rectangle();
    rect.SetAnchors(anchorMin, anchorMax);
    rect.SetSizeDelta(Vector2(0));
    rect.SetAnchoredPosition(Vector2(0));
}

void SafeAreaBase::UpdateRect() {
    Vector2 screenSize(Screen::Width(), Screen::Height());
    UpdateRect(SafeScreen::safeArea(), screenSize.x, screenSize.y);
}

void SafeArea::ResetRect() {
    SafeAreaBase::ResetRect();
    Rectangle().SetAnchors(Vector2(0), Vector2(1));
}

void SafeArea::UpdateRect(const Rect&, float screenWidth, float screenHeight) {
    GameDebug::Log("适配刷新");
    Vector2 screenSize(Screen::Width(), Screen::Height());
    auto sideInset = static_cast<float>(GamePlay::Instance() ? GamePlay::Instance()->barHeight : 0);
    Rect usableArea{0, 0, screenSize.x, screenSize.y};
    ScreenOrientation orientation = Screen::Orientation();
    if (orientation == ScreenOrientation::LandscapeRight || orientation == ScreenOrientation::Landscape)
        usableArea.width -= sideInset;
    if (orientation == ScreenOrientation::Landscape) usableArea.x = sideInset;
    if (usableArea.width == screenWidth && usableArea.height == screenHeight) return ResetRect();
    float topInset = padding & Top ? screenHeight - (usableArea.height + usableArea.y) : 0;
    float rightInset = padding & Right ? screenWidth - (usableArea.width + usableArea.x) : 0;
    float bottomInset = padding & Bottom ? usableArea.y : 0;
    float leftInset = padding & Left ? usableArea.x : 0;
    FillParent({leftInset / screenWidth, bottomInset / screenHeight},
               {(screenWidth - rightInset) / screenWidth, (screenHeight - topInset) / screenHeight});
}

void UnsafeArea::UpdateRect(const Rect& safeArea, float screenWidth, float screenHeight) {
    if (safeArea.width == screenWidth && safeArea.height == screenHeight) return ResetRect();
    Vector2 anchorMin(0), anchorMax(1);
    switch (position) {
    case UnsafePosition::Top: anchorMin.y = (safeArea.y + safeArea.height) / screenHeight; break;
    case UnsafePosition::Bottom: anchorMax.y = safeArea.y / screenHeight; break;
    case UnsafePosition::Left: anchorMax.x = safeArea.x / screenWidth; break;
    case UnsafePosition::Right: anchorMin.x = (safeArea.x + safeArea.width) / screenWidth; break;
    }
    FillParent(anchorMin, anchorMax);
}

void RuntimeSafeAreaUpdater::OnStarted() {
    if (auto widget = object->Get<SafeAreaBase>()) widget->UpdateRect();
    EventCenter::GetEvent(ConstKey::Event_ScreenOrientationChange)
        ->Register(this, &RuntimeSafeAreaUpdater::OnScreenOrientationChange);
}

void RuntimeSafeAreaUpdater::OnDestroyed() {
    EventCenter::GetEvent(ConstKey::Event_ScreenOrientationChange)
        ->Unregister(this, &RuntimeSafeAreaUpdater::OnScreenOrientationChange);
}

void RuntimeSafeAreaUpdater::OnScreenOrientationChange(ScreenOrientation) {
    if (auto widget = object->Get<SafeAreaBase>()) widget->UpdateRect();
}

} // namespace game
