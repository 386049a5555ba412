// Linked into every test program. Gives each test a fresh device: default settings and an empty data folder.
#include <optional>

#include <gtest/gtest.h>

#include "engine/services/Application.h"
#include "engine/services/Settings.h"
#include "tools/src/shared/TemporaryFolder.h"

namespace {

class ResetDevice : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        engine::Settings::Reset();
        engine::Application::SetDataFolder(dataFolder_.emplace().path);
    }
    void OnTestEnd(const testing::TestInfo&) override { dataFolder_.reset(); }

    std::optional<TemporaryFolder> dataFolder_;
};

[[maybe_unused]] const bool kIsInstalled = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new ResetDevice);
    return true;
}();

} // namespace
