/*
 * Routes the listener calls of an object that serves a widget. Each of the four overrides asks
 * `comp()` at the moment of the call: with a widget the call goes to it unchanged, without one to
 * the base class, which keeps the listener with this object. Nothing remembers which way was
 * taken.
 */
#include "core/DorvoDyComponent.h"

#include "ui/DorvoPanel.h"

namespace dorvo {

// A panel that was set before stays. Without a scene object nothing is looked up, so it can be
// called again once there is one.
void DorvoDyComponent::getSceneObjectInfo() {
    if (!panel && sceneObject) panel = sceneObject->get<DorvoPanel>();
}

void DorvoDyComponent::addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                        const std::string& sign) {
    if (Ref<DorvoComponent> served = comp())
        served->addEventListener(name, callback, sign);
    else
        DorvoDyBehaviour::addEventListener(name, callback, sign);
}

void DorvoDyComponent::addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    if (Ref<DorvoComponent> served = comp())
        served->addEventListener(name, proxyId, sign);
    else
        DorvoDyBehaviour::addEventListener(name, proxyId, sign);
}

// It finds the listener only where it was added, so `comp()` has to answer here as it did in
// `addEventListener`.
void DorvoDyComponent::removeEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                           const std::string& sign) {
    if (Ref<DorvoComponent> served = comp())
        served->removeEventListener(name, callback, sign);
    else
        DorvoDyBehaviour::removeEventListener(name, callback, sign);
}

void DorvoDyComponent::removeEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    if (Ref<DorvoComponent> served = comp())
        served->removeEventListener(name, proxyId, sign);
    else
        DorvoDyBehaviour::removeEventListener(name, proxyId, sign);
}

void DorvoDyComponent::describe(ClassOf<DorvoDyComponent>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.property("comp", &DorvoDyComponent::comp);
    it.property("width", &DorvoDyComponent::width);
    it.property("height", &DorvoDyComponent::height);
    it.property("panel", &DorvoDyComponent::panel);
}
DORVO_CLASS(DorvoDyComponent);

}  // namespace dorvo
