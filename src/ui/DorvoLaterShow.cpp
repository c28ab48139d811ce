/*
 * Keeps the panel on its own object almost invisible for about two seconds' worth of frames, then
 * shows it fully and switches itself off.
 */
#include "ui/DorvoLaterShow.h"

#include "config/DorvoEngConfig.h"
#include "ui/DorvoPanel.h"

namespace dorvo {

void DorvoLaterShow::onUpdate() {
    if (!childPanel_) {
        childPanel_ = Ref<DorvoPanel>(sceneObject().get<DorvoPanel>());
        if (!childPanel_) return setEnabled(false);
        childPanel_->setAlpha(0.001f);
        framesDimmed_ = 0;
    } else if (framesDimmed_ >= 0 && ++framesDimmed_ >= 2 * DorvoEngConfig::targetFrameRate) {
        // At a target of 30 this is the 60th update after the dimming. The -1 keeps a later
        // enabling from counting again.
        framesDimmed_ = -1;
        childPanel_->setAlpha(1);
        setEnabled(false);
    }
}

void DorvoLaterShow::describe(ClassOf<DorvoLaterShow>& it) {
    it.extends<Component>();
    it.holds(&DorvoLaterShow::childPanel_);
}
DORVO_CLASS(DorvoLaterShow);

}  // namespace dorvo
