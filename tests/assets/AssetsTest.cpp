#include <gtest/gtest.h>

#include "engine/assets/DataObject.h"
#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "tests/assets/Packed.h"

using namespace engine;

namespace {

REFLECT_ENUM(Weather, Clear, Rain = 5, Snow)

class Forecast : public DataObject {
  public:
    struct Day {
        Weather weather = Weather::Clear;
        double wind = 0;
        REFLECT(Day, void, weather, wind)
    };
    std::vector<Day> days;
    int64_t seed = 0;
    REFLECT(Forecast, void, days, seed)
};
REGISTER_DATA(Forecast)

class Stone : public Component {
  public:
    static inline std::vector<std::string> log;
    void OnCreated() override {
        log.push_back(object->Path() + (Find("Second/Pebble") ? " sees" : " misses"));
    }
    REFLECT(Stone, Component)
};
REGISTER_COMPONENT(Stone)

} // namespace

TEST(Assets, OnlyListedFilesCanBeLoaded) {
    Packed packed({{"Assets/HotRes/Hunt/a.txt", "a"},
                   {"Assets/HotRes/Hunt/a.json", "{}"},
                   {"Assets/HotRes/b.v2.txt", "b"}});
    const std::pair<std::string, std::string> cases[] = {
        {"Assets/HotRes/Hunt/a.txt", "a"},
        {R"(Assets\HotRes\Hunt\a.txt)", "a"},
        {"Assets/HotRes/b", "b"},
        {"Assets/HotRes/b.v2", "b"},
        {"Assets/HotRes/b.v2.csv", "b"}, // another extension of the same kind
        {"Assets/HotRes/Hunt/A.txt", ""},
        {"Assets/HotRes/Hunt/../b.v2.txt", ""},
        {packed.Folder() + "/0", ""},
        {"manifest.json", ""},
        {"", ""},
    };
    for (const auto& [location, text] : cases) {
        auto asset = Assets::Load<TextAsset>(location);
        EXPECT_EQ(asset ? asset->text : "", text) << location;
    }
    EXPECT_FALSE(Assets::Load<Template>("Assets/HotRes/Hunt/a.txt"));
    EXPECT_TRUE(Assets::Load<Template>("Assets/HotRes/Hunt/a.prefab"));
    EXPECT_FALSE(Assets::NeedsDownload("Assets/HotRes/b"));
    EXPECT_EQ(Assets::DownloadByTags({"Hunt"})->State(), AssetDownload::Status::Succeeded);

    Manifest manifest{{{"Passwords", "text", "../../etc/passwd", "", "", 1, {}}}};
    std::ofstream(packed.Folder() + "/manifest.json") << ToJsonText(manifest);
    LogCapture log;
    Assets::Open(packed.Folder());
    EXPECT_FALSE(Assets::Exists("Passwords"));
}

TEST(Assets, APackageOnTopHidesOtherFilesOnceItsOwnAreDownloaded) {
    Packed packed({{"a.txt", "a"}, {"b.txt", "b"}, {"c.txt", "c"}});
    const std::string topFolder = packed.Add({{"b.txt", "new b"}, {"c.txt", "new c"}, {"d.txt", "d"}});
    std::filesystem::rename(topFolder + "/1", topFolder + "/later");
    auto textOf = [](const char* location) { return Assets::Load<TextAsset>(location)->text; };
    EXPECT_EQ(textOf("a") + textOf("b") + textOf("c") + textOf("d"), "anew bcd");
    EXPECT_TRUE(Assets::NeedsDownload("c"));
    EXPECT_EQ(Assets::DownloadByTags({"Hunt"})->FileCount(), 1);
    std::filesystem::rename(topFolder + "/later", topFolder + "/1");
    EXPECT_EQ(textOf("c"), "new c");
    EXPECT_FALSE(AddPackage(packed.Folder() + "/nothing"));
    EXPECT_EQ(textOf("a"), "a");
}

TEST(Assets, AsyncLoadsCompleteLaterAndInOrder) {
    Packed packed({{"big.txt", std::string(20'000'000, 'x')}, {"small.txt", "y"}});
    Time::simulated = false;
    // Later loads of "small" are ready at once, but must still complete after those requested before them.
    auto smallAsset = Assets::Load<TextAsset>("small");
    std::string loadedNames;
    auto noteLoad = [&](const char* name) {
        return [&loadedNames, name](AssetLoad& load) { loadedNames += load.Result() ? name : "-"; };
    };
    Assets::LoadAsync<TextAsset>("big")->OnDone(noteLoad("big "));
    Assets::LoadAsync<TextAsset>("nothing")->OnDone(noteLoad("nothing"));
    Assets::LoadAsync<TextAsset>("small")->OnDone(noteLoad("small "));
    auto lastLoad = Assets::LoadAsync<TextAsset>("big");
    EXPECT_EQ(loadedNames, "");
    EXPECT_TRUE(packed.Frames([&] { return !lastLoad->IsBusy(); }));
    EXPECT_EQ(loadedNames, "big -small ");
}

TEST(Assets, UnloadingKeepsAssetsInUse) {
    Packed packed({{"a.txt", "a"}, {"b.txt", "b"}});
    auto usedAsset = Assets::Load<TextAsset>("a");
    std::weak_ptr<TextAsset> unusedAsset = Assets::Load<TextAsset>("b");
    EXPECT_FALSE(unusedAsset.expired());
    Assets::UnloadUnused();
    EXPECT_TRUE(unusedAsset.expired());
    EXPECT_EQ(Assets::Load<TextAsset>("a"), usedAsset);
}

TEST(Assets, ScenesAppearCompleteAndCanBeActivatedLater) {
    Packed packed({{"Valley.json", R"({"children": [
        {"name": "First", "components": [{"type": "Stone"}]}, {"name": "Second", "children": [{"name": "Pebble"}]}]})"}});
    Stone::log.clear();
    Create("Old");
    KeepAcrossScenes(Create("Player"));
    auto additiveLoad = Assets::LoadScene("Valley", true);
    EXPECT_TRUE(additiveLoad->IsBusy());
    EXPECT_TRUE(packed.Frames([&] { return !additiveLoad->IsBusy(); }));
    EXPECT_EQ(Stone::log, std::vector<std::string>{"First sees"});
    EXPECT_TRUE(Find("Old"));
    additiveLoad->Unload();
    packed.runtime.Step();
    EXPECT_FALSE(additiveLoad->Result());
    EXPECT_FALSE(Find("First"));

    auto replacingLoad = Assets::LoadScene("Valley", false, true);
    EXPECT_TRUE(packed.Frames([&] { return replacingLoad->Progress() > 0.5f; }));
    EXPECT_FALSE(Find("First"));
    replacingLoad->Show();
    EXPECT_TRUE(packed.Frames([&] { return !replacingLoad->IsBusy(); }));
    EXPECT_TRUE(Find("First") && Find("Player"));
    EXPECT_FALSE(Find("Old"));
    EXPECT_TRUE(Create("New")->InScene() == replacingLoad->Result());
}

TEST(Assets, DataObjectsAreReadByTheirClass) {
    Packed packed(
        {{"Week.json", R"({"type": "Forecast", "seed": 9007199254740993,
                                     "days": [{"weather": "Rain", "wind": 2.5}, {"weather": 6}]})"},
         {"Bad.json", "{\"type\": \"Forecast\",\n\"days\": [{\"weather\": \"Hail\"}, {\"wynd\": 1}]}"}});
    auto week = Assets::Load<Forecast>("Week");
    ASSERT_TRUE(week);
    EXPECT_EQ(week->seed, 9007199254740993);
    EXPECT_EQ(week->days.at(1).weather, Weather::Snow);
    EXPECT_EQ(ToJsonText(week->days), R"([{"weather":"Rain","wind":2.5},{"weather":"Snow","wind":0.0}])");
    EXPECT_EQ(Assets::Load<Forecast>("Bad")->faults,
              (std::vector<std::string>{"Bad.json:2: days[0].weather: Weather has no Hail",
                                        "Bad.json:2: days[1].wynd: Day has no such field"}));
    EXPECT_FALSE(Assets::Load<Forecast>("Bad.txt"));
}
