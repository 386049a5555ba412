// Reuses the memory of lists that are needed only for a short time:
//
//     std::vector<int> hit = ListPool<int>::Get();
//     …
//     ListPool<int>::Release(std::move(hit));
//
#pragma once

#include <utility>
#include <vector>

namespace game {

template <class T>
class ListPool {
  public:
    static std::vector<T> Get() {
        if (pool_.empty()) return {};
        std::vector<T> list = std::move(pool_.back());
        pool_.pop_back();
        return list;
    }
    static void Release(std::vector<T>&& list) {
        list.clear();
        pool_.push_back(std::move(list));
    }

  private:
    static inline std::vector<std::vector<T>> pool_;
};

} // namespace game
