/*
 * Sends show, hide and isShow either to the component's own visibility or to Parking. The flag is
 * read at each call, so changing it while a cell is hidden hands the cell to the other mechanism.
 */
#include "ui/widgets/overlays/DorvoPopupCell.h"

namespace dorvo {

bool DorvoPopupCell::isShow() const { return visibleChangeNoMove ? DorvoComponent::isShow() : parking_.isShown(*this); }
void DorvoPopupCell::show(bool isFirst) { visibleChangeNoMove ? DorvoComponent::show(isFirst) : parking_.show(*this); }
void DorvoPopupCell::hide() { visibleChangeNoMove ? DorvoComponent::hide() : parking_.hide(*this); }

void DorvoPopupCell::describe(ClassOf<DorvoPopupCell>& it) {
    it.extends<DorvoComponent>();
    it.field("visibleChangeNoMove", &DorvoPopupCell::visibleChangeNoMove);
}
DORVO_CLASS(DorvoPopupCell);

}  // namespace dorvo
