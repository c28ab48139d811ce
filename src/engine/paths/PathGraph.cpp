/*
 * Keeps a list of the graphs that hold a ground, in order of loading, and gives path agents the
 * ground of the last.
 */
#include "engine/paths/PathGraph.h"

#include "engine/log/Log.h"
#include "engine/paths/GraphFile.h"
#include "engine/paths/Ground.h"

namespace dorvo {
namespace {

std::vector<PathGraph*>& loaded() {  // each leaves when it ends
    static std::vector<PathGraph*> graphs;
    return graphs;
}

}  // namespace

bool PathGraph::load(const Bytes& file) {
    requireAlive();
    try {
        auto ground = std::make_shared<Ground>(GraphFile::read(view(file)));
        // Only now, when the new ground is built, does the old one go. Leaving the list also lets
        // a reloaded graph return at its end, without a duplicate.
        drop();
        ground_ = std::move(ground);
        loaded().push_back(this);
        return true;
    } catch (const FormatError& error) {
        log::error("no graph for " + toText() + ": " + error.what());
        return false;
    }
}

void PathGraph::drop() {
    if (std::exchange(ground_, nullptr)) std::erase(loaded(), this);
}

std::shared_ptr<Ground> PathGraph::current() { return loaded().empty() ? nullptr : loaded().back()->ground_; }

void PathGraph::describe(ClassOf<PathGraph>& it) {
    it.extends<Component>();
    it.operation("Load", &PathGraph::load);
}
DORVO_CLASS(PathGraph);

}  // namespace dorvo
