/*
 * Registers one common set of operations and properties for a class T: events, timers, placement
 * in the scene, confirmation windows and disposal. Small functions stand between where the two
 * sides differ, for example to turn a missing sign into an empty string or to choose one C++
 * overload. The rest is bound straight to members of T. T therefore needs all these names, and a
 * missing one shows up when the template is instantiated for it.
 */
#pragma once
#include "base/StringUtils.h"
#include "core/DorvoEvent.h"
#include "engine/drawing/Camera.h"
#include "engine/object/ClassOf.h"
#include "ui/DorvoUIRoot.h"
#include "ui/popups/DorvoConfirmWinData.h"

namespace dorvo {

/// Describes what both framework bases offer to the scripts in the same form. The sign may be left out, and what
/// follows it is handed to a timer's function.
template <class T>
void describeSharedOperations(ClassOf<T>& it) {
    using Sign = std::optional<std::string>;
    using Listener = DorvoEvent::EventCallback;
    using Timer = typename T::setFunction;

    // The plus sign turns the lambda into a plain function pointer, which works only as long as it
    // captures nothing.
    it.operation(
        "addEventListener", +[](T& self, std::string name, Listener callback, Sign sign) {
            self.addEventListener(name, callback, sign.value_or(""));
        });
    // Shares its name with the form above; the second argument, a callback or a number, tells them
    // apart.
    it.operation(
        "addEventListener", +[](T& self, std::string name, std::int32_t proxyId, Sign sign) {
            self.addEventListener(name, proxyId, sign.value_or(""));
        });
    // Where T passes this on to an EventDispatcher, a sign left out becomes "" and matches nobody,
    // so only the callback decides. A sign that is given also removes other listeners that carry
    // it.
    it.operation(
        "removeEventListener", +[](T& self, std::string name, Listener callback, Sign sign) {
            self.removeEventListener(name, callback, sign.value_or(""));
        });
    it.operation(
        "removeEventListener", +[](T& self, std::string name, std::int32_t proxyId, Sign sign) {
            self.removeEventListener(name, proxyId, sign.value_or(""));
        });
    // Bound by its bare address, which works while T has a single function of this name. An
    // overload would make the address ambiguous and call for a lambda with explicit types, as for
    // dispatchEvent below.
    it.operation("haveEventListener", &T::haveEventListener);
    it.operation("getEventListenerTotal", &T::getEventListenerTotal);
    // This form answers what T's dispatchEvent returns; the one that takes just a name answers
    // nothing.
    it.operation("dispatchEvent", +[](T& self, Ref<DorvoEvent> event) { return self.dispatchEvent(event); });
    it.operation("dispatchEvent", +[](T& self, std::string name) { self.dispatchEvent(name); });
    it.operation("sendAppEvent", +[](T& self, Ref<DorvoEvent> event) { self.sendAppEvent(event); });
    it.operation("sendAppEvent", +[](T& self, std::string name) { self.sendAppEvent(name); });

    // The timer operations return T's own result, and the arguments in args go along with the
    // callback.
    it.operation(
        "addFrameListener", +[](T& self, Timer callback, Sign sign, Arguments args) {
            return self.addFrameListener(callback, sign.value_or(""), args);
        });
    it.operation(
        "setInterval", +[](T& self, Timer callback, float seconds, Sign sign, Arguments args) {
            return self.setInterval(callback, seconds, sign.value_or(""), args);
        });
    it.operation(
        "setTimeout", +[](T& self, Timer callback, float seconds, Sign sign, Arguments args) {
            return self.setTimeout(callback, seconds, sign.value_or(""), args);
        });
    it.takeAnyNumber({"setInterval", "setTimeout"});  // never, or a line in the log
    it.operation("removeFrameListener", &T::removeFrameListener);
    it.operation("clearSetTimeout", &T::clearSetTimeout);
    it.operation("clearInterval", &T::clearInterval);

    // Takes the parent as a scene object and passes on its transform, so that both forms end in
    // the same static T::addChild. The object on which the operation is called plays no part.
    it.operation(
        "addChild", +[](T&, Ref<SceneObject> child, SceneObject& parent, bool inited) {
            T::addChild(child, Ref<Transform>(&parent.transform()), inited);
        });
    it.operation(
        "addChild",
        +[](T&, Ref<SceneObject> child, Ref<Transform> parent, bool inited) { T::addChild(child, parent, inited); });
    it.operation("addChildInRoot", +[](T&, Ref<SceneObject> child) { T::addChildInRoot(child); });
    it.operation("setPosition", +[](T& self, Vector3 position) { self.setPosition(position); });
    it.operation("setPosition", +[](T& self, std::string position) { self.setPosition(position); });
    // Three forms for one name: a Vector3 in degrees, a text that T reads itself, or a Quaternion.
    it.operation("setRotation", +[](T& self, Vector3 degrees) { self.setRotation(degrees); });
    it.operation("setRotation", +[](T& self, std::string degrees) { self.setRotation(degrees); });
    it.operation("setRotation", +[](T& self, Quaternion rotation) { self.setRotation(rotation); });
    it.operation("setLocalPosition", +[](T& self, Vector3 position) { self.setLocalPosition(position); });
    it.operation("setLocalPosition", +[](T& self, std::string position) { self.setLocalPosition(position); });
    it.operation("setLocalRotation", &T::setLocalRotation);
    it.operation("setScale", &T::setScale);
    it.operation("getMouseOrbitTargetPos", &T::getMouseOrbitTargetPos);
    it.operation("getTransform", &T::getTransform);
    it.operation("getSceneObject", &T::getSceneObject);
    // Without an argument this is show(false).
    it.operation("show", +[](T& self, std::optional<bool> isFirst) { self.show(isFirst.value_or(false)); });
    it.operation("hide", &T::hide);
    it.operation("isShow", &T::isShow);

    it.operation("openConfirm", +[](T& self, Ref<DorvoConfirmWinData> request) { self.openConfirm(request); });
    it.operation("addResRef", &T::addResRef);
    // Accepts the parts either as one list or as separate arguments; both ways lead to
    // StringUtils::appendString, and the object isn't used.
    it.operation("append", +[](T&, std::vector<Value> parts) { return StringUtils::appendString(parts); });
    it.operation("append", +[](T&, Arguments parts) { return StringUtils::appendString(parts); });
    it.operation("spawn", &T::spawn);
    it.operation("despawn", &T::despawn);
    it.operation("onDestroyed", &T::onDestroyed);
    it.operation("Dispose", &T::Dispose);
    it.operation("DisposeFromLua", &T::DisposeFromLua);

    it.property("behCacheId", &T::behCacheId);
    it.property("isValid", &T::isValid);
    it.property("isDispose", &T::isDispose);
    it.property("objCollectIndex", &T::objCollectIndex);
    // Static in T, so the object is ignored and every instance answers the same root and camera.
    it.property("uiroot", +[](T&) { return T::uiroot(); });
    it.property("uiCamera", +[](T&) { return T::uiCamera(); });
}

}  // namespace dorvo
