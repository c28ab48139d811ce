#include "effects/cutscenes/AnimEventsCallback.h"

#include "effects/cutscenes/AnimEvents.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {

void AnimEventsCallback::setAnimEvent(std::int32_t proxyId, const std::string& sceneName) {
    proxyid = proxyId;
    scene = sceneName;
    if (Ref<Transform> cam = evt ? nullptr : transform().find("cam")) evt = cam->sceneObject().get<AnimEvents>();
    if (evt) evt->onEvent = {this, &AnimEventsCallback::callBindFun};
}

void AnimEventsCallback::setAnimClear() {
    if (evt) evt->onEvent = nullptr;
}

void AnimEventsCallback::callBindFun(const std::string& event, const std::string& argument, const std::string& roleId) {
    DorvoCallLuaTool::callLua("DorvoLuaHooks.setAnimEvent", proxyid, event, argument, roleId);
}

void AnimEventsCallback::describe(ClassOf<AnimEventsCallback>& it) {
    it.extends<Component>();
    it.operation("setAnimEvent", &AnimEventsCallback::setAnimEvent);
    it.operation("setAnimClear", &AnimEventsCallback::setAnimClear);
    it.property("proxyid", &AnimEventsCallback::proxyid);
    it.property("scene", &AnimEventsCallback::scene);
    it.holds(&AnimEventsCallback::evt);
}
DORVO_CLASS(AnimEventsCallback);

}  // namespace dorvo
