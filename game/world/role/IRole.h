// The hunter as animals and bullets know him. Who he is: `gun/Role.h`.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Transform.h"
#include "game/core/Common.h"

namespace game {

class IElement { // hit points, rebirth, skills of the hunter
  public:
    virtual ~IElement() = default;
};

class IRole {
  public:
    virtual ~IRole() = default;
    virtual Ref<Transform> view() const = 0; // he turns with it
    virtual Ref<Transform> GetHeadPoint() const = 0;
    virtual Ref<Transform> GetChestPoint() const = 0;
    virtual bool isDead() const = 0;

    std::vector<std::unique_ptr<IElement>> elements; // none in a duel
    template <class T>
    T* GetElement() const { // the first that is a T
        for (const auto& element : elements)
            if (T* found = dynamic_cast<T*>(element.get())) return found;
        return nullptr;
    }
};

} // namespace game
