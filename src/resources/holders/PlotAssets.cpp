/*
 * Registers a component that only holds a list of plot texts.
 */
#include "resources/holders/PlotAssets.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void PlotAssets::describe(ClassOf<PlotAssets>& it) {
    it.extends<Component>();
    it.field("plots", &PlotAssets::plots);
}
DORVO_CLASS(PlotAssets);

}  // namespace dorvo
