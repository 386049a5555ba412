// All that is to be known of a rifle, with what its next level adds. The comparison has two of them.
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

// One of the six values by which rifles are told apart.
struct RifleValue {
    float (*of)(const HunterWeaponUpgrade& level);
    float (*full)(const HunterWeaponInfo& rifle); // of a full bar
    bool isShare = false;                         // 0.15 is told as 15%

    std::string Text(float value) const;
    std::string Gain(float value) const; // "+40"; empty for none
};
// Damage, muzzle speed, score bonus, zoom, bullet time, aim time: all lists keep this order.
extern const std::array<RifleValue, 6> kRifleValues;

// Where a rifle stands on the way to its next level. Unlocking it is the first.
struct RifleLevel {
    explicit RifleLevel(const HunterWeaponInfo& rifle);

    std::shared_ptr<HunterWeaponUpgrade> now, next; // none above the highest
    int pieces = 0, needed = 0;
    bool IsReady() const { return next && pieces >= needed; } // gold is another question
};

// The pieces of a rifle, collected and needed: on the slider that shows them.
class PiecesBar : public engine::Component {
  public:
    Ref<Text> Number;
    Color Filling, Enough;
    void Show(int pieces, int needed);
    void ShowFull(); // nothing is left to collect
    void Refill();   // runs empty, and up again to where it stands
    void Show(const RifleLevel& level);
    REFLECT(PiecesBar, engine::Component, Number, Filling, Enough)

  private:
    void Paint(Color color, float share);
};

// A value of a rifle as a bar, in some windows with its number.
class RifleValueRow : public engine::Component {
  public:
    Ref<Slider> Bar;
    MaybeRef<Slider> Up;          // behind the bar, as long as it will be at the next level
    MaybeRef<Text> Value, Add;    // Add: what the next level brings
    MaybeRef<SceneObject> Effect; // a light behind it
    std::vector<Color> Colours;   // of bar and number, and of both where this rifle is the better one

    void Show(const RifleValue& kind, const HunterWeaponInfo& rifle, const HunterWeaponUpgrade& level);
    void ShowNext(const RifleValue& kind, const HunterWeaponInfo& rifle, const RifleLevel& level);
    void Run(const RifleValue& kind, const HunterWeaponInfo& rifle, const HunterWeaponUpgrade& from,
             const HunterWeaponUpgrade& to);
    void ShowBetter(bool isBetter);
    void OnUpdate() override;
    REFLECT(RifleValueRow, engine::Component, Bar, Up, Value, Add, Effect, Colours)

  private:
    bool breathes_ = false; // what the next level brings, as it can be had
};

class RiflePanel : public engine::Component {
  public:
    Ref<ClassTag> WeaponClassColor;
    Ref<Image> WeaponIcon;
    Ref<Text> Name, Chapter, Level, Power, PowerAdd, Cost;
    Ref<PiecesBar> LevelSlider;
    Ref<SceneObject> LevelUp;    // enough pieces
    Ref<UIBtnBase> LevelUpBtn;   // or, in its place,
    Ref<SceneObject> NeedPieces; // how many are missing
    Ref<Text> Missing;
    Ref<SceneObject> CardEffect;
    std::vector<Ref<RifleValueRow>> Values;

    void Show(HunterWeaponInfo& rifle);
    // Pays for the next level and lights up what rises. False when something is missing; for gold the shop
    // opens.
    bool RaiseLevel();

    REFLECT(RiflePanel, engine::Component, WeaponClassColor, WeaponIcon, Name, Chapter, Level, Power,
            PowerAdd, Cost, LevelSlider, LevelUp, LevelUpBtn, NeedPieces, Missing, CardEffect, Values)

  private:
    HunterWeaponInfo* rifle_ = nullptr;
};

// The light behind a rifle that has become better, in the colour of its class.
void ShowRays(const Ref<Image>& rays, const HunterWeaponInfo& rifle, const ClassTag& tag);
void ShowRiflePicture(Ref<Image> place, const HunterWeaponInfo& rifle);
// Its window, or the comparison with the one in the hand.
void OpenRifle(HunterWeaponInfo& rifle);

} // namespace game
