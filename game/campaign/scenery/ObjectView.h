// A thing in the scene whose parts are asked for by name, as levels and events write them:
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
    std::vector<NamedPart> views; // that go by another name than their node's
    std::vector<NamedText> values;
    std::string Value(const std::string& name) const; // empty when it has none

    // Of the part of that name, else of the nearest such node below this one; none when it has no such thing.
    template <class T>
    Ref<T> GetComponent(const std::string& id) {
        Ref<Component>& known = cache_[{id, typeid(T)}];
        if (!known)
            if (Ref<SceneObject> part = Part(id)) known = part->Get<T>();
        return known.template As<T>();
    }

    REFLECT(ObjectView, Component, views, values)

  private:
    Ref<SceneObject> Part(const std::string& name) const;
    std::map<std::pair<std::string, std::type_index>, Ref<Component>> cache_;
};

} // namespace game
