#pragma once
#include "engine/assets/Resources.h"

namespace dorvo::Tolvane {

class ResourceManager {
public:
    /// The built-in resource of this path and class, past the registry. None when there is none.
    static Ref<Object> LoadAsset(const std::string& path, const ClassInfo& type) { return Resources::load(path, type); }
};

}  // namespace dorvo::Tolvane
