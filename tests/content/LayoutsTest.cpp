// Layouts are designed with sample rows in their lists. In the game, code adds the rows and the list
// positions them. Both must give the same positions, or a list doesn't fit its frame.
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "engine/frame/Runtime.h"
#include "engine/services/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "engine/ui/layout/SizeFitter.h"
#include "game/ui/screen/RootCanvas.h"
#include "tools/src/authoring/Layouts.h"

using namespace engine;

namespace {

std::string ContentFile(const std::string& path) {
    std::stringstream text;
    text << std::ifstream("content/" + path).rdbuf();
    return text.str();
}

// Removes all components except those that position something.
void KeepLayoutComponents(Json& node) {
    static const std::set<std::string> layoutTypes{"VerticalGroup", "HorizontalGroup", "GridGroup",
                                                   "SizeFitter", "LayoutElement"};
    Json components = Json::array();
    if (node.contains("components"))
        for (const Json& component : node["components"])
            if (layoutTypes.contains(component.at("type"))) components.push_back(component);
    node["components"] = components;
    if (node.contains("children"))
        for (Json& child : node["children"]) KeepLayoutComponents(child);
}

} // namespace

TEST(LayoutsTest, ListsPlaceTheirRowsLikeTheSamples) {
    Runtime runtime;
    tools::Layouts layouts(ContentFile, [](const std::string&) { return false; });
    int rowCount = 0;
    for (const auto& file : std::filesystem::directory_iterator("content/interface/layouts")) {
        std::string windowName = file.path().stem();
        if (file.path().extension() != ".json" || windowName == "shared") continue;
        SCOPED_TRACE(windowName);
        Json layout = layouts.Template(windowName, {}, true);
        KeepLayoutComponents(layout);
        Ref<Canvas> canvas = Create("Canvas")->Add<Canvas>();
        Ref<SceneObject> root =
            Instantiate(Template::Read(windowName, layout.dump())->Original(), canvas->object);
        std::vector<std::pair<Ref<Transform>, Vector3>> samplePositions;
        for (const Ref<LayoutGroup>& list : root->AllBelow<LayoutGroup>(true)) {
            if (!list->Get<SizeFitter>()) continue;
            for (int i = 0; i < list->object->ChildCount(); ++i)
                if (Ref<SceneObject> row = list->object->Child(i); row->ActiveSelf())
                    samplePositions.emplace_back(row->transform, row->transform->LocalPosition());
        }
        RebuildNow(root->Get<RectTransform>());
        for (const auto& [row, position] : samplePositions) {
            EXPECT_NEAR(row->LocalPosition().x, position.x, 1) << row->object->name;
            EXPECT_NEAR(row->LocalPosition().y, position.y, 1) << row->object->name;
            ++rowCount;
        }
        DestroyNow(canvas->object);
    }
    EXPECT_GT(rowCount, 20);
}

// Checks everything that a player reads or touches, on a wide phone with its notch on the left and then on
// the right.
TEST(LayoutsTest, WindowsKeepClearOfANotch) {
    constexpr float kNotchWidth = 80;
    Runtime runtime;
    Screen::Resized(2400, 1080);
    game::RootCanvas::Compute(2400, 1080, 2400 - kNotchWidth, 1080);
    tools::Layouts layouts(ContentFile, [](const std::string&) { return false; });
    auto removeAssets = [](auto&& self, Json& node) -> void { // keeps images and texts, but not their assets
        Json components = Json::array();
        for (const Json& component : node.value("components", Json::array())) {
            const std::string type = component.at("type");
            if (type == "Image" || type == "Text")
                components.push_back({{"type", type}, {"color", component.value("color", "#FFFFFF")}});
            if (type.starts_with("UIFitTools")) components.push_back(component);
        }
        node["components"] = components;
        if (node.contains("children"))
            for (Json& child : node["children"]) self(self, child);
    };
    for (const auto& file : std::filesystem::directory_iterator("content/interface/layouts")) {
        std::string windowName = file.path().stem();
        if (file.path().extension() != ".json" || windowName == "shared") continue;
        SCOPED_TRACE(windowName);
        Json layout = layouts.Template(windowName);
        removeAssets(removeAssets, layout);
        auto windowTemplate = Template::Read(windowName, layout.dump());
        for (ScreenOrientation orientation :
             {ScreenOrientation::Landscape, ScreenOrientation::LandscapeRight}) {
            Screen::SetOrientation(orientation);
            Ref<Canvas> canvas = Create("Canvas")->Add<Canvas>();
            Ref<SceneObject> root = Instantiate(windowTemplate->Original(), canvas->object);
            runtime.Step();
            runtime.Step();
            for (const Ref<Graphic>& graphic : root->AllBelow<Graphic>()) {
                Rect rect = graphic->Get<RectTransform>()->LocalRect();
                // Skips backgrounds, bars and invisible touch areas.
                if (rect.width >= 2160 || graphic->color.a == 0) continue;
                float left = graphic->transform->TransformPoint({rect.x, 0, 0}).x + 1200,
                      right = graphic->transform->TransformPoint({rect.x + rect.width, 0, 0}).x + 1200;
                if (orientation == ScreenOrientation::Landscape)
                    EXPECT_GE(left, kNotchWidth) << graphic->object->Path();
                else
                    EXPECT_LE(right, 2400 - kNotchWidth) << graphic->object->Path();
            }
            DestroyNow(canvas->object);
        }
    }
}

TEST(LayoutsTest, MissingHandlersAndFieldsAreFaultsUnlessTheirClassIsMissing) {
    const std::string windowJson = R"({"view": "HunterGuideStart", "values": {"speed": 3}, "nodes": [
        {"name": "Go", "use": "Big", "do": "GuideStartBattle"},
        {"name": "Slip", "use": "Big", "do": "GuideStartBatle"},
        {"name": "Row", "kind": "group", "at": [0, 0, 9, 9], "view": "ComesLater", "values": {"any": 1}, "nodes": [
            {"name": "Buy", "use": "Big", "do": "BuyIt"}]}],
        "pieces": {"Big": {"kind": "button", "look": "main", "at": [0, 0, 100, 50], "nodes": []}}})";
    tools::Layouts layouts(
        [&](const std::string& path) { return path.ends_with("/Try.json") ? windowJson : ContentFile(path); },
        [](const std::string&) { return false; });
    layouts.Template("Try");
    std::string faults;
    for (const auto& [file, line, message] : layouts.faults)
        faults += file + ":" + std::to_string(line) + ": " + message + "\n";
    EXPECT_EQ(faults, "interface/layouts/Try.json:3: no class around has the handler \"GuideStartBatle\"\n"
                      "interface/layouts/Try.json:1: HunterGuideStart has no field \"speed\"\n");
    EXPECT_EQ(layouts.views, std::set<std::string>{"ComesLater"});
    EXPECT_EQ(layouts.handlers, std::set<std::string>{"ComesLater.BuyIt"});
}
