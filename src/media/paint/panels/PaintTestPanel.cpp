/*
 * Builds the shared controls anew in each update and turns drags into calls of the painter. The
 * buttons set selectMode, which onDrag() reads to erase, to hand the step to the subclass's
 * paint() or to ignore it. onBeginDrag() stores the point from which the first step starts, and
 * onEndDrag() closes the stroke.
 */
#include "media/paint/panels/PaintTestPanel.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/log/Log.h"
#include "engine/panels/Panel.h"
#include "engine/ui/RawImage.h"
#include "media/paint/PainterManager.h"

namespace dorvo {

using Tolvane::PainterManager;

void PaintTestPanel::onEnabled() { Screen::setSize(640, 1136); }

void PaintTestPanel::onUpdate() {
    if (!UICamera || !rawImage || !brushEraser || !bgTex2D1 || !bgTex2D2 || !isComplete()) return;
    Panel panel({10, 10, 170, 0}, classInfo().name);  // its ground keeps the labels readable on any photo
    addSystemControls(panel);
    addOwnControls(panel);
    panel.label("笔刷缩放");
    paintScale = panel.slider(paintScale, 0.5f, 2);
    // The greying belongs to the panel, not to a button, so it is set again before each of the
    // two. The redo count is asked after a possible undo and so takes it into account.
    panel.greyed = PainterManager::CanUndoNum() == 0;
    if (panel.button("撤销")) PainterManager::Undo();
    panel.greyed = PainterManager::CanRedoNum() == 0;
    if (panel.button("重做")) PainterManager::Redo();
}

void PaintTestPanel::addSystemControls(Panel& panel) {
    // A click on a system button also leaves the current mode, so drags do nothing until a mode is
    // chosen again.
    auto chosen = [&](const char* label) {
        bool clicked = panel.button(label);
        if (clicked) selectMode = nothing;
        return clicked;
    };
    if (chosen("系统初始化")) {
        PainterManager::Initialize(int(UICamera->pixelRect().width), int(UICamera->pixelRect().height), 3);
        rawImage->setTexture(PainterManager::GetFinalPaintRT());
    }
    if (chosen("系统关闭")) {
        // Detached first, so that the image isn't left with the painter's texture once the painter
        // is shut down.
        rawImage->setTexture(nullptr);
        PainterManager::Deinitialize();
    }
    if (chosen("背景1")) PainterManager::SetPaintTex2D(bgTex2D1);
    if (chosen("背景2")) PainterManager::SetPaintTex2D(bgTex2D2);
}

bool PaintTestPanel::modeButton(Panel& panel, int mode, const std::string& label) {
    // The chosen mode is marked in its label: "图案1" becomes "select 图案1", "擦除" becomes "select擦除".
    // The mark is made before the click is known, so a new choice shows from the next update.
    std::string prefix = selectMode != mode ? "" : label.starts_with("图案") ? "select " : "select";
    bool clicked = panel.button(prefix + label);
    if (clicked) selectMode = mode;
    return clicked;
}

bool PaintTestPanel::handles(EventKind kind) const {
    return kind == EventKind::beginDrag || kind == EventKind::drag || kind == EventKind::endDrag;
}

void PaintTestPanel::onDrag(PointerEventData& event) {
    // The point moves on even while no mode is chosen; otherwise the next line could start from an
    // old place.
    Vector2 from = std::exchange(lastMousePos, event.position);
    if (selectMode == erasing)
        check(PainterManager::ClearRecordLayer(brushEraser, from, event.position, paintScale), "ClearLayer");
    else if (selectMode != nothing)
        paint(from, event.position);
}

void PaintTestPanel::onEndDrag(PointerEventData&) { PainterManager::PaintEnd(); }

void PaintTestPanel::check(Tolvane::ReturnType answer, const char* operation) {
    if (answer == Tolvane::ReturnType::Success) return;
    // Looked up by the enum's number, so the order has to match Tolvane::ReturnType. A value added
    // there needs its name here, or the lookup reads past the end.
    static constexpr const char* names[] = {"Success",
                                            "MissPaintMaterial",
                                            "NotInitialize",
                                            "NotPaintEnd",
                                            "AlreadyPaintEnd",
                                            "UndoEmpty",
                                            "RedoEmpty",
                                            "InputTexture2DIsNull",
                                            "InputPainterTextHelperIsNull",
                                            "InputPainterTextHelperMeshIsNull",
                                            "InputUICameraIsNull"};
    log::warning(std::string("PaintLine ") + operation + " error code:" + names[int(answer)]);
}

void PaintTestPanel::describe(ClassOf<PaintTestPanel>& it) {
    it.extends<Component>();
    it.field("UICamera", &PaintTestPanel::UICamera);
    it.field("rawImage", &PaintTestPanel::rawImage);
    it.field("brushEraser", &PaintTestPanel::brushEraser);
    it.field("bgTex2D1", &PaintTestPanel::bgTex2D1);
    it.field("bgTex2D2", &PaintTestPanel::bgTex2D2);
}
DORVO_CLASS(PaintTestPanel);

}  // namespace dorvo
