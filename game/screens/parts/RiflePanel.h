// Shows a rifle's values and what the next level adds. The comparison of two rifles has two of these panels.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Slider.h"
#include "game/ui/widgets/ClassTag.h"
#include "game/ui/widgets/UIBtnBase.h"

namespace game {

class HunterWeaponInfo;
struct HunterWeaponUpgrade;

// One of a rifle's six values.
struct RifleValue {
    float (*valueAt)(const HunterWeaponUpgrade& level);
    float (*maxOf)(const HunterWeaponInfo& rifle); // value of a full bar
    bool isFraction = false;                       // 0.15 is shown as 15%

    std::string Text(float value) const;
    std::string GainText(float gain) const; // "+40"; empty for 0
};
// Damage, muzzle speed, score bonus, zoom, bullet time, aim time. All lists of values have this order.
extern const std::array<RifleValue, 6> kRifleValues;

// A rifle's progress to its next level. Unlocking the rifle is its first level.
struct RifleLevel {
    explicit RifleLevel(const HunterWeaponInfo& rifle);

    std::shared_ptr<HunterWeaponUpgrade> current, next; // `next` is null at the highest level
    int ownedPieces = 0, neededPieces = 0;
    bool IsReady() const { return next && ownedPieces >= neededPieces; } // doesn't check the gold
};

// Shows how many pieces of a rifle the player has and needs. Sits on the same object as the slider.
class PiecesBar : public Component {
  public:
    Ref<Text> Number;
    Color Filling, Enough;
    void Show(int ownedPieces, int neededPieces);
    void ShowFull(); // for the highest level
    void Refill();   // animates the bar: full, empty, then up to its value
    void Show(const RifleLevel& level);
    REFLECT(PiecesBar, Component, Number, Filling, Enough)

  private:
    void SetFill(Color color, float fraction);
};

// A value of a rifle as a bar, in some windows also as a number.
class RifleValueRow : public Component {
  public:
    Ref<Slider> Bar;
    MaybeRef<Slider> Up;          // behind the bar: its length at the next level
    MaybeRef<Text> Value, Add;    // `Add`: the gain at the next level
    MaybeRef<SceneObject> Effect; // a light behind the row
    std::vector<Color> Colours;   // bar, number; then bar and number of the better of two rifles

    void Show(const RifleValue& property, const HunterWeaponInfo& rifle, const HunterWeaponUpgrade& level);
    void ShowNextLevel(const RifleValue& property, const HunterWeaponInfo& rifle, const RifleLevel& level);
    void AnimateLevelUp(const RifleValue& property, const HunterWeaponInfo& rifle,
                        const HunterWeaponUpgrade& oldLevel, const HunterWeaponUpgrade& newLevel);
    void ShowBetter(bool isBetter);
    void OnUpdate() override;
    REFLECT(RifleValueRow, Component, Bar, Up, Value, Add, Effect, Colours)

  private:
    bool isPulsing_ = false; // whether `Up` pulses, because the next level is available
};

class RiflePanel : public Component {
  public:
    Ref<ClassTag> WeaponClassColor;
    Ref<Image> WeaponIcon;
    Ref<Text> Name, Chapter, Level, Power, PowerAdd, Cost;
    Ref<PiecesBar> LevelSlider;
    Ref<SceneObject> LevelUp;    // shown if there are enough pieces
    Ref<UIBtnBase> LevelUpBtn;   // shown if there are enough pieces
    Ref<SceneObject> NeedPieces; // shown instead if pieces are missing
    Ref<Text> Missing;
    Ref<SceneObject> CardEffect;
    std::vector<Ref<RifleValueRow>> Values;

    void Show(HunterWeaponInfo& rifle);
    // Pays for the next level and highlights the values that rise. Returns false if pieces or gold are
    // missing. If gold is missing, also opens the shop.
    bool RaiseLevel();

    REFLECT(RiflePanel, Component, WeaponClassColor, WeaponIcon, Name, Chapter, Level, Power, PowerAdd, Cost,
            LevelSlider, LevelUp, LevelUpBtn, NeedPieces, Missing, CardEffect, Values)

  private:
    HunterWeaponInfo* rifle_ = nullptr;
};

// Shows rays of light behind a rifle, in the colour of its class.
void ShowRays(const Ref<Image>& rays, const HunterWeaponInfo& rifle, const ClassTag& classTag);
void ShowRiflePicture(Ref<Image> image, const HunterWeaponInfo& rifle);
// Opens the rifle's own window if it is equipped, otherwise the comparison with the equipped rifle.
void OpenRifle(HunterWeaponInfo& rifle);

} // namespace game
