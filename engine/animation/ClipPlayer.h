// Plays a model's animation clips on the nodes below its object, and fades from one to the next.
//
//     auto run = player->Play("Run", 0.4f);
//     run->speed = 1.5f;
//     player->Play("HitHead", 0.1f)->OnEnd([=] { player->Play("Run", 0.2f); });
//
// Nodes that a clip doesn't move return to their rest pose, even if an earlier clip has moved them. A clip
// that doesn't loop holds its last frame.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Rig.h"
#include "engine/scene/Component.h"

namespace engine {

// Clips at points of a plane, such as idle arms that sway in four directions. The nearer
// `ClipState::parameter` is to a clip's point, the more the clip counts.
struct ClipBlend {
    struct Point {
        std::shared_ptr<AnimationClip> clip;
        Vector2 at{0};
    };
    std::vector<Point> points;
};

// A clip or blend that is being played. Callers may keep it; once it has been replaced, it has no effect.
class ClipState {
  public:
    float speed = 1;      // negative: backwards
    float time = 0;       // position in the clip, in seconds
    Vector2 parameter{0}; // only for blends

    float Length() const { return length_; }
    float NormalizedTime() const { return length_ > 0 ? time / length_ : 0; }
    void SetNormalizedTime(float normalizedTime) { time = normalizedTime * length_; }
    const std::shared_ptr<AnimationClip>& Clip() const { return clip_; } // null for a blend
    float Weight() const { return weight_; }                             // its share of the pose, 0 to 1

    // Calls `callback` once this fraction of the clip has been played. The next `Play` cancels it.
    void OnEnd(std::function<void()> callback, float normalizedTime = 1);

  private:
    friend class ClipPlayer;
    std::shared_ptr<AnimationClip> clip_;
    std::shared_ptr<const ClipBlend> blend_;
    float length_ = 0;
    bool isLooping_ = false;
    float weight_ = 0, fadeSecondsLeft_ = 0; // the weight is 1 at the end of the fade
    int64_t startFrame_ = -1;                // the clip advances from the next frame on
    std::function<void()> onEnd_;
    float normalizedEndTime_ = 1; // the fraction of the clip after which `onEnd_` is called
};

class ClipPlayer : public Component {
  public:
    std::vector<std::shared_ptr<AnimationClip>> clips; // that can be played by name
    std::string playOnEnabled;
    bool realTime = false; // ignores slow motion
    // The rest pose. It is read from the nodes when the object is created. Copies of the object get it from
    // the original, because they can be made in any pose.
    std::vector<RestPlace> rest;

    // Plays `clip` instead of the current one. It starts from the beginning even if it is already playing.
    // With `fromStart` false, it continues if it is still playing or fading out. If there is no such clip,
    // nothing changes, and the returned state has no effect.
    std::shared_ptr<ClipState> Play(std::shared_ptr<AnimationClip> clip, float fadeSeconds = 0,
                                    bool fromStart = true);
    std::shared_ptr<ClipState> Play(std::string_view clipName, float fadeSeconds = 0, bool fromStart = true);
    // If the blend is already playing, it continues.
    std::shared_ptr<ClipState> Play(std::shared_ptr<const ClipBlend> blend, float fadeSeconds = 0);
    void Stop();  // the nodes keep their pose
    void Apply(); // updates the nodes immediately instead of in the next frame

    std::shared_ptr<AnimationClip> Find(std::string_view clipName) const;
    const std::shared_ptr<ClipState>& Current() const { return currentState_; } // null if there is none

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Advance(float seconds); // called by `Animator` in each frame

    REFLECT(ClipPlayer, Component, clips, playOnEnabled, rest, Stop)

  private:
    std::shared_ptr<ClipState> FadeToState(std::shared_ptr<ClipState> state, float fadeSeconds);

    std::vector<std::shared_ptr<ClipState>> states_; // those that are fading out, and the current one
    std::shared_ptr<ClipState> currentState_;
    std::shared_ptr<Rig> rig_; // created by the first `Apply`
};

} // namespace engine
