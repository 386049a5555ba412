#include "game/ui/widgets/TextFlash.h"

#include "engine/scene/SceneObject.h"
#include "game/core/FormatText.h"
#include "game/core/Util.h"

namespace game {

REGISTER_COMPONENT(TextFlash)

static std::string ShortNumber(int64_t value) {
    constexpr int64_t kMinShortened = 1'000'000;
    return value < kMinShortened ? Grouped(value) : Util::SpiteDot(value);
}

void TextFlash::SetValue(int64_t startNum, int64_t value, const std::string& str) {
    if (!text) text = object->Get<Text>();
    tweener.Kill(); // otherwise, an earlier tween could overwrite the new value
    if (value == startNum) {
        text->text = ShortNumber(value);
        return;
    }
    tweener = TweenBetween(text, startNum, value, time, [label = text, str](int64_t number) {
                  label->text = ShortNumber(number) + str;
              }).RealTime();
}

} // namespace game
