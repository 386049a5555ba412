#include "game/data/SavingBeside.h"

#include <chrono>
#include <utility>

#include "engine/base/Guard.h"
#include "game/data/DataFiles.h"
#include "game/data/Database.h"

namespace game {

SavingBeside::SavingBeside(const std::string& path, const std::string& password) {
    const auto file = std::make_shared<Database>(path, password, Database::Mode::Build);
    auto save = [this, file] {
        // SQLite 3.15 loses changes when the log begins anew just while a checkpoint looks at it. It
        // doesn't while there is something to save, so this makes a change of its own.
        file->Run("pragma synchronous = normal; pragma user_version = 0");
        file->Run("pragma wal_checkpoint"); // the game goes on writing meanwhile
        if (isChanged) return;              // the rest comes next time
        // SQLite waits for the disk with a log's first change, lest a power cut puts it before old ones. So
        // the game doesn't make it; and in an empty file there are no old ones. A change that is on its way
        // isn't waited for: this would bring it to the disk while it keeps all others out.
        file->Run("pragma busy_timeout = 0; pragma wal_checkpoint(truncate); pragma busy_timeout = 2000");
        if (DataFiles::IsEmpty(file->Path() + "-wal"))
            file->Run("pragma synchronous = off; pragma user_version = 0");
        else
            isChanged = true; // the next time, then
    };
    work_ = std::async(std::launch::async, [this, save, end = end_.get_future()] {
        bool isTold = false; // a disk may stay full for hours
        while (end.wait_for(std::chrono::milliseconds(500)) == std::future_status::timeout) {
            if (!isChanged.exchange(false)) continue;
            try {
                save();
                isTold = false;
            } catch (...) {
                isChanged = true; // it is tried again
                if (!std::exchange(isTold, true)) engine::LogCaught("saving beside the game");
            }
        }
    });
}

SavingBeside::~SavingBeside() {
    end_.set_value();
    work_.wait();
}

} // namespace game
