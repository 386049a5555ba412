// A moment that something waits for: the season's end, midnight for tasks, an offer that comes back, a chest.
//
//     Deadline end;
//     end.Set(row->UnShelfTime, [this] { UnshelfPackage(); });
//
// It is compared with the clock itself, so slow motion, a long hunt and a phone that slept change nothing.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace game {

class Deadline {
  public:
    enum class By { Server, Device }; // the server's corrected clock; the device's own, for chests in slots

    explicit Deadline(By clock = By::Server);
    ~Deadline(); // nobody hears of it any more
    Deadline(const Deadline&) = delete;

    // Instead of what it waited for before. A moment that has passed is reached in the next frame.
    void Set(int64_t unixSeconds, std::function<void()> reached = {});
    void Clear();
    int64_t Left() const; // whole seconds, never below 0
    static int64_t Now(By clock = By::Server);

  private:
    friend class Deadlines;
    struct Wait;
    std::shared_ptr<Wait> wait_;
};

} // namespace game
