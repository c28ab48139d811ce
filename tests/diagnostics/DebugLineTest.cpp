/*
 * Draws debug lines in front of the battle camera, then checks their width on the rendered picture
 * and the number of frames they last. Lines are components in the world, so counting them tells
 * which are still there. A line drawn in a normal frame ends by the frame clock, one drawn in a
 * physics step by the physics clock.
 */
#include "config/DorvoCore.h"
#include "diagnostics/DebugLine.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/physics/FixedStep.h"
#include "engine/scene/World.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

class DebugLineTest : public testing::UiTest {
protected:
    static std::size_t lines() { return World::findAll<DebugLine>().size(); }
};

TEST_F(DebugLineTest, ItIsAsManyPixelsWideAtBothEndsAndGoesInTime) {
    Ref<Camera> camera = DorvoCore::battleMiddleCam;
    camera->setEnabled(true);
    camera->fieldOfView = 90;
    camera->setViewport({0, 0, 1, 1000 / 1136.0f});
    camera->setDepth(100);
    camera->transform().setPosition({0, 0, 0});
    // At 90 degrees the view is 20 units high at distance 10, spread over 1000 pixels.
    EXPECT_FLOAT_EQ(DebugLine::CalcPixelHeightAtDist(10), 0.02f);

    EXPECT_EQ(lua(R"(DebugLine.DrawRay(Vector3(-1, 0, 10), Vector3(5, 0, 30), Color(0, 1, 0), 1, 8)
                     DebugLine.DrawLine(Vector3(0, 9, 10), Vector3(1, 9, 10)))"),
              "");
    frames(1);
    // The second line was given no duration and has already gone.
    EXPECT_EQ(lines(), 1u);
    // The ray runs from (-1, 0, 10) to (4, 0, 40), which lands 50 pixels left and right of the
    // centre at 320. Both columns lie 5 pixels inside its ends, one near and one far.
    for (int x : {275, 365}) {
        int green = 0;
        for (int y = 480; y < 520; ++y) green += Screen::picture().at(x, y) == Color32(0, 255, 0);
        EXPECT_EQ(green, 8) << x;
    }
    frames(28);
    EXPECT_EQ(lines(), 1u);
    frames(3);
    EXPECT_EQ(lines(), 0u);

    camera->setEnabled(false);
    DebugLine::DrawLine({0, 0, 0}, {1, 1, 1});
    // Neither part can be negative, so the sum is 0 only if no line was made and the height is 0.
    EXPECT_EQ(lines() + DebugLine::CalcPixelHeightAtDist(10), 0);
}

/// Draws one line, in the first step of the physics that it gets.
struct Stepper : Component {
    static void describe(ClassOf<Stepper>& it) { it.extends<Component>(); }
    void onStart() override { FixedStep::listen(this, &Stepper::step); }
    void step() {
        DebugLine::DrawLine({0, 0, 0}, {1, 1, 1}, {}, 0.5f);
        // Stops further steps, so a single line is drawn.
        setEnabled(false);
    }
};

TEST_F(DebugLineTest, OneDrawnInAStepOfThePhysicsGoesByTheirClock) {
    DorvoCore::battleMiddleCam->setEnabled(true);
    SceneObject::make("stepper")->add<Stepper>();
    frames(14);
    ASSERT_EQ(lines(), 1u);
    // The time on the frame clock is put out of reach, leaving the end to the physics.
    EXPECT_GT(World::find<DebugLine>()->destroy_time, 1e38);
    frames(4);
    EXPECT_EQ(lines(), 0u);
}

}  // namespace
}  // namespace dorvo
