/*
 * Registers the up-and-down container as an extension of the common scroll container and publishes
 * its two jumps to the ends.
 */
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBaseV.h"

namespace dorvo {

void DorvoScrollContainerBaseV::describe(ClassOf<DorvoScrollContainerBaseV>& it) {
    it.extends<DorvoScrollContainerBase>();
    it.operation("scrollToTop", &DorvoScrollContainerBaseV::scrollToTop);
    it.operation("scrollToBottom", &DorvoScrollContainerBaseV::scrollToBottom);
}
DORVO_CLASS(DorvoScrollContainerBaseV);

}  // namespace dorvo
