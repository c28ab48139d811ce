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
    /// Those that are hidden too.
    std::vector<Ref<Toggle>> toggles() const;

private:
    friend class Toggle;
    std::vector<Toggle*> toggles_;  // each holds its group, and leaves it before it goes
};

}  // namespace dorvo
