#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "engine/base/Log.h"
#include "engine/scene/Layers.h"
#include "tests/assets/Packed.h"

using namespace engine;

namespace {

class Lamp : public Component {
  public:
    float power = 1;
    Color color;
    REFLECT(Lamp, Component, power, color)
};
REGISTER_COMPONENT(Lamp)

class Switch : public Component {
  public:
    Event<int> onTurn;
    Event<> onPress;
    REFLECT(Switch, Component, onTurn, onPress)
};
REGISTER_COMPONENT(Switch)

class Cabin : public Component {
  public:
    Ref<Lamp> lamp;
    Ref<Switch> door;
    MaybeRef<Lamp> porch;
    std::vector<Ref<Lamp>> window;
    int turnedValue = 0, pressCount = 0;
    void OnTurn(int value) { turnedValue = value; }
    void OnPress() { ++pressCount; }
    REFLECT(Cabin, Component, lamp, door, porch, window, OnTurn, OnPress)
};
REGISTER_COMPONENT(Cabin)

const char* kCabin = R"({
  // Templates may contain comments.
  "components": [{"type": "Cabin"}],
  "children": [
    {"name": "Room", "layer": "UI", "children": [
      {"name": "lamp", "position": [1, 2, 3], "components": [{"type": "Lamp", "power": 2.5, "color": "#FF000080"}]},
      {"name": "window[0]", "components": [{"type": "Lamp"}]},
      {"name": "window[1]", "components": [{"type": "Lamp"}]}
    ]},
    {"name": "door", "components": [{"type": "Switch", "onTurn": "OnTurn", "onPress": [["OnPress"], ["OnTurn", 7]]}]}
  ]
})";

} // namespace

TEST(Template, FieldsReferToTheNodesOfTheirOwnCopy) {
    Packed packed({{"Cabin.json", kCabin}});
    auto cabin = Assets::Load<Template>("Cabin");
    ASSERT_TRUE(cabin);
    EXPECT_EQ(cabin->faults, std::vector<std::string>());

    Ref<Cabin> first = Instantiate(cabin)->Get<Cabin>(), second = Instantiate(cabin)->Get<Cabin>();
    EXPECT_EQ(first->lamp->object->Path(), "Cabin/Room/lamp");
    EXPECT_TRUE(first->lamp->object->IsBelow(*first->object));
    EXPECT_TRUE(second->lamp->object->IsBelow(*second->object));
    EXPECT_EQ(first->lamp->power, 2.5f);
    EXPECT_EQ(first->lamp->color, (Color{1, 0, 0, 128 / 255.0f}));
    EXPECT_EQ(first->lamp->transform->LocalPosition(), Vector3(1, 2, 3));
    EXPECT_EQ(first->lamp->object->layer, Layers::Index("UI"));
    EXPECT_EQ(first->window.size(), 2u);
    EXPECT_FALSE(first->porch);

    first->door->onPress.Raise();
    EXPECT_EQ(first->pressCount, 1);
    EXPECT_EQ(first->turnedValue, 7);
    first->door->onTurn.Raise(3);
    EXPECT_EQ(first->turnedValue, 3);
    EXPECT_EQ(second->pressCount + second->turnedValue, 0);

    cabin = nullptr;
    Assets::UnloadUnused();
    packed.runtime.Step();
    // Copies don't need their template.
    EXPECT_EQ(Instantiate(first->object)->Get<Cabin>()->lamp->power, 2.5f);
}

TEST(Template, UsesAnotherOneWithChanges) {
    Packed packed({{"Cabin.json", kCabin}, {"Village.json", R"({"children": [
        {"name": "Mill", "use": "Cabin", "position": [5, 0, 0],
         "with": {"Room/lamp": {"components": [{"type": "Lamp", "power": 9}, {"type": "Lamp", "power": 1}]},
                  "window[1]": null},
         "children": [{"name": "Room", "active": false}, {"name": "Wheel"}]},
        {"name": "Inn", "use": "Cabin", "with": {"door": {"name": "gate", "components": [{"type": "Switch", "onPress": null}]}}}
    ]})"}});
    auto village = Assets::Load<Template>("Village");
    ASSERT_TRUE(village);
    EXPECT_EQ(village->faults, std::vector<std::string>());
    Ref<SceneObject> copy = Instantiate(village);
    Ref<Cabin> mill = copy->Child("Mill")->Get<Cabin>(), inn = copy->Child("Inn")->Get<Cabin>();
    EXPECT_EQ(mill->lamp->power, 9);
    EXPECT_EQ(mill->lamp->color, (Color{1, 0, 0, 128 / 255.0f})); // not mentioned by the change
    EXPECT_EQ(mill->lamp->object->All<Lamp>().size(), 2u);
    EXPECT_TRUE(mill->lamp->object->IsBelow(*mill->object));
    EXPECT_FALSE(mill->window[1]);
    EXPECT_EQ(mill->object->ChildCount(), 3);
    EXPECT_FALSE(mill->object->Child("Room")->ActiveSelf());
    EXPECT_EQ(inn->lamp->power, 2.5f);
    EXPECT_EQ(inn->door->object->name, "gate");
    inn->door->onPress.Raise();
    EXPECT_EQ(inn->pressCount, 0);
}

TEST(Template, ReportsEachFaultWithItsLineAndLoadsTheRest) {
    const std::pair<const char*, const char*> cases[] = {
        {R"("components": [{"type": "Cabin", "door": null}])",
         R"(T.json:2: T: Cabin.lamp: there is no node "lamp")"},
        {R"("components": [{"type": "Cabin", "door": null}], "children": [{"name": "lamp"}])",
         R"(T.json:2: T: Cabin.lamp: node T/lamp has no Lamp)"},
        {R"("components": [{"type": "Cabin", "lamp": null, "door": null,
                            "porch": "Out/lamp"}])",
         R"(T.json:3: T: Cabin.porch: there is no node "Out/lamp")"},
        {R"("components": [{"type": "Lamp", "power": "much"}])",
         R"(T.json:2: T: Lamp.power: needs a number)"},
        {R"("components": [{"type": "Lamp", "pover": 1}])", R"(T.json:2: T: Lamp has no field "pover")"},
        {R"("components": [{"type": "Lamb"}])", R"(T.json:2: T: there is no component "Lamb")"},
        {R"("components": [{"type": "Switch", "onPress": "OnBurn"}])",
         R"(T.json:2: T: Switch.onPress: there is no handler "OnBurn" here or above)"},
        {R"("components": [{"type": "Cabin", "lamp": null, "door": null}, {"type": "Switch", "onPress": "OnTurn"}])",
         R"(T.json:2: T: Switch.onPress: Cabin.OnTurn takes other arguments)"},
        {R"("components": [{"type": "Cabin", "lamp": null, "door": null}, {"type": "Switch", "onPress": ["OnTurn", "x"]}])",
         R"(T.json:2: T: Switch.onPress: OnTurn needs a whole number that fits)"},
        {R"("children": [{"use": "Nowhere"}])", R"(T.json:2: T: there is no template or model "Nowhere")"},
        {R"("use": "T")", R"(T.json:2: there is no template or model "T")"},
        {R"("colour": 1)", R"(T.json:2: T: a node has no "colour")"},
    };
    for (const auto& [text, fault] : cases) {
        Packed packed({{"T.json", std::string("{ // the top\n") + text + "}"}});
        LogCapture log;
        auto loadedTemplate = Assets::Load<Template>("T");
        ASSERT_TRUE(loadedTemplate) << text;
        EXPECT_EQ(loadedTemplate->faults, std::vector<std::string>{fault});
        EXPECT_TRUE(log.Has(fault));
        EXPECT_TRUE(Instantiate(loadedTemplate)); // the rest of the template can still be used
    }

    Packed packed({{"Two.json", R"({"components": [{"type": "Cabin"}, {"type": "Lamp", "power": []}]})"},
                   {"Torn.json", "{\n\"name\": "}});
    EXPECT_EQ(Assets::Load<Template>("Two")->faults.size(), 3u); // reported all at once
    LogCapture log;
    EXPECT_FALSE(Assets::Load<Template>("Torn"));
    EXPECT_TRUE(log.Has("Torn.json:2: ")) << log.Text();
}
