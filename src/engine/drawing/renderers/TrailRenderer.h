#pragma once
#include <vector>

#include "engine/drawing/renderers/LineRenderer.h"

namespace dorvo {

/// A band through the places where its object has lately been. It starts at the object.
class TrailRenderer : public LineRenderer {
public:
    static void describe(ClassOf<TrailRenderer>& it);

    void clear();
    void onLateUpdate() override;

    float time = 5;  // seconds for which a place stays
    float minVertexDistance = 0.1f;

private:
    struct Mark {
        Vector3 place;
        double made;
    };
    std::vector<Mark> marks_;  // the oldest first
};

}  // namespace dorvo
