#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class PathGraph;

/// Gives its object the graph on which roles walk.
class DorvoPathProxy : public Component {
public:
    static void describe(ClassOf<DorvoPathProxy>& it);
    void onStart() override;

    /// A file of `make_graph`. Before its start it does nothing.
    void addRraphData(const Bytes& graph);

private:
    Ref<PathGraph> m_path_graph;
};

}  // namespace dorvo
