#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class DorvoPanel;

/// Keeps the panel on its object all but invisible for two seconds, once. It can be touched meanwhile.
class DorvoLaterShow : public Component {
public:
    static void describe(ClassOf<DorvoLaterShow>& it);
    void onUpdate() override;

private:
    Ref<DorvoPanel> childPanel_;
    std::int32_t framesDimmed_ = -1;  // -1 before and after
};

}  // namespace dorvo
