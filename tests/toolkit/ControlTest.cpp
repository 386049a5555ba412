// Tests the events of the controls, and where they place their parts.
#include <gtest/gtest.h>

#include "engine/frame/Runtime.h"
#include "engine/input/Input.h"
#include "engine/services/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/controls/Carousel.h"
#include "engine/ui/controls/ScrollArea.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/ToggleGroup.h"
#include "engine/ui/layout/GridGroup.h"
#include "engine/ui/layout/HorizontalGroup.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/SizeFitter.h"
#include "engine/ui/layout/VerticalGroup.h"

using namespace engine;

namespace {

class ControlTest : public testing::Test {
  protected:
    ControlTest() {
        Screen::Resized(2160, 1080);
        canvas = Create("Canvas")->Add<Canvas>();
    }
    Ref<RectTransform> Node(const char* name, Ref<RectTransform> parent, Vector2 size) {
        auto node = Create(name, parent ? parent->object : canvas->object);
        auto rect = node->Add<RectTransform>();
        rect->SetSizeDelta(size);
        return rect;
    }
    float TopEdge(const Ref<RectTransform>& rect) {
        return rect->transform->TransformPoint(Vector3(0, rect->LocalRect().Max().y, 0)).y;
    }

    Runtime runtime;
    Ref<Canvas> canvas;
};

TEST_F(ControlTest, ScrollAreasRestAtTheirStartAndReturnFromBeyondTheirEnds) {
    auto view = Node("view", nullptr, {400, 400});
    view->object->Add<Graphic>();
    auto area = view->object->Add<ScrollArea>();
    area->content = Node("content", view, {400, 100});
    int changeCount = 0;
    area->onChanged.Add([&](Vector2) { ++changeCount; });

    runtime.Step();
    EXPECT_FLOAT_EQ(TopEdge(area->content), 200); // shorter than the view: at its upper edge
    EXPECT_EQ(area->NormalizedPosition(), Vector2(0, 1));
    EXPECT_EQ(changeCount, 1);

    area->content->SetHeight(1000);
    area->SetVertical(1);
    runtime.Step();
    EXPECT_FLOAT_EQ(TopEdge(area->content), 200);
    EXPECT_EQ(changeCount, 2);
    runtime.Step();
    EXPECT_EQ(changeCount, 2);
    area->SetVertical(0);
    EXPECT_FLOAT_EQ(TopEdge(area->content), 800);

    // Content that is dragged 200 units beyond its end moves by less than that, and springs back.
    Input::Touch(0, TouchPhase::Began, {0, 0});
    runtime.Step();
    Input::Touch(0, TouchPhase::Moved, {0, 30});
    runtime.Step();
    Input::Touch(0, TouchPhase::Moved, {0, 200});
    runtime.Step();
    EXPECT_GT(TopEdge(area->content), 830);
    EXPECT_LT(TopEdge(area->content), 900);
    Input::Touch(0, TouchPhase::Ended, {0, 200});
    runtime.Run(1.5);
    EXPECT_NEAR(TopEdge(area->content), 800, 0.1f);
}

TEST_F(ControlTest, SlidersReportOnlyRealChanges) {
    auto track = Node("track", nullptr, {400, 40});
    track->object->Add<Graphic>();
    auto slider = track->object->Add<Slider>();
    auto fill = Node("fill", track, {0, 0});
    fill->Stretch(4, 4, 4, 4);
    slider->fill = fill;
    slider->smallestFill = 18;
    slider->maximum = 10;
    std::vector<float> reportedValues;
    slider->onChanged.Add([&](float value) { reportedValues.push_back(value); });

    slider->SetValue(5);
    slider->SetValue(5);
    slider->SetValue(50);
    slider->SetValueSilently(0);
    EXPECT_EQ(reportedValues, (std::vector<float>{5, 10}));
    EXPECT_EQ(fill->Width(), 0);
    slider->SetValueSilently(0.1f);
    EXPECT_EQ(fill->Width(), 18);
    slider->SetValueSilently(5);
    EXPECT_EQ(fill->Width(), 196);
    track->SetWidth(808);
    EXPECT_EQ(fill->Width(), 400);

    // A slider without a handle ignores touches.
    track->SetWidth(400);
    reportedValues.clear();
    auto tap = [&](float x) {
        Input::Touch(0, TouchPhase::Began, {x, 0});
        Input::Touch(0, TouchPhase::Ended, {x, 0});
        runtime.Step();
    };
    tap(100);
    EXPECT_TRUE(reportedValues.empty());
    slider->handle = Node("handle", track, {72, 80});
    tap(100);
    EXPECT_EQ(reportedValues, std::vector<float>{7.5f});
}

TEST_F(ControlTest, OneToggleOfAGroupIsOn) {
    auto group = Node("group", nullptr, {100, 100})->object->Add<ToggleGroup>();
    std::string reportedChanges;
    std::vector<Ref<Toggle>> toggles;
    for (const char* name : {"a", "b", "c"}) {
        auto object = Create(name, group->object);
        object->SetActive(false);
        auto toggle = object->Add<Toggle>();
        toggle->group = group;
        toggle->onChanged.Add([&reportedChanges, name](bool isOn) {
            reportedChanges += name + std::string(isOn ? "+ " : "- ");
        });
        object->SetActive(true);
        toggles.push_back(toggle);
    }
    toggles[0]->Set(true);
    toggles[1]->Set(true);
    toggles[1]->Set(false); // ignored, because one has to stay on
    EXPECT_EQ(reportedChanges, "a+ a- b+ ");
    toggles[2]->SetSilently(true);
    EXPECT_EQ(reportedChanges, "a+ a- b+ ");
    EXPECT_EQ(group->On(), toggles[2]);
}

TEST_F(ControlTest, InnerGroupsAreLaidOutFirst) {
    // A list whose rows are as wide as their content.
    auto list = Node("list", nullptr, {500, 0});
    auto columnLayout = list->object->Add<VerticalGroup>();
    columnLayout->padding = {10, 20, 10, 30};
    columnLayout->spacing = 5;
    columnLayout->alignment = Alignment::UpperCentre;
    auto fitter = list->object->Add<SizeFitter>();
    fitter->height = Fit::Preferred;
    std::vector<Ref<RectTransform>> rows;
    for (int i = 0; i < 3; ++i) {
        auto row = Node("row", list, {0, 40});
        auto rowLayout = row->object->Add<HorizontalGroup>();
        rowLayout->spacing = 4;
        row->object->Add<SizeFitter>()->width = Fit::Preferred;
        for (int j = 0; j <= i; ++j) Node("item", row, {30, 30});
        rows.push_back(row);
    }
    runtime.Step();
    EXPECT_EQ(list->Height(), 20 + 30 + 3 * 40 + 2 * 5);
    EXPECT_EQ(rows[2]->Width(), 3 * 30 + 2 * 4);
    EXPECT_FLOAT_EQ(rows[0]->transform->Position().x, 0);
    EXPECT_FLOAT_EQ(TopEdge(rows[1]), TopEdge(list) - 65);

    rows[0]->object->SetActive(false);
    runtime.Step();
    EXPECT_FLOAT_EQ(TopEdge(rows[1]), TopEdge(list) - 20);

    columnLayout->padding.y = 420;
    RebuildNow(list);
    EXPECT_FLOAT_EQ(TopEdge(rows[1]), TopEdge(list) - 420);
}

TEST_F(ControlTest, SpaceIsSharedByTheRequestedSizes) {
    auto line = Node("line", nullptr, {300, 50});
    auto group = line->object->Add<HorizontalGroup>();
    group->controlsWidth = group->controlsHeight = true;
    auto a = Node("a", line, {0, 0}), b = Node("b", line, {0, 0});
    auto sizesA = a->object->Add<LayoutElement>(), sizesB = b->object->Add<LayoutElement>();
    sizesA->preferredWidth = 100;
    sizesA->minWidth = 50;
    sizesB->preferredWidth = 100;
    sizesB->flexibleWidth = 1;
    runtime.Step();
    EXPECT_EQ(a->Width(), 100);
    EXPECT_EQ(b->Width(), 200);
    line->SetWidth(125); // halfway between the minimum and the preferred width of both
    runtime.Step();
    EXPECT_EQ(a->Width(), 75);
    EXPECT_EQ(b->Width(), 50);
}

TEST_F(ControlTest, GridsFillRowAfterRow) {
    auto grid = Node("grid", nullptr, {340, 0});
    auto group = grid->object->Add<GridGroup>();
    group->cellSize = {100, 50};
    group->spacing = {20, 10};
    grid->object->Add<SizeFitter>()->height = Fit::Preferred;
    std::vector<Ref<RectTransform>> cells;
    for (int i = 0; i < 4; ++i) cells.push_back(Node("cell", grid, {0, 0}));
    runtime.Step();
    EXPECT_EQ(grid->Height(), 110);
    EXPECT_EQ(cells[3]->AnchoredPosition(), Vector2(50, -85));
    EXPECT_EQ(cells[2]->AnchoredPosition(), Vector2(290, -25));
}

class TestCell : public CarouselCell {
  public:
    int shownItem = -1;
    float position = -1;
    void ShowItem(int item) override { shownItem = item; }
    void UpdatePosition(float newPosition) override { position = newPosition; }
};

TEST_F(ControlTest, TheCarouselSnapsAndReusesItsCells) {
    auto view = Node("view", nullptr, {1000, 400});
    view->object->Add<Graphic>();
    auto templateCell = Node("cell", view, {300, 300})->object->Add<TestCell>();
    auto carousel = view->object->Add<Carousel>();
    carousel->cell = templateCell;
    carousel->OnCreated();
    std::vector<int> selectedItems;
    carousel->onSelected.Add([&](int index) { selectedItems.push_back(index); });
    carousel->SetCount(20);
    carousel->JumpTo(5);
    runtime.Step();
    auto middleCell = carousel->CellOf(5).As<TestCell>();
    ASSERT_TRUE(middleCell);
    EXPECT_EQ(middleCell->shownItem, 5);
    EXPECT_FLOAT_EQ(middleCell->position, 0.5f);
    EXPECT_FLOAT_EQ(carousel->CellOf(6).As<TestCell>()->position, 0.8f);
    EXPECT_EQ(middleCell->object->SiblingIndex(), middleCell->object->Parent()->ChildCount() - 1);

    // Dragging the cells to the left by a little more than half a cell selects the next item.
    Input::Touch(0, TouchPhase::Began, {200, 0});
    runtime.Step();
    for (int x = 160; x >= 0; x -= 10) {
        Input::Touch(0, TouchPhase::Moved, {x, 0});
        runtime.Step();
    }
    runtime.Run(0.5);
    Input::Touch(0, TouchPhase::Ended, {0, 0});
    runtime.Run(0.5);
    EXPECT_EQ(carousel->Selected(), 6);
    EXPECT_FLOAT_EQ(carousel->Position(), 6);

    Input::Wheel({0, -1}, {0, 0});
    runtime.Step();
    EXPECT_EQ(carousel->Selected(), 7);
    for (int i = 0; i < 10; ++i) { // two fingers on a touchpad, almost horizontal
        Input::Wheel({-0.1f, i % 2 ? 0.02f : -0.02f}, {0, 0});
        runtime.Step();
    }
    EXPECT_EQ(carousel->Selected(), 6);

    runtime.Run(0.5);
    // Each swipe moves on by one item: a short flick, the same with a low frame rate, and a long swipe.
    const struct {
        int frames, unitsPerFrame; // canvas units to the left
        double secondsPerFrame;
    } swipes[] = {{4, 20, 1 / 60.0}, {2, 40, 1 / 30.0}, {9, 40, 1 / 60.0}};
    for (const auto& [frames, unitsPerFrame, secondsPerFrame] : swipes) {
        Input::Touch(0, TouchPhase::Began, {0, 0});
        for (int frame = 1; frame <= frames; ++frame) {
            runtime.Step(secondsPerFrame);
            Input::Touch(0, TouchPhase::Moved, {-unitsPerFrame * frame, 0});
        }
        Input::Touch(0, TouchPhase::Ended, {-unitsPerFrame * frames, 0});
        runtime.Run(0.5);
    }
    EXPECT_EQ(carousel->Selected(), 9);

    carousel->ScrollTo(19);
    runtime.Run(0.5);
    EXPECT_EQ(selectedItems, (std::vector<int>{5, 6, 7, 6, 7, 8, 9, 19}));
    EXPECT_LE(carousel->Cells().size(), 5u);
    EXPECT_EQ(carousel->CellOf(19).As<TestCell>()->shownItem, 19);
}

} // namespace
