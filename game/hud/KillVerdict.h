// What a hunter made of an animal: a sign and words on a plate. Wherever it is told it looks the same, as its
// signs and colours stand in the one piece of the layouts that has this view.
#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "game/battle/HuntRecords.h"

namespace game {

class KillVerdict : public engine::Component {
  public:
    Ref<Image> KillPlate, KillImage;
    Ref<Text> KillText;
    std::shared_ptr<Sprite> PerfectKill, OneShootKill, Kill, NotKill;
    std::vector<Color> PlateColors; // in the same order

    void Show(E_ShootEvaluate evaluate);

    REFLECT(KillVerdict, engine::Component, KillPlate, KillImage, KillText, PerfectKill, OneShootKill, Kill,
            NotKill, PlateColors)
};

} // namespace game
