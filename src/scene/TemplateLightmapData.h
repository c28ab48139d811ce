#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// The light maps of a template.
class TemplateLightmapData : public Component {
public:
    TemplateLightmapData() { log::notBuiltYet("TemplateLightmapData"); }
    static void describe(ClassOf<TemplateLightmapData>& it) { it.extends<Component>(); }

    void dispose() { log::notBuiltYet("TemplateLightmapData::dispose"); }
};

}  // namespace dorvo
