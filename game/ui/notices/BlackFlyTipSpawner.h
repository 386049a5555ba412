// Toasts: short texts that rise into view, stay for a moment and leave upwards.
//
//     BlackFlyTipSpawner::Show(Words("hunt_133"));
#pragma once

#include <memory>
#include <string>

#include "engine/ui/Text.h"
#include "game/core/SceneSingleton.h"
#include "game/ui/widgets/GameObjectPool.h"

namespace game {

// Marks the panel of a popup. Toasts keep clear of the one that was shown last.
class PopupFrame : public Component {
  public:
    static inline Ref<PopupFrame> frontFrame;
    void OnEnabled() override { frontFrame = this; }
    void OnDisabled() override {
        if (frontFrame == this) frontFrame = nullptr;
    }
    REFLECT(PopupFrame, Component)
};

class BlackFlyTip : public Component {
  public:
    Ref<Text> TipText;
    float targetY = 0; // height at which it rests, unless a popup is in the way

    void Init(Vector3 position, const std::string& tip, float seconds = 0);
    void SetText(const std::string& tip);
    void PlayAnimation(float seconds = 0); // `seconds` on the screen; 0 = by the length of the text
    void OnComplete();

    REFLECT(BlackFlyTip, Component, TipText, targetY)

  private:
    float RestingHeight() const;
};

class BlackFlyTipSpawner : public SceneSingleton<BlackFlyTipSpawner> {
  public:
    Ref<SceneObject> BlackTipPrefab;

    void SpawnBlackTip(Vector3 position, const std::string& tip, float seconds = 0);
    // Shows a toast at the usual place.
    static void Show(const std::string& tip, float seconds = 0);

    void OnCreated() override;
    std::unique_ptr<GameObjectPool> BlackTipPool;

    REFLECT(BlackFlyTipSpawner, Component, BlackTipPrefab)
};

namespace Util {

void ShowNetLoginErrorTip(const std::string& error);

} // namespace Util

} // namespace game
