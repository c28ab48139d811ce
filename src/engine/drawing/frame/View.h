#pragma once
#include <vector>

#include "engine/drawing/Target.h"
#include "engine/drawing/renderers/Renderer.h"

namespace dorvo {

/// What one camera sees, as steps for its target.
class View {
public:
    /// Finds the renderers before it, and tells the listeners beside them.
    View(const Ref<Camera>& camera, const std::vector<Ref<Renderer>>& renderers);

    const Ref<Camera>& camera() const { return camera_; }
    /// Where it lies on the camera's target.
    PixelRect rect() const;
    /// Back to front: the clearing, the command lists, then renderers and canvases in their order. A renderer that
    /// fails is logged and left out.
    void addSteps(std::vector<Step>& steps) const;

    /// The same for the canvases that cover the screen by themselves.
    static void addScreenCanvases(std::vector<Step>& steps);

private:
    Ref<Camera> camera_;
    std::vector<Ref<Renderer>> seen_;
};

}  // namespace dorvo
