#pragma once
#include <array>

#include "engine/ui/Graphic.h"
#include "engine/ui/events/HitFilter.h"

namespace dorvo {

/// The tutorial's dimming layer. It covers its rectangle and takes every press, but for a hole over its target, which
/// follows wherever that goes.
class HighlightMask : public MaskableGraphic, public HitFilter {
public:
    static void describe(ClassOf<HighlightMask>& it);

    /// None closes the hole.
    void SetTarget(const Ref<RectTransform>& target);

    bool isHit(Vector2 screenPoint, const Camera* camera) const override;
    /// After whatever moves the target in this frame.
    void onLateUpdate() override { refresh(); }

protected:
    void buildMesh(VertexList& mesh) override;

private:
    using Corners = std::array<Vector3, 2>;  // bottom left and top right
    void refresh();

    Ref<RectTransform> target_;
    Corners hole_{Vector3(0), Vector3(0)};
};

}  // namespace dorvo
