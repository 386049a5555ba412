#include "game/data/LastChanges.h"

#include <cstdint>
#include <cstring>
#include <filesystem>
#include <fstream>

#include "engine/base/Files.h"
#include "engine/base/FromOutside.h"
#include "engine/base/Log.h"
#include "game/data/DataFiles.h"

namespace game {

namespace {

constexpr size_t kHead = 32, kPageHead = 24, kName = 8;

uint32_t Number(const std::string& bytes, size_t at) {
    uint32_t value = 0;
    for (size_t i = 0; i < 4; ++i) value = value << 8 | static_cast<uint8_t>(bytes[at + i]);
    return value;
}

// The log has a head, then pages with heads of their own. Each head bears the log's name and a sum over all
// before it. Behind the last change there may be pages of another log, and what was just being written when
// the game was killed or the power failed; damage shows where two changes of this log don't fit.
struct ChangeLog {
    explicit ChangeLog(std::string read) : bytes(std::move(read)) {
        if (bytes.size() <= kHead) return;
        auto fits = [this](size_t at) {
            return Number(bytes, at) == first_ && Number(bytes, at + 4) == second_;
        };
        auto isNamed = [this](size_t at, size_t size) {
            return bytes.compare(at, size, bytes, 16, size) == 0;
        };
        Add(0, 24);
        const size_t page = Number(bytes, 8);
        isWhole = fits(24) && page != 0 && page % 8 == 0; // nothing but zeros has a sum that fits
        bool isReadable = true;
        int lost = 0; // changes
        for (size_t at = kHead, n = 1; isWhole && at + kPageHead + page <= bytes.size();
             at += kPageHead + page, ++n) {
            const bool endsChange = Number(bytes, at + 4) != 0;
            if (!isNamed(at + 8, 4) && bytes.compare(at + 12, 4, bytes, 20, 4) != 0) break; // another log's
            Add(at, 8);
            Add(at + kPageHead, page);
            isReadable = isReadable && isNamed(at + 8, kName) && fits(at + 16);
            if (isReadable && endsChange) pages = n;
            lost += !isReadable && endsChange;
            isWhole = lost < 2;
        }
    }

    // A damaged head may have lost it.
    bool IsNamed(const std::string& name) const {
        return bytes.size() > kHead + kPageHead &&
               (bytes.compare(16, kName, name) == 0 || bytes.compare(kHead + 8, kName, name) == 0);
    }

    std::string bytes;
    bool isWhole = true;
    uint32_t pages = 0; // up to the end of the last change that can be read

  private:
    void Add(size_t from, size_t size) {
        const bool isLittle = (Number(bytes, 0) & 1) == 0; // summed up as the machine's numbers
        auto summand = [&](size_t at) {
            return isLittle ? __builtin_bswap32(Number(bytes, at)) : Number(bytes, at);
        };
        for (size_t at = from; at < from + size; at += 8) {
            first_ += summand(at) + second_;
            second_ += summand(at + 4) + first_;
        }
    }
    uint32_t first_ = 0, second_ = 0;
};

// What SQLite's connections share: it outlives a kill, and knows how long the log was.
struct Index {
    explicit Index(const std::string& bytes) {
        constexpr size_t kSize = 136;
        if (bytes.size() < kSize) return;
        name = bytes.substr(32, kName);
        std::memcpy(&pages, &bytes[16], 4);
        std::memcpy(&inFile, &bytes[96], 4);
    }
    std::string name;               // of the log
    uint32_t pages = 0, inFile = 0; // in the log; and how many of them the file has, too
};

std::string Read(const std::string& path) {
    return engine::ReadFile(path).value_or("");
}

// It begins with the sum of the file that it belongs to: over a newer one it would put old pages. While a log
// is brought into the file, only its name tells.
ChangeLog CopyFor(const std::string& path, const ChangeLog& left) {
    const std::string bytes = Read(path + LastChanges::kCopy), sum = LastChanges::SumOf(path);
    ChangeLog copy(bytes.size() > sum.size() ? bytes.substr(sum.size()) : "");
    const bool isIts =
        bytes.starts_with(sum) || (copy.pages > 0 && left.IsNamed(copy.bytes.substr(16, kName)));
    return isIts ? copy : ChangeLog("");
}

// Without room for another file it takes that of the damaged one; the copy stays until the log is whole
// again.
bool Replace(const std::string& log, const std::string& bytes) {
    return engine::WriteFile(log, bytes) || (std::ofstream(log, std::ios::binary) << bytes).flush().good();
}

// Mends the log where it can, and tells what the damage costs.
const char* Repair(const std::string& log, const ChangeLog& left, const ChangeLog& copy, const Index& index) {
    if (copy.pages > left.pages && Replace(log, copy.bytes)) {
        // A hunt brings them there ten times a second.
        const bool hasAll = copy.IsNamed(index.name) && copy.pages >= index.pages;
        return hasAll ? "nothing, there is a copy" : "the last of them at most, there is a copy";
    }
    if (left.IsNamed(index.name) && index.pages > 0 && index.pages == index.inFile) {
        std::filesystem::remove(log); // SQLite would put the first of them over the last
        return "nothing, the file has them all";
    }
    return "some of them";
}

} // namespace

std::string LastChanges::SumOf(const std::string& path) {
    return engine::FileDigest("SHA256", path);
}

void LastChanges::Mend(const std::string& path) {
    const std::string log = path + "-wal";
    const ChangeLog left(Read(log)), copy = CopyFor(path, left);
    const Index index(Read(path + "-shm"));
    const bool isShort = left.pages < copy.pages || (left.IsNamed(index.name) && left.pages < index.pages);
    if (!left.isWhole || isShort) {
        const std::string kept = DataFiles::KeepCopy(path);
        engine::Log::Error("the log of the player's last changes, " + log + ", is damaged, which costs " +
                           Repair(log, left, copy, index) + "; " + kept);
    }
    std::error_code none;
    std::filesystem::remove(path + kCopy, none); // the log goes on without it
}

} // namespace game
