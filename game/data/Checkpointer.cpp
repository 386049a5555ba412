#include "game/data/Checkpointer.h"

#include <chrono>
#include <utility>

#include "engine/base/Guard.h"
#include "game/core/Common.h"
#include "game/data/DataFiles.h"
#include "game/data/Database.h"

namespace game {

Checkpointer::Checkpointer(const std::string& path, const std::string& password) {
    const auto database = std::make_shared<Database>(path, password, Database::Mode::Build);
    auto saveChanges = [this, database] {
        // SQLite 3.15 can lose data if the game's next change restarts the log just as the checkpoint begins.
        // The log can't restart while it contains a change that isn't in the file yet, so this thread adds a
        // dummy change before the checkpoint.
        database->Run("pragma synchronous = normal; pragma user_version = 0");
        database->Run("pragma wal_checkpoint"); // doesn't block the game's changes
        if (isChanged) return;                  // changed again meanwhile: saved by the next checkpoint
        // Empties the log and writes a dummy change, so that the game's next change needn't wait for the
        // disk. All changes are in the file now, so the next one would overwrite the log from its start.
        // SQLite then waits for the disk, because a power cut could mix new entries up with old ones. An
        // empty log has no old entries, so the dummy doesn't have to wait.
        // With a timeout of 0, the checkpoint fails while the game is writing. Otherwise, it would wait for
        // the game's change, flush it to the disk, and block all further changes meanwhile.
        database->Run("pragma busy_timeout = 0; pragma wal_checkpoint(truncate); pragma busy_timeout = 2000");
        if (DataFiles::IsEmpty(database->Path() + "-wal"))
            database->Run("pragma synchronous = off; pragma user_version = 0");
        else
            isChanged = true; // try again next time
    };
    worker_ = std::async(std::launch::async, [this, saveChanges, stopRequest = stopRequest_.get_future()] {
        bool isErrorLogged = false; // logs a lasting problem, such as a full disk, only once
        while (stopRequest.wait_for(std::chrono::milliseconds(500)) == std::future_status::timeout) {
            if (!isChanged.exchange(false)) continue;
            try {
                saveChanges();
                isErrorLogged = false;
            } catch (...) {
                isChanged = true; // try again
                if (!std::exchange(isErrorLogged, true)) LogCaught("saving in the background");
            }
        }
    });
}

Checkpointer::~Checkpointer() {
    stopRequest_.set_value();
    worker_.wait();
}

} // namespace game
