// An object in the scene with named parts, which levels and events refer to:
//
//     if (Ref<Light> lamp = view->GetComponent<Light>("bulb")) …
#pragma once

#include <map>
#include <string>
#include <typeindex>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "game/core/Common.h"

namespace game {

struct NamedPart {
    std::string name;
    Ref<Transform> part;
    REFLECT(NamedPart, void, name, part)
};
struct NamedText {
    std::string name, text;
    REFLECT(NamedText, void, name, text)
};

class ObjectView : public Component {
  public:
    std::vector<NamedPart> views; // parts whose name differs from their node's
    std::vector<NamedText> values;
    std::string Value(const std::string& name) const; // empty if there is none

    // Returns a component of the part with that name, or else of the nearest node below with that name. Null
    // if there is none.
    template <class T>
    Ref<T> GetComponent(const std::string& partName) {
        Ref<Component>& cachedComponent = componentsByPartAndType_[{partName, typeid(T)}];
        if (!cachedComponent)
            if (Ref<SceneObject> part = FindPart(partName)) cachedComponent = part->Get<T>();
        return cachedComponent.template As<T>();
    }

    REFLECT(ObjectView, Component, views, values)

  private:
    Ref<SceneObject> FindPart(const std::string& name) const;
    std::map<std::pair<std::string, std::type_index>, Ref<Component>> componentsByPartAndType_;
};

} // namespace game
