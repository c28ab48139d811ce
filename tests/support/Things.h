#pragma once
#include <glm/geometric.hpp>

#include "core/DorvoBehaviour.h"
#include "core/EventDispatcher.h"
#include "engine/physics/BoxCollider.h"
#include "support/UiTest.h"

namespace dorvo::testing {

/// A new object with one component.
template <class T>
Ref<T> placed(const std::string& name, Vector3 position = Vector3(0)) {
    Ref<SceneObject> object = SceneObject::make(name);
    object->transform().setPosition(position);
    return object->add<T>();
}

inline Ref<BoxCollider> block(const std::string& name, Vector3 position, Vector3 size) {
    Ref<BoxCollider> box = placed<BoxCollider>(name, position);
    box->setSize(size);
    return box;
}

inline ::testing::AssertionResult isAt(Vector3 point, Vector3 wanted, float within = 1e-3f) {
    if (glm::distance(point, wanted) <= within) return ::testing::AssertionSuccess();
    return ::testing::AssertionFailure() << Value(point).toText() << " in place of " << Value(wanted).toText();
}

/// The whole app, and a note of the app events that a test asks for.
class AppEventsTest : public UiTest {
protected:
    void note(const std::string& name) {
        DorvoBehaviour::appEvents()->addEventListener(
            name,
            [this](DorvoEvent& event) {
                heard_ += event.name + (event.data.isNone() ? "" : ":" + event.data.toText()) + " ";
            },
            "test");
    }
    /// Since it was last asked.
    std::string heard() { return std::exchange(heard_, {}); }

private:
    std::string heard_;
};

}  // namespace dorvo::testing
