/*
 * Draws trails with a finger or the mouse while the trail camera is open and examines the pictures
 * that the game sends out. Each picture arrives as encoded bytes in an event and is decoded into a
 * list, where the tests compare single pixels. Opening the camera comes first, and a delivered
 * trail stops it, so it must be opened again for another.
 */
#include <gtest/gtest.h>

#include "config/DorvoCore.h"
#include "core/DorvoBehaviour.h"
#include "core/EventDispatcher.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

class DrawLineTest : public testing::UiTest {
protected:
    void SetUp() override {
        DorvoBehaviour::appEvents()->addEventListener("OnSendTrailTextureEvent", [this](DorvoEvent& event) {
            trails.push_back(Picture::decode(event.data.bytes()).value());
        });
        ASSERT_EQ(lua("main = GameMain.Instance(); main:OpenTrailCamera()"), "");
    }
    /// What the last trail has at a point of the screen.
    std::string at(int x, int y) const {
        // Reads the last picture, so at least one trail must have been delivered.
        const Color32 pixel = trails.back().at(x, y);
        if (pixel.a == 0) return "nothing";
        return pixel == Color32{0, 0, 0, 255} ? "black" : pixel == Color32{0, 255, 0, 255} ? "green" : "other";
    }

    std::vector<Picture> trails;
};

TEST_F(DrawLineTest, AFingersTrailIsDeliveredWhereItWasDrawn) {
    tap({100, 100});
    EXPECT_TRUE(trails.empty());
    drag({100, 900}, {500, 900});
    // Closing in the middle of a stroke throws it away, so the release that follows delivers
    // nothing.
    lua("main:CloseTrailCamera()");
    EXPECT_FALSE(DorvoCore::trailCam->target());
    release({500, 900});
    EXPECT_TRUE(trails.empty());

    lua("main:OpenTrailCamera()");
    drag({100, 800}, {500, 800});
    // Losing the focus takes the finger off without a release, and that stroke must not show up in
    // the next trail.
    World::setFocused(false), World::setFocused(true);
    frames(1);
    drag({100, 100}, {600, 600});
    release({600, 600});
    ASSERT_EQ(trails.size(), 1u);
    EXPECT_EQ(at(400, 400), "black");
    EXPECT_EQ(at(400, 430), "nothing");
    EXPECT_EQ(at(400, 900), "nothing");  // the one that was cut short
    EXPECT_EQ(at(400, 800), "nothing");  // the one whose finger the system took away
    EXPECT_FALSE(DorvoCore::trailCam->isRunning());

    // The camera stopped after its delivery, so this stroke leaves the count at one.
    drag({100, 100}, {600, 600});
    release({600, 600});
    EXPECT_EQ(trails.size(), 1u);
}

TEST_F(DrawLineTest, TheMouseDrawsInGreenAndOnlyInItsArea) {
    Input::mouseMove({300, 50});
    Input::mouseDown(1);
    // A frame after each move lets every position be drawn. The list steps over both borders of
    // the area, so the line exists at 185 and 930 but not at 170 or 945.
    for (float y : {50, 179, 180, 500, 936, 937, 1100}) Input::mouseMove({300, y}), frames(1);
    EXPECT_TRUE(trails.empty());
    Input::mouseUp(1);
    frames(1);
    ASSERT_EQ(trails.size(), 1u);
    EXPECT_EQ(at(300, 170) + " " + at(300, 185) + " " + at(300, 930) + " " + at(300, 945),
              "nothing green green nothing");
}

}  // namespace
}  // namespace dorvo
