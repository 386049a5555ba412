// The nodes below an object that clips move: finds them by name, knows their rest pose, and puts a pose on
// them that may be mixed from several clips.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// The node at that path below `root`, or, if there is none, below the nearest node that has one. "" is
// `root`.
Ref<SceneObject> FindNode(SceneObject& root, std::string_view path);

// Where a node stands when no clip moves it.
struct RestPlace {
    std::string node; // path below the player's object
    Vector3 position{0};
    Quaternion rotation = kIdentity;
    Vector3 scale{1};
    REFLECT(RestPlace, void, node, position, rotation, scale)
};

class Rig {
  public:
    Rig(SceneObject& root, const std::vector<RestPlace>& rest);
    static std::vector<RestPlace> RestOf(SceneObject& root);

    // A pose: each clip with the second to show and its share. The shares need not make 1.
    struct Part {
        const AnimationClip* clip;
        float time, weight;
    };
    void Apply(const std::vector<Part>& parts);
    // From now on the nodes that this clip moves are put to rest by all others.
    void Know(const AnimationClip& clip) { Bind(clip); }
    void Rebind() { bindings_.clear(); } // nodes may have come or gone

  private:
    struct Joint {
        Ref<Transform> transform;
        Vector3 position, scale;
        Quaternion rotation;
        // The pose being made: differences from rest, and rotations with the share they make up.
        Vector3 moved, scaled;
        Quaternion turned;
        float turnedWeight;
        bool used; // by any clip so far
    };
    const std::vector<int>& Bind(const AnimationClip& clip);
    int JointOf(SceneObject& node);

    SceneObject& root_;
    std::vector<Joint> joints_;
    std::unordered_map<const Transform*, int> index_;
    std::unordered_map<const AnimationClip*, std::vector<int>> bindings_; // the joint of each channel, or -1
};

} // namespace engine
