// Base classes and prices of all that the game can grant or sell: money, portraits, rifles, bullets, chests.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/reflect/Type.h"
#include "game/core/Common.h"
#include "game/data/config/ShopTables.h"

namespace game {

REFLECT_ENUM(GoodType, Free, GameMoney, RMB)

// One price. Tables store several as two parallel lists: types "1_2", amounts "100_5".
struct Purchase {
    PurchaseType type{};
    int64_t price = 0;
    // Returns no prices if a list is empty or their lengths differ.
    static std::vector<Purchase> GetPurchase(std::string_view types, std::string_view prices);
};

// Returns `price` times `factor`, rounded half to even: 0.7 * 5 is 3.5 and gives 4.
int64_t Reduced(int64_t price, float factor);

class IGoodObject {
  public:
    virtual ~IGoodObject() = default;
    virtual std::string GoodName() const { return {}; }
    virtual std::string GoodIcon() const { return {}; }
    virtual void GetObjDirect(int64_t count) = 0; // grants it, without payment
};

// Counted goods that can be spent. A spend that the count doesn't cover changes nothing and returns false.
class IPropertyObject {
  public:
    virtual ~IPropertyObject() = default;
    virtual int64_t OwnCount() const = 0;
    virtual bool Spend(int64_t cost) = 0;
    virtual void Earn(int64_t money) = 0;
};

void PlayGainSound();
void PlayPaySound();

} // namespace game
