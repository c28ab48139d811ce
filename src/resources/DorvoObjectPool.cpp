/*
 * Shared objects sit in one map under "url/scene", each with a count of its users. addPool and a
 * successful getPoolObj raise the count, and removePool lowers it. So each of the two needs one
 * removePool later: one add and one get make 2, and the second removal destroys the object and
 * drops its entry.
 */
#include "resources/DorvoObjectPool.h"

#include <unordered_map>

#include "engine/scene/SceneObject.h"
#include "resources/loading/Kept.h"

namespace dorvo {
namespace {

auto& pool() { return kept<std::unordered_map<std::string, DorvoObjectPoolData>, DorvoObjectPool>(); }

/// Without a url or a scene it is empty, and nothing is kept under that.
std::string keyOf(const std::string& url, const std::string& scene) {
    return url.empty() || scene.empty() ? "" : url + "/" + scene;
}

}  // namespace

bool DorvoObjectPoolData::delRef() {
    if (--ref_total > 0) return false;
    // The field is emptied before destroy runs, so whatever destroy calls finds no object here.
    if (Ref<SceneObject> object = std::exchange(goobj, nullptr)) object->destroy();
    return true;
}

void DorvoObjectPool::addPool(const std::string& url, const Ref<SceneObject>& object, const std::string& scene) {
    const std::string key = keyOf(url, scene);
    // try_emplace leaves an existing entry as it is, so a second object under the same key is not
    // stored and only the count rises.
    if (!key.empty()) pool().try_emplace(key, DorvoObjectPoolData{object}).first->second.addRef();
}

Ref<SceneObject> DorvoObjectPool::getPoolObj(const std::string& url, const std::string& scene) {
    auto found = pool().find(keyOf(url, scene));
    if (found == pool().end()) return nullptr;
    found->second.addRef();
    return found->second.goobj;
}

void DorvoObjectPool::removePool(const std::string& url, const Ref<SceneObject>&, const std::string& scene) {
    const std::string key = keyOf(url, scene);
    // The entry is erased by key, not by iterator, because delRef may run foreign code through
    // destroy that changes the map.
    if (auto found = pool().find(key); found != pool().end() && found->second.delRef()) pool().erase(key);
}

}  // namespace dorvo
