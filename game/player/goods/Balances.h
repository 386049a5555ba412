// A number of the player's that is kept by its name, from its first change on.
#pragma once

#include <memory>
#include <string>

#include "game/core/DateTime.h"
#include "game/data/player/BalanceTable.h"

namespace game {

class StoredBalance {
  public:
    static constexpr const char* kNoAds = "unAdvertising"; // 1: bought them away, for good
    explicit StoredBalance(std::string name) : name_(std::move(name)) {}

    bool IsKept() const { return Row() != nullptr; } // else nobody has ever had any
    int64_t Count() const;
    void SetCount(int64_t count);
    DateTime Since() const; // local; the zero date when nothing recovers
    void SetSince(DateTime local);

  private:
    std::shared_ptr<Balance> Row() const;
    template <class F>
    void Change(F&& change);

    std::string name_;
};

} // namespace game
