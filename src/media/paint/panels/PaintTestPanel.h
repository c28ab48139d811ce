#pragma once
#include <string>

#include "engine/drawing/Texture2D.h"
#include "engine/scene/Component.h"
#include "engine/ui/events/EventHandler.h"
#include "media/paint/ReturnType.h"

namespace dorvo {

class Camera;
class Panel;
class RawImage;

/// Base of the developers' panels that try the painter on a screen of 640 by 1136. It has the controls that all share,
/// and erases; drags on its own object paint. Nothing shows until all its fields are set, as they are in the
/// scenes "paintLine", "paintPoint", "paintImage" and "paintText".
class PaintTestPanel : public Component, public EventHandler {
public:
    static void describe(ClassOf<PaintTestPanel>& it);

    void onEnabled() override;
    void onUpdate() override;

    bool handles(EventKind kind) const override;
    void onBeginDrag(PointerEventData& event) override { lastMousePos = event.position; }
    void onDrag(PointerEventData& event) override;
    void onEndDrag(PointerEventData& event) override;

    Ref<Camera> UICamera;
    Ref<RawImage> rawImage;  // shows the painting
    Ref<Texture2D> brushEraser, bgTex2D1, bgTex2D2;

protected:
    static constexpr int nothing = -1, erasing = 4;

    virtual bool isComplete() const = 0;
    virtual void addOwnControls(Panel& panel) = 0;
    /// A step of a drag in one of its own modes.
    virtual void paint(Vector2 from, Vector2 to) = 0;

    /// True when it was chosen just now.
    bool modeButton(Panel& panel, int mode, const std::string& label);
    /// Warns of anything but success.
    static void check(Tolvane::ReturnType answer, const char* operation = "PaintLine_MainRecordLayer");

    int selectMode = nothing;
    float paintScale = 1;

private:
    void addSystemControls(Panel& panel);

    Vector2 lastMousePos{0};
};

}  // namespace dorvo
