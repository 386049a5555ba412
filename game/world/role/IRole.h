// The hunter as animals and bullets see them. `gun/Role.h` implements it.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class IElement { // a capability of the hunter, such as hit points, rebirth or skills
  public:
    virtual ~IElement() = default;
};

class IRole {
  public:
    virtual ~IRole() = default;
    virtual Ref<Transform> view() const = 0; // turns with the hunter
    virtual Ref<Transform> GetHeadPoint() const = 0;
    virtual Ref<Transform> GetChestPoint() const = 0;
    virtual bool isDead() const = 0;

    std::vector<std::unique_ptr<IElement>> elements; // empty in a duel
    template <class T>
    T* GetElement() const { // the first element of type T, or null
        for (const auto& element : elements)
            if (T* found = dynamic_cast<T*>(element.get())) return found;
        return nullptr;
    }
};

} // namespace game
