// A land and its routes are made by two different scripts, so a change of one can break the other.
#include <algorithm>
#include <filesystem>
#include <map>

#include <gtest/gtest.h>

#include "engine/animation/Timeline.h"
#include "engine/assets/Assets.h"
#include "engine/base/Files.h"
#include "engine/frame/Runtime.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Json.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/render/models/Model.h"
#include "game/battle/RecordedPlays.h"
#include "game/data/levels/LevelInfo.h"
#include "tools/src/authoring/AnimalRows.h"
#include "tools/src/authoring/AuthoredTables.h"

using namespace engine;

namespace {

// All lands that have routes.
std::vector<std::string> Lands() {
    std::vector<std::string> lands;
    for (const auto& scene : std::filesystem::directory_iterator("content/package/Scene"))
        if (std::filesystem::exists(scene.path() / "Routes")) lands.push_back(scene.path().filename());
    std::ranges::sort(lands);
    return lands;
}

// Birds fly, swim and sit on trees, so their routes needn't touch the ground.
bool IsBird(const std::string& route) {
    static std::vector<game::TableFault> faults; // tools/pack reports them
    static const game::AuthoredTables tables({"content"}, faults);
    static std::map<int, bool> birds; // by prey: each model is read once
    for (const game::HuntingPrey& prey : tables.Of<game::HuntingPrey>()) {
        if (!route.starts_with(std::to_string(prey.ID))) continue;
        const auto [known, isNew] = birds.try_emplace(prey.ID);
        if (isNew) known->second = !game::AnimalModel::Of("content", prey).canTrot;
        return known->second;
    }
    return false;
}

// Whether the animal stands, sits or lies at that time. Animals may walk behind cover, but not rest there.
bool IsStanding(const Timeline& route, float time) {
    std::string state;
    for (const TimelineSignal& signal : route.signals)
        if (signal.time <= time) state = signal.text.substr(signal.text.rfind('|') + 1);
    return state != "Walk" && state != "Trot" && state != "Run";
}

Timeline Read(const std::filesystem::path& file) {
    Timeline route;
    EXPECT_TRUE(FromJson(ReadFile(file).value_or(""), route, false).empty()) << file;
    return route;
}

std::map<std::string, Timeline> AllRoutes() {
    std::map<std::string, Timeline> routes;
    for (const std::string& land : Lands())
        for (const auto& file :
             std::filesystem::directory_iterator("content/package/Scene/" + land + "/Routes"))
            routes[file.path().stem()] = Read(file.path());
    return routes;
}

// Whether `walker` passes through the body of `dead`, if `dead` was shot while it rested.
bool WalksThrough(const Timeline& dead, const Timeline& walker) {
    constexpr float kTurn = 45, kWide = 0.7f;
    for (float fell = 0; fell < kTurn; fell += 0.5f) {
        if (!IsStanding(dead, fell)) continue;
        for (float time = fell; time < kTurn; time += 0.25f)
            if (glm::distance(PlaceAt(dead.paths.at(0), fell), PlaceAt(walker.paths.at(0), time)) < kWide)
                return true;
    }
    return false;
}

class RoutesTest : public testing::TestWithParam<std::string> {};

TEST_P(RoutesTest, AnimalsWalkOnTheGroundInSightOfTheStand) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package")) << "run tools/pack first"; // routes refer to its sounds
    auto model = Model::ReadFile("content/package/Models/" + GetParam() + ".glb");
    Ref<SceneObject> land = Instantiate(model->Original());
    for (const Ref<MeshRenderer>& shape : land->AllBelow<MeshRenderer>())
        if (const std::string& name = shape->object->name;
            name.starts_with("ground_") || name == "water" || name == "solid")
            shape->object->Add<MeshCollider>()->SetMesh(shape->mesh);

    const Vector3 eye{0, 1.7f, 0};
    int routes = 0;
    for (const auto& file :
         std::filesystem::directory_iterator("content/package/Scene/" + GetParam() + "/Routes")) {
        SCOPED_TRACE(file.path().filename());
        const Timeline route = Read(file.path());
        ASSERT_FALSE(route.signals.empty());
        EXPECT_EQ(route.signals.front().time, 0);
        const bool isBird = IsBird(file.path().filename());
        int hidden = 0; // seconds
        for (float time = 0; time <= route.Length(); time += 1) {
            Vector3 place = PlaceAt(route.paths.at(0), time);
            EXPECT_LT(glm::length(place), 300) << time;
            auto below = Physics::Ray(place + kUp * 1.5f, -kUp);
            ASSERT_TRUE(below) << time;
            if (below->collider->object->name == "water" && place.y < below->point.y) {
                EXPECT_GT(place.y, below->point.y - 0.9f) << time; // wades or swims
                place.y = below->point.y;
            } else if (!isBird) {
                EXPECT_NEAR(below->point.y, place.y, 0.15f) << time;
            }
            auto between = Physics::Line(eye, place + kUp * 0.6f);
            if (!between) continue;
            ++hidden;
            EXPECT_FALSE(IsStanding(route, time)) << time << " s: behind " << between->collider->object->name;
        }
        EXPECT_LE(hidden, 6);
        ++routes;
    }
    EXPECT_GT(routes, 0);
}

TEST_P(RoutesTest, AnimalsSlowDownBeforeTheyStop) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    constexpr float kMoment = 0.1f;
    for (const auto& file :
         std::filesystem::directory_iterator("content/package/Scene/" + GetParam() + "/Routes")) {
        const Timeline route = Read(file.path());
        float before = -1; // metres in the previous `kMoment`
        for (float time = 0; time + kMoment <= route.Length(); time += kMoment) {
            const float way =
                glm::distance(PlaceAt(route.paths.at(0), time), PlaceAt(route.paths.at(0), time + kMoment));
            if (before >= 0)
                EXPECT_NEAR(way, before, 0.45f) << file.path().filename() << " at " << time << " s";
            before = way;
        }
    }
}

// With every combination of routes that a match can choose.
TEST(RoundsTest, AnimalsDontWalkThroughEachOther) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    const std::map<std::string, Timeline> routes = AllRoutes();

    int pairs = 0;
    for (const auto& file : std::filesystem::directory_iterator("build/package/Hunt/leveldata")) {
        std::string fault;
        auto level = game::LevelInfo::Read(ReadFile(file.path()).value_or(""), fault);
        ASSERT_TRUE(level) << fault;
        for (const game::NodeInfo& node : level->nodeInfos)
            for (const auto& one : node.aiInfo.aiItems)
                for (const auto& other : node.aiInfo.aiItems)
                    for (const std::string& way : one.PathName)
                        for (const std::string& otherWay : other.PathName) {
                            if (one.UID >= other.UID) continue;
                            const Timeline &a = routes.at(way), &b = routes.at(otherWay);
                            for (float time = 0; time < std::min(a.Length(), b.Length()); time += 0.5f)
                                ASSERT_GT(
                                    glm::distance(PlaceAt(a.paths.at(0), time), PlaceAt(b.paths.at(0), time)),
                                    2)
                                    << file.path().stem() << ": " << way << " and " << otherWay << " at "
                                    << time << " s";
                            EXPECT_FALSE(WalksThrough(a, b) || WalksThrough(b, a))
                                << file.path().stem() << ": " << way << " and " << otherWay;
                            ++pairs;
                        }
    }
    EXPECT_GT(pairs, 0);
}

// The rival replays shots with their recorded results, so the animals must still be where they were then.
TEST(PlaysTest, RecordedShotsHitAnimalsWhereTheyAreNow) {
    Runtime runtime;
    ASSERT_TRUE(Assets::Open("build/package"));
    const std::map<std::string, Timeline> routes = AllRoutes();
    for (const auto& file : std::filesystem::directory_iterator("content/plays")) {
        std::vector<game::BattleRecoderInfo> turns;
        ASSERT_TRUE(FromJson(ReadFile(file.path()).value_or(""), turns, false).empty()) << file.path();
        float beside = 0; // metres
        for (const game::BattleRecoderInfo& turn : turns)
            for (const game::BRShootInfo& shot : turn.ShootInfos) {
                if (!shot.IsShoot) continue;
                const auto route = routes.find(shot.PathName);
                ASSERT_NE(route, routes.end()) << file.path() << ": " << shot.PathName;
                auto away = [&](double time, Vector3 place) {
                    return glm::distance(PlaceAt(route->second.paths.at(0), static_cast<float>(time)), place);
                };
                beside = std::max(beside, away(shot.AnimTimeFire, shot.AiPointFire));
                if (shot.AiPointHit != Vector3(0)) // zero after a miss
                    beside = std::max(beside, away(shot.AnimTimeHit, shot.AiPointHit));
            }
        EXPECT_LT(beside, 0.1f) << "tools/plays --mission " << file.path().stem().string();
    }
}

INSTANTIATE_TEST_SUITE_P(Grounds, RoutesTest, testing::ValuesIn(Lands()));

} // namespace
