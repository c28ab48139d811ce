#pragma once
#include <memory>
#include <string>

#include "engine/object/ClassOf.h"
#include "engine/time/Routine.h"

namespace dorvo {

class SceneFile;

/// A scene that is being loaded. Up to the switch its progress goes to 0.9, and waits there while the switch is held.
class SceneLoad : public PendingOperation {
public:
    static void describe(ClassOf<SceneLoad>& it);
    bool isDone() const override { return done_; }
    float progress() const override { return done_ ? 1.0f : file_ ? 0.9f : 0.0f; }

    /// Whether the scene may replace the running one as soon as it is read.
    bool mayActivate() const { return mayActivate_; }
    void setMayActivate(bool may) { mayActivate_ = may; }

private:
    friend class Scenes;
    std::string name_;
    std::shared_ptr<const SceneFile> file_;
    bool mayActivate_ = true;
    bool done_ = false;
};

/// The scenes that ship with the app, by name.
class Scenes {
public:
    Scenes() = delete;
    static void describe(ClassOf<Scenes>& it);

    /// Reads a scene in the background and then puts it in the place of the running one, between two frames. What was
    /// marked to stay stays. None when there is no such scene. One that can't be built is logged, and the running one
    /// goes on.
    static Ref<SceneLoad> load(const std::string& name);
    /// The same at once, for the first scene. Fails with an error that says what is wrong.
    static void open(const std::string& name);
    static const std::string& current();

    /// Switches to what is ready. The frame loop calls it.
    static void switchReady();
};

}  // namespace dorvo
