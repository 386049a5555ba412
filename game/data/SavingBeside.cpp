#include "game/data/SavingBeside.h"

#include <chrono>
#include <fstream>

#include <fcntl.h>
#include <sys/sendfile.h>
#include <unistd.h>

#include "engine/base/Files.h"
#include "engine/base/Guard.h"
#include "engine/frame/Runtime.h"
#include "game/data/DataFiles.h"
#include "game/data/DataMgr.h"
#include "game/data/LastChanges.h"

namespace game {

namespace {

// None once it is closed.
Database* PlayerFile() {
    Database* file = DataMgr::Instance().GetSqlConnection(DataFiles::kPlayer);
    return file ? file : DataMgr::Instance().GetSqlConnection(DataFiles::kLegacyPlayer);
}

// Also to a copy, for when the log is damaged: nothing else has what a hunt brought.
void BringToDisk(int log, const std::string& file, const std::future<void>& end) {
    engine::KeepNameOf(file);
    std::ofstream(file + LastChanges::kCopy, std::ios::binary) << LastChanges::SumOf(file);
    const int copy = open((file + LastChanges::kCopy).c_str(), O_WRONLY | O_CLOEXEC);
    lseek(copy, 0, SEEK_END);
    off_t there = -1, copied = 0;
    auto follow = [&] {
        while (sendfile(copy, log, &copied, 1 << 20) > 0) {
        }
    };
    do {
        const off_t size = lseek(log, 0, SEEK_END);
        if (size != there && fdatasync(log) == 0) there = size;
        follow();
    } while (end.wait_for(std::chrono::milliseconds(100)) == std::future_status::timeout);
    follow();
    close(log);
    if (copy >= 0) close(copy);
}

} // namespace

// Without order between its writes, a log must begin in an empty file, and the database stay as it is until
// all of the log is on the disk: then a power cut leaves the one whole, and of the other what came before.
SavingBeside::SavingBeside() {
    Database* file = PlayerFile();
    if (!file) return;
    Guarded("preparing the player's file for a hunt", nullptr, [&] {
        const std::string path = file->Path() + "-wal";
        file->Run("pragma wal_checkpoint(truncate)");
        if (!DataFiles::IsEmpty(path)) return; // somebody reads it
        const int log = open(path.c_str(), O_RDONLY | O_CLOEXEC);
        if (log < 0) return;
        file_ = file->Path();
        work_ = std::async(std::launch::async, BringToDisk, log, file_, end_.get_future());
        file->Run("pragma wal_autocheckpoint = 0; pragma synchronous = off");
    });
}

SavingBeside::~SavingBeside() {
    if (!work_.valid()) return;
    end_.set_value();
    work_.wait();
    // The game may have ended meanwhile, and closed its file.
    if (Database* file = engine::Runtime::Exists() ? PlayerFile() : nullptr)
        Guarded("bringing a hunt's changes into the player's file", nullptr, [&] {
            file->Run(kOff);
            file->Run("pragma wal_checkpoint");
        });
    unlink((file_ + LastChanges::kCopy).c_str());
}

} // namespace game
