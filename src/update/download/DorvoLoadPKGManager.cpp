#include "update/download/DorvoLoadPKGManager.h"

#include "engine/log/Secrets.h"
#include "resources/ResTempData.h"
#include "update/download/DorvoLoaderPKG.h"
#include "update/download/DorvoLoaderPKGCURL.h"

namespace dorvo {

PackageLoader& DorvoLoadPKGManager::loader() {
    if (newUseCurl_) return *(pkgCURL ? pkgCURL : pkgCURL = create<DorvoLoaderPKGCURL>());
    return *(pkgLoader ? pkgLoader : pkgLoader = create<DorvoLoaderPKG>());
}

void DorvoLoadPKGManager::load(const Ref<ResTempData>& request) {
    if (!request) return;
    setResData(request);
    trace("Use Load Type:", newUseCurl_, secrets::address(request->url), request->clientURL);
    loader().manager = this;
    loader().load(request);
}

void DorvoLoadPKGManager::shutDown() {
    loader().shutDown();
    loader().manager = nullptr;  // they would keep each other alive
    removeAllEventListener();
}

void DorvoLoadPKGManager::stop() { loader().stop(); }
void DorvoLoadPKGManager::pause() { loader().pause(); }
void DorvoLoadPKGManager::resume() { loader().resume(); }
void DorvoLoadPKGManager::Reset() { loader().Reset(); }
bool DorvoLoadPKGManager::isDownloading() { return loader().isDownloading(); }
std::string DorvoLoadPKGManager::url() const { return resData() ? resData()->url : ""; }

void DorvoLoadPKGManager::onEnd() {
    if (pkgLoader) pkgLoader->Dispose();
    if (pkgCURL) pkgCURL->Dispose();
    DorvoDyComponent::onEnd();
}

void DorvoLoadPKGManager::describe(ClassOf<DorvoLoadPKGManager>& it) {
    it.extends<DorvoDyComponent>();
    it.constructor();
    it.constructor<bool>();
    it.operation("load", &DorvoLoadPKGManager::load);
    it.operation("shutDown", &DorvoLoadPKGManager::shutDown);
    it.operation("stop", &DorvoLoadPKGManager::stop);
    it.operation("resume", &DorvoLoadPKGManager::resume);
    it.operation("pause", &DorvoLoadPKGManager::pause);
    it.operation("Reset", &DorvoLoadPKGManager::Reset);
    it.operation("isDownloading", &DorvoLoadPKGManager::isDownloading);
    it.operation("getError", &DorvoLoadPKGManager::getError);
    it.variable("userCURL", &DorvoLoadPKGManager::userCURL);
    it.property("pkgLoader", &DorvoLoadPKGManager::pkgLoader);
    it.property("pkgCURL", &DorvoLoadPKGManager::pkgCURL);
    it.property("url", &DorvoLoadPKGManager::url);
}
DORVO_CLASS(DorvoLoadPKGManager);

}  // namespace dorvo
