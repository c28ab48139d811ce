#pragma once
#include "engine/object/Math.h"

namespace dorvo {

class Texture;

/// Reads a texture by its coordinates, filtered and wrapped as the texture says. Any thread may use it; it serves as
/// long as the texture isn't changed, so a shader makes its samplers when it prepares a pass.
class Sampler {
public:
    /// No texture reads as white, one without pixels as transparent.
    explicit Sampler(const Texture* texture = nullptr);

    /// Many at once cost a tenth of what `at` does.
    void read(const float* u, const float* v, int count, Color32* colors) const;
    Color32 at(float u, float v) const;

    static constexpr int mostHalvings = 10;
    /// How often to halve it when it is drawn with this many of its pixels, squared, to one of the target's.
    int halvingsFor(float squaredDensity) const;
    /// The same texture at a half, a quarter, … of its size.
    Sampler reduced(int halvings) const;

    int width() const { return width_; }
    int height() const { return height_; }
    const Color32* row(int y) const { return pixels_ + std::size_t(y) * width_; }
    bool isOneColor() const { return width_ == 1 && height_ == 1; }
    bool repeats() const { return repeats_; }
    bool isSmooth() const { return smooth_; }

private:
    const Texture* texture_ = nullptr;
    const Color32* pixels_;
    int width_ = 1, height_ = 1;
    bool repeats_ = false, smooth_ = false, reducible_ = false;
};

}  // namespace dorvo
