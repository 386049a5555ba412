// Builds the tree of a template in two steps, because a field may refer to a node that comes later in the
// file: first all nodes and components, then the fields in the order in which they are written.

#include "engine/assets/Template.h"

#include <deque>
#include <map>

#include <nlohmann/json.hpp>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "engine/scene/Layers.h"

namespace engine {

namespace {

class Builder {
  public:
    Builder(std::string_view location, std::string_view text, const Json& json,
            std::vector<std::string>& faults)
        : location_(location), text_(text), json_(json), faults_(faults) {}

    Ref<SceneObject> Build(const Ref<SceneObject>& holder) {
        holder_ = holder.Get();
        std::string name = PlainName(location_);
        SceneObject* root = Make(*holder_, json_, name);
        if (!root) root = World::Current().CreateOriginal(name, holder).Get();
        HandDownLayers(*root, 0);
        for (const Value& value : values_)
            if (value.component) Fill(value);
        return root;
    }

  private:
    struct Value {
        Ref<Component> component;
        const Field* field;
        // Null if the template doesn't set the field. The field then refers to the node of the same name.
        const Json* written;
    };

    // ---- Nodes ----

    SceneObject* Make(SceneObject& parent, const Json& json, const std::string& name) {
        if (!json.is_object()) {
            Complain(json, parent, "a node must be written in { }");
            return nullptr;
        }
        Ref<SceneObject> node;
        if (json.contains("use") && json.contains("model"))
            Complain(json, parent, "a node can't have both \"use\" and \"model\"");
        if (auto from = json.find(json.contains("use") ? "use" : "model"); from != json.end()) {
            std::string location = from->is_string() ? from->get<std::string>() : "";
            // Falls back to the built-in resources, which are available before the main package is open.
            auto tree = Assets::Exists(location) ? Assets::Load<ObjectTree>(location)
                                                 : Assets::LoadBuiltIn<ObjectTree>(location);
            if (tree && tree->Original())
                node = World::Current().Instantiate(tree->Original(), &parent);
            else
                Complain(*from, parent, "there is no template or model \"" + location + "\"");
        }
        bool made = !node;
        if (made) node = World::Current().CreateOriginal(name, &parent);
        if (made || node->Parent() == holder_) node->name = name;
        Change(*node, json);
        return node.Get();
    }

    // Applies `json` to a node, which may be new or a copy.
    void Change(SceneObject& node, const Json& json) {
        for (const auto& [key, value] : json.items()) {
            if (key == "name")
                Read(value, node, key, node.name);
            else if (key == "with")
                ChangeBelow(node, value);
        }
        std::vector<SceneObject*> copied = node.Children();
        for (const auto& [key, value] : json.items()) {
            if (key == "name" || key == "with" || key == "use" || key == "model") {
            } else if (key == "active") {
                bool active = true;
                Read(value, node, key, active);
                node.SetActive(active);
            } else if (key == "tag") {
                Read(value, node, key, node.tag);
            } else if (key == "layer") {
                std::string name;
                Read(value, node, key, name);
                int layer = Layers::Index(name);
                if (layer < 0) Complain(value, node, "there is no layer \"" + name + "\"");
                layers_[&node] = std::max(layer, 0);
            } else if (key == "position") {
                Vector3 position{0};
                Read(value, node, key, position);
                node.transform->SetLocalPosition(position);
            } else if (key == "rotation") {
                Quaternion rotation = kIdentity;
                Read(value, node, key, rotation);
                node.transform->SetLocalRotation(rotation);
            } else if (key == "scale") {
                Vector3 scale{1};
                Read(value, node, key, scale);
                node.transform->SetLocalScale(scale);
            } else if (key == "rect") {
                AddComponent(node, value, "RectTransform", 0);
            } else if (key == "components") {
                AddComponents(node, value);
            } else if (key == "children") {
                AddChildren(node, value, copied);
            } else {
                Complain(value, node, "a node has no \"" + key + "\"");
            }
        }
    }

    void ChangeBelow(SceneObject& node, const Json& changes) {
        if (!changes.is_object()) return Complain(changes, node, "\"with\" must be written in { }");
        // Finds all nodes before the first change, because a change may rename a node that another one refers
        // to.
        std::vector<std::pair<Ref<SceneObject>, const Json*>> found;
        for (const auto& [path, change] : changes.items()) {
            SceneObject* target =
                path == "." ? &node : Below(node, path, nullptr, [](SceneObject&) { return true; });
            if (target)
                found.emplace_back(target, &change);
            else
                Complain(change, node, "with: there is no node \"" + path + "\"");
        }
        for (const auto& [target, change] : found) {
            if (!target) continue;
            if (change->is_null())
                World::Current().DestroyNow(target);
            else if (change->is_object())
                Change(*target, *change);
            else
                Complain(*change, *target, "a node must be written in { }");
        }
    }

    void AddChildren(SceneObject& node, const Json& children, std::vector<SceneObject*> copied) {
        if (!children.is_array()) return Complain(children, node, "\"children\" must be written in [ ]");
        for (const Json& child : children) {
            auto name = child.find("name");
            auto old = std::ranges::find_if(
                copied, [&](SceneObject* each) { return name != child.end() && *name == each->name; });
            if (old == copied.end()) {
                Make(node, child, "node");
                continue;
            }
            for (const char* key : {"use", "model"})
                if (child.contains(key))
                    Complain(child, **old,
                             "is part of the copied template, so it can't have \"" + std::string(key) + "\"");
            SceneObject* changed = *old;
            copied.erase(old);
            Change(*changed, child);
        }
    }

    // Children without a layer of their own get their parent's.
    void HandDownLayers(SceneObject& node, int above) {
        auto written = layers_.find(&node);
        if (written != layers_.end())
            node.layer = written->second;
        else if (node.layer == 0)
            node.layer = above;
        for (SceneObject* child : node.Children()) HandDownLayers(*child, node.layer);
    }

    // ---- Components ----

    void AddComponents(SceneObject& node, const Json& components) {
        if (!components.is_array())
            return Complain(components, node, "\"components\" must be written in [ ]");
        std::map<std::string, int> seen;
        for (const Json& json : components) {
            auto type = json.is_object() ? json.find("type") : json.end();
            if (!json.is_object() || type == json.end() || !type->is_string()) {
                Complain(json, node, "a component must be written in { }, with its \"type\"");
                continue;
            }
            const auto& name = type->get_ref<const std::string&>();
            AddComponent(node, json, name, seen[name]++);
        }
    }

    // Changes a component that the node already has from a copied template. If it has several of this class,
    // `number` is the index among them. Adds a new component if there is none.
    void AddComponent(SceneObject& node, const Json& json, const std::string& className, int number) {
        const ComponentType* type = ComponentType::Find(className);
        if (!type) return Complain(json, node, "there is no component \"" + className + "\"");
        if (!json.is_object()) return Complain(json, node, className + " must be written in { }");
        Component* component = nullptr;
        for (const auto& each : node.Components())
            if (&each->ClassInfo() == type && number-- == 0) component = each.get();
        bool added = !component;
        if (added) component = node.Add(*type);

        for (const auto& [key, value] : json.items()) {
            if (key == "type") continue;
            if (const Field* field = type->record().FindField(key)) {
                values_.push_back({component, field, &value});
            } else if (key == "enabled") {
                bool enabled = true;
                Read(value, node, className + ".enabled", enabled);
                component->SetEnabled(enabled);
            } else {
                Complain(value, node, className + " has no field \"" + key + "\"");
            }
        }
        if (!added) return;
        for (const Field& field : type->record().fields)
            if (!json.contains(field.name) && HoldsReferences(*field.type))
                values_.push_back({component, &field, nullptr});
        components_[component] = &json;
    }

    static bool HoldsReferences(const Type& type) {
        if (type.kind == Type::Kind::List) return type.element()->kind == Type::Kind::Reference;
        if (type.kind != Type::Kind::Record) return type.kind == Type::Kind::Reference;
        for (const Field& field : type.record().fields)
            if (HoldsReferences(*field.type)) return true;
        return false;
    }

    // ---- Fields ----

    void Fill(const Value& value) {
        Component& component = *value.component;
        void* field = value.field->In(component.ClassInfo().self(&component));
        const Type& type = *value.field->type;
        if (!value.written) return FillByName(component, type, field, value.field->name);
        if (type.kind == Type::Kind::Event)
            return Bind(component, type, field, value.field->name, *value.written);
        JsonReader reader;
        reader.onFault = [&](const Json& at, const std::string& place, const std::string& what) {
            Complain(at, component, place, what);
        };
        reader.onReference = [&](const Json& path, const Type& reference, void* target,
                                 const std::string& place) {
            if (path.is_null())
                reference.reference->assign(target, nullptr);
            else if (!path.is_string())
                Complain(path, component, place, "needs the path of a node");
            else if (std::string what = Resolve(component, reference, target, path.get<std::string>());
                     !what.empty())
                Complain(path, component, place, what);
        };
        reader.Read(*value.written, type, field, value.field->name);
    }

    void FillByName(Component& component, const Type& type, void* field, const std::string& name) {
        if (type.kind == Type::Kind::Record) {
            for (const Field& part : type.record().fields)
                if (HoldsReferences(*part.type)) FillByName(component, *part.type, part.In(field), part.name);
        } else if (type.kind == Type::Kind::List) {
            for (size_t i = 0;; ++i) {
                std::string element = name + "[" + std::to_string(i) + "]";
                if (!Nearest(*component.object, element, [](SceneObject&) { return true; })) break;
                type.list->resize(field, i + 1);
                std::string what = Resolve(component, *type.element(), type.list->at(field, i), element);
                if (!what.empty()) Complain(*components_[&component], component, element, what);
            }
        } else {
            // An optional reference only looks below its own node. Elsewhere it could find another
            // component's node.
            if (type.optional && !Below(*component.object, name, nullptr, [](SceneObject&) { return true; }))
                return;
            std::string what = Resolve(component, type, field, name);
            if (!what.empty()) Complain(*components_[&component], component, name, what);
        }
    }

    // Points the field at the nearest fitting node with this path. Returns what is wrong, or an empty string.
    std::string Resolve(Component& component, const Type& type, void* field, const std::string& path) {
        auto fits = [&](SceneObject& node) { return type.reference->aimAt(field, &node); };
        if (Nearest(*component.object, path, fits)) return {};
        SceneObject* other = Nearest(*component.object, path, [](SceneObject&) { return true; });
        return other ? "node " + PathOf(*other) + " has no " + type.name
                     : "there is no node \"" + path + "\"";
    }

    void Bind(Component& component, const Type& type, void* event, const std::string& name,
              const Json& json) {
        type.unbind(event);
        if (json.is_null()) return;
        if (json.is_array() && !json.empty() && json[0].is_array()) {
            for (const Json& each : json) BindOne(component, type, event, name, each);
            return;
        }
        BindOne(component, type, event, name, json);
    }

    void BindOne(Component& component, const Type& type, void* event, const std::string& name,
                 const Json& json) {
        const Json& target = json.is_array() && !json.empty() ? json[0] : json;
        if (!target.is_string() || (json.is_array() && json.size() > 2))
            return Complain(json, component, name, "needs \"Handler\" or [\"Path.Handler\", value]");
        std::string handler = target.get<std::string>(), path;
        if (size_t dot = handler.rfind('.'); dot != std::string::npos) {
            path = handler.substr(0, dot);
            handler = handler.substr(dot + 1);
        }
        Component* owner = nullptr;
        const Method* method = nullptr;
        auto hasHandler = [&](SceneObject& node) {
            for (const auto& each : node.Components())
                if (each.get() != &component && (method = each->ClassInfo().record().FindMethod(handler))) {
                    owner = each.get();
                    return true;
                }
            return false;
        };
        if (path.empty()) {
            for (SceneObject* node = component.object; node && node != holder_; node = node->Parent())
                if (hasHandler(*node)) break;
        } else {
            Nearest(*component.object, path, hasHandler);
        }
        if (!owner)
            return Complain(target, component, name,
                            "there is no handler \"" + handler + "\" " +
                                (path.empty() ? "here or above" : "on a node \"" + path + "\""));

        std::shared_ptr<void> constant;
        if (json.is_array() && json.size() == 2) {
            if (method->arguments.size() != 1 || !method->arguments[0]->make)
                return Complain(json, component, name, handler + " can't take a value from a template");
            constant = method->arguments[0]->make();
            JsonReader reader;
            reader.onFault = [&](const Json& at, const std::string&, const std::string& what) {
                Complain(at, component, name, handler + " " + what);
            };
            reader.Read(json[1], *method->arguments[0], constant.get());
        }
        if (!type.bind(event, owner, *method, constant))
            Complain(target, component, name,
                     owner->ClassInfo().name + "." + handler + " takes other arguments");
    }

    // ---- Looking up ----

    // Returns the nearest node below `top` that has this path and for which `fits` is true, or null. Skips
    // `without` and its children.
    template <class F>
    static SceneObject* Below(SceneObject& top, std::string_view path, SceneObject* without, F&& fits) {
        size_t slash = path.find('/');
        std::string_view first = path.substr(0, slash);
        std::deque<SceneObject*> next(top.Children().begin(), top.Children().end());
        for (; !next.empty(); next.pop_front()) {
            SceneObject* node = next.front();
            if (node == without) continue;
            if (node->name == first) {
                if (slash == std::string_view::npos) {
                    if (fits(*node)) return node;
                } else if (SceneObject* found = Below(*node, path.substr(slash + 1), nullptr, fits)) {
                    return found;
                }
            }
            next.insert(next.end(), node->Children().begin(), node->Children().end());
        }
        return nullptr;
    }

    // Searches below the node, then below its parent, and so on up to the root itself.
    template <class F>
    SceneObject* Nearest(SceneObject& from, std::string_view path, F&& fits) {
        if (path == ".") return fits(from) ? &from : nullptr;
        for (SceneObject *top = &from, *without = nullptr; top;
             without = top, top = top == holder_ ? nullptr : top->Parent())
            if (SceneObject* found = Below(*top, path, without, fits)) return found;
        return nullptr;
    }

    // ---- Faults ----

    template <class T>
    void Read(const Json& json, SceneObject& node, const std::string& key, T& value) {
        JsonReader reader;
        reader.onFault = [&](const Json& at, const std::string&, const std::string& what) {
            Complain(at, node, key + " " + what);
        };
        reader.Read(json, TypeOf<T>(), &value);
    }
    std::string PathOf(const SceneObject& node) const {
        const SceneObject* parent = node.Parent();
        return !parent || parent == holder_ ? node.name : PathOf(*parent) + "/" + node.name;
    }
    void Complain(const Json& at, const SceneObject& node, const std::string& what) {
        faults_.push_back(location_ + ":" + std::to_string(LineOf(text_, json_, at)) + ": " +
                          (&node == holder_ ? "" : PathOf(node) + ": ") + what);
    }
    void Complain(const Json& at, const Component& component, const std::string& field,
                  const std::string& what) {
        Complain(at, *component.object, component.ClassInfo().name + "." + field + ": " + what);
    }

    std::string location_;
    std::string_view text_;
    const Json& json_;
    std::vector<std::string>& faults_;
    SceneObject* holder_ = nullptr;
    std::vector<Value> values_;
    std::map<const SceneObject*, int> layers_;
    std::map<const Component*, const Json*> components_; // the JSON of each new component
};

std::shared_ptr<Asset> ReadTemplate(const AssetSource& source) {
    return Template::Read(source.location, source.bytes);
}

REGISTER_ASSET(Template, "template", (".json", ".prefab"), ReadTemplate, nullptr)

} // namespace

Template::~Template() {
    if (World::Exists()) World::Current().DestroyNow(holder_);
}

std::shared_ptr<Template> Template::Read(std::string_view location, std::string_view text) {
    Json json;
    try {
        json = ParseJson(text);
    } catch (const std::runtime_error& error) {
        throw AssetError(error.what());
    }
    auto made = std::make_shared<Template>();
    made->location = location;
    made->holder_ = World::Current().CreateOriginal(location);
    made->root_ = Builder(location, text, json, made->faults).Build(made->holder_);
    return made;
}

Ref<SceneObject> Instantiate(const std::shared_ptr<ObjectTree>& tree, Ref<SceneObject> parent) {
    if (tree && tree->Original()) return World::Current().Instantiate(tree->Original(), parent);
    Log::Error("a template can't be copied: " +
               (tree ? tree->location + " is empty" : std::string("none was loaded")));
    return nullptr;
}

} // namespace engine
