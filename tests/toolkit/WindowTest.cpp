// Draws windows off-screen, and compares one with a stored picture. If its look was changed on purpose, check
// build/window.png and copy it to tests/toolkit/window.png.
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include <epoxy/gl.h>

#include "engine/frame/Runtime.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/services/Hardware.h"
#include "engine/services/Screen.h"
#include "engine/ui/CanvasCamera.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/SpriteMask.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/painting/CanvasPainter.h"
#include "tests/toolkit/Gallery.h"

using namespace engine;

namespace {

// Returns the share of pixels that differ by more than can be explained by different antialiasing.
double DifferentFraction(const Picture& a, const Picture& b) {
    if (a.width != b.width || a.height != b.height) return 1;
    size_t differentPixels = 0;
    for (size_t i = 0; i < a.rgba.size(); i += 4)
        for (size_t channel = 0; channel < 3; ++channel)
            if (std::abs(a.rgba[i + channel] - b.rgba[i + channel]) > 40) {
                ++differentPixels;
                break;
            }
    return static_cast<double>(differentPixels) / static_cast<double>(a.rgba.size() / 4);
}

class WindowTest : public testing::Test {
  protected:
    WindowTest() {
        Display::Open({.width = 960, .height = 480, .offscreen = true});
        Screen::Resized(960, 480);
        runtime = std::make_unique<Runtime>();
        auto cameraNode = Create("Camera");
        windowCamera = cameraNode->Add<Camera>();
        windowCamera->clear = Clear::Solid;
        windowCamera->layerMask = 0;
        windowCamera->background = Gallery::Hex("#1D3640");
        cameraNode->Add<CanvasCamera>();
        canvas = Create("Canvas")->Add<Canvas>();
        root = canvas->Rectangle();
    }
    ~WindowTest() override {
        runtime.reset();
        Display::Close();
    }

    std::unique_ptr<Runtime> runtime;
    Ref<Camera> windowCamera;
    Ref<Canvas> canvas;
    Ref<RectTransform> root;
    Gallery gallery{"tests/toolkit/sprites"};
};

TEST_F(WindowTest, LooksAsItShould) {
    auto panel = gallery.Picture(root, "slab", "#16303A", 60, 60, 1240, 900)->Get<RectTransform>();
    gallery.Label(panel, "Buy gold", 110, "#F6EEDC", 60, 30, 900, 120);
    auto paragraph =
        gallery.Label(panel, "Gold pays the <color=#FFC93C>entry fees</color> of your hunts. 开始狩猎", 64,
                      "#B4C6C8", 60, 180, 700, 300, TextAlign::Left, "text");
    paragraph->wrap = true;
    paragraph->vertical = TextVertical::Top;

    auto buyButton = gallery.MakeButton(panel, "#DDF247", "Buy", "#10222A", 110, 60, 640, 540, 200, true);
    PointerEvent press;
    buyButton->OnPointerDown(press);
    gallery.MakeButton(panel, "#DDF247", "Later", "#10222A", 110, 640, 640, 540, 200, true)->interactable =
        false;

    auto track = gallery.Picture(panel, "bar", "#10222A", 60, 500, 1120, 90);
    auto fill = gallery.Picture(track->Get<RectTransform>(), "bar", "#3590F0", 0, 0, 0, 0);
    fill->Rectangle()->Stretch(4, 4, 4, 4);
    auto slider = track->object->Add<Slider>();
    slider->fill = fill->Get<RectTransform>();
    slider->SetValue(0.4f);
    gallery.Label(panel, "20 / 40", 70, "#FFFFFF", 60, 500, 1120, 90, TextAlign::Centre)->outline = 6;

    // A rotated tag that a rectangle cuts off, and a picture that is masked by the sprite "slab".
    auto clippedArea = gallery.Node(root, 1360, 60, 740, 430);
    clippedArea->object->Add<RectMask>();
    auto tag = gallery.Picture(clippedArea, "tag_body", "#C792FF", 120, 60, 700, 200)->Get<RectTransform>();
    gallery.Label(tag, "Purple", 120, "#10222A", 120, 0, 500, 200);
    tag->transform->SetLocalEulerAngles({0, 0, 12});
    auto maskedArea = gallery.Node(root, 1360, 530, 430, 430);
    maskedArea->object->Add<SpriteMask>()->sprite = gallery.Load("slab");
    gallery.Picture(maskedArea, "", "#4FCB87", 0, 0, 430, 430);
    gallery.Picture(maskedArea, "chest", "#FF8440", -40, -40, 510, 510);
    auto fadedPicture = gallery.Picture(root, "diamond", "#FFFFFF", 1830, 560, 270, 270);
    fadedPicture->object->Add<CanvasGroup>()->alpha = 0.5f;
    fadedPicture->transform->SetLocalScale({1.2f, 1.2f, 1});

    runtime->Run(0.3);
    Picture screenshot = Display::Current()->Read();
    screenshot.Save("build/window.png");
    std::ifstream file("tests/toolkit/window.png", std::ios::binary);
    std::stringstream storedPicture;
    storedPicture << file.rdbuf();
    EXPECT_LT(DifferentFraction(screenshot, Picture::Read(storedPicture.str())), 0.005);
    EXPECT_LE(canvas->Painter().LastFrame().draws, 4);

    // Nothing is built again as long as nothing changes.
    runtime->Step();
    EXPECT_EQ(canvas->Painter().LastFrame().built, 0);
    EXPECT_EQ(canvas->Painter().LastFrame().placed, 0);
}

// Paints over the finished picture. The paint stays as long as the canvas isn't drawn again.
TEST_F(WindowTest, IsDrawnAgainOnlyWhenSomethingLooksDifferent) {
    auto square = gallery.Picture(root, "", "#C792FF", 100, 100, 300, 300);
    auto sceneCamera = Create("Below")->Add<Camera>(); // renders into a texture, for a scene in a window
    sceneCamera->target = std::make_shared<RenderTexture>(8, 8);
    sceneCamera->SetEnabled(false);
    auto stepRedraws = [&] {
        glBindFramebuffer(GL_FRAMEBUFFER, Display::Current()->Screen().Framebuffer());
        glClearColor(1, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        runtime->Step();
        return Display::Current()->Read().At(1, 1)[0] != 255;
    };
    runtime->Run(0.1);
    EXPECT_FALSE(stepRedraws());
    square->color.r = 0.5f;
    EXPECT_TRUE(stepRedraws());
    EXPECT_FALSE(stepRedraws());
    sceneCamera->SetEnabled(true);
    EXPECT_TRUE(stepRedraws());
    sceneCamera->SetEnabled(false);
    EXPECT_FALSE(stepRedraws());
    sceneCamera->Render();
    EXPECT_TRUE(stepRedraws());
    square->object->SetActive(false);
    EXPECT_TRUE(stepRedraws());
    Display::Current()->Resize(480, 240);
    EXPECT_TRUE(stepRedraws());
}

TEST_F(WindowTest, SkipsGraphicsBehindAnOpaquePicture) {
    gallery.Picture(root, "", "#C792FF", 100, 100, 300, 300);
    auto cover = gallery.Picture(root, "", "#16303A", -20, -20, 2300, 1200);
    gallery.Picture(root, "", "#4FCB87", 100, 100, 200, 200);
    auto countDrawnGraphics = [&] {
        runtime->Step();
        return canvas->Painter().LastFrame().graphics;
    };
    EXPECT_EQ(countDrawnGraphics(), 2);
    cover->color.a = 0.9f;
    EXPECT_EQ(countDrawnGraphics(), 3) << "it shines through";
    cover->color.a = 1;
    EXPECT_EQ(countDrawnGraphics(), 2);
    cover->transform->SetLocalPosition({300, 0, 0});
    EXPECT_EQ(countDrawnGraphics(), 3) << "it leaves an edge free";
}

// Paints the finished picture red. The next frame must draw only what has changed, so the rest stays red.
TEST_F(WindowTest, DrawsOnlyTheChangedPartsOfAWholePicture) {
    gallery.Picture(root, "", "#16303A", -20, -20, 2300, 1200);
    auto square = gallery.Picture(root, "", "#C792FF", 225, 225, 225, 225); // 100 to 200 pixels
    auto cameraImage = gallery.Node(root, 1800, 225, 225, 225)->object->Add<RawImage>();
    cameraImage->texture = std::make_shared<RenderTexture>(8, 8);
    auto sceneCamera = Create("Below")->Add<Camera>();
    sceneCamera->target = std::static_pointer_cast<RenderTexture>(cameraImage->texture);
    sceneCamera->depth = -1; // drawn before the windows
    sceneCamera->SetEnabled(false);
    runtime->Run(0.1);
    if (!Hardware::This().softwareRendering) GTEST_SKIP() << "a graphics card draws everything";

    // Samples beside and inside the square's first position, inside its second one, in the camera's picture
    // (`cameraImage`), and near the right edge.
    auto drawnSamples = [&] {
        glBindFramebuffer(GL_FRAMEBUFFER, Display::Current()->Screen().Framebuffer());
        glClearColor(1, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        runtime->Step();
        const Picture screenshot = Display::Current()->Read();
        std::string samples;
        for (int x : {90, 101, 198, 401, 850, 950}) samples += screenshot.At(x, 330)[0] == 255 ? '-' : '#';
        return samples;
    };
    EXPECT_EQ(drawnSamples(), "------");
    square->color.r = 0.5f;
    EXPECT_EQ(drawnSamples(), "-##---");
    square->Rectangle()->SetAnchoredPosition(square->Rectangle()->AnchoredPosition() + Vector2(675, 0));
    EXPECT_EQ(drawnSamples(), "-###--");
    sceneCamera->SetEnabled(true);
    EXPECT_EQ(drawnSamples(), "----#-");
    sceneCamera->SetEnabled(false);
    square->object->SetActive(false);
    EXPECT_EQ(drawnSamples(), "---#--");
    Display::Current()->Resize(961, 480);
    EXPECT_EQ(drawnSamples(), "######");
}

TEST_F(WindowTest, ALargePictureWithAHoleIsCompleteAfterAResizeAndOnANewDisplay) {
    gallery.Picture(root, "", "#00FF00", 0, 0, 2160, 1080);
    Picture frame(1300, 700, {1, 0, 0, 1});
    for (int y = 70; y < 630; ++y) std::fill_n(frame.At(130, y), 4 * 1040, 0);
    auto image = gallery.Picture(root, "", "#FFFFFF", 0, 0, 2160, 1080);
    image->sprite = Sprite::Of(std::move(frame));
    auto sampleColours = [&] { // samples from left to right, also on both sides of the frame's inner edges
        runtime->Step();
        const Picture screenshot = Display::Current()->Read();
        std::string colours;
        for (int x : {1, 94, 98, 240, 480, 861, 866, 958})
            colours += screenshot.At(x, 240)[0] > 127 ? 'r' : 'g';
        return colours;
    };
    EXPECT_EQ(sampleColours(), "rrggggrr");
    image->transform->SetLocalScale({0.5f, 0.5f, 1});
    EXPECT_EQ(sampleColours(), "gggrgggg") << "its left edge lies at 240";
    image->transform->SetLocalScale({1, 1, 1});
    Display::Close();
    Display::Open({.width = 960, .height = 480, .offscreen = true});
    sampleColours();
    EXPECT_EQ(sampleColours(), "rrggggrr");
}

TEST_F(WindowTest, ASceneIsDrawnOnlyWhereAFrameLeavesItOpen) {
    auto sceneCamera = Create("Scene")->Add<Camera>();
    sceneCamera->depth = -1;
    sceneCamera->samples = 4;
    Environment::Current()->skyMaterial = std::make_shared<Material>("Sky");
    Environment::Current()->skyMaterial->SetTint({0, 1, 0, 1});
    windowCamera->clear = Clear::Depth;
    Picture frame(1300, 700, {1, 0, 0, 1});
    for (int y = 70; y < 630; ++y) std::fill_n(frame.At(130, y), 4 * 1040, 0);
    auto image = gallery.Picture(root, "", "#FFFFFF", 0, 0, 2160, 1080);
    image->sprite = Sprite::Of(std::move(frame));
    auto sampleColours = [&] { // samples from left to right, also on both sides of the frame's inner edges
        runtime->Step();
        const Picture screenshot = Display::Current()->Read();
        std::string colours;
        for (int x : {1, 93, 98, 480, 861, 866, 958}) colours += screenshot.At(x, 240)[0] > 127 ? 'r' : 'g';
        return colours;
    };
    EXPECT_EQ(sampleColours(), "rrgggrr");
    EXPECT_NEAR(sceneCamera->visibleArea.x, 0.1f, 0.005f);
    EXPECT_NEAR(sceneCamera->visibleArea.Max().y, 0.9f, 0.01f);
    const int effectHandle = sceneCamera->onDrawn.Add([](Camera&) {});
    sampleColours();
    EXPECT_EQ(sceneCamera->visibleArea, Rect(0, 0, 1, 1)) << "an effect looks beyond";
    sceneCamera->onDrawn.Remove(effectHandle);
    image->color.a = 0.4f;
    EXPECT_EQ(sampleColours(), "ggggggg") << "the scene shines through";
    image->color.a = 1;
    image->transform->SetLocalScale({0.5f, 1, 1});
    EXPECT_EQ(sampleColours(), "ggggggg") << "it lies on both sides of the frame, too";
}

TEST_F(WindowTest, IsCompleteAroundAPictureThatNoCameraHasDrawnYet) {
    auto cameraImage = gallery.Node(root, 0, 0, 1000, 1000)->object->Add<RawImage>();
    cameraImage->texture = std::make_shared<RenderTexture>(8, 8, 1, RenderTexture::Format::Opaque);
    gallery.Picture(root, "", "#4FCB87", 0, 540, 540, 540); // in the lower left corner
    runtime->Step();
    const Picture screenshot = Display::Current()->Read();
    EXPECT_EQ(screenshot.At(10, 10)[1], 0xCB);
    EXPECT_EQ(screenshot.At(10, 470)[1], 0) << "empty so far";
}

TEST_F(WindowTest, ItsCameraSeesTheCanvasFromTheFront) {
    runtime->Step();
    Ref<Camera> camera = Camera::Main();
    EXPECT_EQ(Vector2(camera->WorldToScreen({0, 0, 0})), Vector2(480, 240));
    Vector3 corner = camera->ScreenToWorld({960, 480, 100});
    EXPECT_NEAR(corner.x, 1080, 0.01f);
    EXPECT_NEAR(corner.y, 540, 0.01f);
}

} // namespace
