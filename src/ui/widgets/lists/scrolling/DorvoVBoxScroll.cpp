/*
 * Holds the up-and-down container to one column, set before the base class initialises its view.
 */
#include "ui/widgets/lists/scrolling/DorvoVBoxScroll.h"

namespace dorvo {

void DorvoVBoxScroll::initView() {
    setViewportCol(1);
    DorvoScrollContainerBaseV::initView();
}

void DorvoVBoxScroll::describe(ClassOf<DorvoVBoxScroll>& it) { it.extends<DorvoScrollContainerBaseV>(); }
DORVO_CLASS(DorvoVBoxScroll);

}  // namespace dorvo
