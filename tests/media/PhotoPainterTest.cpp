/*
 * Checks the static painter that stamps brushes, lines and texts into a main and a record layer
 * over a photo and shows it all as one picture. The first tests call it directly on a canvas of
 * 200 by 60 and count or compare pixels; those on the screen drive its panels by taps and drags. A
 * paint call opens a stroke, lines are drawn in sections from frame to frame, and PaintEnd draws
 * the rest and bakes the stroke into the record layer. The fixtures deinitialize the painter,
 * since its state is shared by all tests.
 */
#include "config/DorvoCore.h"
#include "engine/assets/Scenes.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"
#include "media/paint/PainterManager.h"
#include "media/paint/panels/PaintLineTest.h"
#include "media/paint/panels/PaintPointTest.h"
#include "media/paint/panels/PaintTextTest.h"
#include "support/PanelControls.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

using Painter = Tolvane::PainterManager;
using enum Tolvane::ReturnType;

constexpr Color32 red{255, 0, 0}, green{0, 255, 0}, white{255, 255, 255};

Ref<Texture2D> plain(int width, int height, Color32 color) { return create<Texture2D>(Picture(width, height, color)); }

// The counter is unsigned because its square outgrows a signed int: the 530 by 97 picture has
// 51410 pixels, and 51410 squared is about 2.64 billion, which still fits into 32 bits.
Ref<Texture2D> noise(int width, int height) {
    Picture picture(width, height);
    for (std::uint32_t i = 0; Color32 & pixel : picture.pixels)
        ++i, pixel = {int(i * 37), int(i * i >> 3), int(i >> 2)};
    return create<Texture2D>(std::move(picture));
}

// Alpha falls by 25 with each pixel from the middle and reaches 0 at a distance of 8. The corners
// are 10.6 away, so without the max a negative number would be converted to a byte. Colour stays
// full even where alpha is 0.
Ref<Texture2D> softBrush(Color32 color) {
    Picture picture(16, 16, color);
    for (int y = 0; y < 16; ++y)
        for (int x = 0; x < 16; ++x)
            picture.at(x, y).a = std::uint8_t(std::max(200 - 25 * std::hypot(x - 7.5, y - 7.5), 0.0));
    return create<Texture2D>(std::move(picture));
}

// Reads the picture back from the render texture at each call, so a test can keep the result and
// compare it after further strokes.
Picture shown() { return Painter::GetFinalPaintRT()->picture(); }
int shownIn(Color32 color) { return int(std::ranges::count(shown().pixels, color)); }

struct PhotoPainterTest : ::testing::Test {
    PhotoPainterTest() { Folders::set({.packagedAssets = testing::contentFolder()}); }
    // Not part of the constructor, because some tests first look at the painter before it is
    // initialized or pick another undo depth. That the history can be cleared also shows that no
    // stroke is open.
    void begin(int undoDepth = 3) {
        ASSERT_EQ(Painter::Initialize(200, 60, undoDepth), Success);
        ASSERT_EQ(Painter::ClearUndoRedoState(), Success);
    }
    ~PhotoPainterTest() override { Painter::Deinitialize(); }

    // At scale 1 a stamp of this brush covers one pixel, so the number of red pixels is the number
    // of places stamped.
    Ref<Texture2D> dot = plain(1, 1, red);
};

TEST_F(PhotoPainterTest, RefusalsComeInOneOrderAndOpenNoStroke) {
    EXPECT_EQ(Painter::SetPaintTex2D(nullptr), NotInitialize);
    EXPECT_EQ(Painter::PaintLine_MainLayer(nullptr, {}, {}, 1, 1), NotInitialize);
    begin();
    // A second Initialize succeeds but changes nothing: the canvas keeps its 200 by 60 pixels
    // instead of becoming 5 by 5.
    EXPECT_EQ(Painter::Initialize(5, 5, 0), Success);
    EXPECT_EQ(shownIn(white), 200 * 60);
    EXPECT_EQ(Painter::PaintLine_MainRecordLayer(nullptr, dot, 1, 1, {}, {}), InputTexture2DIsNull);
    EXPECT_EQ(Painter::PaintText_RecordLayer(nullptr, nullptr), InputPainterTextHelperIsNull);
    EXPECT_EQ(Painter::PaintText_RecordLayer(SceneObject::make()->add<Tolvane::PainterTextHelper>(), nullptr),
              InputPainterTextHelperMeshIsNull);
    EXPECT_THROW(Painter::PaintLine_MainLayer(dot, {NAN, 0}, {}, 1, 1), ArgumentError);
    // None of the refused calls, nor the one that threw, has left a stroke open.
    EXPECT_EQ(Painter::PaintEnd(), AlreadyPaintEnd);
    EXPECT_EQ(Painter::Undo(), UndoEmpty);
    EXPECT_EQ(Painter::Redo(), RedoEmpty);

    EXPECT_EQ(Painter::PaintLine_MainLayer(dot, {}, {190, 0}, 1, 1), Success);
    // The null check comes before the check for an open stroke, so the answer differs from the one
    // for a real texture below.
    EXPECT_EQ(Painter::SetPaintTex2D(nullptr), InputTexture2DIsNull);
    for (auto answer : {Painter::SetPaintTex2D(dot), Painter::Undo(), Painter::Redo(), Painter::ClearUndoRedoState()})
        EXPECT_EQ(answer, NotPaintEnd);

    Ref<RenderTexture> display = Painter::GetFinalPaintRT();
    Painter::Deinitialize();
    // A Ref tests false once its object is destroyed, even while the test still holds it.
    EXPECT_FALSE(display);
    EXPECT_EQ(Painter::PaintEnd(), NotInitialize);
    begin(-1);
    // The line from above was still waiting for its first frame when the painter was taken down.
    // No red may turn up now, so its stamps must be gone with the old state.
    World::frame();
    EXPECT_EQ(shownIn(red), 0);
    Painter::PaintPoint_RecordLayer(dot, {5, 5}, 1, 1, 0);
    EXPECT_EQ(Painter::CanUndoNum(), 0);
}

TEST_F(PhotoPainterTest, ALineIsAStampOnEachPixelAndOneSectionAFrame) {
    begin();
    struct Case {
        Vector2 from, to;
        int section;
        std::vector<int> afterFrames;
    };
    // A line without length is one stamp. Any other leaves out its start and has a stamp for each
    // full pixel of its length: 0.5 gives none, 10.6 gives 10. A frame draws 75 stamps unless the
    // section minimum is higher, so 160 take three frames. With a minimum of 200 the first section
    // already runs past the right edge, and 190 of its stamps, on columns 10 to 199, are visible.
    // Coordinates end in .5 to hit the middle of a pixel.
    for (const Case& one : std::vector<Case>{{{9.5f, 9.5f}, {9.5f, 9.5f}, 0, {1, 1}},
                                             {{9.5f, 9.5f}, {10, 9.5f}, 0, {0, 0}},
                                             {{9.5f, 9.5f}, {20.1f, 9.5f}, 0, {10, 10}},
                                             {{9.5f, 9.5f}, {169.5f, 9.5f}, 20, {75, 150, 160, 160}},
                                             {{9.5f, 9.5f}, {159.5f, 9.5f}, 0, {75, 150, 150}},
                                             {{9.5f, 9.5f}, {1e9f, 9.5f}, 200, {190, 190}}}) {
        SCOPED_TRACE(one.to.x);
        Painter::SetLineSectionMinNum(one.section);
        Painter::PaintLine_MainLayer(dot, one.from, one.to, 1, 1);
        for (int stamps : one.afterFrames) {
            World::frame();
            EXPECT_EQ(shownIn(red), stamps);
        }
        // The stroke has to be closed before the history can be cleared. Clearing also wipes the
        // paint, which the next case needs, as it counts red from 0.
        Painter::PaintEnd();
        Painter::ClearUndoRedoState();
    }
    Painter::PaintLine_RecordLayer(dot, {0.5f, 0.5f}, {180.5f, 0.5f}, 1, 1);
    Painter::PaintEnd();
    EXPECT_EQ(shownIn(red), 180) << "the end draws what waits";
}

TEST_F(PhotoPainterTest, BakingUndoingRedoingAndErasingAreExactToThePixel) {
    begin();
    Painter::SetPaintTex2D(noise(530, 97));
    std::vector<Picture> steps{shown()};
    for (float y : {10, 20, 30, 40}) {
        Painter::PaintLine_MainRecordLayer(softBrush(red), softBrush(green), 1.3f, 0.05f, {5, y}, {140, 60 - y});
        Painter::ClearRecordLayer(softBrush(white), {y, 0}, {y * 2, 60}, 1);
        Painter::PaintPoint_MainLayer(plain(30, 30, green), {170, y}, 1.2f, 0.5f, 0.8f);
        // The frames let all waiting stamps be drawn before the picture is kept. Otherwise
        // PaintEnd would still add some, and the comparison after it would fail.
        for (int frame = 0; frame < 3; ++frame) World::frame();
        steps.push_back(shown());
        Painter::PaintEnd();
        EXPECT_TRUE(shown().pixels == steps.back().pixels);
        EXPECT_TRUE(Painter::GetRecordLayerPaintRT()->picture().pixels == steps.back().pixels) << "baked";
        EXPECT_FALSE(shown().pixels == steps[steps.size() - 2].pixels);
    }
    // Four strokes were made with a depth of 3, so the first can no longer be undone and steps[1]
    // is as far back as it goes. Redoing two of the three leaves one.
    for (int step : {3, 2, 1}) EXPECT_TRUE(Painter::Undo() == Success && shown().pixels == steps[step].pixels) << step;
    EXPECT_EQ(Painter::Undo(), UndoEmpty);
    for (int step : {2, 3}) EXPECT_TRUE(Painter::Redo() == Success && shown().pixels == steps[step].pixels) << step;
    EXPECT_EQ(Painter::CanRedoNum(), 1);

    // One stamp at scale 500 covers the whole canvas. It drops what could be redone at once,
    // before PaintEnd, and brings back the photo rather than an empty layer.
    Painter::ClearRecordLayer(dot, {100, 30}, {100, 30}, 500);
    EXPECT_EQ(Painter::CanRedoNum(), 0);
    Painter::PaintEnd();
    EXPECT_TRUE(shown().pixels == steps[0].pixels) << "erased";
}

TEST_F(PhotoPainterTest, WhatOthersDrawIntoALayerShowsWithTheNextStamp) {
    begin();
    // This goes past the painter, straight into its texture. After the stamp all 12000 pixels but
    // the one under the dot are green.
    Drawing::copy(plain(1, 1, green), Painter::GetRecordLayerPaintRT());
    Painter::PaintPoint_MainLayer(dot, {5.5f, 5.5f}, 1, 1, 0);
    EXPECT_EQ(shownIn(green), 200 * 60 - 1);
}

TEST_F(PhotoPainterTest, ASoftBrushLeavesNoDarkRim) {
    begin();
    // The ground is black with no alpha. Blending that mixed its colour in would darken the half
    // transparent edge of the stroke, so red has to stay 255 wherever there is any alpha.
    Painter::SetPaintTex2D(plain(1, 1, {0, 0, 0, 0}));
    Painter::PaintLine_MainLayer(softBrush(red), {20, 20}, {90, 40}, 1.7f, 0.1f);
    Painter::PaintEnd();
    int faint = 0;
    for (Color32 pixel : shown().pixels) {
        faint += pixel.a > 0 && pixel.a < 60;
        ASSERT_TRUE(pixel.a == 0 || pixel.r == 255);
    }
    // Makes sure that there was a faint rim to look at; without one the loop would pass with
    // nothing checked.
    EXPECT_GT(faint, 100);
}

TEST_F(PhotoPainterTest, AStampTurnsClockwiseAroundItsMiddleAndKeepsItsShape) {
    begin();
    Picture arrow(40, 4, red);
    for (int y = 0; y < 4; ++y) std::fill_n(arrow.row(y) + 30, 10, green);
    // A quarter turn makes the bar 4 wide and 40 high, from y 10 to 50. Its green right end now
    // points down and takes y 10 to 20. The area stays 160 pixels, which it would not if the turn
    // were stretched to the 200 by 60 canvas.
    Painter::PaintPoint_RecordLayer(create<Texture2D>(arrow), {100, 30}, 1, 1, 3.14159265f / 2);
    EXPECT_EQ(shown().at(100, 12), green);
    EXPECT_EQ(shown().at(100, 48), red);
    EXPECT_EQ(200 * 60 - shownIn(white), 40 * 4);
}

/// The painter below the UI camera.
struct PainterOnScreenTest : testing::UiTest {
    ~PainterOnScreenTest() override { Painter::Deinitialize(); }

    Ref<Tolvane::PainterTextHelper> addText() {
        Ref<SceneObject> object = SceneObject::makeRect("words", canvas->rectTransform());
        object->rectTransform()->setSizeDelta({300, 80});
        text = object->add<Text>();
        text->setText("Paint 画画");
        text->setFontSize(40);
        text->setColor(red);
        // The text lies over the panel and would otherwise take the drags meant for it.
        text->setHitTarget(false);
        return object->add<Tolvane::PainterTextHelper>();
    }
    template <class T>
    Ref<T> addPanel() {
        Ref<SceneObject> object = SceneObject::makeRect("panel", canvas->rectTransform());
        object->rectTransform()->setSizeDelta({640, 1136});
        Ref<T> panel = object->add<T>();
        panel->UICamera = DorvoCore::uiCamera;
        panel->rawImage = object->add<RawImage>();
        panel->brushEraser = plain(20, 20, white);
        panel->bgTex2D1 = panel->bgTex2D2 = plain(1, 1, white);
        return panel;
    }
    void push(const std::string& label) { frames(1), tap(testing::panelControl(label)), frames(1); }
    void stroke(Vector2 from, Vector2 to) { drag(from, to, 8), release(to); }

    Ref<Text> text;
};

TEST_F(PainterOnScreenTest, ATextIsPaintedExactlyWhereItIsSeen) {
    box("ground", {0, 0, 640, 1136});
    Ref<Tolvane::PainterTextHelper> words = addText();
    Painter::Initialize(640, 1136, 1);
    for (float degrees : {0, 25}) {
        // Fractions of a pixel, and then a slant, show any rounding in which the painted text
        // differs from the one on the screen. The canvas has the size of the UI, so pixels can be
        // compared one to one.
        text->rectTransform().setAnchoredPosition({-70.3f, 211.6f});
        text->transform().setLocalEulerAngles({0, 0, degrees});
        frames(2);
        Painter::ClearUndoRedoState();
        EXPECT_EQ(Painter::PaintText_RecordLayer(words, nullptr), InputUICameraIsNull);
        EXPECT_EQ(Painter::PaintText_RecordLayer(words, DorvoCore::uiCamera), Success);
        Painter::PaintEnd();
        Picture painted = shown();
        int apart = 0;
        // Red on white differs in green, so this channel alone tells the letters from the ground.
        for (std::size_t i = 0; i < painted.pixels.size(); ++i)
            apart += std::abs(painted.pixels[i].g - Screen::picture().pixels[i].g) > 2;
        EXPECT_EQ(apart, 0) << degrees;
        EXPECT_GT(shownIn(red), 200);
    }
}

TEST_F(PainterOnScreenTest, TheLinePanelPaintsErasesAndUndoes) {
    Ref<PaintLineTest> panel = addPanel<PaintLineTest>();
    panel->brush_main = panel->brush_effect1 = panel->brush_effect2 = panel->brush_effect3 = plain(4, 4, red);
    std::string warning;
    int listener = log::listen([&](const log::Line& line) {
        if (line.message.starts_with("PaintLine")) warning = line.message;
    });
    push("绘画Effect2");
    stroke({200, 300}, {500, 300});
    // The listener writes to a local string, so it has to go before the test ends.
    log::stopListening(listener);
    EXPECT_EQ(warning, "PaintLine PaintLine_MainRecordLayer error code:NotInitialize");

    // The panel has to initialize the painter before a background or a mode can have any effect.
    for (const char* label : {"系统初始化", "背景1", "绘画Effect2"}) push(label);
    stroke({200, 300}, {500, 300});
    EXPECT_EQ(shown().at(400, 300), red);
    push("擦除");
    stroke({400, 200}, {400, 400});
    EXPECT_EQ(shown().at(400, 300), white);
    push("撤销");
    // Read from the screen this time, which shows that the panel also displays what the painter
    // holds.
    EXPECT_EQ(Screen::picture().at(400, 300), red);
}

TEST_F(PainterOnScreenTest, ThePointPanelStampsItsBrushesInTurn) {
    Ref<PaintPointTest> panel = addPanel<PaintPointTest>();
    panel->brushEffect1 = panel->brushEffect2 = {plain(4, 4, red), plain(4, 4, green)};
    for (const char* label : {"系统初始化", "背景1", "图案2"}) push(label);
    stroke({100, 300}, {420, 300});
    // Three stamps of 4 by 4 in the order red, green, red.
    EXPECT_EQ(shownIn(red), 2 * 16);
    EXPECT_EQ(shownIn(green), 16);
}

TEST_F(PainterOnScreenTest, TheTextPanelPaintsItsPreviewAndItsTextAsOneStroke) {
    Ref<PaintTextTest> panel = addPanel<PaintTextTest>();
    panel->image1 = panel->image2 = plain(30, 30, green);
    Ref<SceneObject> preview = box("preview", {});
    // Removed at once, so that the RawImage can take its place on the same object.
    preview->get<Image>()->destroyNow();
    panel->opRawImage = preview->add<RawImage>();
    panel->painterTextHelper = addText();
    for (const char* label : {"系统初始化", "背景2", "图案1", "移动图案"}) push(label);
    stroke({500, 100}, {400, 200});
    push("重复");
    EXPECT_EQ(shown().at(400, 200), green);
    EXPECT_GT(shownIn(red), 200);
    // Preview and text are painted by one push, and one undo takes both back. The preview then
    // returns to the middle of the 640 by 1136 canvas.
    EXPECT_EQ(Painter::CanUndoNum(), 1);
    EXPECT_EQ(preview->rectTransform()->anchoredPosition(), Vector2(320, 568));
}

TEST_F(PainterOnScreenTest, EachPanelHasASceneInWhichItPaints) {
    for (auto [scene, mode, finish] : {std::tuple("paintLine", "绘画Effect1", ""),
                                       {"paintPoint", "图案2", ""},
                                       {"paintImage", "图案1", "重复"},
                                       {"paintText", "图案2", "重复"}}) {
        SCOPED_TRACE(scene);
        Scenes::open(scene);
        for (const char* label : {"系统初始化", "背景1", mode}) push(label);
        const Picture before = shown();
        stroke({300, 200}, {600, 200});
        // In the image and text scenes a drag only moves the preview, and this button paints it.
        // The other two paint during the drag and have an empty name here.
        if (*finish) push(finish);
        EXPECT_EQ(Painter::CanUndoNum(), 1);
        EXPECT_FALSE(shown().pixels == before.pixels);
        EXPECT_EQ(Screen::picture().at(450, 200), shown().at(450, 200));
    }
}

}  // namespace
}  // namespace dorvo
