#pragma once
#include <memory>

#include "engine/scene/Component.h"

namespace dorvo {

class Ground;

/// Holds the ground on which path agents walk. Among several the one counts that was loaded last.
class PathGraph : public Component {
public:
    static void describe(ClassOf<PathGraph>& it);
    ~PathGraph() override { drop(); }
    void dropListeners() override { drop(); }

    /// What `make_graph` has written, in the place of what it had. What can't be read is logged and changes nothing.
    bool load(const Bytes& file);

    /// None before one is loaded.
    static std::shared_ptr<Ground> current();

private:
    void drop();

    std::shared_ptr<Ground> ground_;
};

}  // namespace dorvo
