// A startup step that reports its loading progress.
#pragma once

#include <functional>

#include "game/core/AsyncLoadProcess.h"

namespace game {

class LoadProcess : public AsyncLoadProcess {
  public:
    template <class T> // a scene load, or anything else whose `Progress()` is from 0 to 1
    void SetAsyncOperation(std::shared_ptr<T> operation) {
        getProgress_ = [operation = std::move(operation)] { return operation->Progress(); };
    }
    // The loading progress, from 0 to 1.
    float Process() const { return getProgress_ ? getProgress_() : 0; }

  private:
    std::function<float()> getProgress_;
};

} // namespace game
