#pragma once
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class Toggle;

/// Toggles of which one at most is on.
class ToggleGroup : public Component {
public:
    static void describe(ClassOf<ToggleGroup>& it);

    /// Whether the player may switch off the one that is on. Code always may.
    bool allowsOff = false;
    /// Those that are running.
    const std::vector<Ref<Toggle>>& toggles() const { return toggles_; }

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles_;
};

}  // namespace dorvo
