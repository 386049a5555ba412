// No file can grow, or be written behind its first byte (or this many), while this lives.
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
