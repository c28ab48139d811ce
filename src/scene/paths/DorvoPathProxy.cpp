#include "scene/paths/DorvoPathProxy.h"

#include "engine/paths/PathGraph.h"
#include "engine/scene/GetOrAdd.h"

namespace dorvo {

void DorvoPathProxy::onStart() { graph_ = getOrAdd<PathGraph>(sceneObject()); }

void DorvoPathProxy::addRraphData(const Bytes& graph) {
    if (graph_) graph_->load(graph);
}

void DorvoPathProxy::describe(ClassOf<DorvoPathProxy>& it) {
    it.extends<Component>();
    it.operation("addRraphData", &DorvoPathProxy::addRraphData);
    it.holds(&DorvoPathProxy::graph_);
}
DORVO_CLASS(DorvoPathProxy);

}  // namespace dorvo
