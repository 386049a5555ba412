// Simulates a full disk as long as it exists: the process can't write to any file beyond the given size.
#pragma once

#include <csignal>

#include <sys/resource.h>

class FullDisk {
  public:
    explicit FullDisk(rlim_t bytes = 1) {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before_);
        const rlimit full{bytes, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }

  private:
    rlimit before_{};
};
