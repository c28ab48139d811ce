#pragma once
#include <cstdint>
#include <utility>

#include "engine/scene/RectTransform.h"

namespace dorvo {

class Camera;

/// The blocks that cover a root canvas where the screen has more room than the design: its children "leftBlock" and
/// "rightBlock", "topBlock" and "bottomBlock". One without its counterpart isn't laid out.
class Letterbox {
public:
    explicit Letterbox(SceneObject& root);

    /// Since it was last asked.
    bool hasResized();
    void forgetSize() { lastSize_ = Vector2(0); }

    // Each scales the canvas so that two blocks are left, and answers how thick these are: below 0 when the design
    // doesn't fit in this way.
    float fitSides(std::int32_t designWidth, std::int32_t designHeight);
    float fitEnds(std::int32_t designWidth, std::int32_t designHeight);
    // Blocks that are switched off stay so until these are called.
    void showSides() const;
    void showEnds() const;

    /// Whether a point of the screen lies in the block at the left or the right.
    bool isInSides(Vector2 point, const Camera* camera) const;

private:
    struct Block {
        Ref<RectTransform> rect, picture;
        void place(Vector2 pivot, Vector2 position, Vector2 size) const;
    };
    using Blocks = std::pair<Block, Block>;
    Blocks findBlocks(const char* first, const char* second) const;
    void scaleBy(float match) const;

    Ref<RectTransform> root_;
    Blocks sides_, ends_;  // left and right, top and bottom
    Vector2 lastSize_{0};
};

}  // namespace dorvo
