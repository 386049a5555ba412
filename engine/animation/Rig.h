// Applies animation clips to the nodes below an object. Finds the nodes by name, knows their rest pose, and
// can mix several clips.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// Returns the node at this path below `root`, or null. The path may also start at any node further down; the
// one nearest to `root` is found first. "" is `root` itself.
Ref<SceneObject> FindNode(SceneObject& root, std::string_view path);

// The transform of a node that no clip moves.
struct RestPlace {
    std::string node; // path below the object with the `ClipPlayer`
    Vector3 position{0};
    Quaternion rotation = kIdentity;
    Vector3 scale{1};
    REFLECT(RestPlace, void, node, position, rotation, scale)
};

class Rig {
  public:
    Rig(SceneObject& root, const std::vector<RestPlace>& restPlaces);
    static std::vector<RestPlace> RestOf(SceneObject& root);

    // One of the clips that make up a pose; its time is in seconds. The weights needn't add up to 1.
    struct PosePart {
        const AnimationClip* clip;
        float time, weight;
    };
    void Apply(const std::vector<PosePart>& poseParts);
    // From now on, the nodes of this clip return to their rest pose when no clip moves them.
    void AddNodesOf(const AnimationClip& clip) { BindJoints(clip); }
    void Rebind() { jointIndexesByClip_.clear(); } // finds the nodes again, because some may be new or gone

  private:
    struct Joint {
        Ref<Transform> transform;
        Vector3 restPosition, restScale;
        Quaternion restRotation;
        // The pose that is being computed: offsets from the rest pose, and the weighted sum of the rotations.
        Vector3 positionOffset, scaleOffset;
        Quaternion rotationSum;
        float rotationWeight;
        bool isAnimated; // whether a bound clip moves this joint; `Apply` leaves all others alone
    };
    const std::vector<int>& BindJoints(const AnimationClip& clip);
    int FindOrAddJoint(SceneObject& node);

    SceneObject& root_;
    std::vector<Joint> joints_;
    std::unordered_map<const Transform*, int> jointIndexes_;
    // One index for each channel of the clip, or -1.
    std::unordered_map<const AnimationClip*, std::vector<int>> jointIndexesByClip_;
};

} // namespace engine
