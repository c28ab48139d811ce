/*
 * Sets the row count to one before the base sets up the view, whatever was set earlier.
 */
#include "ui/widgets/lists/scrolling/DorvoHBoxScroll.h"

namespace dorvo {

void DorvoHBoxScroll::initView() {
    setViewportRow(1);
    DorvoScrollContainerBaseH::initView();
}

void DorvoHBoxScroll::describe(ClassOf<DorvoHBoxScroll>& it) { it.extends<DorvoScrollContainerBaseH>(); }
DORVO_CLASS(DorvoHBoxScroll);

}  // namespace dorvo
