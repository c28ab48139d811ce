/*
 * Fetches what a pop-up needs, one load at a time. The place in the list of atlases is kept in the
 * request's own `loadingPopAtlas`; past its end the template follows, from the manager's preloaded
 * objects or through an asset loader. The end and the failure of a load both lead to `goOn`, where
 * `template_` decides what they mean: unset, the next atlas is due; set, the template couldn't be
 * had. Every way out is `finish`, which empties `answer_`, and after that late events and `watch`
 * do nothing.
 */
#include "ui/popups/PopupLoader.h"

#include "core/DorvoEventEnum.h"
#include "engine/object/ClassOf.h"
#include "resources/DorvoAssetLoader.h"
#include "resources/DorvoLoader.h"
#include "resources/loading/LoadPaths.h"
#include "ui/DorvoUITools.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {

PopupLoader::PopupLoader(const Ref<DorvoPopupwinData>& request, const Answer& answer)
    : request_(request), answer_(answer) {}

void PopupLoader::start() {
    request_->loadingPopAtlas = 0;
    loadNext();
}

void PopupLoader::loadNext() {
    // With two atlases the counter goes 0, 1, 2; at 2 it equals the size and the template is next.
    // An empty list goes there at once.
    auto next = static_cast<std::size_t>(request_->loadingPopAtlas);
    if (next < request_->popAtlas.size())
        loadPopwinAtlas(request_->popAtlas[next]);
    else
        loadPopwinAB();
}

Ref<ResTempData> PopupLoader::newLoad() const {
    Ref<ResTempData> wanted = DorvoUITools::createResData();
    wanted->data = request_;
    wanted->scene = request_->popCls;
    wanted->async = false;
    wanted->userResourcesLoad = true;
    wanted->forceUserResouces = request_->forceUserResouces;
    wanted->checkURLBool = request_->checkURLBool;
    return wanted;
}

void PopupLoader::loadPopwinAtlas(const std::string& path) {
    Ref<ResTempData> wanted = newLoad();
    wanted->url = path;
    // The name after the last slash, so "a/b/c" gives "c". Without a slash `rfind` gives `npos`,
    // which plus 1 wraps to 0 and keeps the whole path.
    wanted->setAtlas(path.substr(path.rfind('/') + 1));
    const Ref<DorvoLoader> loader = create<DorvoLoader>();
    loader->fromImage = true;  // or it would only be said to be there, in an editor
    load(loader, wanted);
}

void PopupLoader::loadPopwinAB() {
    const Ref<DorvoPopupwinManager>& manager = DorvoPopupwinManager::Instance();
    template_ = newLoad();
    template_->assetId = paths::orShared(request_->popSign());
    template_->parent = manager->layers().containerOf(*request_);
    template_->dataCallback = {this, &PopupLoader::onTemplate};
    template_->dataCallback2 = request_->dataCallback;
    template_->dataProxyId = request_->dataProxyId;
    const Ref<SceneObject> preloaded = manager->takePreloaded(request_->popSign());
    // Passes a reference of its own: `load` takes it by const reference, and an answer that comes
    // at once empties `template_` in `finish` while the loader still uses it.
    if (!preloaded) return load(create<DorvoAssetLoader>(), Ref<ResTempData>(template_));
    bindToClass(*preloaded);
    finish(preloaded);
}

/// What was made ahead is held for all windows of its template at once, and the first to close gives that hold back.
void PopupLoader::bindToClass(const SceneObject& preloaded) const {
    auto* window = preloaded.get<DorvoPopupwin>();
    if (!window || template_->scene.empty()) return;
    window->resData = template_;
    window->addResRef();
}

void PopupLoader::load(const Ref<ResLoader>& loader, const Ref<ResTempData>& wanted) {
    // Kept before the load begins, so that a `finish` from within it finds the loader to dispose
    // of.
    loader_ = loader;
    // First: it may answer at once.
    loader->addEventListener(DorvoEventEnum::onCompleteEvent, {this, &PopupLoader::onLoaderEnd});
    loader->addEventListener(DorvoEventEnum::onErrorEvent, {this, &PopupLoader::onLoaderEnd});
    loader->load(wanted);
}

void PopupLoader::watch() {
    if (answer_ && (!loader_ || loader_->isDispose || loader_->openLoad() == 0)) goOn();
}

void PopupLoader::goOn() {
    if (!answer_) return;
    // A template that arrived has come through `onTemplate` and emptied `answer_`. If it is still
    // awaited here, its load ended without an object.
    if (template_) return finish(nullptr);
    ++request_->loadingPopAtlas;
    loadNext();
}

void PopupLoader::onTemplate(const Ref<Object>& object, ResTempData& loaded) {
    template_ = Ref<ResTempData>(&loaded);
    finish(as<SceneObject>(object));
}

void PopupLoader::finish(const Ref<SceneObject>& object) {
    // The members are emptied before the answer is called, so that a call back into this loader
    // from there can't answer twice. `request_` goes last, because the receiver may still ask for
    // `request()`.
    Ref<ResLoader> loader = std::exchange(loader_, nullptr);
    Ref<ResTempData> loaded = std::exchange(template_, nullptr);
    if (Answer answer = std::exchange(answer_, nullptr)) answer(*this, object, loaded);
    if (loader && (!object || object->isDying())) loader->Dispose();
    request_ = nullptr;
}

void PopupLoader::describe(ClassOf<PopupLoader>& it) {
    it.extends<Object>();
    it.holds(&PopupLoader::request_, &PopupLoader::answer_, &PopupLoader::loader_, &PopupLoader::template_);
}
DORVO_CLASS(PopupLoader);

}  // namespace dorvo
