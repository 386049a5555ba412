// A thing in the scene whose parts are asked for by name, as levels and events write them:
//
//     if (Ref<Light> lamp = view->GetComponent<Light>("bulb")) …
#pragma once

#include <map>
#include <string>
#include <typeindex>
#include <utility>

#include "engine/animation/Rig.h"
#include "game/core/Common.h"

namespace game {

struct NamedText {
    std::string name, text;
    REFLECT(NamedText, void, name, text)
};

class ObjectView : public Component {
  public:
    std::vector<NamedText> values;
    std::string Value(const std::string& name) const; // empty when it has none

    // On the nearest node of that name below this one; none when there is no such node or component.
    template <class T>
    Ref<T> GetComponent(const std::string& id) {
        Ref<Component>& known = cache_[{id, typeid(T)}];
        if (!known)
            if (Ref<SceneObject> part = engine::FindNode(*object, id)) known = part->Get<T>();
        return known.template As<T>();
    }

    REFLECT(ObjectView, Component, values)

  private:
    std::map<std::pair<std::string, std::type_index>, Ref<Component>> cache_;
};

} // namespace game
