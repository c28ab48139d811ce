/*
 * Checks a static painter that makes a still photo flow along drawn strokes while pinned places
 * stand still. The fixture sets up a photo of 240 by 240, and the tests draw strokes, pins or
 * clears and compare the frame for a given time with the photo, pixel by pixel. An edit is a run
 * of calls closed by PaintEnd, and that run is one step for undo and redo. The painter's state is
 * shared by all tests, so the fixture's destructor takes it down before the next one starts.
 */
#include <gtest/gtest.h>

#include "engine/drawing/Texture2D.h"
#include "engine/files/Folders.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "media/magicphoto/MagicPhotoManager.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

using Magic = Tolvane::MagicPhotoManager;
using enum Tolvane::ReturnType;
using Pixels = std::vector<Color32>;

/// A fine pattern of blue shows every motion, and a red cross through the middle its way.
struct MagicPhotoTest : ::testing::Test {
    MagicPhotoTest() {
        Folders::set({.packagedAssets = testing::contentFolder()});
        // Blue has five levels from 0 to 240. One pixel along a row moves it on by two levels and
        // one along a column by three, so neighbours there always differ.
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x)
                photo.at(x, y) = {x == 120 || y == 120 ? 255 : 0, 0, (x * 7 + y * 13) % 5 * 60};
        // Holds only when the test before has deinitialized the painter.
        EXPECT_EQ(Magic::PaintProtect({}), NotInitialize);
        Magic::Initialize(side, side, 1);
        Magic::SetPaintTex2D(create<Texture2D>(photo));
    }
    ~MagicPhotoTest() override { Magic::Deinitialize(); }

    static Picture frame(float time = 0.2f) { return Magic::GetFinalPaintRTByTime(time)->picture(); }
    static void hideMarks() { Magic::ShowTravelLayer(false), Magic::ShowProtectLayer(false); }
    static void stroke(Vector2 from, Vector2 to) { Magic::PaintTravel(from, to, 10), Magic::PaintEnd(); }
    // All points go in before the one PaintEnd, so they are undone together.
    static void pin(std::vector<Vector2> points) {
        for (Vector2 point : points) Magic::PaintProtect(point);
        EXPECT_EQ(Magic::PaintEnd(), Success);
    }
    bool moves(int x, int y) const { return frame().at(x, y) != photo.at(x, y); }

    static constexpr int side = 240;
    Picture photo{side, side};
};

TEST_F(MagicPhotoTest, ThePhotoFlowsAlongAStrokeAndNowhereElse) {
    hideMarks();
    EXPECT_TRUE(frame(123.4f).pixels == photo.pixels);
    stroke({40, 60}, {200, 60});
    stroke({200, 220}, {200, 100});
    EXPECT_TRUE(frame(0).pixels == photo.pixels);
    Picture later = frame();
    // The cross was at 120. Red at x 122 and at y 118 means that it went two pixels along each
    // stroke; y grows upwards, so from 220 to 100 is down.
    EXPECT_GT(later.at(122, 60).r, 150) << "to the right";
    EXPECT_GT(later.at(200, 118).r, 150) << "down";
    for (int y = 100; y < side; ++y) ASSERT_TRUE(std::equal(later.row(y), later.row(y) + 80, photo.row(y))) << y;
}

TEST_F(MagicPhotoTest, TrianglesThatNoStrokeCrossesStandStill) {
    hideMarks();
    stroke({20, 10}, {220, 10});
    stroke({130, 135}, {220, 135});
    // The stroke starts at 130, yet 116 is dragged along too, until the pins put it into a
    // triangle that ends at 125.
    EXPECT_TRUE(moves(116, 135));
    pin({{125, 100}, {125, 170}, {60, 135}});
    EXPECT_FALSE(moves(116, 135));
    EXPECT_TRUE(moves(170, 135));
    Magic::Clear({60, 135}, 5), Magic::Clear({125, 170}, 5), Magic::Clear({125, 100}, 5), Magic::PaintEnd();
    EXPECT_TRUE(moves(116, 135));
}

TEST_F(MagicPhotoTest, EveryStepOfTheLogComesBackToThePixel) {
    std::vector<Pixels> steps{frame().pixels};
    auto step = [&] {
        steps.push_back(frame().pixels);
        EXPECT_FALSE(steps.back() == steps[steps.size() - 2]) << steps.size();
    };
    stroke({130, 135}, {220, 135}), step();
    pin({{125, 100}, {125, 170}, {60, 135}}), step();
    pin({{112, 135}}), step();  // its triangles set free what was frozen
    // Two speeds before one PaintEnd make one step, and 1.5 is held to 1.
    Magic::SetTravelSpeed(0.5f), Magic::SetTravelSpeed(1.5f), Magic::PaintEnd(), step();
    EXPECT_EQ(Magic::GetCurFlowSpeed(), 1);
    stroke({30, 30}, {90, 200}), step();
    Magic::Clear({140, 135}, 30), Magic::PaintEnd(), step();

    EXPECT_EQ(Magic::CanUndoNum(), 6) << "the depth that was asked for is no limit";
    for (int i = 5; i >= 0; --i) EXPECT_TRUE(Magic::Undo() == Success && frame().pixels == steps[i]) << i;
    EXPECT_EQ(Magic::Undo(), UndoEmpty);
    EXPECT_FLOAT_EQ(Magic::GetCurFlowSpeed(), 0.3f);
    EXPECT_FALSE(Magic::checkIsHasTravelOp());
    for (int i = 1; i <= 6; ++i) EXPECT_TRUE(Magic::Redo() == Success && frame().pixels == steps[i]) << i;
    Magic::Undo(), Magic::Undo();
    // A new operation drops the two steps that could be redone, even before its PaintEnd.
    Magic::Clear({}, 0);
    EXPECT_EQ(Magic::CanRedoNum(), 0);
}

TEST_F(MagicPhotoTest, AStrokeHasItsPointsEvenlyApartWhateverItsSegments) {
    for (float x = 100; x < 132; x += 4) Magic::PaintTravel({x, 50}, {x + 4, 50}, 10);
    EXPECT_FALSE(Magic::checkIsHasTravelOp());
    Magic::PaintEnd();
    for (float x = 98; x < 135; ++x) {
        // The stroke goes when one of its points is hit, and those are at 100, 110, 120 and 130,
        // though the segments were 4 long. A clear that hits nothing is a step as well, or Undo
        // would take back the stroke itself.
        Magic::Clear({x, 50}, 0.5f), Magic::PaintEnd();
        EXPECT_EQ(Magic::checkIsHasTravelOp(), int(x) % 10 != 0) << x;
        Magic::Undo();
    }
}

TEST_F(MagicPhotoTest, AnOperationShutsOutOthersAndAlwaysEnds) {
    // Pins on the border, outside the photo and twice in one place are all taken without an error.
    pin({{0, 100}, {-50, -50}, {side, side}, {80, 80}, {80, 80}, {999, 20}});
    EXPECT_EQ(Magic::PaintEnd(), AlreadyPaintEnd);
    EXPECT_EQ(Magic::PaintTravel({5, 5}, {5, 5}, 1), Success);
    // Null is refused before the open stroke is looked at.
    EXPECT_EQ(Magic::SetPaintTex2D(nullptr), InputTexture2DIsNull);
    for (auto answer : {Magic::PaintProtect({}), Magic::Clear({}, 9), Magic::SetTravelSpeed(1), Magic::Undo(),
                        Magic::Redo(), Magic::ClearUndoRedoState(), Magic::SetPaintTex2D(Texture2D::white())})
        EXPECT_EQ(answer, NotPaintEnd);
    EXPECT_EQ(Magic::GetCurOprateType(), Tolvane::MagicPhotoOperateType::Travel);
    Magic::ShowProtectLayer(false);

    Magic::Deinitialize();  // in the middle of the stroke
    EXPECT_EQ(Magic::Initialize(3, 2, 0), Success);
    // The switch outlives Deinitialize, the open stroke does not.
    EXPECT_FALSE(Magic::IsProtectLayerShow());
    EXPECT_EQ(Magic::PaintEnd(), AlreadyPaintEnd);
    Magic::SetPaintTex2D(Texture2D::white());
    stroke({0, 0}, {3, 2});
    pin({{3, 2}});
    EXPECT_EQ(Magic::CanUndoNum(), 2);
    EXPECT_EQ(frame().width(), 3);
}

TEST_F(MagicPhotoTest, FramesMoveItsTimeUnlessThatIsSwitchedOff) {
    Clock::setStep(0.125);
    World::frame();
    Magic::SetPaintTex2D(create<Texture2D>(photo));
    stroke({40, 60}, {200, 60});
    Pixels second = frame(0.25f).pixels, far = frame(7).pixels;
    EXPECT_FALSE(Magic::EnableSystemUpdate(false));
    World::frame();
    EXPECT_TRUE(Magic::GetFinalPaintRT()->picture().pixels == far);
    EXPECT_TRUE(Magic::EnableSystemUpdate(true));
    // Two frames of 0.125 s make the 0.25 s of second; asking for time 7 did not move the
    // painter's own time.
    World::frame(), World::frame();
    EXPECT_TRUE(Magic::GetFinalPaintRT()->picture().pixels == second);
}

}  // namespace
}  // namespace dorvo
