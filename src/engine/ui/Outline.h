#pragma once
#include "engine/ui/Shadow.h"

namespace dorvo {

/// A shadow to all four corners.
class Outline : public Shadow {
public:
    static void describe(ClassOf<Outline>& it);

    void modifyMesh(VertexList& mesh) override;
};

}  // namespace dorvo
