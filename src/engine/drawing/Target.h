#pragma once
#include <vector>

#include "engine/drawing/DrawItem.h"
#include "engine/drawing/Shader.h"
#include "engine/drawing/raster/Surface.h"

namespace dorvo {

/// One thing that is done to a target: its view is cleared, or a mesh is drawn through all passes of its material.
struct Step {
    static Step clearing(PixelRect view, std::optional<Color32> background);

    DrawItem item;                      // without a mesh it clears the depth in its view
    std::optional<Color32> background;  // and fills it with this
    const Object* owner = nullptr;      // for the log
    std::int32_t sheet = 0;             // on which canvas it stands, back to front; none for what keeps its distance
};

/// What is drawn into: the picture of the screen or of a render texture, its depth, and the steps that made it.
///
/// Colours aren't multiplied by their alpha here, no more than in any other texture: half-transparent white on nothing
/// is white at half alpha, and shown elsewhere it looks as if it had been drawn there.
class Target {
public:
    using Channels = Surface::Channels;
    Target(Picture& picture, Channels channels, bool hasDepth) : surface_{picture, channels, hasDepth} {}

    PixelRect all() const { return surface_.all(); }
    Channels channels() const { return surface_.channels; }
    /// Row by row from the bottom; empty as long as nothing was drawn with its depth.
    const std::vector<float>& depth() const { return surface_.depth; }
    /// Where cameras see the canvases, whose depths lie piled up around 0, each as thick as a `sheet`. All else lies
    /// before or behind the pile; what is as far as the pile is `gap` behind it.
    std::optional<float> pile() const { return pile_; }
    static constexpr float sheet = 0x1p-40f, gap = 1e-6f;

    /// The steps of a frame, back to front. Where they begin by clearing everything, only what differs from the last
    /// frame is painted. One that fails is logged and left out. False when no pixel was touched.
    bool show(std::vector<Step> steps);

    // At once, over what is there.
    void draw(const DrawItem& item, const Shader::Pass& pass);
    void clear(std::optional<Color32> color, bool depth);

    /// The picture was replaced: the depth and what was shown are gone.
    void reset();

private:
    /// What a step refers to may be gone in the next frame. The versions tell whether it is still the same.
    struct Shown {
        explicit Shown(const Step& step);
        bool operator==(const Shown& other) const;

        Step step;
        std::uint64_t mesh = 0, material = 0, texture = 0, alphaTexture = 0, lightmap = 0;
        PixelRect bounds;
    };
    class Changes;
    bool clearsAll(const Step& step) const;

    Surface surface_;
    std::optional<float> pile_;
    std::vector<Shown> shown_;
};

}  // namespace dorvo
