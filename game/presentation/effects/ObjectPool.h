// A pool of copies of one template, for bullets, effects and markers. The caller must activate a copy that it
// gets, and deactivate a copy that it gives back.
#pragma once

#include <algorithm>
#include <vector>

#include "engine/scene/World.h"
#include "game/core/Common.h"

namespace game {

template <class T>
class ObjectPool {
  public:
    explicit ObjectPool(Ref<T> original) : original_(original) {}

    // Returns a free copy or a new one, at the parent's origin.
    Ref<T> GetObject(Ref<SceneObject> parent) {
        std::erase(unused_, nullptr); // destroyed in the meantime
        Ref<T> copy;
        if (unused_.empty()) {
            copy = Copy(parent);
        } else {
            copy = unused_.front();
            unused_.erase(unused_.begin());
            copy->object->SetParent(parent);
            ToOrigin(copy);
        }
        used_.push_back(copy);
        return copy;
    }

    void ReturnObject(Ref<T> copy) {
        auto found = std::find(used_.begin(), used_.end(), copy);
        if (!copy || found == used_.end()) return;
        used_.erase(found);
        unused_.push_back(copy);
    }

    // Creates the first copy in advance.
    void PreLoad(Ref<SceneObject> parent, bool isActive) {
        if (!used_.empty() || !unused_.empty()) return;
        unused_.push_back(Copy(parent));
        unused_.back()->object->SetActive(isActive);
    }

    // Removes the copy from the pool without destroying it.
    void RemoveObject(Ref<T> copy) {
        std::erase(used_, copy);
        std::erase(unused_, copy);
    }

    void ClearObject(bool destroy) {
        for (auto* list : {&used_, &unused_}) {
            for (Ref<T> copy : *list)
                if (destroy && copy) Destroy(copy->object);
            list->clear();
        }
    }

  private:
    Ref<T> Copy(Ref<SceneObject> parent) {
        Ref<T> copy = Instantiate(original_->object, parent)->template Get<T>();
        ToOrigin(copy);
        return copy;
    }
    static void ToOrigin(Ref<T> copy) {
        copy->object->transform->SetLocalPosition(Vector3(0));
        copy->object->transform->SetLocalRotation(kIdentity);
    }

    Ref<T> original_;
    std::vector<Ref<T>> unused_, used_;
};

} // namespace game
