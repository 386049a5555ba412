#include "game/ui/widgets/MoneyCount.h"

#include "engine/frame/Tween.h"
#include "game/core/FormatText.h"
#include "game/ui/windows/UICommpont.h"

namespace game {

void ShowPrice(const Ref<Text>& text, int64_t price, int64_t owned) {
    text->text = Grouped(price);
    text->color = owned >= price ? Color(1) : Color(1, 0, 0, 1);
}

std::string MoneyCount::Written(int64_t money) {
    return money < 10'000'000 ? Grouped(money) : UICommpont::Numdispose(std::to_string(money));
}

void MoneyCount::Show(const Ref<Text>& text, int64_t now) {
    if (now == shown_) return; // shown already, or still counting towards it
    auto write = [text](int64_t number) { text->text = Written(number); };
    const int64_t before = shown_ < 0 ? now : shown_;
    shown_ = now;
    Tweens::Kill(text);
    write(before);
    if (before != now) TweenBetween(text, before, now, 1, write).RealTime();
}

} // namespace game
