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
        std::erase(freeCopies_, nullptr); // destroyed in the meantime
        Ref<T> copy;
        if (freeCopies_.empty()) {
            copy = CreateCopy(parent);
        } else {
            copy = freeCopies_.front();
            freeCopies_.erase(freeCopies_.begin());
            copy->object->SetParent(parent);
            MoveToOrigin(copy);
        }
        usedCopies_.push_back(copy);
        return copy;
    }

    void ReturnObject(Ref<T> copy) {
        auto found = std::find(usedCopies_.begin(), usedCopies_.end(), copy);
        if (!copy || found == usedCopies_.end()) return;
        usedCopies_.erase(found);
        freeCopies_.push_back(copy);
    }

    // Creates the first copy in advance.
    void PreLoad(Ref<SceneObject> parent, bool isActive) {
        if (!usedCopies_.empty() || !freeCopies_.empty()) return;
        freeCopies_.push_back(CreateCopy(parent));
        freeCopies_.back()->object->SetActive(isActive);
    }

    // Removes the copy from the pool without destroying it.
    void RemoveObject(Ref<T> copy) {
        std::erase(usedCopies_, copy);
        std::erase(freeCopies_, copy);
    }

    void ClearObject(bool destroy) { // `destroy`: also destroys the copies
        for (auto* list : {&usedCopies_, &freeCopies_}) {
            for (Ref<T> copy : *list)
                if (destroy && copy) Destroy(copy->object);
            list->clear();
        }
    }

  private:
    Ref<T> CreateCopy(Ref<SceneObject> parent) {
        Ref<T> copy = Instantiate(original_->object, parent)->template Get<T>();
        MoveToOrigin(copy);
        return copy;
    }
    static void MoveToOrigin(Ref<T> copy) {
        copy->object->transform->SetLocalPosition(Vector3(0));
        copy->object->transform->SetLocalRotation(kIdentity);
    }

    Ref<T> original_;
    std::vector<Ref<T>> freeCopies_, usedCopies_;
};

} // namespace game
