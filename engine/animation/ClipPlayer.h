// Plays the clips of a model on the nodes below its object, one fading into the next.
//
//     auto run = player->Play("Run", 0.4f);
//     run->speed = 1.5f;
//     player->Play("HitHead", 0.1f)->OnEnd([=] { player->Play("Run", 0.2f); });
//
// A clip leaves out what stays at rest, so every node that any clip has moved goes back to its rest pose
// first. A clip that doesn't loop holds its last frame.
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

// Clips at points of a plane, such as the four ways in which idle arms sway; the state's `parameter` says how
// much of each is seen.
struct ClipBlend {
    struct Point {
        std::shared_ptr<AnimationClip> clip;
        Vector2 at{0};
    };
    std::vector<Point> points;
};

// One clip or blend being played. It may be kept; once another has replaced it, changing it has no effect.
class ClipState {
  public:
    float speed = 1;      // below 0 it runs backwards
    float time = 0;       // seconds into the clip; a looping one starts over by itself
    Vector2 parameter{0}; // of a blend

    float Length() const { return length_; }
    float NormalizedTime() const { return length_ > 0 ? time / length_ : 0; }
    void SetNormalizedTime(float part) { time = part * length_; }
    const std::shared_ptr<AnimationClip>& Clip() const { return clip_; } // none for a blend
    float Weight() const { return weight_; }                             // its share of the pose

    // Called once, when that part of the length has been played. The next `Play` drops it.
    void OnEnd(std::function<void()> call, float normalizedTime = 1);

  private:
    friend class ClipPlayer;
    std::shared_ptr<AnimationClip> clip_;
    std::shared_ptr<const ClipBlend> blend_;
    float length_ = 0;
    bool loops_ = false;
    float weight_ = 0, fade_ = 0; // `fade_`: seconds until it is alone
    int64_t begun_ = -1;          // the frame in which it was played: it moves from the next one on
    std::function<void()> onEnd_;
    float endAt_ = 1;
};

class ClipPlayer : public Component {
  public:
    std::vector<std::shared_ptr<AnimationClip>> clips; // that can be played by name
    std::string playOnEnabled;
    bool realTime = false; // it moves on however slow the game goes
    // Taken from the nodes when the object is created, and handed on to copies, whose pose may be any.
    std::vector<RestPlace> rest;

    // Plays `clip` instead of what runs; also the running one starts over. With `fromStart` false, a clip
    // that still runs or fades out goes on from where it is. Without a clip nothing changes, and the state
    // returned is nobody's.
    std::shared_ptr<ClipState> Play(std::shared_ptr<AnimationClip> clip, float fadeSeconds = 0,
                                    bool fromStart = true);
    std::shared_ptr<ClipState> Play(std::string_view clip, float fadeSeconds = 0, bool fromStart = true);
    // Playing the running blend again leaves it running.
    std::shared_ptr<ClipState> Play(std::shared_ptr<const ClipBlend> blend, float fadeSeconds = 0);
    void Stop();  // all nodes stay as they stand
    void Apply(); // puts the pose of this moment on the nodes now, not only in the next frame

    std::shared_ptr<AnimationClip> Find(std::string_view clip) const;
    const std::shared_ptr<ClipState>& Current() const { return current_; } // may be none

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Advance(float seconds); // called by the frame

    REFLECT(ClipPlayer, Component, clips, playOnEnabled, rest, Stop)

  private:
    std::shared_ptr<ClipState> Begin(std::shared_ptr<ClipState> state, float fadeSeconds);

    std::vector<std::shared_ptr<ClipState>> states_; // all that are seen, the current one last
    std::shared_ptr<ClipState> current_;
    std::shared_ptr<Rig> rig_; // from the first pose on
};

} // namespace engine
