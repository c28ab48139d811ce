#pragma once
#include <string>
#include <vector>

#include "engine/object/ClassOf.h"

namespace dorvo {

class Material;
class ResTempData;
class Texture;
class UIAtlas;

/// Who uses one atlas, and what is given back when nobody does.
class GuiStatisticsItem2 : public Object {
public:
    static void describe(ClassOf<GuiStatisticsItem2>& it);

    /// In lower case.
    const std::string& name() const { return name_; }
    void setName(const std::string& name);
    const std::vector<std::string>& getScenes() const { return scenes_; }
    void add_scene(const std::string& scene);
    void clearResRef() { scenes_.clear(); }
    void checkAdd();
    /// A scene no longer uses it. True when nothing else kept it, and it was released.
    bool Dispose(const std::string& scene);

    Ref<Material> material;  // released with the texture
    Ref<Texture> texture;
    Ref<UIAtlas> atlas;
    Ref<ResTempData> resData;    // like the request that brought it
    std::int32_t ref_total = 0;  // holds beside those of the scenes
    std::int32_t dispose_n = 0;  // -1 once it is released

private:
    bool isKept() const;
    void unload(const std::string& scene);

    std::string name_;
    std::vector<std::string> scenes_;  // in the order of their first use
    bool add_ed = false;               // a scene has used it
};

}  // namespace dorvo
