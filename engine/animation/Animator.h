// Advances all clip players and then all timelines, once per frame.
#pragma once

#include <vector>

#include "engine/base/Ref.h"

namespace engine {

class ClipPlayer;
class Runtime;
class TimelinePlayer;

class Animator {
  public:
    explicit Animator(Runtime& runtime);
    static Animator& Current();

    void Join(ClipPlayer& player);
    void Leave(ClipPlayer& player);
    void Join(TimelinePlayer& player);
    void Leave(TimelinePlayer& player);

  private:
    std::vector<Ref<ClipPlayer>> clipPlayers_;
    std::vector<Ref<TimelinePlayer>> timelinePlayers_;
};

} // namespace engine
