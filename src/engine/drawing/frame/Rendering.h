#pragma once
#include <vector>

#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/frame/View.h"

namespace dorvo {

/// The drawing of one frame. Cameras take their turns on their target by depth, and a render texture is drawn before
/// the first thing that shows it.
class Rendering {
public:
    /// Finds what each camera sees: the listeners hear that they are about to be rendered.
    Rendering();

    /// All render textures that cameras draw into, and the screen.
    void draw();

private:
    /// Of the cameras that draw into a texture, or into the screen.
    void addViews(const RenderTexture* target, std::vector<Step>& steps);
    void drawInto(RenderTexture& texture);
    void drawWhatIsShownBy(const std::vector<Step>& steps);
    /// Draws a view apart, passes it through its camera's effects, and adds the step that shows what came out.
    void addWithEffects(const View& view, const std::vector<Ref<Component>>& effects, std::vector<Step>& steps);

    std::vector<View> views_;
    std::vector<Ref<RenderTexture>> waiting_;   // cameras' targets that aren't drawn yet
    std::vector<Ref<RenderTexture>> borrowed_;  // from the pool, until the frame is drawn
};

}  // namespace dorvo
