#include "engine/animation/Rig.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace engine {

Ref<SceneObject> FindNode(SceneObject& root, std::string_view path) {
    if (path.empty()) return &root;
    std::vector<SceneObject*> currentLevel{&root};
    while (!currentLevel.empty()) {
        std::vector<SceneObject*> nextLevel;
        for (SceneObject* node : currentLevel) {
            if (Ref<SceneObject> found = node->Child(path)) return found;
            nextLevel.insert(nextLevel.end(), node->Children().begin(), node->Children().end());
        }
        currentLevel = std::move(nextLevel);
    }
    return nullptr;
}

std::vector<RestPlace> Rig::RestOf(SceneObject& root) {
    std::vector<RestPlace> restPlaces;
    auto addRestPlaces = [&](auto&& self, SceneObject& node, const std::string& pathPrefix) -> void {
        for (SceneObject* child : node.Children()) {
            const Transform& transform = *child->transform;
            std::string path = pathPrefix + child->name;
            restPlaces.push_back(
                {path, transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale()});
            self(self, *child, path + "/");
        }
    };
    addRestPlaces(addRestPlaces, root, "");
    return restPlaces;
}

Rig::Rig(SceneObject& root, const std::vector<RestPlace>& restPlaces) : root_(root) {
    for (const RestPlace& restPlace : restPlaces)
        if (Ref<SceneObject> node = root.Child(restPlace.node)) {
            Joint& joint = joints_[static_cast<size_t>(FindOrAddJoint(*node))];
            joint.restPosition = restPlace.position;
            joint.restRotation = restPlace.rotation;
            joint.restScale = restPlace.scale;
        }
}

int Rig::FindOrAddJoint(SceneObject& node) {
    Transform* transform = node.transform;
    auto found = jointIndexes_.find(transform);
    if (found != jointIndexes_.end() && joints_[static_cast<size_t>(found->second)].transform)
        return found->second;
    Joint joint{};
    joint.transform = transform;
    joint.restPosition = transform->LocalPosition();
    joint.restRotation = transform->LocalRotation();
    joint.restScale = transform->LocalScale();
    joints_.push_back(joint);
    return jointIndexes_[transform] = static_cast<int>(joints_.size()) - 1;
}

const std::vector<int>& Rig::BindJoints(const AnimationClip& clip) {
    auto [clipAndIndexes, isNew] = jointIndexesByClip_.try_emplace(&clip);
    if (!isNew) return clipAndIndexes->second;
    bool hasMatchingNode = false;
    for (const AnimationClip::Channel& channel : clip.channels) {
        Ref<SceneObject> node = FindNode(root_, channel.node);
        clipAndIndexes->second.push_back(node ? FindOrAddJoint(*node) : -1);
        if (node)
            joints_[static_cast<size_t>(clipAndIndexes->second.back())].isAnimated = hasMatchingNode = true;
    }
    if (!hasMatchingNode && !clip.channels.empty())
        Log::Error(root_.Path() + ": has none of the nodes that the clip " + clip.name + " moves");
    return clipAndIndexes->second;
}

namespace {
// Returns the value of a channel at this time. `interpolate` is called with the keys before and after it.
template <class T, class F>
T ValueAt(const std::vector<float>& times, const std::vector<T>& values, float time, F&& interpolate) {
    size_t keyCount = std::min(times.size(), values.size());
    auto begin = times.begin(),
         nextTime = std::upper_bound(begin, begin + static_cast<ptrdiff_t>(keyCount), time);
    auto nextKeyIndex = static_cast<size_t>(nextTime - begin);
    if (nextKeyIndex == 0) return values[0];
    if (nextKeyIndex == keyCount) return values[keyCount - 1];
    return interpolate(values[nextKeyIndex - 1], values[nextKeyIndex],
                       (time - times[nextKeyIndex - 1]) / (times[nextKeyIndex] - times[nextKeyIndex - 1]));
}
} // namespace

void Rig::Apply(const std::vector<PosePart>& poseParts) {
    float totalWeight = 0;
    for (const PosePart& posePart : poseParts) totalWeight += posePart.weight;
    if (!(totalWeight > 0)) return;
    for (const PosePart& posePart : poseParts) BindJoints(*posePart.clip);
    for (Joint& joint : joints_) {
        joint.positionOffset = joint.scaleOffset = Vector3(0);
        joint.rotationSum = Quaternion(0, 0, 0, 0);
        joint.rotationWeight = 0;
    }
    auto lerpUnclamped = [](Vector3 from, Vector3 to, float t) { return from + (to - from) * t; };
    for (const PosePart& posePart : poseParts) {
        const std::vector<int>& jointIndexes = BindJoints(*posePart.clip);
        float weight = posePart.weight / totalWeight;
        if (weight <= 0) continue;
        for (size_t i = 0; i < jointIndexes.size(); ++i) {
            if (jointIndexes[i] < 0) continue;
            const AnimationClip::Channel& channel = posePart.clip->channels[i];
            Joint& joint = joints_[static_cast<size_t>(jointIndexes[i])];
            if (!channel.positionTimes.empty() && !channel.positions.empty())
                joint.positionOffset += weight * (ValueAt(channel.positionTimes, channel.positions,
                                                          posePart.time, lerpUnclamped) -
                                                  joint.restPosition);
            if (!channel.scaleTimes.empty() && !channel.scales.empty())
                joint.scaleOffset +=
                    weight * (ValueAt(channel.scaleTimes, channel.scales, posePart.time, lerpUnclamped) -
                              joint.restScale);
            if (!channel.rotationTimes.empty() && !channel.rotations.empty()) {
                Quaternion rotation = ValueAt(channel.rotationTimes, channel.rotations, posePart.time, Nlerp);
                joint.rotationSum +=
                    rotation * (glm::dot(rotation, joint.restRotation) < 0 ? -weight : weight);
                joint.rotationWeight += weight;
            }
        }
    }
    for (Joint& joint : joints_) {
        Transform* transform = joint.transform.Get();
        if (!joint.isAnimated || !transform) continue;
        Vector3 position = joint.restPosition + joint.positionOffset,
                scale = joint.restScale + joint.scaleOffset;
        Quaternion rotation = Normalized(joint.rotationSum + joint.restRotation * (1 - joint.rotationWeight));
        // Writes only what has changed, because writing marks all child nodes as moved.
        if (transform->LocalPosition() != position) transform->SetLocalPosition(position);
        if (transform->LocalRotation() != rotation) transform->SetLocalRotation(rotation);
        if (transform->LocalScale() != scale) transform->SetLocalScale(scale);
    }
}

} // namespace engine
