#pragma once
#include <optional>
#include <string>

#include "ui/widgets/DorvoScrollTxtBar.h"
#include "ui/widgets/overlays/DorvoToolTip.h"

namespace dorvo {

/// A request for a tooltip, which scripts hand to each other. The framework reads none of it.
class DorvoTooltipData : public Object {
public:
    static void describe(ClassOf<DorvoTooltipData>& it);

    std::int32_t dataPID = 0;
    Value data;
    std::optional<std::string> tip, itemRendererClassLua;
    Ref<DorvoToolTip> tool;
    Ref<DorvoScrollTxtBar> scrollBar;
    std::int32_t type = 0;
    std::optional<std::string> info = "";
    bool manual = false;
    Vector3 fromPos{0};
    std::int32_t widthOffset = 0, heightOffset = 0;
    bool useGlobal = false;
    Ref<SceneObject> target;
};

}  // namespace dorvo
