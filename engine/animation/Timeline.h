// What happens when, on which node: the authored data behind an animal's route, a chest's arrival, a cut
// scene. README.md shows a file. TimelinePlayer plays it.
//
// Nodes are named by their path below the player's object; "" is the object itself.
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
    std::vector<TimelineKey> turns;  // local angles; each way the shortest
    std::vector<TimelineKey> scales;
    bool smooth = false; // round the corners, and gently to and from a stop
    bool face = false;   // looks along its way; `turns` come on top
    REFLECT(TimelinePath, void, node, places, turns, scales, smooth, face)
};

struct TimelineSwitch {
    float time = 0;
    std::string node;
    bool on = true;
    REFLECT(TimelineSwitch, void, time, node, on)
};

struct TimelineClip { // on the clip player of the node
    float time = 0;
    std::string node;
    std::shared_ptr<AnimationClip> clip;
    float speed = 1, fade = 0;
    REFLECT(TimelineClip, void, time, node, clip, speed, fade)
};

struct TimelineSound { // from the sound source of the node
    float time = 0;
    std::string node;
    std::shared_ptr<SoundClip> sound;
    float volume = 1;
    REFLECT(TimelineSound, void, time, node, sound, volume)
};

struct TimelineSignal { // calls the handler of that name on the node's components
    float time = 0;
    std::string node, method, text;
    REFLECT(TimelineSignal, void, time, node, method, text)
};

class Timeline : public DataObject {
  public:
    float length = 0; // 0: until the last thing has happened
    bool loops = false;
    std::vector<TimelinePath> paths;
    std::vector<TimelineSwitch> switches;
    std::vector<TimelineClip> clips;
    std::vector<TimelineSound> sounds;
    std::vector<TimelineSignal> signals;

    float Length() const;

    REFLECT(Timeline, void, length, loops, paths, switches, clips, sounds, signals)
};

// Where a path leads at a moment, and which way one looks there (zero when it never moves).
Vector3 PlaceAt(const TimelinePath& path, float time);
Vector3 DirectionAt(const TimelinePath& path, float time);

} // namespace engine
