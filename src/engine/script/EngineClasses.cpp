#include "engine/script/EngineClasses.h"

#include "engine/input/Input.h"
#include "engine/object/Collections.h"
#include "engine/platform/Application.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/time/Routine.h"

namespace dorvo {
namespace {

template <class T>
void add() {
    ClassRegistry::add(classOf<T>(), "Engine");
}

}  // namespace

void registerEngineClasses() {
    add<Application>();
    add<Component>();
    add<DeviceFacts>();
    add<Dictionary>();
    add<Input>();
    add<KeyCode>();
    add<List>();
    add<Object>();
    add<PendingOperation>();
    add<RectTransform>();
    add<RunningRoutine>();
    add<SceneObject>();
    add<Transform>();
}

}  // namespace dorvo
