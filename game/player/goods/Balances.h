// A number that is stored for the player under a name, in the table `Balance`. Its row is created by the
// first change.
#pragma once

#include <memory>
#include <string>

#include "game/core/DateTime.h"
#include "game/data/player/BalanceTable.h"

namespace game {

class StoredBalance {
  public:
    static constexpr const char* kNoAds = "unAdvertising"; // 1 = the player has paid to remove the ads
    explicit StoredBalance(std::string name) : name_(std::move(name)) {}

    bool IsStored() const { return FindRow() != nullptr; } // false if it was never changed
    int64_t Count() const;
    void SetCount(int64_t count);
    DateTime BelowMaxSince() const; // when stamina last fell below its maximum, in local time; year 1 = never
    void SetBelowMaxSince(DateTime localTime);

  private:
    std::shared_ptr<Balance> FindRow() const;
    template <class F>
    void UpdateRow(F&& applyChange);

    std::string name_;
};

} // namespace game
