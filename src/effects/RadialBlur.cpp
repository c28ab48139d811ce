/*
 * Blurs the camera's picture along the rays from its middle. `onRenderImage` puts the settings
 * into a material, which it makes at first use, and runs one pass. The pass calls `smear`, which
 * reads them back and sets up a `Streaks` to colour the pixels in batches.
 */
#include "effects/RadialBlur.h"

#include <array>
#include <cmath>

#include "engine/drawing/Drawing.h"
#include "engine/drawing/Sampler.h"

namespace dorvo {
namespace {

constexpr int samples = 8;
constexpr float streakLength = 0.2f;

template <class T>
using PerPixel = std::array<T, PixelBatch::most>;

struct Streaks {
    /// The sums of the colours along each pixel's ray.
    void gather(const PixelBatch& pixels, const PerPixel<float>& radii, PerPixel<Vector3>& sums) const {
        PerPixel<float> u, v;
        PerPixel<Color32> read;
        for (int sample = 0; sample < samples; ++sample) {
            // Spreads the samples evenly around the pixel: a length of 0.2 gives offsets from -0.1
            // to 0.1.
            float way = (sample / (samples - 1.0f) - 0.5f) * length;
            for (int i = 0; i < pixels.count; ++i) {
                // Dividing by the radius leaves only the direction, so `way` is the same distance
                // at every pixel.
                u[i] = pixels.u[i] + (pixels.u[i] - 0.5f) / radii[i] * way;
                v[i] = pixels.v[i] + (pixels.v[i] - 0.5f) / radii[i] * way;
            }
            source.read(u.data(), v.data(), pixels.count, read.data());
            for (int i = 0; i < pixels.count; ++i) sums[i] += Vector3(read[i].r, read[i].g, read[i].b);
        }
    }

    void operator()(const PixelBatch& pixels) const {
        PerPixel<float> radii;
        // The lower bound of 1e-6 keeps `gather` from dividing by zero in the exact middle.
        for (int i = 0; i < pixels.count; ++i)
            radii[i] = std::max(std::hypot(pixels.u[i] - 0.5f, pixels.v[i] - 0.5f), 1e-6f);
        PerPixel<Vector3> sums{};
        gather(pixels, radii, sums);
        for (int i = 0; i < pixels.count; ++i) {
            Color32& color = pixels.colors[i];
            // With a cut-off of 0 and a strength of 2, a radius of 0.25 is half blurred, and from
            // 0.5 on only the blur is left.
            float share = std::clamp((radii[i] - cutOff) * strength, 0.0f, 1.0f);
            // Dividing by `samples` makes the sum an average. The added 0.5 rounds, as `int` cuts
            // off the fraction.
            Vector3 mixed = Vector3(color.r, color.g, color.b) * (1 - share) + sums[i] * (share / samples) + 0.5f;
            color = {int(mixed.r), int(mixed.g), int(mixed.b), color.a};
        }
    }

    Sampler source;
    float cutOff, length, strength;
};

void smear(const DrawItem& item, Shading& shading) {
    auto setting = [&](const char* name) { return std::clamp(item.material->number(name), 0.0f, 1000.0f); };
    shading.coloring = Streaks{Sampler(item.texture), setting("_CutOff"), setting("_SampleDist") * streakLength,
                               setting("_SampleStrength")};
}

}  // namespace

void RadialBlur::onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
    // Written as a negation so that a setting that isn't a number also ends in the plain copy.
    if (!(sampleDistance > 0 && sampleStrength > 0)) return Drawing::copy(source, destination);
    if (!material_) {
        std::vector<Shader::Pass> passes{{smear, Shader::Blend::replace, false}};
        material_ = create<Material>(create<Shader>("dorvo/RadialBlur", passes));
    }
    material_->set("_CutOff", cutOff);
    material_->set("_SampleDist", sampleDistance);
    material_->set("_SampleStrength", sampleStrength);
    Drawing::pass(source, destination, *material_, 0);
}

void RadialBlur::describe(ClassOf<RadialBlur>& it) {
    it.extends<Component>();
    it.field("cutOff", &RadialBlur::cutOff);
    it.field("sampleDistance", &RadialBlur::sampleDistance);
    it.field("sampleStrength", &RadialBlur::sampleStrength);
    it.holds(&RadialBlur::material_);
}
DORVO_CLASS(RadialBlur);

}  // namespace dorvo
