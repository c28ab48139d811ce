#pragma once
#include "core/DorvoDyComponent.h"

namespace dorvo {

class Task;

/// Loads the engine scene that a request's url names. It raises "onProgressEvent" in each frame, and "onCompleteEvent"
/// just before the engine switches. An unknown name raises nothing.
class DorvoSceneLoader : public DorvoDyComponent {
public:
    static void describe(ClassOf<DorvoSceneLoader>& it);

    void load(const Ref<ResTempData>& request);

protected:
    void onEnd() override;

private:
    static Routine loading(Ref<DorvoSceneLoader> loader, std::string scene);
    void stop();

    Ref<Task> loadTask_;
    Ref<class SceneLoad> scene_;
};

}  // namespace dorvo
