#include "media/lips/LipSyncModel2DHelper.h"

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {
namespace Murvel {
namespace {

constexpr const char *modelClass = "Model2D", *setter = "setParamFloat";

Ref<Component> missing(const std::string& what) {
    log::error("LipSyncModel2DHelper finds no " + what);
    return nullptr;
}

}  // namespace

void LipSyncModel2DHelper::onStart() {
    if (Ref<Component> holder = findHolder()) start(takeModel(Ref<LipSyncModel2DHelper>(this), holder));
}

Ref<Component> LipSyncModel2DHelper::findHolder() const {
    const ClassInfo* type = ClassRegistry::find(componentTypeName);
    if (!type) type = ClassRegistry::find(componentTypeName.substr(componentTypeName.find_last_of(".:") + 1));
    if (!type) return missing("class " + componentTypeName);
    Ref<Component> holder = sceneObject().get(*type);
    if (!holder) return missing(type->name + " on its object");
    if (!type->findProperty(model2DFieldName)) return missing("field " + model2DFieldName + " in " + type->name);
    const ClassInfo* model = ClassRegistry::find(modelClass);
    if (!model) return missing(std::string("library with the class ") + modelClass);
    if (!model->findOperation(setter)) return missing(std::string("operation ") + setter + " in " + modelClass);
    return holder;
}

/// The holder makes its model at its own start, which may come after this one's.
Routine LipSyncModel2DHelper::takeModel(Ref<LipSyncModel2DHelper> self, Ref<Component> holder) {
    co_await nextFrame();
    if (holder) self->targetModel2D = ClassInfo::get(*holder, self->model2DFieldName).object();
}

void LipSyncModel2DHelper::SetParamFloat(const std::string& id, float value) {
    if (targetModel2D) ClassInfo::call(*targetModel2D, setter, {id, value});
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
