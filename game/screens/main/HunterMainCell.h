// The card of a hunting ground, with its place, prey, prize and fee. The card in the middle tells the main
// screen its fee and starts the hunt.
#pragma once

#include <memory>

#include "engine/frame/Routine.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/CarouselCell.h"
#include "engine/ui/controls/Slider.h"
#include "game/core/Common.h"

namespace game {

struct HuntingGround;
struct TestLevelData;

class HunterMainCell : public CarouselCell {
  public:
    Ref<Image> BgIcon, PreyIcon;
    Ref<Text> Name, NameNum, Prize, EntryFee, Score, WinNum, LoseNum;
    Ref<Slider> Slider; // the player's score out of the ground's maximum
    Color SliderColor, MaxSliderColor;
    Ref<SceneObject> Lock, LockSign, Unlock_Effect, Facts;
    Ref<SceneObject> NewGround; // a stamp that fades out by itself
    Ref<Text> UnlockScore, LockedName;
    Ref<SceneObject> ClickObj; // catches taps on cards beside the middle one

    void Click(); // scrolls the card into the middle
    void ShowFee();

    void OnCreated() override;
    void OnDestroyed() override;
    void ShowItem(int groundIndex) override;
    void UpdatePosition(float position) override;

    REFLECT(HunterMainCell, CarouselCell, BgIcon, PreyIcon, Name, NameNum, Prize, EntryFee, Score, WinNum,
            LoseNum, Slider, SliderColor, MaxSliderColor, Lock, Unlock_Effect, Facts, UnlockScore, LockedName,
            ClickObj, LockSign, NewGround, Click)

  private:
    void ShowScore(const HuntingGround& ground);
    // The player has pressed the start button. Starts the hunt if `groundIndex` is this card's ground.
    void StartGame(int groundIndex, const std::shared_ptr<const TestLevelData>& testLevel);
    Routine PlayUnlocking(int groundId);

    RoutineHandle unlockRoutine_;
};

} // namespace game
