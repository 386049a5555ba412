// What happens when, on which node: the authored data behind an animal's route, a chest's arrival, a cut
// scene. README.md shows the file. TimelinePlayer plays it.
#pragma once

#include <string>
#include <vector>

#include "engine/assets/Assets.h"
#include "engine/base/Math.h"

namespace engine {

class Timeline : public Asset {
  public:
    // Nodes are named by their path below the player's object; "" is the object itself.
    struct Key {
        float time = 0;
        Vector3 position{0}, scale{1};
        Quaternion rotation = kIdentity;
    };
    struct Path {
        std::string node;
        bool moves = false, turns = false, scales = false; // which parts of the keys were given
        bool smooth = false;                               // round the corners
        bool face = false;                                 // look along the path
        std::vector<Key> keys;
    };
    struct Switch {
        float time = 0;
        std::string node;
        bool on = true;
    };
    struct Clip {
        float time = 0;
        std::string node, clip;
        float speed = 1, fade = 0;
    };
    struct Sound {
        float time = 0;
        std::string node, sound;
        float volume = 1;
    };
    struct Signal {
        float time = 0;
        std::string node, method, text;
    };

    float length = 0;
    bool loops = false;
    std::vector<Path> paths;
    std::vector<Switch> switches; // these four in order of time
    std::vector<Clip> clips;
    std::vector<Sound> sounds;
    std::vector<Signal> signals;

    // Throws AssetError with what is wrong and where.
    static std::shared_ptr<Timeline> Parse(const std::string& json);
};

} // namespace engine
