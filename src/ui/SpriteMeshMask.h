#pragma once
#include "engine/scene/RectTransform.h"

namespace dorvo {

class Material;

/// Clips the sprite or graphic on its object to a rectangle of the UI. It does so through the material: everything that
/// shares that is clipped by the rectangle written last.
class SpriteMeshMask : public Component {
public:
    static void describe(ClassOf<SpriteMeshMask>& it);
    void onStart() override { commitData(); }
    void onUpdate() override { commitData(); }
    void dropListeners() override { releaseHeld(); }

    const Ref<RectTransform>& maskTransform() const { return _maskTransform; }
    void setMaskTransform(const Ref<RectTransform>& mask);
    /// None while its object has nothing that is drawn.
    const Ref<Material>& cacheMaterial();
    /// Tells the material where the rectangle is now.
    void commitData();

private:
    Ref<RectTransform> _maskTransform;
    Ref<Material> material_;
    Ref<Camera> uiCamera_;
};

}  // namespace dorvo
