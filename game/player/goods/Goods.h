// What the game can grant or put a price on: currencies, portraits, rifles, bullets, chests.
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

// One price. Tables write several as two lists side by side: types "1_2", amounts "100_5".
struct Purchase {
    PurchaseType type{};
    int64_t price = 0;
    // None when either list is empty or they differ in length.
    static std::vector<Purchase> GetPurchase(std::string_view types, std::string_view prices);
};

// What is left of a price by a factor, a half to the even side: 0.7 of 5 is 3.5, and so 4.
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

// The sounds of money coming in and going out.
void PlayGainSound();
void PlayPaySound();

} // namespace game
