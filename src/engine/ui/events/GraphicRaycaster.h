#pragma once
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class Camera;

/// Makes the graphics of its canvas touchable, and those of the canvases below that have none of their own.
class GraphicRaycaster : public Component {
public:
    static void describe(ClassOf<GraphicRaycaster>& it);

    struct Hit {
        Ref<SceneObject> object;
        Ref<Camera> camera;  // through which it is seen; none when its canvas covers the screen by itself
    };
    /// What is touched at a point of the screen, front to back.
    std::vector<Hit> hits(Vector2 screenPoint) const { return find(screenPoint, this, false); }
    /// The same through all of them.
    static std::vector<Hit> allHits(Vector2 screenPoint) { return find(screenPoint, nullptr, false); }
    /// The topmost of those; its object is none when nothing is hit.
    static Hit firstHit(Vector2 screenPoint);

private:
    static std::vector<Hit> find(Vector2 screenPoint, const GraphicRaycaster* through, bool firstOnly);
};

}  // namespace dorvo
