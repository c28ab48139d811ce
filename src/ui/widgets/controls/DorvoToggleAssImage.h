#pragma once
#include "ui/widgets/controls/TogglePair.h"
#include "ui/widgets/images/DorvoImage.h"

namespace dorvo {

/// The images "img1" and "img2" in one place. The first shows while it is selected.
class DorvoToggleAssImage : public TogglePair<DorvoImage> {
public:
    static void describe(ClassOf<DorvoToggleAssImage>& it);
    DorvoToggleAssImage() : TogglePair("img1", "img2") {}

    void setSelected(bool selected) override;
};

}  // namespace dorvo
