// Calls a function at a given time, such as the end of a season, midnight for tasks, or the end of a
// cool-down.
//
//     Deadline end;
//     end.Set(row->UnShelfTime, [this] { UnshelfPackage(); });
//
// It compares clock times instead of counting seconds, so slow motion, a long hunt or a sleeping phone don't
// delay it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace game {

class Deadline {
  public:
    // `Server`: the clock as corrected by the server. `Device`: the device's own, for chests in slots.
    enum class By { Server, Device };

    explicit Deadline(By clock = By::Server);
    ~Deadline(); // cancels it
    Deadline(const Deadline&) = delete;

    // Replaces the previous time and function. If the time has already passed, calls `onDue` in the
    // next frame.
    void Set(int64_t unixSeconds, std::function<void()> onDue = {});
    void Clear();
    int64_t Left() const; // in whole seconds; at least 0
    static int64_t Now(By clock = By::Server);

  private:
    friend class Deadlines;
    struct Alarm;
    std::shared_ptr<Alarm> alarm_;
};

} // namespace game
