#include "game/data/Checkpointer.h"

#include <chrono>
#include <utility>

#include "engine/base/Guard.h"
#include "game/core/Common.h"
#include "game/data/DataFiles.h"
#include "game/data/Database.h"

namespace game {

Checkpointer::Checkpointer(const std::string& path, const std::string& password) {
    const auto file = std::make_shared<Database>(path, password, Database::Mode::Build);
    auto save = [this, file] {
        // SQLite 3.15 can lose changes if the log restarts while a checkpoint begins. The log doesn't restart
        // while it contains a change that isn't in the file yet, so write such a change here.
        file->Run("pragma synchronous = normal; pragma user_version = 0");
        file->Run("pragma wal_checkpoint"); // doesn't block the game's changes
        if (isChanged) return;              // the next checkpoint saves the rest
        // After the log restarts, the next change waits for the disk, so that a power cut can't mix it up
        // with older entries. To spare the game this wait, empty the log and write that change here: an empty
        // log has no older entries, so the change needn't wait. The timeout is 0, because after waiting for a
        // change of the game, the checkpoint would flush that change while all others are blocked.
        file->Run("pragma busy_timeout = 0; pragma wal_checkpoint(truncate); pragma busy_timeout = 2000");
        if (DataFiles::IsEmpty(file->Path() + "-wal"))
            file->Run("pragma synchronous = off; pragma user_version = 0");
        else
            isChanged = true; // try again next time
    };
    work_ = std::async(std::launch::async, [this, save, end = end_.get_future()] {
        bool isLogged = false; // logs a lasting problem, such as a full disk, only once
        while (end.wait_for(std::chrono::milliseconds(500)) == std::future_status::timeout) {
            if (!isChanged.exchange(false)) continue;
            try {
                save();
                isLogged = false;
            } catch (...) {
                isChanged = true; // try again
                if (!std::exchange(isLogged, true)) LogCaught("saving in the background");
            }
        }
    });
}

Checkpointer::~Checkpointer() {
    end_.set_value();
    work_.wait();
}

} // namespace game
