/*
 * Tries out stamping a pattern: a preview image is moved by dragging and shaped by sliders, then
 * painted into the record layer with the same values. Those values live in the fields and are
 * copied onto the preview whenever its controls are drawn.
 */
#include "media/paint/panels/PaintImageTest.h"

#include <glm/trigonometric.hpp>

#include "engine/panels/Panel.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/RawImage.h"
#include "media/paint/PainterManager.h"

namespace dorvo {

void PaintImageTest::addOwnControls(Panel& panel) {
    if (modeButton(panel, 0, "图案1")) choose(image1);
    if (modeButton(panel, 1, "图案2")) choose(image2);
    if (modeButton(panel, erasing, "擦除")) choose(nullptr);
    panel.greyed = !paintImage;
    modeButton(panel, moving, "移动图案");
    addPreviewControls(panel);
    panel.greyed = false;
}

void PaintImageTest::addPreviewControls(Panel& panel) {
    panel.label("图案旋转");
    degrees_ = panel.slider(degrees_, 0, 359);
    panel.label("图案缩放");
    scale_ = panel.slider(scale_, 0.5f, 2);
    if (fades()) {
        panel.label("图案透明度");
        alpha_ = panel.slider(alpha_, 0, 1);
    }
    if (panel.button("重复")) {
        stamp();
        // Ends the stroke at once, so that each stamp can be undone by itself.
        Tolvane::PainterManager::PaintEnd();
        resetPreview();
    }
    // Applied after the button, so that a reset shows in the same pass.
    opRawImage->transform().setLocalEulerAngles({0, 0, degrees_});
    opRawImage->transform().setLocalScale({scale_, scale_, 1});
    opRawImage->setColor({1, 1, 1, alpha_});
}

void PaintImageTest::choose(const Ref<Texture2D>& pattern) {
    paintImage = pattern;
    opRawImage->sceneObject().setActive(bool(pattern));
    // Erasing has no pattern: the preview is hidden and keeps its values.
    if (!pattern) return;
    opRawImage->setTexture(pattern);
    opRawImage->setNativeSize();
    resetPreview();
}

void PaintImageTest::resetPreview() {
    opRawImage->rectTransform().setAnchoredPosition({320, 568});
    degrees_ = 0, scale_ = 1, alpha_ = 1;
}

void PaintImageTest::paint(Vector2, Vector2 to) {
    if (selectMode == moving) opRawImage->rectTransform().setAnchoredPosition(to);
}

Tolvane::ReturnType PaintImageTest::stampPattern() const {
    // The painter turns clockwise by radians, the preview the other way by degrees: 90 becomes
    // about -1.57.
    return Tolvane::PainterManager::PaintPoint_RecordLayer(paintImage, opRawImage->rectTransform().anchoredPosition(),
                                                           scale_, alpha_, -glm::radians(degrees_));
}

void PaintImageTest::describe(ClassOf<PaintImageTest>& it) {
    it.extends<PaintTestPanel>();
    it.field("opRawImage", &PaintImageTest::opRawImage);
    it.field("image1", &PaintImageTest::image1);
    it.field("image2", &PaintImageTest::image2);
    it.holds(&PaintImageTest::paintImage);
}
DORVO_CLASS(PaintImageTest);

}  // namespace dorvo
