#pragma once
#include "effects/steps/OwnMaterial.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Scrolls its renderer's texture in one direction, for ever.
class ScrollUV : public Component {
public:
    static void describe(ClassOf<ScrollUV>& it);
    enum class Direction { Vertical, Horizontal };

    void onUpdate() override;
    void onCopied(const Component& original) override {
        material_.followCopy(static_cast<const ScrollUV&>(original).material_, sceneObject());
    }
    void onDestroyed() override { material_.destroy(); }

    float speed = 0;  // textures a second
    Direction direction = Direction::Vertical;
    Vector2 offset{0};

private:
    OwnMaterial material_;
};

}  // namespace dorvo
