// For options that name a file or a folder: it is meant from where the tool was called, which then goes home
// (Application::GoHome).
//
//     app.add_option("--script", script)->transform(FromHere);
#pragma once

#include <filesystem>
#include <string>

inline std::string FromHere(const std::string& path) {
    return std::filesystem::absolute(path).lexically_normal().string();
}
