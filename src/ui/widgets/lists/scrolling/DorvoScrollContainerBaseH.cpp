/*
 * Registers the sideways container as an extension of the common scroll container and publishes
 * its two jumps to the ends.
 */
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBaseH.h"

namespace dorvo {

void DorvoScrollContainerBaseH::describe(ClassOf<DorvoScrollContainerBaseH>& it) {
    it.extends<DorvoScrollContainerBase>();
    it.operation("scrollToTop", &DorvoScrollContainerBaseH::scrollToTop);
    it.operation("scrollToBottom", &DorvoScrollContainerBaseH::scrollToBottom);
}
DORVO_CLASS(DorvoScrollContainerBaseH);

}  // namespace dorvo
