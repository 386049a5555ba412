// Simulates a full disk as long as it exists: the process can't write to any file beyond the given size.
#pragma once

#include <csignal>

#include <sys/resource.h>

class FullDisk {
  public:
    explicit FullDisk(rlim_t maxFileSize = 1) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &oldLimit_);
        const rlimit newLimit{maxFileSize, oldLimit_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &newLimit);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &oldLimit_); }

  private:
    rlimit oldLimit_{};
};
