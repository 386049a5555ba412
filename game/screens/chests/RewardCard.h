// One thing that a chest gives, as a card that flies out of it with its back to the player, and turns.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/screens/parts/RewardLook.h"
#include "game/ui/widgets/ClassTag.h"

namespace game {

class RewardCard : public engine::Component {
  public:
    static constexpr float kFlight = 0.3f; // seconds
    Ref<SceneObject> CardBack, CardFront;
    Ref<ClassTag> BackColor, weaponColor;
    Ref<Text> Text_pinzhi; // its quality, or which money it is
    Ref<Image> weaponIcon, Currency_icon, bulletIcon, bulletBoxIcon;
    Ref<Text> weaponname, num;
    Ref<Image> Card; // a rifle comes in pieces
    Ref<Image> Sheen;
    Ref<SceneObject> Owned;
    Ref<Text> jb_jindutiao_Text; // how much there is of it now

    // ---- How far the rifle has come ----
    Ref<SceneObject> Level, weaponLock, upgrade, maxSlider;
    Ref<Text> Text_LEVEL, jindutiao_Text, UpgradeText;
    Ref<Slider> weaponSlider, Before; // the pieces that came now lie behind those that were there

    // Canvas units from the centre.
    void FlyFrom(Vector2 place, const RewardLook& look, const HunterChestInfo& reward);
    void Tremble();
    Routine Spin(); // shows its back a few times more
    Routine Turn(); // over when its picture is seen; numbers and bars go on
    void Leave();

    void OnCreated() override;
    REFLECT(RewardCard, engine::Component, CardBack, CardFront, BackColor, weaponColor, Text_pinzhi,
            weaponIcon, Currency_icon, bulletIcon, bulletBoxIcon, weaponname, num, Card, Owned,
            jb_jindutiao_Text, Level, weaponLock, upgrade, maxSlider, Text_LEVEL, jindutiao_Text,
            weaponSlider, Before, Sheen, UpgradeText)

  private:
    void Gleam(Color from, Color to, float seconds);
    void Show(const RewardLook& look, const HunterChestInfo& reward);
    Routine Count(HunterChestInfo reward);
    Routine CountPieces(int rifle, int count);

    HunterChestInfo reward_;
    Vector2 home_{0};
    RoutineHandle counting_;
};

// Money that has come already, at the foot of the window.
class EarlierReward : public engine::Component {
  public:
    Ref<Text> Value;
    Ref<Image> Icon;
    void Show(int count); // while it flies there
    void Bump();          // a coin has come
    REFLECT(EarlierReward, engine::Component, Value, Icon)

  private:
    bool isHeard_ = true; // only the first one is
};

} // namespace game
