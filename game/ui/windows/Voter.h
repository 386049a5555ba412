// Counts votes, and calls a callback once there are enough. Calls it again for every further vote.
#pragma once

#include <functional>
#include <utility>

namespace game {

class Voter {
  public:
    explicit Voter(int neededCount) : maxCount(neededCount) {}

    void Add() {
        if (++count >= maxCount && onComplete_) onComplete_();
    }
    void OnComplete(std::function<void()> callback) { onComplete_ = std::move(callback); }

    int count = 0;
    const int maxCount; // votes needed for the callback

  private:
    std::function<void()> onComplete_;
};

} // namespace game
