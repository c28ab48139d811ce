/*
 * Reads a scene or template, has its solids gathered and turned into a graph, and writes that
 * graph to a file. The classes are registered and the folders set first, since gathering the
 * solids builds the scene's objects and loads resources.
 */
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/script/EngineClasses.h"
#include "packing/Graphs.h"
#include "script/FrameworkClasses.h"

using namespace dorvo;

constexpr const char* help =
    "make_graph SCENE FILE [RADIUS]\n"
    "  Writes the ground on which roles walk, from the colliders in a scene or template file.\n"
    "  RADIUS is how far they keep from walls and edges; 0.5 unless it is given.\n"
    "  Templates and meshes that it names come from the nearest folder \"resources\" beside or above it.\n";

namespace {

// Climbs from the file's folder until one holds "resources": for "/game/scenes/a.scene" it may
// answer "/game". Where none does, it ends at the root and answers that.
std::string contentAround(const char* scene) {
    std::filesystem::path folder = std::filesystem::absolute(scene).parent_path();
    while (folder.has_relative_path() && !Files::isFolder(folder / "resources")) folder = folder.parent_path();
    return folder;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3 || count > 4) return std::fputs(help, stderr), 2;
    registerEngineClasses();
    registerFrameworkClasses();
    try {
        Folders::set({".", ".", contentAround(arguments[1]), "."});
        packing::Walker walker;
        // Text that is no number becomes 0, which graph() refuses as a radius.
        if (count > 3) walker.radius = std::strtof(arguments[3], nullptr);
        GraphFile graph = packing::graph(packing::solidsOf(view(Files::read(arguments[1]))), walker);
        Files::write(arguments[2], graph.write());
        std::printf("%s: %zu polygons\n", arguments[2], graph.polygons.size());
        return 0;
    } catch (const Error& error) {
        std::fprintf(stderr, "make_graph: %s\n", error.what());
        return 1;
    }
}
