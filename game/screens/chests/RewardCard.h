// A reward from a chest, as a card that flies out face down and turns over.
#pragma once

#include "engine/frame/Routine.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/screens/parts/RewardLook.h"
#include "game/ui/widgets/ClassTag.h"

namespace game {

class RewardCard : public Component {
  public:
    static constexpr float kFlightSeconds = 0.3f;
    Ref<SceneObject> CardBack, CardFront;
    Ref<ClassTag> BackColor, weaponColor;
    Ref<Text> Text_pinzhi; // the quality, or the name of the currency
    Ref<Image> weaponIcon, Currency_icon, bulletIcon, bulletBoxIcon;
    Ref<Text> weaponname, num;
    Ref<Image> Card; // symbol for pieces of a rifle
    Ref<Image> Sheen;
    Ref<SceneObject> Owned;
    Ref<Text> jb_jindutiao_Text; // how many the player owns now

    // ---- The rifle's progress ----
    Ref<SceneObject> Level, weaponLock, upgrade, maxSlider;
    Ref<Text> Text_LEVEL, jindutiao_Text, UpgradeText;
    Ref<Slider> weaponSlider, Before; // all pieces; in front of it, the pieces from before this chest

    // `startPoint` is in canvas units from the centre.
    void FlyFrom(Vector2 startPoint, const RewardLook& rewardLook, const HunterChestInfo& reward);
    void Tremble();
    Routine Spin();       // spins the card, which stays face down
    Routine TurnFaceUp(); // turns the card face up; numbers and bars continue afterwards
    void Leave();

    void OnCreated() override;
    REFLECT(RewardCard, Component, CardBack, CardFront, BackColor, weaponColor, Text_pinzhi, weaponIcon,
            Currency_icon, bulletIcon, bulletBoxIcon, weaponname, num, Card, Owned, jb_jindutiao_Text, Level,
            weaponLock, upgrade, maxSlider, Text_LEVEL, jindutiao_Text, weaponSlider, Before, Sheen,
            UpgradeText)

  private:
    void TintSheen(Color from, Color to, float seconds);
    void ShowReward(const RewardLook& rewardLook, const HunterChestInfo& reward);
    Routine CountUpReward(HunterChestInfo reward);
    Routine CountUpPieces(int rifleId, int newPieceCount);

    HunterChestInfo reward_;
    Vector2 homePosition_{0};
    RoutineHandle countUpRoutine_;
};

// Money from earlier cards, at the bottom of the window.
class EarlierReward : public Component {
  public:
    Ref<Text> Value;
    Ref<Image> Icon;
    void Show(int amount); // counts up while the coins fly
    void Bump();           // a coin has arrived
    REFLECT(EarlierReward, Component, Value, Icon)

  private:
    bool hasPlayedSound_ = true; // only the first coin makes a sound
};

} // namespace game
