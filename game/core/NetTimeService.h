// Asks the time server for the time, at the start and whenever the player comes back. Nobody waits for it:
// until it has answered, TimeUtil gives the device's time.
#pragma once

#include <string>

#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"

namespace game {

class NetTimeService : public Singleton<NetTimeService> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process);
    void GetServerTime(); // ends a fetch that is under way and begins anew

  private:
    Routine Fetch();
    void OnBackApplication(double) { GetServerTime(); }
    void OnAnswer(const std::string& reply);

    RoutineHandle fetch_;
    int triesLeft_ = 0;
};

} // namespace game
