#pragma once
#include <gtest/gtest.h>

#include "engine/scene/SceneObject.h"

namespace dorvo::testing {

/// A canvas on the whole screen that can be touched, and fingers to do it. The clock takes 1/30 s a frame.
class TouchScreen : public ::testing::Test {
protected:
    TouchScreen();
    /// While what its listeners note still stands.
    void TearDown() override;

    /// An image with its bottom left corner at a point of its parent, the canvas if none is given.
    Ref<SceneObject> box(const std::string& name, Rect place, const Ref<SceneObject>& parent = nullptr);

    void press(Vector2 point);
    void moveTo(Vector2 point);
    void release(Vector2 point);
    void tap(Vector2 point);
    /// From one point to the other in some steps, one a frame, without letting go.
    void drag(Vector2 from, Vector2 to, int steps = 5);
    void frames(int count);
    /// Whether something on the screen moves within so many frames.
    bool moves(int count);

    Ref<SceneObject> canvas;
};

}  // namespace dorvo::testing
