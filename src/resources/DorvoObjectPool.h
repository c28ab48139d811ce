#pragma once
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

class SceneObject;

/// One object of the pool, and how many use it.
struct DorvoObjectPoolData {
    void addRef() { ++ref_total; }
    /// True when that was the last user: the object is destroyed.
    bool delRef();
    Object* object() const { return goobj.object(); }

    Ref<SceneObject> goobj;
    std::int32_t ref_total = 0;
};

/// Loaded objects that several share, by url and scene, such as the template of a list's items. Each lives until its
/// last user has let go. Without a url or a scene nothing happens.
class DorvoObjectPool {
public:
    /// The caller is its first user. Where there is one already, that stays and has one user more.
    static void addPool(const std::string& url, const Ref<SceneObject>& object, const std::string& scene);
    /// The caller is one user more. None when it isn't there.
    static Ref<SceneObject> getPoolObj(const std::string& url, const std::string& scene);
    static void removePool(const std::string& url, const Ref<SceneObject>&, const std::string& scene);
};

}  // namespace dorvo
