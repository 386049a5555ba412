// All that is to be known of a rifle, with what its next level adds. The comparison has two of them.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/ui/widgets/ClassTag.h"

namespace game {

class HunterWeaponInfo;

class RiflePanel : public engine::Component {
  public:
    Ref<ClassTag> WeaponClassColor;
    Ref<Image> WeaponIcon;
    Ref<Text> Name, Chapter, Level, Power, PowerAdd, LevelSliderNum, Cost;
    Ref<Slider> LevelSlider;
    std::vector<Ref<Slider>> Bars, BarsUp; // damage, muzzle speed, score, zoom, slow time, aim time
    std::vector<Ref<Text>> Values, Adds;

    void Show(const HunterWeaponInfo& rifle);
    void PlayLevelUp(const HunterWeaponInfo& rifle); // numbers run and bars fill from what was shown

    REFLECT(RiflePanel, engine::Component, WeaponClassColor, WeaponIcon, Name, Chapter, Level, Power,
            PowerAdd, LevelSliderNum, Cost, LevelSlider, Bars, BarsUp, Values, Adds)
};

} // namespace game
