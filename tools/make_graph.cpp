#include <cstdio>
#include <cstdlib>

#include "engine/files/Files.h"
#include "engine/script/EngineClasses.h"
#include "packing/Graphs.h"

using namespace dorvo;

constexpr const char* help =
    "make_graph SCENE FILE [RADIUS]\n"
    "  Writes the ground on which roles walk, from the colliders in a scene or template file.\n"
    "  RADIUS is how far they keep from walls and edges; 0.5 unless it is given.\n";

int main(int count, char** arguments) {
    if (count < 3 || count > 4) return std::fputs(help, stderr), 2;
    registerEngineClasses();
    try {
        packing::Walker walker;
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
