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
        : location_(location), jsonText_(text), rootJson_(json), faults_(faults) {}

    Ref<SceneObject> Build(const Ref<SceneObject>& rootParent) {
        rootParent_ = rootParent.Get();
        std::string rootName = PlainName(location_);
        SceneObject* root = MakeNode(*rootParent_, rootJson_, rootName);
        if (!root) root = World::Current().CreateOriginal(rootName, rootParent).Get();
        HandDownLayers(*root, 0);
        for (const FieldValue& value : fieldValues_)
            if (value.component) FillField(value);
        return root;
    }

  private:
    struct FieldValue {
        Ref<Component> component;
        const Field* field;
        // Null if the template doesn't set the field. The field then refers to the node of the same name.
        const Json* json;
    };

    // ---- Nodes ----

    SceneObject* MakeNode(SceneObject& parent, const Json& json, const std::string& name) {
        if (!json.is_object()) {
            ReportFault(json, parent, "a node must be written in { }");
            return nullptr;
        }
        Ref<SceneObject> node;
        if (json.contains("use") && json.contains("model"))
            ReportFault(json, parent, "a node can't have both \"use\" and \"model\"");
        if (auto locationJson = json.find(json.contains("use") ? "use" : "model");
            locationJson != json.end()) {
            std::string location = locationJson->is_string() ? locationJson->get<std::string>() : "";
            // Falls back to the built-in resources, which are available before the main package is open.
            auto tree = Assets::Exists(location) ? Assets::Load<ObjectTree>(location)
                                                 : Assets::LoadBuiltIn<ObjectTree>(location);
            if (tree && tree->Original())
                node = World::Current().Instantiate(tree->Original(), &parent);
            else
                ReportFault(*locationJson, parent, "there is no template or model \"" + location + "\"");
        }
        bool isNew = !node;
        if (isNew) node = World::Current().CreateOriginal(name, &parent);
        if (isNew || node->Parent() == rootParent_) node->name = name;
        ChangeNode(*node, json);
        return node.Get();
    }

    // Applies `json` to a node, which may be new or a copy.
    void ChangeNode(SceneObject& node, const Json& json) {
        for (const auto& [key, value] : json.items()) {
            if (key == "name")
                ReadProperty(value, node, key, node.name);
            else if (key == "with")
                ChangeNodesBelow(node, value);
        }
        std::vector<SceneObject*> copiedChildren = node.Children();
        for (const auto& [key, value] : json.items()) {
            if (key == "name" || key == "with" || key == "use" || key == "model") {
            } else if (key == "active") {
                bool active = true;
                ReadProperty(value, node, key, active);
                node.SetActive(active);
            } else if (key == "tag") {
                ReadProperty(value, node, key, node.tag);
            } else if (key == "layer") {
                std::string layerName;
                ReadProperty(value, node, key, layerName);
                int layer = Layers::Index(layerName);
                if (layer < 0) ReportFault(value, node, "there is no layer \"" + layerName + "\"");
                layerByNode_[&node] = std::max(layer, 0);
            } else if (key == "position") {
                Vector3 position{0};
                ReadProperty(value, node, key, position);
                node.transform->SetLocalPosition(position);
            } else if (key == "rotation") {
                Quaternion rotation = kIdentity;
                ReadProperty(value, node, key, rotation);
                node.transform->SetLocalRotation(rotation);
            } else if (key == "scale") {
                Vector3 scale{1};
                ReadProperty(value, node, key, scale);
                node.transform->SetLocalScale(scale);
            } else if (key == "rect") {
                AddOrChangeComponent(node, value, "RectTransform", 0);
            } else if (key == "components") {
                AddOrChangeComponents(node, value);
            } else if (key == "children") {
                AddOrChangeChildren(node, value, copiedChildren);
            } else {
                ReportFault(value, node, "a node has no \"" + key + "\"");
            }
        }
    }

    void ChangeNodesBelow(SceneObject& node, const Json& changes) {
        if (!changes.is_object()) return ReportFault(changes, node, "\"with\" must be written in { }");
        // Finds all nodes before the first change, because a change may rename a node that another one refers
        // to.
        std::vector<std::pair<Ref<SceneObject>, const Json*>> targetsAndChanges;
        for (const auto& [path, change] : changes.items()) {
            SceneObject* target =
                path == "." ? &node : FindBelow(node, path, nullptr, [](SceneObject&) { return true; });
            if (target)
                targetsAndChanges.emplace_back(target, &change);
            else
                ReportFault(change, node, "with: there is no node \"" + path + "\"");
        }
        for (const auto& [target, change] : targetsAndChanges) {
            if (!target) continue;
            if (change->is_null())
                World::Current().DestroyNow(target);
            else if (change->is_object())
                ChangeNode(*target, *change);
            else
                ReportFault(*change, *target, "a node must be written in { }");
        }
    }

    void AddOrChangeChildren(SceneObject& node, const Json& children,
                             std::vector<SceneObject*> copiedChildren) {
        if (!children.is_array()) return ReportFault(children, node, "\"children\" must be written in [ ]");
        for (const Json& child : children) {
            auto nameJson = child.find("name");
            auto copiedChild = std::ranges::find_if(copiedChildren, [&](SceneObject* each) {
                return nameJson != child.end() && *nameJson == each->name;
            });
            if (copiedChild == copiedChildren.end()) {
                MakeNode(node, child, "node");
                continue;
            }
            for (const char* key : {"use", "model"})
                if (child.contains(key))
                    ReportFault(child, **copiedChild,
                                "is part of the copied template, so it can't have \"" + std::string(key) +
                                    "\"");
            SceneObject* changedChild = *copiedChild;
            copiedChildren.erase(copiedChild);
            ChangeNode(*changedChild, child);
        }
    }

    // Children without a layer of their own get their parent's.
    void HandDownLayers(SceneObject& node, int parentLayer) {
        auto ownLayer = layerByNode_.find(&node);
        if (ownLayer != layerByNode_.end())
            node.layer = ownLayer->second;
        else if (node.layer == 0)
            node.layer = parentLayer;
        for (SceneObject* child : node.Children()) HandDownLayers(*child, node.layer);
    }

    // ---- Components ----

    void AddOrChangeComponents(SceneObject& node, const Json& components) {
        if (!components.is_array())
            return ReportFault(components, node, "\"components\" must be written in [ ]");
        std::map<std::string, int> countByType;
        for (const Json& json : components) {
            auto typeJson = json.is_object() ? json.find("type") : json.end();
            if (!json.is_object() || typeJson == json.end() || !typeJson->is_string()) {
                ReportFault(json, node, "a component must be written in { }, with its \"type\"");
                continue;
            }
            const auto& className = typeJson->get_ref<const std::string&>();
            AddOrChangeComponent(node, json, className, countByType[className]++);
        }
    }

    // Changes a component that the node already has from a copied template. If it has several of this class,
    // `sameClassIndex` is the position among them. Adds a new component if there is none.
    void AddOrChangeComponent(SceneObject& node, const Json& json, const std::string& className,
                              int sameClassIndex) {
        const ComponentType* type = ComponentType::Find(className);
        if (!type) return ReportFault(json, node, "there is no component \"" + className + "\"");
        if (!json.is_object()) return ReportFault(json, node, className + " must be written in { }");
        Component* component = nullptr;
        for (const auto& each : node.Components())
            if (&each->ClassInfo() == type && sameClassIndex-- == 0) component = each.get();
        bool isNew = !component;
        if (isNew) component = node.Add(*type);

        for (const auto& [key, value] : json.items()) {
            if (key == "type") continue;
            if (const Field* field = type->record().FindField(key)) {
                fieldValues_.push_back({component, field, &value});
            } else if (key == "enabled") {
                bool enabled = true;
                ReadProperty(value, node, className + ".enabled", enabled);
                component->SetEnabled(enabled);
            } else {
                ReportFault(value, node, className + " has no field \"" + key + "\"");
            }
        }
        if (!isNew) return;
        for (const Field& field : type->record().fields)
            if (!json.contains(field.name) && HoldsReferences(*field.type))
                fieldValues_.push_back({component, &field, nullptr});
        jsonByComponent_[component] = &json;
    }

    static bool HoldsReferences(const Type& type) {
        if (type.kind == Type::Kind::List) return type.element()->kind == Type::Kind::Reference;
        if (type.kind != Type::Kind::Record) return type.kind == Type::Kind::Reference;
        for (const Field& field : type.record().fields)
            if (HoldsReferences(*field.type)) return true;
        return false;
    }

    // ---- Fields ----

    void FillField(const FieldValue& value) {
        Component& component = *value.component;
        void* fieldAddress = value.field->In(component.ClassInfo().self(&component));
        const Type& type = *value.field->type;
        if (!value.json) return FillReferencesByName(component, type, fieldAddress, value.field->name);
        if (type.kind == Type::Kind::Event)
            return BindEvent(component, type, fieldAddress, value.field->name, *value.json);
        JsonReader reader;
        reader.onFault = [&](const Json& badValue, const std::string& fieldPath, const std::string& message) {
            ReportFault(badValue, component, fieldPath, message);
        };
        reader.onReference = [&](const Json& pathJson, const Type& referenceType, void* referenceField,
                                 const std::string& fieldPath) {
            if (pathJson.is_null())
                referenceType.reference->assign(referenceField, nullptr);
            else if (!pathJson.is_string())
                ReportFault(pathJson, component, fieldPath, "needs the path of a node");
            else if (std::string fault = ResolveReference(component, referenceType, referenceField,
                                                          pathJson.get<std::string>());
                     !fault.empty())
                ReportFault(pathJson, component, fieldPath, fault);
        };
        reader.Read(*value.json, type, fieldAddress, value.field->name);
    }

    void FillReferencesByName(Component& component, const Type& type, void* fieldAddress,
                              const std::string& fieldName) {
        if (type.kind == Type::Kind::Record) {
            for (const Field& innerField : type.record().fields)
                if (HoldsReferences(*innerField.type))
                    FillReferencesByName(component, *innerField.type, innerField.In(fieldAddress),
                                         innerField.name);
        } else if (type.kind == Type::Kind::List) {
            for (size_t i = 0;; ++i) {
                std::string elementName = fieldName + "[" + std::to_string(i) + "]";
                if (!FindNearest(*component.object, elementName, [](SceneObject&) { return true; })) break;
                type.list->resize(fieldAddress, i + 1);
                std::string fault =
                    ResolveReference(component, *type.element(), type.list->at(fieldAddress, i), elementName);
                if (!fault.empty()) ReportFault(*jsonByComponent_[&component], component, elementName, fault);
            }
        } else {
            // An optional reference only looks below its own node. Elsewhere it could find another
            // component's node.
            if (type.optional &&
                !FindBelow(*component.object, fieldName, nullptr, [](SceneObject&) { return true; }))
                return;
            std::string fault = ResolveReference(component, type, fieldAddress, fieldName);
            if (!fault.empty()) ReportFault(*jsonByComponent_[&component], component, fieldName, fault);
        }
    }

    // Points the field at the nearest fitting node with this path. Returns what is wrong, or an empty string.
    std::string ResolveReference(Component& component, const Type& type, void* fieldAddress,
                                 const std::string& path) {
        auto aimFieldAt = [&](SceneObject& node) { return type.reference->aimAt(fieldAddress, &node); };
        if (FindNearest(*component.object, path, aimFieldAt)) return {};
        SceneObject* namedNode = FindNearest(*component.object, path, [](SceneObject&) { return true; });
        return namedNode ? "node " + PathOf(*namedNode) + " has no " + type.name
                         : "there is no node \"" + path + "\"";
    }

    void BindEvent(Component& component, const Type& type, void* event, const std::string& eventName,
                   const Json& json) {
        type.unbind(event);
        if (json.is_null()) return;
        if (json.is_array() && !json.empty() && json[0].is_array()) {
            for (const Json& handlerJson : json) BindHandler(component, type, event, eventName, handlerJson);
            return;
        }
        BindHandler(component, type, event, eventName, json);
    }

    void BindHandler(Component& component, const Type& type, void* event, const std::string& eventName,
                     const Json& handlerJson) {
        const Json& handlerPath =
            handlerJson.is_array() && !handlerJson.empty() ? handlerJson[0] : handlerJson;
        if (!handlerPath.is_string() || (handlerJson.is_array() && handlerJson.size() > 2))
            return ReportFault(handlerJson, component, eventName,
                               "needs \"Handler\" or [\"Path.Handler\", value]");
        std::string handlerName = handlerPath.get<std::string>(), nodePath;
        if (size_t dot = handlerName.rfind('.'); dot != std::string::npos) {
            nodePath = handlerName.substr(0, dot);
            handlerName = handlerName.substr(dot + 1);
        }
        Component* handlerOwner = nullptr;
        const Method* method = nullptr;
        auto findHandlerOn = [&](SceneObject& node) {
            for (const auto& each : node.Components())
                if (each.get() != &component &&
                    (method = each->ClassInfo().record().FindMethod(handlerName))) {
                    handlerOwner = each.get();
                    return true;
                }
            return false;
        };
        if (nodePath.empty()) {
            for (SceneObject* node = component.object; node && node != rootParent_; node = node->Parent())
                if (findHandlerOn(*node)) break;
        } else {
            FindNearest(*component.object, nodePath, findHandlerOn);
        }
        if (!handlerOwner)
            return ReportFault(handlerPath, component, eventName,
                               "there is no handler \"" + handlerName + "\" " +
                                   (nodePath.empty() ? "here or above" : "on a node \"" + nodePath + "\""));

        std::shared_ptr<void> constantArgument;
        if (handlerJson.is_array() && handlerJson.size() == 2) {
            if (method->arguments.size() != 1 || !method->arguments[0]->make)
                return ReportFault(handlerJson, component, eventName,
                                   handlerName + " can't take a value from a template");
            constantArgument = method->arguments[0]->make();
            JsonReader reader;
            reader.onFault = [&](const Json& badValue, const std::string&, const std::string& message) {
                ReportFault(badValue, component, eventName, handlerName + " " + message);
            };
            reader.Read(handlerJson[1], *method->arguments[0], constantArgument.get());
        }
        if (!type.bind(event, handlerOwner, *method, constantArgument))
            ReportFault(handlerPath, component, eventName,
                        handlerOwner->ClassInfo().name + "." + handlerName + " takes other arguments");
    }

    // ---- Looking up ----

    // Returns the nearest node below `top` that has this path and for which `isFitting` is true, or null.
    // Skips `skippedNode` and its children.
    template <class F>
    static SceneObject* FindBelow(SceneObject& top, std::string_view path, SceneObject* skippedNode,
                                  F&& isFitting) {
        size_t slash = path.find('/');
        std::string_view nodeName = path.substr(0, slash);
        std::deque<SceneObject*> unvisitedNodes(top.Children().begin(), top.Children().end());
        for (; !unvisitedNodes.empty(); unvisitedNodes.pop_front()) {
            SceneObject* node = unvisitedNodes.front();
            if (node == skippedNode) continue;
            if (node->name == nodeName) {
                if (slash == std::string_view::npos) {
                    if (isFitting(*node)) return node;
                } else if (SceneObject* found =
                               FindBelow(*node, path.substr(slash + 1), nullptr, isFitting)) {
                    return found;
                }
            }
            unvisitedNodes.insert(unvisitedNodes.end(), node->Children().begin(), node->Children().end());
        }
        return nullptr;
    }

    // Searches below the node, then below its parent, and so on up to the root itself.
    template <class F>
    SceneObject* FindNearest(SceneObject& startNode, std::string_view path, F&& isFitting) {
        if (path == ".") return isFitting(startNode) ? &startNode : nullptr;
        for (SceneObject *top = &startNode, *searchedNode = nullptr; top;
             searchedNode = top, top = top == rootParent_ ? nullptr : top->Parent())
            if (SceneObject* found = FindBelow(*top, path, searchedNode, isFitting)) return found;
        return nullptr;
    }

    // ---- Faults ----

    template <class T>
    void ReadProperty(const Json& json, SceneObject& node, const std::string& key, T& value) {
        JsonReader reader;
        reader.onFault = [&](const Json& badValue, const std::string&, const std::string& message) {
            ReportFault(badValue, node, key + " " + message);
        };
        reader.Read(json, TypeOf<T>(), &value);
    }
    std::string PathOf(const SceneObject& node) const {
        const SceneObject* parent = node.Parent();
        return !parent || parent == rootParent_ ? node.name : PathOf(*parent) + "/" + node.name;
    }
    void ReportFault(const Json& badValue, const SceneObject& node, const std::string& message) {
        faults_.push_back(location_ + ":" + std::to_string(LineOf(jsonText_, rootJson_, badValue)) + ": " +
                          (&node == rootParent_ ? "" : PathOf(node) + ": ") + message);
    }
    void ReportFault(const Json& badValue, const Component& component, const std::string& fieldPath,
                     const std::string& message) {
        ReportFault(badValue, *component.object,
                    component.ClassInfo().name + "." + fieldPath + ": " + message);
    }

    std::string location_;
    std::string_view jsonText_;
    const Json& rootJson_;
    std::vector<std::string>& faults_;
    SceneObject* rootParent_ = nullptr;
    std::vector<FieldValue> fieldValues_;
    std::map<const SceneObject*, int> layerByNode_;
    std::map<const Component*, const Json*> jsonByComponent_; // the JSON of each new component
};

std::shared_ptr<Asset> ReadTemplate(const AssetSource& source) {
    return Template::Read(source.location, source.bytes);
}

REGISTER_ASSET(Template, "template", (".json", ".prefab"), ReadTemplate, nullptr)

} // namespace

Template::~Template() {
    if (World::Exists()) World::Current().DestroyNow(rootParent_);
}

std::shared_ptr<Template> Template::Read(std::string_view location, std::string_view text) {
    Json json;
    try {
        json = ParseJson(text);
    } catch (const std::runtime_error& error) {
        throw AssetError(error.what());
    }
    auto newTemplate = std::make_shared<Template>();
    newTemplate->location = location;
    newTemplate->rootParent_ = World::Current().CreateOriginal(location);
    newTemplate->root_ = Builder(location, text, json, newTemplate->faults).Build(newTemplate->rootParent_);
    return newTemplate;
}

Ref<SceneObject> Instantiate(const std::shared_ptr<ObjectTree>& tree, Ref<SceneObject> parent) {
    if (tree && tree->Original()) return World::Current().Instantiate(tree->Original(), parent);
    Log::Error("a template can't be copied: " +
               (tree ? tree->location + " is empty" : std::string("none was loaded")));
    return nullptr;
}

} // namespace engine
