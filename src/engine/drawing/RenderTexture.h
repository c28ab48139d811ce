#pragma once
#include <memory>
#include <optional>

#include "engine/drawing/Texture.h"

namespace dorvo {

class Target;

/// A texture that is drawn into: by cameras that have it as their target, before anything that shows it in the same
/// frame, or at once by `Drawing`. It starts transparent black and keeps what was drawn. A camera leaves out
/// whatever has its own target in its material.
class RenderTexture : public Texture {
public:
    static void describe(ClassOf<RenderTexture>& it);

    /// `rgb565` has no alpha, and 8 bits a channel like the others. `depth` keeps no colours at all.
    enum class Format { argb32 = 0, depth = 1, rgb565 = 4, standard = 7 };
    static bool supports(Format) { return true; }

    /// A side below 1 becomes 1. Without `depthBits` nothing drawn into it hides what comes later.
    RenderTexture(int width, int height, int depthBits = 0, Format format = Format::argb32);
    ~RenderTexture() override;

    /// From a pool, with whatever pixels it had there. What isn't asked for again within some frames is freed.
    static Ref<RenderTexture> temporary(int width, int height, int depthBits = 0, Format format = Format::argb32);
    static void giveBack(const Ref<RenderTexture>& texture);
    /// The frame's drawing calls it.
    static void dropUnused();

    /// What `Texture2D::readPixels` reads; none is the screen.
    static const Ref<RenderTexture>& active();
    static void setActive(const Ref<RenderTexture>& texture);

    int width() const override { return width_; }
    int height() const override { return height_; }
    int depthBits() const { return depthBits_; }  // 0: nothing drawn into it hides what comes later
    Format format() const { return format_; }
    bool isReducible() const override { return false; }

    /// Frees its memory. It stays usable, and starts anew when it is next drawn into.
    void releasePixels();
    bool hasPixels() const { return !picture_.isEmpty(); }

    /// For the engine: what is drawn into, and the word that something was. What cameras have drawn is a picture to be
    /// shown, and gets its colours spread; what passes leave in the channels is kept as it is.
    Target& target();
    void drawn(bool byCameras);

private:
    friend class DepthSampler;

    int width_, height_, depthBits_;
    Format format_;
    std::unique_ptr<Target> target_;
};

/// Reads the depth of what was drawn into a render texture, as `Sampler` reads colours.
class DepthSampler {
public:
    explicit DepthSampler(const Texture* texture);

    /// Of the nearest pixel, from -1 at the camera's near plane to 1 at its far one: the z of a place times the
    /// camera's matrices. Outside of the texture, and in any other kind of texture, everything is that far away.
    float at(float u, float v) const {
        if (!depths_ || !(u >= 0 && u < 1 && v >= 0 && v < 1)) return 1;
        int x = std::min(int(u * width_), width_ - 1), y = std::min(int(v * height_), height_ - 1);
        float depth = depths_[y * width_ + x];
        return std::min(pile_ ? unpiled(depth) : depth, 1.0f);
    }

private:
    float unpiled(float depth) const;

    const float* depths_ = nullptr;
    std::optional<float> pile_;
    int width_ = 0, height_ = 0;
};

}  // namespace dorvo
