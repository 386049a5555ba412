#include "game/player/goods/Goods.h"

#include "game/core/Util.h"
#include "game/presentation/sound/AudioManager.h"

namespace game {

std::vector<Purchase> Purchase::GetPurchase(std::string_view types, std::string_view prices) {
    if (types.empty() || prices.empty()) return {};
    std::vector<std::string_view> kinds = Util::Split(types, '_'), amounts = Util::Split(prices, '_');
    if (kinds.size() != amounts.size()) return {};
    std::vector<Purchase> purchases;
    for (size_t i = 0; i < kinds.size(); ++i)
        purchases.push_back({static_cast<PurchaseType>(Util::ToInt(kinds[i])), Util::ToLong(amounts[i])});
    return purchases;
}

void PlayGainSound() {
    PlayUISound("huodechaopiao");
}
void PlayPaySound() {
    PlayUISound("zhifuhuangjin");
}

} // namespace game
