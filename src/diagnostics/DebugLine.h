#pragma once
#include <limits>

#include "engine/scene/Component.h"

namespace dorvo {

/// Shows places and rays of the world for a while, as lines that are so many pixels wide at any distance. Without a
/// main camera nothing is drawn. The component stands on such a line and destroys it when its time is up.
class DebugLine : public Component {
public:
    static void describe(ClassOf<DebugLine>& it);

    /// Without a duration it shows for one frame. Drawn in a step of the physics, it goes by their clock.
    static void DrawLine(Vector3 start, Vector3 end, Color color = {}, float duration = 0, float width = 1);
    static void DrawRay(Vector3 start, Vector3 direction, Color color = {}, float duration = 0, float width = 1) {
        DrawLine(start, start + direction, color, duration, width);
    }
    /// How high a pixel is in the world, so far from the main camera.
    static float CalcPixelHeightAtDist(float distance);

    void onCreated() override;
    void onUpdate() override;

    double destroy_time = std::numeric_limits<float>::max();
    double fixed_destroy_time = std::numeric_limits<float>::max();

private:
    void onFixedStep();
};

}  // namespace dorvo
