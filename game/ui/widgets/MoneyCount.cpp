#include "game/ui/widgets/MoneyCount.h"

#include "engine/frame/Tween.h"
#include "game/core/FormatText.h"
#include "game/ui/windows/UICommpont.h"

namespace game {

void ShowPrice(const Ref<Text>& text, int64_t price, int64_t ownedMoney) {
    text->text = Grouped(price);
    text->color = ownedMoney >= price ? Color(1) : Color(1, 0, 0, 1);
}

std::string MoneyCount::AmountText(int64_t money) {
    return money < 10'000'000 ? Grouped(money) : UICommpont::Numdispose(std::to_string(money));
}

void MoneyCount::Show(const Ref<Text>& text, int64_t amount) {
    if (amount == shownAmount_) return; // shown already, or still counting towards it
    auto showNumber = [text](int64_t number) { text->text = AmountText(number); };
    const int64_t oldAmount = shownAmount_ < 0 ? amount : shownAmount_;
    shownAmount_ = amount;
    Tweens::Kill(text);
    showNumber(oldAmount);
    if (oldAmount != amount) TweenBetween(text, oldAmount, amount, 1, showNumber).RealTime();
}

} // namespace game
