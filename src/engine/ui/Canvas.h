#pragma once
#include <vector>

#include "engine/drawing/Camera.h"

namespace dorvo {

class Graphic;
class RectMask;
class Renderer;

/// The ground that graphics are drawn on, in the order of the tree. The topmost one fills the screen, or the view of
/// its camera, and its rectangle is as large in design units.
class Canvas : public Component {
public:
    static void describe(ClassOf<Canvas>& it);

    enum class Mode { screen, camera, world };
    Mode mode() const { return mode_; }
    void setMode(Mode mode);
    /// The one that sees it; none when it covers the screen by itself. In the world that is the main one, unless it has
    /// another.
    Ref<Camera> camera() const;
    void setCamera(const Ref<Camera>& camera);
    float planeDistance() const { return planeDistance_; }
    void setPlaneDistance(float distance);

    /// Its place among the canvases: the highest is drawn last. One inside another only has its own when it overrides.
    std::int32_t sortingOrder() const;
    void setSortingOrder(std::int32_t order);
    bool overridesSorting() const { return overridesSorting_; }
    void setOverridesSorting(bool overrides);

    /// How many pixels a design unit takes.
    float scaleFactor() const { return root().scaleFactor_; }
    void setScaleFactor(float factor);

    /// Only remembered: whatever is shown in its own size stands on whole pixels.
    bool pixelPerfect = false, overridesPixelPerfect = false;

    bool isRoot() const { return &root() == this; }
    const Canvas& root() const;

    /// Each child with all that is on it is a ground of its own, like a window that lies on another.
    bool separatesChildren = false;

    /// Where something is drawn among the canvases: the highest comes last.
    struct Rank {
        std::int32_t order;       // the sorting order that holds for it
        std::int32_t within = 0;  // of what is lifted: its own order
        auto operator<=>(const Rank&) const = default;
    };
    /// What graphics and renderers stand on: a canvas with its own place, or a child that another one separates.
    struct Ground {
        Canvas* canvas = nullptr;  // the topmost above: its layer decides whether the camera sees it
        Camera* camera = nullptr;  // none when that covers the screen by itself
        Rank rank{};
        bool isLifted = false;
        std::int32_t order = 0;  // where the pointer finds it: what is lifted covers nothing
        std::int32_t sheet = 0;  // its number among all, back to front; 0 in the world
    };
    /// A running graphic in its place in the picture.
    struct Shown {
        Graphic* graphic;
        const RectMask* mask;  // the nearest that clips it
        const Ground* ground;
    };
    /// Everything that is drawn on canvases, back to front, whatever the camera. A canvas whose camera isn't running
    /// has nothing in it: it is neither seen nor touched.
    static const std::vector<Shown>& shown();
    /// The same in the order in which the pointer finds it.
    static const std::vector<Shown>& touchable();
    /// An empty one when a renderer stands on no canvas that this camera sees.
    static Ground groundOf(const Renderer& renderer, const Camera& camera);

    /// Moves an object to another parent. As long as it stays there it is drawn, with all that is on it, at one sorting
    /// order, whatever numbers that has. Nobody but the eye notices.
    static void lift(const SceneObject& object, const Ref<Transform>& parent, std::int32_t order);
    static void putDown(const SceneObject& object);

    /// Fits the topmost canvases to the screen and their cameras.
    static void fitAll();
    /// From the world to the cube from -1 to 1 that is drawn, for canvases that no camera sees.
    static Matrix screenProjection();

    void onEnabled() override { fit(); }

private:
    struct Gathering;
    static const Gathering& gathered();
    struct Lifted;
    static std::vector<Lifted> lifted_;
    void fit();

    Mode mode_ = Mode::screen;
    Ref<Camera> camera_;
    float planeDistance_ = 100;
    float scaleFactor_ = 1;
    std::int32_t sortingOrder_ = 0;
    bool overridesSorting_ = false;
    bool isDrawn_ = false;  // as the topmost
};

}  // namespace dorvo
