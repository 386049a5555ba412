// How often this thread has waited for the disk. One file of a program may include it.
#pragma once

#include <sys/syscall.h>
#include <unistd.h>

static thread_local int diskWaits = 0;

extern "C" int fdatasync(int file) { // in the library's place
    ++diskWaits;
    return static_cast<int>(syscall(SYS_fdatasync, file));
}
