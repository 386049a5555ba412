// What can be said on the command line.
#pragma once

#include <string>

#include "engine/program/Program.h"

struct LaunchOptions {
    engine::Program::Options run;
    std::string data;   // folder of the player's files
    std::string script; // file; empty: a person plays
    std::string record; // file for the sound; empty: it is heard
    bool log = false;

    // False when there is nothing to run: help was wanted, or an option was wrong. `status` is for the shell.
    bool Read(int count, char** arguments, int& status);
};
