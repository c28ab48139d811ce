/*
 * Keeps one loader for each package or file in a table keyed by `resIdNoScene`, so that requests
 * from different scenes share it. `newLoader` makes or revives the loader, `removeLoader` gives it
 * up, and the loader itself comes back to `unlist` when it is released.
 */
#include "resources/loading/BundleGroupLoaderTask.h"

#include <map>

#include "resources/ResTempData.h"
#include "resources/loading/Kept.h"

namespace dorvo {
namespace {

auto& loaders() { return kept<std::map<std::string, Ref<BundleGroupLoader>>, BundleGroupLoaderTask>(); }

Ref<BundleGroupLoader> loaderOf(const std::string& key) {
    auto found = loaders().find(key);
    return found == loaders().end() ? nullptr : found->second;
}

}  // namespace

Ref<BundleGroupLoader> BundleGroupLoaderTask::newLoader(const Ref<ResTempData>& request) {
    Ref<BundleGroupLoader>& loader = loaders()[request->resIdNoScene()];
    // A loader that is counting down or waiting for its load to end is used again; `relive` below
    // takes its release back.
    if (!loader || loader->isDispose) loader = create<BundleGroupLoader>();
    loader->setResData(request->createCopyData());  // an image goes on to use its own for the next picture
    // Otherwise the copy would go on holding the loader named in the caller's request.
    loader->resData()->target = nullptr;
    loader->relive();
    return loader;
}

Ref<BundleGroupLoader> BundleGroupLoaderTask::getLoader(const Ref<ResTempData>& request) {
    return loaderOf(request->resIdNoScene());
}

void BundleGroupLoaderTask::removeLoader(const std::string& key, bool immediate) {
    Ref<BundleGroupLoader> loader = loaderOf(key);
    if (!loader) return;
    // A download holds no open package to keep for later, so it is given up at once.
    if (!immediate && loader->loadType != BundleGroupLoader::fromWeb)
        loader->laterDispose("");
    else
        loader->Dispose("", true);
}

void BundleGroupLoaderTask::removeLoaderByMyself(const std::string& key) { loaders().erase(key); }

void BundleGroupLoaderTask::unlist(const BundleGroupLoader& loader) {
    // Another loader may have taken this key meanwhile, and its entry must stay.
    if (loader.resData() && getLoader(loader.resData()) == &loader) loaders().erase(loader.resData()->resIdNoScene());
}

std::vector<std::string> BundleGroupLoaderTask::logs() {
    std::vector<std::string> lines{"count:" + std::to_string(loaders().size())};
    // The map is ordered, so the lines come in the order of the keys.
    for (const auto& [key, loader] : loaders()) lines.push_back(loader->log());
    return lines;
}

void BundleGroupLoaderTask::describe(ClassOf<BundleGroupLoaderTask>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.function("newLoader", &BundleGroupLoaderTask::newLoader);
    it.function("getLoader", &BundleGroupLoaderTask::getLoader);
    it.function("removeLoaderByMyself", &BundleGroupLoaderTask::removeLoaderByMyself);
    it.function("removeLoader", &BundleGroupLoaderTask::removeLoader);
    it.function("logs", &BundleGroupLoaderTask::logs);
}
DORVO_CLASS(BundleGroupLoaderTask);

}  // namespace dorvo
