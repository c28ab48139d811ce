/*
 * Resolves class names that scripts pass in; a static set remembers unknown ones, so a lookup
 * repeated often logs one warning.
 */
#include "engine/scene/ComponentLookup.h"

#include <set>

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

const ClassInfo* classToLookFor(const std::string& name) {
    static std::set<std::string> said;
    const ClassInfo* info = ClassRegistry::find(name);
    if (!info && said.insert(name).second) log::warning("there is no class '" + name + "', so no object has one");
    return info;
}

}  // namespace dorvo
