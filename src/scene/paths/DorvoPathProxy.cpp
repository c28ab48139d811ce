/*
 * Finds or adds a path graph on its object at the start and loads graph data into it.
 */
#include "scene/paths/DorvoPathProxy.h"

#include "engine/paths/PathGraph.h"
#include "engine/scene/GetOrAdd.h"

namespace dorvo {

void DorvoPathProxy::onStart() { m_path_graph = getOrAdd<PathGraph>(sceneObject()); }

// Data that comes before onStart() is dropped, so the caller has to send it afterwards.
void DorvoPathProxy::addRraphData(const Bytes& graph) {
    if (m_path_graph) m_path_graph->load(graph);
}

void DorvoPathProxy::describe(ClassOf<DorvoPathProxy>& it) {
    it.extends<Component>();
    it.operation("addRraphData", &DorvoPathProxy::addRraphData);
    it.holds(&DorvoPathProxy::m_path_graph);
}
DORVO_CLASS(DorvoPathProxy);

}  // namespace dorvo
