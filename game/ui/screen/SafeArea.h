// Keeps things clear of a phone's notch and rounded corners, and again when the phone is turned.
#pragma once

#include "engine/services/Screen.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"

namespace game {

class SafeScreen {
  public:
    // In pixels, from the lower left corner, by what the phone says of its notch.
    static Rect safeArea();
};

class SafeAreaBase : public engine::Component {
  public:
    virtual void ResetRect(); // of no size, in the middle
    void UpdateRect();
    virtual void UpdateRect(const Rect& safe, float width, float height) = 0;
    void OnStarted() override { UpdateRect(); }
    REFLECT(SafeAreaBase, engine::Component)

  protected:
    RectTransform& Rectangle();
    void Fill(Vector2 anchorMin, Vector2 anchorMax); // that share of the parent, to its edges
};

// Fills its parent but for the unsafe strips at the chosen sides.
class SafeArea : public SafeAreaBase {
  public:
    enum Padding { Top = 1, Bottom = 2, Left = 4, Right = 8 };
    int padding = 0;
    void ResetRect() override;
    void UpdateRect(const Rect& safe, float width, float height) override;
    REFLECT(SafeArea, SafeAreaBase, padding)
};

REFLECT_ENUM(UnsafePosition, Top, Bottom, Left, Right)

// Covers one unsafe strip.
class UnsafeArea : public SafeAreaBase {
  public:
    UnsafePosition position = UnsafePosition::Top;
    void UpdateRect(const Rect& safe, float width, float height) override;
    REFLECT(UnsafeArea, SafeAreaBase, position)
};

// On the same node: applies it again whenever the phone is turned.
class RuntimeSafeAreaUpdater : public engine::Component {
  public:
    void OnStarted() override;
    void OnDestroyed() override;
    REFLECT(RuntimeSafeAreaUpdater, engine::Component)

  private:
    void OnScreenOrientationChange(ScreenOrientation);
};

} // namespace game
