// Keeps widgets clear of a phone's notch and rounded corners, also after the phone is turned.
#pragma once

#include "engine/services/Screen.h"
#include "engine/ui/RectTransform.h"
#include "game/core/Common.h"

namespace game {

class SafeScreen {
  public:
    // Returns the part of the screen that the notch leaves free, in pixels from the lower left corner.
    static Rect safeArea();
};

class SafeAreaBase : public Component {
  public:
    virtual void ResetRect(); // makes it empty, at the centre of its parent
    void UpdateRect();
    virtual void UpdateRect(const Rect& safeArea, float screenWidth, float screenHeight) = 0;
    void OnStarted() override { UpdateRect(); }
    REFLECT(SafeAreaBase, Component)

  protected:
    RectTransform& Rectangle();
    void FillParent(Vector2 anchorMin, Vector2 anchorMax); // fills that share of the parent
};

// Fills its parent, except for the unsafe strips at the sides that `padding` selects.
class SafeArea : public SafeAreaBase {
  public:
    enum Padding { Top = 1, Bottom = 2, Left = 4, Right = 8 };
    int padding = 0;
    void ResetRect() override;
    void UpdateRect(const Rect& safeArea, float screenWidth, float screenHeight) override;
    REFLECT(SafeArea, SafeAreaBase, padding)
};

REFLECT_ENUM(UnsafePosition, Top, Bottom, Left, Right)

// Covers one unsafe strip.
class UnsafeArea : public SafeAreaBase {
  public:
    UnsafePosition position = UnsafePosition::Top;
    void UpdateRect(const Rect& safeArea, float screenWidth, float screenHeight) override;
    REFLECT(UnsafeArea, SafeAreaBase, position)
};

// Updates the `SafeAreaBase` on the same node whenever the phone is turned.
class RuntimeSafeAreaUpdater : public Component {
  public:
    void OnStarted() override;
    void OnDestroyed() override;
    REFLECT(RuntimeSafeAreaUpdater, Component)

  private:
    void OnScreenOrientationChange(ScreenOrientation);
};

} // namespace game
