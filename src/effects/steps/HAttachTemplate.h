#pragma once
#include <vector>

#include "effects/steps/EffectParts.h"
#include "effects/steps/HEffectBase.h"

namespace dorvo {

class SceneObject;

/// Puts a copy of a template below its object, and `repeatCount` more, one every `repeatTime` seconds. They are
/// destroyed when it is disabled.
class HAttachTemplate : public HEffectBase {
public:
    static void describe(ClassOf<HAttachTemplate>& it);

    void Pause() override;
    void Resume() override;
    void onDisabled() override;

    Ref<SceneObject> model;  // "template"
    bool worldSpace = false;
    Vector3 startPosition{0}, startRotation{0};
    Vector3 positionRange{0};  // how far each may stray, to both sides
    float repeatCount = 0, repeatTime = 0;

protected:
    void _Run(float runTime, float frameTime) override;
    void undo() override;

private:
    void attach();

    bool _isAttached = false;
    std::int32_t _Count = 0;
    std::vector<Ref<SceneObject>> _templateInstances;
    EffectParts paused_;
};

}  // namespace dorvo
