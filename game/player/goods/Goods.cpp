#include "game/player/goods/Goods.h"

#include "engine/base/Math.h"
#include "game/core/Util.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

std::vector<Purchase> Purchase::GetPurchase(std::string_view types, std::string_view prices) {
    if (types.empty() || prices.empty()) return {};
    std::vector<std::string_view> typeTexts = Util::Split(types, '_'), priceTexts = Util::Split(prices, '_');
    if (typeTexts.size() != priceTexts.size()) return {};
    std::vector<Purchase> purchases;
    for (size_t i = 0; i < typeTexts.size(); ++i)
        purchases.push_back(
            {static_cast<PurchaseType>(Util::ToInt(typeTexts[i])), Util::ToLong(priceTexts[i])});
    return purchases;
}

// Multiplies in single precision, where 0.7 * 5 is exactly 3.5. In double precision it would be less.
int64_t Reduced(int64_t price, float factor) {
    return factor == 1 ? price : RoundHalfEven(factor * static_cast<float>(price));
}

void PlayGainSound() {
    PlayUISound("huodechaopiao");
}
void PlayPaySound() {
    PlayUISound("zhifuhuangjin");
}

} // namespace game
