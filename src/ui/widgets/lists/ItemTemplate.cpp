/*
 * Gets the scene object that serves as the items' template, and calls back once it is there. fetch
 * uses the object that it holds, then one that the pool has for the same path and window, and
 * loads only when both are missing. isShared_ tells release whether to go through the pool or to
 * destroy the object itself.
 */
#include "ui/widgets/lists/ItemTemplate.h"

#include "base/StringUtils.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEventEnum.h"
#include "resources/DorvoAssetLoader.h"
#include "resources/DorvoObjectPool.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResTempData.h"
#include "resources/loading/LoadPaths.h"
#include "ui/DorvoUIRoot.h"
#include "ui/DorvoUITools.h"

namespace dorvo {

void ItemTemplate::fetch(const std::string& path, const std::string& window, bool async,
                         const Callback<void()>& onReady) {
    onReady_ = onReady;
    if (object_) return ready();
    // The loader still at work will lead to the callback just stored.
    if (loader_ && loader_->openLoad() != 0) return;
    path_ = StringUtils::remove2Line(path);
    window_ = window;
    if (takeShared())
        ready();
    else
        load(async);
}

void ItemTemplate::release() {
    onReady_ = nullptr;
    dropLoader();
    Ref<SceneObject> object = std::exchange(object_, nullptr);
    // The pool knows the object by path_ and window_, so these must not change while it is held;
    // fetch returns before it would set them.
    if (std::exchange(isShared_, false))
        DorvoObjectPool::removePool(path_, object, window_);
    else if (object)
        object->destroy();
}

void ItemTemplate::load(bool async) {
    Ref<ResTempData> request = DorvoUITools::createResData();
    request->type = EngObjectEnum::Sceneobject_t;
    request->async = async;
    request->immLoad = !async;
    request->userResourcesLoad = true;
    request->url = paths::orShared(DorvoVer::res_v + path_);
    // "ui/list/Row" gives "Row". Without a slash rfind returns npos, and npos + 1 is 0, so the
    // whole path is taken.
    request->assetId = path_.substr(path_.rfind('/') + 1);
    if (DorvoUIRoot::delUIobj) request->parent = Ref<Transform>(&DorvoUIRoot::delUIobj->transform());
    if (!window_.empty()) request->scene = window_;

    dropLoader();
    Ref<DorvoAssetLoader> loader = loader_ = create<DorvoAssetLoader>();
    loader->addEventListener(DorvoEventEnum::onCompleteEvent, {this, &ItemTemplate::onLoaded});
    loader->addEventListener(DorvoEventEnum::onErrorEvent, {this, &ItemTemplate::onFailed});
    loader->load(request);
}

void ItemTemplate::onLoaded(DorvoEvent& event) {
    Ref<SceneObject> loaded = event.data.as<SceneObject>();
    if (!loaded) return onFailed(event);
    loaded->setActive(false);
    // Asked again, because another template may have pooled the same path during the load.
    if (takeShared()) {
        loaded->destroy();  // a neighbour was faster
    } else {
        object_ = loaded;
        // An object without a window stays out of the pool, and release destroys it.
        isShared_ = pooling && !window_.empty();
        if (isShared_) DorvoObjectPool::addPool(path_, loaded, window_);
    }
    ready();
}

void ItemTemplate::onFailed(DorvoEvent&) {
    DorvoDebug::LogError("the template of the items can't be loaded", path_);
    // With loader_ empty, the next fetch can start a new load.
    dropLoader();
}

bool ItemTemplate::takeShared() {
    object_ = DorvoObjectPool::getPoolObj(path_, window_);
    isShared_ = object_ != nullptr;
    return isShared_;
}

void ItemTemplate::ready() {
    // Taken out before the call, so that it runs once and a fetch from within can store a new one.
    if (Callback<void()> onReady = std::exchange(onReady_, nullptr)) onReady();
}

void ItemTemplate::dropLoader() {
    if (Ref<DorvoAssetLoader> loader = std::exchange(loader_, nullptr)) loader->Dispose();
}

void ItemTemplate::describe(ClassOf<ItemTemplate>& it) {
    it.extends<Object>();
    it.holds(&ItemTemplate::object_, &ItemTemplate::loader_, &ItemTemplate::onReady_);
}
DORVO_CLASS(ItemTemplate);

}  // namespace dorvo
