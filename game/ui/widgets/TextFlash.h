// A number that counts up or down to its new value.
#pragma once

#include <string>

#include "engine/frame/Tween.h"
#include "engine/ui/Text.h"
#include "game/core/Common.h"

namespace game {

class TextFlash : public Component {
  public:
    float time = 1; // seconds that it counts
    // Large numbers are shortened. Appends `str` to the number, unless `startNum` equals `value`.
    void SetValue(int64_t startNum, int64_t value, const std::string& str = {});
    REFLECT(TextFlash, Component, time)

  private:
    Ref<Text> text;
    Tween tweener;
};

} // namespace game
