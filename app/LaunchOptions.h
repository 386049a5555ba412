// The options of the command line.
#pragma once

#include <string>

#include "engine/program/Program.h"

struct LaunchOptions {
    engine::Program::Options run;
    std::string dataFolder; // of the player's files
    std::string scriptFile; // plays the game; empty = none
    std::string soundFile;  // records the sound; empty = the sound is played
    bool log = false;

    // Reads the arguments. Returns false if the program should exit with `exitStatus`, after --help or a
    // wrong option.
    bool Read(int argumentCount, char** arguments, int& exitStatus);
};
