#include "diagnostics/DebugLine.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/drawing/Camera.h"
#include "engine/drawing/renderers/LineRenderer.h"
#include "engine/object/Finite.h"
#include "engine/physics/FixedStep.h"
#include "engine/time/Clock.h"

namespace dorvo {

void DebugLine::DrawLine(Vector3 start, Vector3 end, Color color, float duration, float width) {
    Ref<Camera> camera = Camera::main();
    if (!camera) return;
    finite(start, "start"), finite(end, "end"), finite(duration, "duration"), finite(width, "width");
    auto widthAt = [&](Vector3 place) {
        return CalcPixelHeightAtDist(glm::distance(camera->transform().position(), place)) * width;
    };
    Ref<SceneObject> object = SceneObject::make("debug_line");
    Ref<LineRenderer> line = object->add<LineRenderer>();
    line->setSharedMaterial(create<Material>(Shader::find("Mobile/Particles/Additive")));
    line->setPoints({start, end});
    line->startColor = line->endColor = color;
    line->startWidth = widthAt(start);
    line->endWidth = widthAt(end);

    Ref<DebugLine> life = object->add<DebugLine>();
    if (Clock::delta() == Clock::fixedStep)
        life->fixed_destroy_time = Clock::fixedTime() + duration;
    else
        life->destroy_time = Clock::time() + duration;
}

float DebugLine::CalcPixelHeightAtDist(float distance) {
    Ref<Camera> camera = Camera::main();
    float pixels = camera ? camera->pixelRect().height : 0;
    return pixels > 0 ? 2 * distance * std::tan(glm::radians(camera->fieldOfView) / 2) / pixels : 0;
}

void DebugLine::onCreated() { FixedStep::listen(this, &DebugLine::onFixedStep); }

// At once, since it would be drawn once more before the frame is over.
void DebugLine::onUpdate() {
    if (Clock::time() > destroy_time) sceneObject().destroyNow();
}

void DebugLine::onFixedStep() {
    if (Clock::fixedTime() > fixed_destroy_time) sceneObject().destroy();
}

void DebugLine::describe(ClassOf<DebugLine>& it) {
    it.extends<Component>();
    it.function("DrawLine", +[](Vector3 start, Vector3 end) { DrawLine(start, end); });
    it.function("DrawLine", &DebugLine::DrawLine);
    it.function("DrawRay", +[](Vector3 start, Vector3 direction) { DrawRay(start, direction); });
    it.function("DrawRay", &DebugLine::DrawRay);
    it.function("CalcPixelHeightAtDist", &DebugLine::CalcPixelHeightAtDist);
    it.property("destroy_time", &DebugLine::destroy_time);
    it.property("fixed_destroy_time", &DebugLine::fixed_destroy_time);
}
DORVO_CLASS(DebugLine);

}  // namespace dorvo
