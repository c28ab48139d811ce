#pragma once
#include "effects/steps/OwnMaterial.h"
#include "engine/scene/Component.h"

namespace dorvo {

class Gradient;

/// Leads a colour of one of its renderer's materials through a gradient, by the same step each frame.
class AniColor : public Component {
public:
    static void describe(ClassOf<AniColor>& it);

    void onEnabled() override;
    void onStart() override;
    void onUpdate() override;
    void onCopied(const Component& original) override {
        m_Mat.followCopy(static_cast<const AniColor&>(original).m_Mat, sceneObject(), m_ID);
    }
    void onDestroyed() override { m_Mat.destroy(); }

    std::int32_t m_ID = 0;  // the material's slot
    std::string ColorName;
    Ref<Gradient> GColor;
    float m_StartTime = 0.1f;  // seconds before it begins
    float m_AniSpeed = 20;     // frames for one pass
    bool Loop = true;

private:
    void showColor();

    OwnMaterial m_Mat;
    float m_DangQianTime = 0;  // seconds since it was enabled
    float gTime = 0;           // where it is in the gradient
};

}  // namespace dorvo
