/*
 * Collects the images, raw images and texts below the panel's object at set-up and later writes
 * one alpha into the colour of each. Setting the alpha forces that set-up first, so the list
 * exists by the time it is walked. The clipping calls go to the mask on the panel's own object and
 * do nothing without one.
 */
#include "ui/DorvoPanel.h"

#include "engine/object/Finite.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"
#include "ui/UIMaterialManager.h"

namespace dorvo {

void DorvoPanel::myAwake() {
    DorvoComponent::myAwake();
    graphics_ = sceneObject().getBelow<Graphic>(true);
    std::erase_if(graphics_, [](const Ref<Graphic>& graphic) {
        return !as<Image>(graphic) && !as<RawImage>(graphic) && !as<Text>(graphic);
    });
}

void DorvoPanel::setAlpha(float alpha) {
    forceInit();
    _alpha = finite(alpha, "alpha");
    for (const Ref<Graphic>& graphic : graphics_) {
        // Empty references and graphics that already have this alpha are passed over. The others
        // keep their red, green and blue.
        if (!graphic || graphic->color().a == alpha) continue;
        Color color = graphic->color();
        graphic->setColor({color.r, color.g, color.b, alpha});
    }
}

bool DorvoPanel::bEnableRectMask2D() const { return mask() && mask()->isEnabled(); }

void DorvoPanel::setEnableRectMask2D(bool enabled) {
    if (mask()) mask()->setEnabled(enabled);
}

void DorvoPanel::playDissolve() { UIMaterialManager::instance()->playDissolve(); }

void DorvoPanel::describe(ClassOf<DorvoPanel>& it) {
    it.extends<DorvoComponent>();
    it.operation("playDissolve", &DorvoPanel::playDissolve);
    it.property("alpha", &DorvoPanel::alpha, &DorvoPanel::setAlpha);
    it.property("bEnableRectMask2D", &DorvoPanel::bEnableRectMask2D, &DorvoPanel::setEnableRectMask2D);
    it.field("_alpha", &DorvoPanel::_alpha);
    it.holds(&DorvoPanel::graphics_);
}
DORVO_CLASS(DorvoPanel);

}  // namespace dorvo
