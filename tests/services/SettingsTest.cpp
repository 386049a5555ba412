#include "engine/services/Settings.h"

#include <gtest/gtest.h>
#include <stdlib.h>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/services/Application.h"

using namespace engine;

TEST(SettingsTest, UnknownNamesAndValuesAreLoggedWithTheirLine) {
    const std::string file = Application::DataFolder() + "/more.json",
                      defaultPatience = Settings::Text("web.patience");
    WriteFile(file, R"({"web.patience": "soon", "network": "lokal",
                        "desk.account": "ana", "developer": 1,
                        "server.adress": "https://example.com"})");
    setenv("PELLORY_SETTINGS", file.c_str(), 1);
    LogCapture log;
    Settings::Reset();
    unsetenv("PELLORY_SETTINGS");
    EXPECT_EQ(Settings::Text("web.patience"), defaultPatience);
    EXPECT_EQ(Settings::Text("network"), "auto");
    EXPECT_EQ(Settings::Text("desk.account"), "ana");
    EXPECT_EQ(Settings::Int("developer"), 1);
    EXPECT_EQ(log.Errors(), 3) << log.Text();
    EXPECT_TRUE(log.Has("more.json:3: there is no \"server.adress\"")) << log.Text();
}
