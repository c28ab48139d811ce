#include "resources/DorvoSceneLoader.h"

#include "core/Task.h"
#include "engine/assets/Scenes.h"
#include "resources/ResTempData.h"
#include "resources/loading/progressEvent.h"

namespace dorvo {
namespace {

constexpr float readyAt = 0.9f;  // the rest is the switch itself

}  // namespace

void DorvoSceneLoader::load(const Ref<ResTempData>& request) {
    stop();
    setResData(request);
    trace("DorvoSceneLoader", request->url);
    loadTask_ = create<Task>(loading(this, request->url), true);
    loadTask_->setSkipPause(true);
}

Routine DorvoSceneLoader::loading(Ref<DorvoSceneLoader> loader, std::string name) {
    const Ref<SceneLoad> scene = loader->scene_ = Scenes::load(name);
    if (scene) scene->setMayActivate(false);
    for (bool isReady = false; !isReady;) {
        if (!scene || scene->isDone()) {  // it is done before the switch only when it can't be read
            LogError("DorvoSceneLoader can't load", name);
            co_return;
        }
        isReady = scene->progress() >= readyAt;
        loader->dispatchEvent(progressEvent(isReady ? 1 : scene->progress()));
        Wait wait = endOfFrame();
        co_await wait;
    }
    loader->stop();
    trace("DorvoSceneLoader end", name);
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::onCompleteEvent);
    event->target = loader;
    loader->dispatchEvent(event);
}

/// The engine can't take a load back, and one that is held would keep all later ones waiting.
void DorvoSceneLoader::stop() {
    if (Ref<Task> task = std::exchange(loadTask_, nullptr); task && task->Running()) task->Stop();
    if (Ref<SceneLoad> scene = std::exchange(scene_, nullptr)) scene->setMayActivate(true);
}

void DorvoSceneLoader::onEnd() {
    stop();
    DorvoDyComponent::onEnd();
}

void DorvoSceneLoader::describe(ClassOf<DorvoSceneLoader>& it) {
    it.extends<DorvoDyComponent>();
    it.constructor();
    it.operation("load", &DorvoSceneLoader::load);
    it.holds(&DorvoSceneLoader::loadTask_, &DorvoSceneLoader::scene_);
}
DORVO_CLASS(DorvoSceneLoader);

}  // namespace dorvo
