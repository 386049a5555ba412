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

std::string File(const char* name) {
    return Application::DataFolder() + "/" + name;
}

TEST(PreferencesTest, AreKeptForTheNextRun) {
    {
        Runtime run;
        Preferences().SetText("name", "Ana \"Zoë\"\n");
        Preferences().SetInt("Quality", -3);
        Preferences().SetFloat("volume", 0.1f);
        Preferences().SetFloat("whole", 1);
        Preferences().SetText("broken", "\xff");
        ProtectedPreferences().SetText("token", "abc");
    }
    Runtime run;
    EXPECT_EQ(Preferences().Text("name"), "Ana \"Zoë\"\n");
    EXPECT_EQ(Preferences().Int("Quality"), -3);
    EXPECT_EQ(Preferences().Float("volume"), 0.1f);
    EXPECT_EQ(Preferences().Float("whole"), 1);
    EXPECT_EQ(Preferences().Int("name", 7), 7);
    EXPECT_FALSE(Preferences().Has("token"));
    EXPECT_EQ(ProtectedPreferences().Text("token"), "abc");
    auto rights = std::filesystem::status(File("protected.json")).permissions();
    EXPECT_EQ(rights, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);

    Preferences().DeleteAll();
    EXPECT_FALSE(ProtectedPreferences().Has("token"));
    EXPECT_EQ(ReadFile(File("protected.json"))->find("abc"), std::string::npos);
}

TEST(PreferencesTest, ChangesAreSavedWithinSeconds) {
    Runtime run;
    Preferences().SetInt("coins", 5);
    run.Run(2);
    EXPECT_NE(ReadFile(File("preferences.json")).value_or("").find("coins"), std::string::npos);

    Time::simulated = false;
    const int before = diskWaits;
    Preferences().SetInt("shells", 5);
    run.Run(2);
    EXPECT_TRUE(Preferences().Flush()); // waits for the save that is running
    EXPECT_NE(ReadFile(File("preferences.json")).value_or("").find("shells"), std::string::npos);
    Preferences().SetInt("stones", 5);
    const RoutineHandle keeping = Preferences().FlushInBackground();
    for (int i = 0; i < 5000 && keeping.Running(); ++i) {
        run.Run(0.02);
        usleep(1000); // the disk needs real time
    }
    EXPECT_NE(ReadFile(File("preferences.json")).value_or("").find("stones"), std::string::npos);
    EXPECT_FALSE(Disk::MayForget(File("preferences.json"))) << "a power cut could undo the change";
    EXPECT_EQ(diskWaits, before) << "a busy disk would freeze the picture";
}

TEST(PreferencesTest, AFullDiskKeepsTheOldFile) {
    PreferenceStore(File("kept.json"), false).SetText("rifle", "old");
    std::string before = ReadFile(File("kept.json")).value();
    LogCapture log;
    {
        PreferenceStore store(File("kept.json"), false);
        store.SetText("rifle", std::string(5000, 'x'));
        {
            const FullDisk full(100); // writing fails in the middle of the text
            EXPECT_FALSE(store.Flush());
        }
        EXPECT_EQ(ReadFile(File("kept.json")), before);
        EXPECT_TRUE(log.Has("kept.json can't be written"));
    }
    // The destructor has tried again, with enough room.
    EXPECT_EQ(PreferenceStore(File("kept.json"), false).Text("rifle").size(), 5000u);
}

TEST(PreferencesTest, AreSavedOnceAFullDiskHasRoomAgain) {
    Runtime run;
    Time::simulated = false;
    auto wait = [&](auto&& isDone) {
        for (int i = 0; i < 5000 && !isDone(); ++i) {
            run.Run(0.02);
            usleep(1000); // the disk needs real time
        }
    };
    {
        const FullDisk full;
        LogCapture log;
        Preferences().SetText("rifle", "new");
        wait([&] { return log.Has("preferences.json can't be written"); });
    }
    auto isSaved = [] {
        return ReadFile(File("preferences.json")).value_or("").find("rifle") != std::string::npos;
    };
    EXPECT_FALSE(isSaved());
    wait(isSaved);
    EXPECT_TRUE(isSaved());
}

TEST(PreferencesTest, AKilledProcessLeavesAWholeFile) {
    std::string file = File("killed.json");
    for (int round = 0; round < 20; ++round) {
        pid_t child = fork();
        if (child == 0) {
            for (int i = 0;; ++i) {
                PreferenceStore store(file, false);
                store.SetText("text", std::string(100000, static_cast<char>('a' + i % 26)));
                store.Flush();
            }
        }
        usleep(5000 + 1700 * round);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        LogCapture log;
        std::string text = PreferenceStore(file, false).Text("text");
        EXPECT_EQ(log.Errors(), 0);
        EXPECT_EQ(text, std::string(text.size(), text.empty() ? 'a' : text[0]));
        EXPECT_TRUE(text.empty() || text.size() == 100000u);
    }
}

TEST(PreferencesTest, DamagedFilesAreRenamed) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"bad.json is damaged", [] { WriteFile(File("bad.json"), "{\"a\": "); }},
        // Reading a folder as a file fails for every user, even root.
        {"bad.json can't be read", [] { std::filesystem::create_directory(File("bad.json")); }},
    };
    std::string aside = File("bad.json.damaged");
    for (const auto& [fault, damage] : cases) {
        damage();
        LogCapture log;
        PreferenceStore store(File("bad.json"), false);
        EXPECT_FALSE(store.Has("a"));
        EXPECT_TRUE(log.Has(fault)) << log.Text();
        EXPECT_TRUE(std::filesystem::exists(aside)) << fault;
        aside = File("bad.json.damaged2");
    }
}

} // namespace
