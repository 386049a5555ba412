// Timed movements and events for a group of nodes: an animal's route, the arrival of a chest, a cut scene.
// README.md shows such a file. `TimelinePlayer` plays it.
//
// Nodes are named by their path below the object with the `TimelinePlayer`; "" is that object itself.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/assets/DataObject.h"
#include "engine/audio/SoundClip.h"

namespace engine {

struct TimelineKey {
    float time = 0;
    Vector3 to{0};
    REFLECT(TimelineKey, void, time, to)
};

struct TimelinePath {
    std::string node;
    std::vector<TimelineKey> places; // local positions
    std::vector<TimelineKey> turns;  // local angles in degrees; turns the shorter way
    std::vector<TimelineKey> scales;
    bool smooth = false; // rounds the corners, and slows down gently for a pause
    bool face = false;   // faces the direction of movement; `turns` are added to it
    REFLECT(TimelinePath, void, node, places, turns, scales, smooth, face)
};

struct TimelineSwitch {
    float time = 0;
    std::string node;
    bool on = true;
    REFLECT(TimelineSwitch, void, time, node, on)
};

struct TimelineClip { // plays a clip on the node's `ClipPlayer`
    float time = 0;
    std::string node;
    std::shared_ptr<AnimationClip> clip;
    float speed = 1, fade = 0;
    REFLECT(TimelineClip, void, time, node, clip, speed, fade)
};

struct TimelineSound { // plays a sound on the node's `SoundSource`
    float time = 0;
    std::string node;
    std::shared_ptr<SoundClip> sound;
    float volume = 1;
    REFLECT(TimelineSound, void, time, node, sound, volume)
};

struct TimelineSignal { // calls this method on the node's components
    float time = 0;
    std::string node, method, text;
    REFLECT(TimelineSignal, void, time, node, method, text)
};

class Timeline : public DataObject {
  public:
    float length = 0; // in seconds; 0 = until the last event or clip has ended
    bool loops = false;
    std::vector<TimelinePath> paths;
    std::vector<TimelineSwitch> switches;
    std::vector<TimelineClip> clips;
    std::vector<TimelineSound> sounds;
    std::vector<TimelineSignal> signals;

    float Length() const;

    REFLECT(Timeline, void, length, loops, paths, switches, clips, sounds, signals)
};

// Return the position on a path at this time, and the direction there (zero if the path never moves).
Vector3 PlaceAt(const TimelinePath& path, float time);
Vector3 DirectionAt(const TimelinePath& path, float time);

} // namespace engine
