// Fetches files that a package lists and that aren't here: ten at once, each up to eleven times, going on
// where a transfer broke off. A file counts only when its length and hash are those of the list; until then
// nobody meets it. What has come stays for the next time.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Package.h"
#include "engine/frame/Routine.h"

namespace engine {

class WebCall;

class Fetching {
  public:
    // For the rest of the run: an address over HTTPS or on this machine, to which a file's name is added.
    static void From(const std::string& address);

    // Where such a file lies then: with the player's data, under its hash. So no version of a package ever
    // meets a file of another one, and what is half there is never taken for whole. Empty for one whose hash
    // is none.
    static std::string PlaceOf(const PackedFile& file);

    struct Listener {
        std::function<void(const std::string& location)> onFile; // it is its turn
        std::function<void(const std::string& location, const std::string& what)> onError;
    };
    // Begins in the next frame, and goes on to its end whoever lets go of it.
    static std::shared_ptr<Fetching> Begin(const std::vector<PackedFile>& files, Listener listener = {});

    bool IsBusy() const { return busy_; }
    bool HasAll() const;
    int64_t BytesDone() const;

  private:
    struct File {
        PackedFile listed;
        std::shared_ptr<WebCall> call;
        int64_t before = 0; // what earlier transfers have left
        bool isHere = false;
    };
    static Routine Run(std::shared_ptr<Fetching> self);
    static Routine Fetch(std::shared_ptr<Fetching> self, File& file);

    std::vector<File> files_;
    Listener listener_;
    bool busy_ = true;
};

} // namespace engine
