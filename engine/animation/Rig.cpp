#include "engine/animation/Rig.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace engine {

Ref<SceneObject> FindNode(SceneObject& root, std::string_view path) {
    if (path.empty()) return &root;
    std::vector<SceneObject*> row{&root};
    while (!row.empty()) {
        std::vector<SceneObject*> below;
        for (SceneObject* node : row) {
            if (Ref<SceneObject> found = node->Child(path)) return found;
            below.insert(below.end(), node->Children().begin(), node->Children().end());
        }
        row = std::move(below);
    }
    return nullptr;
}

std::vector<RestPlace> Rig::RestOf(SceneObject& root) {
    std::vector<RestPlace> all;
    auto walk = [&](auto&& self, SceneObject& node, const std::string& path) -> void {
        for (SceneObject* child : node.Children()) {
            const Transform& place = *child->transform;
            std::string name = path + child->name;
            all.push_back({name, place.LocalPosition(), place.LocalRotation(), place.LocalScale()});
            self(self, *child, name + "/");
        }
    };
    walk(walk, root, "");
    return all;
}

Rig::Rig(SceneObject& root, const std::vector<RestPlace>& rest) : root_(root) {
    for (const RestPlace& place : rest)
        if (Ref<SceneObject> node = root.Child(place.node)) {
            Joint& joint = joints_[static_cast<size_t>(JointOf(*node))];
            joint.position = place.position;
            joint.rotation = place.rotation;
            joint.scale = place.scale;
        }
}

int Rig::JointOf(SceneObject& node) {
    Transform* transform = node.transform;
    auto known = index_.find(transform);
    if (known != index_.end() && joints_[static_cast<size_t>(known->second)].transform) return known->second;
    Joint joint{};
    joint.transform = transform;
    joint.position = transform->LocalPosition();
    joint.rotation = transform->LocalRotation();
    joint.scale = transform->LocalScale();
    joints_.push_back(joint);
    return index_[transform] = static_cast<int>(joints_.size()) - 1;
}

const std::vector<int>& Rig::Bind(const AnimationClip& clip) {
    auto [entry, isNew] = bindings_.try_emplace(&clip);
    if (!isNew) return entry->second;
    bool any = false;
    for (const AnimationClip::Channel& channel : clip.channels) {
        Ref<SceneObject> node = FindNode(root_, channel.node);
        entry->second.push_back(node ? JointOf(*node) : -1);
        if (node) joints_[static_cast<size_t>(entry->second.back())].used = any = true;
    }
    if (!any && !clip.channels.empty())
        Log::Error(root_.Path() + ": has none of the nodes that the clip " + clip.name + " moves");
    return entry->second;
}

namespace {
// Returns the value of a channel at this time. `mix` interpolates between two keys.
template <class T, class F>
T ValueAt(const std::vector<float>& times, const std::vector<T>& values, float time, F&& mix) {
    size_t count = std::min(times.size(), values.size());
    auto begin = times.begin(), behind = std::upper_bound(begin, begin + static_cast<ptrdiff_t>(count), time);
    auto next = static_cast<size_t>(behind - begin);
    if (next == 0) return values[0];
    if (next == count) return values[count - 1];
    return mix(values[next - 1], values[next], (time - times[next - 1]) / (times[next] - times[next - 1]));
}
} // namespace

void Rig::Apply(const std::vector<Part>& parts) {
    float total = 0;
    for (const Part& part : parts) total += part.weight;
    if (!(total > 0)) return;
    for (const Part& part : parts) Bind(*part.clip);
    for (Joint& joint : joints_) {
        joint.moved = joint.scaled = Vector3(0);
        joint.turned = Quaternion(0, 0, 0, 0);
        joint.turnedWeight = 0;
    }
    auto straight = [](Vector3 from, Vector3 to, float t) { return from + (to - from) * t; };
    for (const Part& part : parts) {
        const std::vector<int>& joints = Bind(*part.clip);
        float weight = part.weight / total;
        if (weight <= 0) continue;
        for (size_t i = 0; i < joints.size(); ++i) {
            if (joints[i] < 0) continue;
            const AnimationClip::Channel& channel = part.clip->channels[i];
            Joint& joint = joints_[static_cast<size_t>(joints[i])];
            if (!channel.positionTimes.empty() && !channel.positions.empty())
                joint.moved +=
                    weight *
                    (ValueAt(channel.positionTimes, channel.positions, part.time, straight) - joint.position);
            if (!channel.scaleTimes.empty() && !channel.scales.empty())
                joint.scaled +=
                    weight * (ValueAt(channel.scaleTimes, channel.scales, part.time, straight) - joint.scale);
            if (!channel.rotationTimes.empty() && !channel.rotations.empty()) {
                Quaternion turn = ValueAt(channel.rotationTimes, channel.rotations, part.time, Nlerp);
                joint.turned += turn * (glm::dot(turn, joint.rotation) < 0 ? -weight : weight);
                joint.turnedWeight += weight;
            }
        }
    }
    for (Joint& joint : joints_) {
        Transform* transform = joint.transform.Get();
        if (!joint.used || !transform) continue;
        Vector3 position = joint.position + joint.moved, scale = joint.scale + joint.scaled;
        Quaternion rotation = Normalized(joint.turned + joint.rotation * (1 - joint.turnedWeight));
        // Writes only what has changed, because writing marks all child nodes as moved.
        if (transform->LocalPosition() != position) transform->SetLocalPosition(position);
        if (transform->LocalRotation() != rotation) transform->SetLocalRotation(rotation);
        if (transform->LocalScale() != scale) transform->SetLocalScale(scale);
    }
}

} // namespace engine
