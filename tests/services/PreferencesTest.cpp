#include "engine/services/Preferences.h"

#include <csignal>
#include <filesystem>
#include <functional>

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/services/Application.h"
#include "tests/data/DiskWaits.h"
#include "tests/data/FullDisk.h"

using namespace engine;

namespace {

std::string PathOf(const char* name) {
    return Application::DataFolder() + "/" + name;
}

TEST(PreferencesTest, AreKeptForTheNextRun) {
    {
        Runtime runtime;
        Preferences().SetText("name", "Ana \"Zoë\"\n");
        Preferences().SetInt("Quality", -3);
        Preferences().SetFloat("volume", 0.1f);
        Preferences().SetFloat("whole", 1);
        Preferences().SetText("broken", "\xff");
        ProtectedPreferences().SetText("token", "abc");
    }
    Runtime runtime;
    EXPECT_EQ(Preferences().Text("name"), "Ana \"Zoë\"\n");
    EXPECT_EQ(Preferences().Int("Quality"), -3);
    EXPECT_EQ(Preferences().Float("volume"), 0.1f);
    EXPECT_EQ(Preferences().Float("whole"), 1);
    EXPECT_EQ(Preferences().Int("name", 7), 7);
    EXPECT_FALSE(Preferences().Has("token"));
    EXPECT_EQ(ProtectedPreferences().Text("token"), "abc");
    auto permissions = std::filesystem::status(PathOf("protected.json")).permissions();
    EXPECT_EQ(permissions, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

    Preferences().DeleteAll();
    EXPECT_FALSE(ProtectedPreferences().Has("token"));
    EXPECT_EQ(ReadFile(PathOf("protected.json"))->find("abc"), std::string::npos);
}

TEST(PreferencesTest, ChangesAreSavedWithinSeconds) {
    Runtime runtime;
    Preferences().SetInt("coins", 5);
    runtime.Run(2);
    EXPECT_NE(ReadFile(PathOf("preferences.json")).value_or("").find("coins"), std::string::npos);

    Time::simulated = false;
    const int waitsBefore = diskWaits;
    Preferences().SetInt("shells", 5);
    runtime.Run(2);
    EXPECT_TRUE(Preferences().Flush()); // waits for the save that is running
    EXPECT_NE(ReadFile(PathOf("preferences.json")).value_or("").find("shells"), std::string::npos);
    Preferences().SetInt("stones", 5);
    const RoutineHandle flush = Preferences().FlushInBackground();
    for (int i = 0; i < 5000 && flush.Running(); ++i) {
        runtime.Run(0.02);
        usleep(1000); // the disk needs real time
    }
    EXPECT_NE(ReadFile(PathOf("preferences.json")).value_or("").find("stones"), std::string::npos);
    EXPECT_FALSE(Disk::MayForget(PathOf("preferences.json"))) << "a power cut could undo the change";
    EXPECT_EQ(diskWaits, waitsBefore) << "a busy disk would freeze the picture";
}

TEST(PreferencesTest, AFullDiskKeepsTheOldFile) {
    PreferenceStore(PathOf("kept.json"), false).SetText("rifle", "old");
    std::string oldText = ReadFile(PathOf("kept.json")).value();
    LogCapture log;
    {
        PreferenceStore store(PathOf("kept.json"), false);
        store.SetText("rifle", std::string(5000, 'x'));
        {
            const FullDisk fullDisk(100); // writing fails in the middle of the text
            EXPECT_FALSE(store.Flush());
        }
        EXPECT_EQ(ReadFile(PathOf("kept.json")), oldText);
        EXPECT_TRUE(log.Has("kept.json can't be written"));
    }
    // The destructor has tried again, with enough room.
    EXPECT_EQ(PreferenceStore(PathOf("kept.json"), false).Text("rifle").size(), 5000u);
}

TEST(PreferencesTest, AreSavedOnceAFullDiskHasRoomAgain) {
    Runtime runtime;
    Time::simulated = false;
    auto waitUntil = [&](auto&& isDone) {
        for (int i = 0; i < 5000 && !isDone(); ++i) {
            runtime.Run(0.02);
            usleep(1000); // the disk needs real time
        }
    };
    {
        const FullDisk fullDisk;
        LogCapture log;
        Preferences().SetText("rifle", "new");
        waitUntil([&] { return log.Has("preferences.json can't be written"); });
    }
    auto isSaved = [] {
        return ReadFile(PathOf("preferences.json")).value_or("").find("rifle") != std::string::npos;
    };
    EXPECT_FALSE(isSaved());
    waitUntil(isSaved);
    EXPECT_TRUE(isSaved());
}

TEST(PreferencesTest, AKilledProcessLeavesAWholeFile) {
    std::string file = PathOf("killed.json");
    for (int attempt = 0; attempt < 20; ++attempt) {
        pid_t childProcess = fork();
        if (childProcess == 0) {
            for (int i = 0;; ++i) {
                PreferenceStore store(file, false);
                store.SetText("text", std::string(100000, static_cast<char>('a' + i % 26)));
                store.Flush();
            }
        }
        usleep(5000 + 1700 * attempt);
        kill(childProcess, SIGKILL);
        waitpid(childProcess, nullptr, 0);
        LogCapture log;
        std::string text = PreferenceStore(file, false).Text("text");
        EXPECT_EQ(log.Errors(), 0);
        EXPECT_EQ(text, std::string(text.size(), text.empty() ? 'a' : text[0]));
        EXPECT_TRUE(text.empty() || text.size() == 100000u);
    }
}

TEST(PreferencesTest, DamagedFilesAreRenamed) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"bad.json is damaged", [] { WriteFile(PathOf("bad.json"), "{\"a\": "); }},
        // Reading a folder as a file fails for every user, even root.
        {"bad.json can't be read", [] { std::filesystem::create_directory(PathOf("bad.json")); }},
    };
    std::string renamedFile = PathOf("bad.json.damaged");
    for (const auto& [error, damageFile] : cases) {
        damageFile();
        LogCapture log;
        PreferenceStore store(PathOf("bad.json"), false);
        EXPECT_FALSE(store.Has("a"));
        EXPECT_TRUE(log.Has(error)) << log.Text();
        EXPECT_TRUE(std::filesystem::exists(renamedFile)) << error;
        renamedFile = PathOf("bad.json.damaged2");
    }
}

} // namespace
