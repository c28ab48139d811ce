#pragma once
#include <string>

#include "engine/log/Log.h"
#include "engine/scene/World.h"

namespace dorvo {

/// Base of components that live at most once: a second one destroys itself.
///
///     class Speaker : public Singleton<Speaker> { … };
template <class T>
class Singleton : public Component {
public:
    /// Looks among the active objects until there is one; none, with an error in the log, while there isn't. One that
    /// is being destroyed gives way to another.
    static Ref<T> Instance() {
        if (instance && !isLeaving(*instance)) return instance;
        for (const Ref<SceneObject>& root : World::roots()) {
            std::vector<Ref<T>> found = root->getBelow<T>();
            if (!found.empty()) return instance = found.front();
        }
        if (instance) return instance;  // it serves to its end where nobody follows it
        log::error(std::string(typeName<T>()) + ": no scene object carries it");
        return nullptr;
    }

    void onCreated() override { CheckInstance(); }
    void onDestroyed() override {
        if (instance.behind() == this) instance = nullptr;
    }
    /// Whether this is the one.
    bool CheckInstance() {
        if (Instance().get() == this) return true;
        destroy();
        return false;
    }

private:
    static bool isLeaving(const Component& one) { return one.isDying() || one.sceneObject().isDying(); }

    static inline Ref<T> instance;
};

}  // namespace dorvo
