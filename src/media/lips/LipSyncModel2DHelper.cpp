/*
 * Passes parameter values to a model object that is reached only by the names of its class, field
 * and operation. At the start findHolder checks the whole chain of names, and only if all are
 * found does a routine fetch the model one frame later. Until then SetParamFloat has no target and
 * its calls are dropped, not stored.
 */
#include "media/lips/LipSyncModel2DHelper.h"

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {
namespace Murvel {
namespace {

constexpr const char *modelClass = "Model2D", *methodSetParamFloat = "setParamFloat";

// Returns null for any reason, so that each check in findHolder can log and leave in one
// statement.
Ref<Component> missing(const std::string& what) {
    log::error("LipSyncModel2DHelper finds no " + what);
    return nullptr;
}

}  // namespace

void LipSyncModel2DHelper::onStart() {
    if (Ref<Component> targetComponent = findHolder())
        start(takeModel(Ref<LipSyncModel2DHelper>(this), targetComponent));
}

Ref<Component> LipSyncModel2DHelper::findHolder() const {
    // What follows the last dot or colon: "Game.Role" gives "Role". Without either, find_last_of
    // returns npos, which plus 1 wraps to 0, so the whole name stays.
    const std::string plainName = componentTypeName.substr(componentTypeName.find_last_of(".:") + 1);
    const ClassInfo* targetType = ClassRegistry::find(componentTypeName);
    if (!targetType) targetType = ClassRegistry::find(plainName);
    if (!targetType) return missing("class " + componentTypeName);
    Ref<Component> targetComponent = sceneObject().get(*targetType);
    if (!targetComponent) return missing(targetType->name + " on its object");
    const auto* targetField = targetType->findProperty(model2DFieldName);
    if (!targetField) return missing("field " + model2DFieldName + " in " + targetType->name);
    const ClassInfo* typeOfModel2DEngine = ClassRegistry::find(modelClass);
    if (!typeOfModel2DEngine) return missing(std::string("library with the class ") + modelClass);
    if (!typeOfModel2DEngine->findOperation(methodSetParamFloat))
        return missing(std::string("operation ") + methodSetParamFloat + " in " + modelClass);
    return targetComponent;
}

/// The holder makes its model at its own start, which may come after this one's.
Routine LipSyncModel2DHelper::takeModel(Ref<LipSyncModel2DHelper> self, Ref<Component> holder) {
    co_await nextFrame();
    // The holder was there before the wait, so it is tested again in case it went away during that
    // frame.
    if (holder) self->targetModel2D = ClassInfo::get(*holder, self->model2DFieldName).object();
}

void LipSyncModel2DHelper::SetParamFloat(const std::string& id, float value) {
    if (targetModel2D) ClassInfo::call(*targetModel2D, methodSetParamFloat, {id, value});
}

void LipSyncModel2DHelper::describe(ClassOf<LipSyncModel2DHelper>& it) {
    it.extends<Component>();
    it.field("componentTypeName", &LipSyncModel2DHelper::componentTypeName);
    it.field("model2DFieldName", &LipSyncModel2DHelper::model2DFieldName);
    it.operation("SetParamFloat", &LipSyncModel2DHelper::SetParamFloat);
    it.holds(&LipSyncModel2DHelper::targetModel2D);
}

}  // namespace Murvel

DORVO_CLASS(Murvel::LipSyncModel2DHelper);

}  // namespace dorvo
