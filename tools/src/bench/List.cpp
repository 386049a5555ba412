#include <epoxy/gl.h>

#include "engine/assets/Assets.h"
#include "engine/frame/Runtime.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/services/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasCamera.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/ScrollArea.h"
#include "engine/ui/layout/SizeFitter.h"
#include "engine/ui/layout/VerticalGroup.h"
#include "tools/src/bench/Figure.h"

using namespace engine;

FIGURE("laying out and drawing a scrolling list of 200 rows", 2) {
    Runtime runtime;
    Screen::Resized(1280, 720);
    Display::Open({.width = 1280, .height = 720, .offscreen = true});
    Assets::OpenBuiltIn("build/package/builtin");
    auto camera = Create("camera");
    camera->Add<Camera>()->clear = Clear::Solid;
    camera->Add<CanvasCamera>();

    auto canvas = Create("canvas");
    canvas->Add<Canvas>();
    auto viewport = Create("view", canvas);
    viewport->Add<RectTransform>()->SetSizeDelta({900, 900});
    viewport->Add<RectMask>();
    auto content = Create("content", viewport);
    auto contentRect = content->Add<RectTransform>();
    contentRect->SetAnchors({0, 1}, {1, 1});
    contentRect->SetPivot({0.5f, 1});
    contentRect->SetSizeDelta({0, 0});
    content->Add<VerticalGroup>()->spacing = 8;
    content->Add<SizeFitter>()->height = Fit::Preferred;
    std::vector<Ref<Text>> labels;
    for (int i = 0; i < 200; ++i) {
        auto row = Create("row", content);
        row->Add<RectTransform>()->SetSizeDelta({880, 90});
        row->Add<Image>()->color = {0.15f, 0.3f, 0.35f, 1};
        auto label = Create("label", row);
        label->Add<RectTransform>()->Stretch(20, 0, 20, 0);
        labels.push_back(label->Add<Text>());
        labels.back()->text = "Rifle number " + std::to_string(i);
    }
    auto scrollArea = viewport->Add<ScrollArea>();
    scrollArea->content = contentRect;

    runtime.Run(0.2);
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        scrollArea->SetVertical(1 - static_cast<float>(frame % 500) / 500);
        labels[static_cast<size_t>(frame) % labels.size()]->text = "Changed " + std::to_string(frame);
        labels[static_cast<size_t>(frame) % labels.size()]->object->Parent()->Get<RectTransform>()->SetHeight(
            90 + static_cast<float>(frame % 2));
        runtime.Step();
        glFinish();
    }
    Display::Current()->SavePicture("build/bench-list.png");
    Display::Close();
}
