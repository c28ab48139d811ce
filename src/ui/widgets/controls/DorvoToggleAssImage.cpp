/*
 * Ties selection to a pair of images: setSelected switches the pair, then hands the state to
 * DorvoComponent.
 */
#include "ui/widgets/controls/DorvoToggleAssImage.h"

namespace dorvo {

void DorvoToggleAssImage::setSelected(bool selected) {
    setToggle(selected);
    DorvoComponent::setSelected(selected);
}

void DorvoToggleAssImage::describe(ClassOf<DorvoToggleAssImage>& it) { describePair(it); }
DORVO_CLASS(DorvoToggleAssImage);

}  // namespace dorvo
