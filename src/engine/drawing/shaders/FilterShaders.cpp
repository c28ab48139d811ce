/*
 * Builds the shaders that filter a whole image: bloom, depth of field, colour grading and
 * antialiasing. Each pass has a prepare function that reads the material's settings once per draw
 * and leaves a closure in `shading.coloring`, which then gets the image batch by batch. The
 * closure holds its settings and samplers by value, because it runs after the prepare function has
 * returned. The loops behind it take a batch in groups of `count` pixels, loading and storing them
 * through `Pixels`. Callers pick passes by number, so the lists in `filterShaders` must keep the
 * order that the header's pass structs give.
 */
#include "engine/drawing/shaders/FilterShaders.h"

#include <array>
#include <cmath>

#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Sampler.h"
#include "engine/drawing/raster/Lanes.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

using namespace lanes;
using Prepare = std::function<void(const DrawItem&, Shading&)>;

/// One for each pixel of a batch, in whole lanes.
using BatchColors = std::array<Color32, PixelBatch::most>;
using BatchFloats = std::array<float, PixelBatch::most>;

/// Eight pixels, each channel from 0 to 255.
struct Light {
    Floats r, g, b;
};
DORVO_INLINE Light lightOf(Colors colors) { return {channel(colors, 0), channel(colors, 1), channel(colors, 2)}; }
// The weights add up to 1, so the result has the channels' own range: white gives 255.
DORVO_INLINE Floats luminance(const Light& light) { return light.r * 0.299f + light.g * 0.587f + light.b * 0.114f; }
// The part isn't clamped. Above 1 it goes past `to`, which `applyGrade` uses to raise the
// contrast.
DORVO_INLINE Light mixed(const Light& from, const Light& to, Floats part) {
    return {from.r + (to.r - from.r) * part, from.g + (to.g - from.g) * part, from.b + (to.b - from.b) * part};
}

/// Eight pixels of a batch, whose light is changed while their alpha stays.
class Pixels {
public:
    // The last group of a batch may have fewer pixels than a lane holds, so load and store are
    // both told how many are left.
    DORVO_INLINE Pixels(const PixelBatch& batch, int first)
        : place_(batch.colors + first), room_(batch.count - first), colors_(load<Colors>(place_, room_)) {}
    DORVO_INLINE Light light() const { return lightOf(colors_); }
    // The alpha comes from the colours loaded at construction. They aren't updated here, so
    // `light()` still gives the old light afterwards.
    DORVO_INLINE void set(const Light& to) {
        store(place_, asChannel(to.r, 0) | asChannel(to.g, 1) | asChannel(to.b, 2) | (colors_ & 0xff000000), room_);
    }

private:
    Color32* place_;
    int room_;
    Colors colors_;
};

// Samples at the batch's own u and v, so the other image may differ in size from the target.
BatchColors read(const Sampler& from, const PixelBatch& batch) {
    BatchColors colors;
    from.read(batch.u, batch.v, batch.count, colors.data());
    return colors;
}

// Nothing is blended with the target: what the coloring leaves in the batch is the result. A pass
// that adds light must therefore mix it with the image itself.
Shader::Pass overAll(Prepare prepare) { return {std::move(prepare), Shader::Blend::replace, false}; }

// Blurs

struct Tap {
    // In u and v, not in pixels, as it is added straight to the batch's coordinates.
    Vector2 offset;
    // Used as it stands: weights that add up to more than 1 brighten the image, less than 1 darken
    // it.
    float weight;
};

DORVO_LANES void sumTaps(const PixelBatch& batch, const Sampler& source, const std::vector<Tap>& taps) {
    // One sum for each group of pixels, starting at zero. They stay floats until the last tap is
    // in, so rounding happens once and not per tap.
    Light sums[PixelBatch::most / count]{};
    BatchFloats u, v;
    BatchColors colors;
    for (const Tap& tap : taps) {
        for (int i = 0; i < batch.count; i += count) {
            store(&u[i], load<Floats>(batch.u + i, batch.count - i) + tap.offset.x);
            store(&v[i], load<Floats>(batch.v + i, batch.count - i) + tap.offset.y);
        }
        source.read(u.data(), v.data(), batch.count, colors.data());
        for (int i = 0; i < batch.count; i += count) {
            Light one = lightOf(load<Colors>(&colors[i]));
            Light& sum = sums[i / count];
            sum.r += one.r * tap.weight, sum.g += one.g * tap.weight, sum.b += one.b * tap.weight;
        }
    }
    // Without any taps the sums are still zero, and the pixels turn black.
    for (int i = 0; i < batch.count; i += count) Pixels(batch, i).set(sums[i / count]);
}

void blurWith(std::vector<Tap> taps, const DrawItem& item, Shading& shading) {
    // The taps read the image themselves and overwrite the batch's light, so the pass needs no
    // texture of its own.
    shading.texture = nullptr;
    shading.coloring = [source = Sampler(item.texture), taps = std::move(taps)](const PixelBatch& batch) {
        sumTaps(batch, source, taps);
    };
}

constexpr Vector2 sideways{1, 0}, upwards{0, 1};

/// With the taps that the material lists.
Shader::Pass listedBlur(Vector2 along, const char* offsetsName, const char* weightsName) {
    // Only the pointers to the names are captured, so the names must live as long as the shader,
    // as string literals do.
    return overAll([=](const DrawItem& item, Shading& shading) {
        const std::vector<float>& offsets = item.material->numbers(offsetsName);
        const std::vector<float>& weights = item.material->numbers(weightsName);
        std::vector<Tap> taps;
        // Entries without a partner are left out: five offsets and three weights make three taps.
        for (std::size_t i = 0; i < std::min(offsets.size(), weights.size()); ++i)
            taps.push_back({along * offsets[i], weights[i]});
        blurWith(std::move(taps), item, shading);
    });
}

/// Five taps on a bell curve, as many pixels apart as an entry of "_BlurSizeArray" says, or one.
Shader::Pass bellBlur(Vector2 along, std::size_t entry = 0) {
    return overAll([=](const DrawItem& item, Shading& shading) {
        const std::vector<float>& sizes = item.material->numbers("_BlurSizeArray");
        Sampler source(item.texture);
        // Dividing by the image's size turns pixels into u and v. A size of 2 on an image 200 wide
        // gives a step of 0.01, with the outer taps at 0.02 to either side.
        Vector2 step = along * (entry < sizes.size() ? sizes[entry] : 1) / Vector2(source.width(), source.height());
        // These weights add up to 1, so an even area keeps its brightness.
        blurWith({{-2.0f * step, 0.12f}, {-step, 0.23f}, {{0, 0}, 0.3f}, {step, 0.23f}, {2.0f * step, 0.12f}}, item,
                 shading);
    });
}

// Bloom

DORVO_LANES void keepAbove(const PixelBatch& batch, float threshold) {
    // A threshold of 0.6 gives from = 153 and span = 102, so a luminance of 204 keeps half its
    // light. The lower bound on the span prevents a division by zero at a threshold of 1.
    float from = threshold * 255, span = std::max(255 - from, 1.0f);  // it sets in softly, and is whole at white
    for (int i = 0; i < batch.count; i += count) {
        Pixels pixels(batch, i);
        Light light = pixels.light();
        // One part for all three channels, so a dimmed pixel keeps its hue.
        Floats part = clamp((luminance(light) - from) / span, 0, 1);
        pixels.set({light.r * part, light.g * part, light.b * part});
    }
}

void bright(const DrawItem& item, Shading& shading) {
    shading.coloring = [threshold = item.material->number("_Threshold")](const PixelBatch& batch) {
        keepAbove(batch, threshold);
    };
}

/// A faint halo is as good as added. A strong one fills at most half of what is left up to white: added, it would turn
/// a pastel scene into a white sheet.
DORVO_INLINE Floats lit(Floats light, Floats halo, float tint) {
    // With a tint of 1, a white halo lifts 155 to 205, half of the way to 255. A halo of 5 on
    // black gives about 4.9.
    return light + (255 - light) * halo / (255 + halo) * tint;
}

DORVO_LANES void addHalo(const PixelBatch& batch, const Sampler& halo, Color tint) {
    BatchColors colors = read(halo, batch);
    for (int i = 0; i < batch.count; i += count) {
        Pixels pixels(batch, i);
        Light light = pixels.light(), more = lightOf(load<Colors>(&colors[i]));
        pixels.set({lit(light.r, more.r, tint.r), lit(light.g, more.g, tint.g), lit(light.b, more.b, tint.b)});
    }
}

// Halos that the material doesn't have are skipped. The others are laid on in turn, each filling
// part of what the one before left up to white.
Shader::Pass glow(std::vector<const char*> haloNames) {
    return overAll([haloNames](const DrawItem& item, Shading& shading) {
        std::vector<Sampler> halos;
        for (const char* name : haloNames)
            if (Ref<Texture> halo = item.material->texture(name)) halos.emplace_back(halo.get());
        shading.coloring = [halos, tint = item.material->color("_BloomTint")](const PixelBatch& batch) {
            for (const Sampler& halo : halos) addHalo(batch, halo, tint);
        };
    });
}

// Depth of field

struct Lens {
    Sampler blurred;
    DepthSampler depths;
    float near, far;
    bool orthographic;
    // The blur is full, by `strength`, once a pixel lies `range` nearer or farther than `sharpAt`.
    float sharpAt, range, strength;
};

DORVO_LANES void blurByDistance(const PixelBatch& batch, const Lens& lens) {
    BatchColors blurred = read(lens.blurred, batch);
    BatchFloats depths{};
    for (int i = 0; i < batch.count; ++i) depths[i] = lens.depths.at(batch.u[i], batch.v[i]);
    float sum = lens.far + lens.near, span = lens.far - lens.near;
    for (int i = 0; i < batch.count; i += count) {
        Floats z = load<Floats>(&depths[i]);
        // Both ways map a z of -1 to near and 1 to far. In between they differ: with near 1 and
        // far 100, a z of 0 is 50.5 away in the orthographic case, but about 1.98 in perspective.
        Floats distance = lens.orthographic ? (sum + z * span) / 2 : 2 * lens.near * lens.far / (sum - z * span);
        Floats off = (distance - lens.sharpAt) / lens.range;
        Pixels pixels(batch, i);
        // With `sharpAt` 10, `range` 5 and `strength` 1, a distance of 12 mixes in 0.4 of the
        // blurred image.
        Floats part = clamp(larger(off, -off), 0, 1) * lens.strength;
        pixels.set(mixed(pixels.light(), lightOf(load<Colors>(&blurred[i])), part));
    }
}

void focus(const DrawItem& item, Shading& shading) {
    const Material& material = *item.material;
    // The values are matched to the fields of `Lens` by order alone, so both must change together.
    Lens lens{Sampler(material.texture("_ColorLodRT").get()),
              DepthSampler(material.texture("_CameraDepthTexture").get()),
              material.number("_TLNear"),
              material.number("_TLFar"),
              material.number("_Orthographic") != 0,
              material.number("_Depth"),
              material.number("_Range"),
              std::clamp(material.number("_Anim"), 0.0f, 1.0f)};
    shading.coloring = [lens](const PixelBatch& batch) { blurByDistance(batch, lens); };
}

// Colour grading

/// Stretches each channel from one span to another.
class Levels {
public:
    // The defaults map 0 to 1 onto 0 to 1, so a side with no settings leaves the light unchanged.
    Levels(const Material& material, const std::string& side) {
        auto level = [&](const char* name, float unset) {
            Color color = material.color(side + name, {unset, unset, unset});
            return Vector3(color.r, color.g, color.b) * 255.0f;
        };
        from_ = level("LowIn", 0), to_ = level("LowOut", 0);
        Vector3 span = level("HiIn", 1) - from_;
        // Ends that meet or cross count as one step apart, which avoids dividing by zero.
        for (int i = 0; i < 3; ++i) perSpan_[i] = 1 / std::max(span[i], 1.0f);
        newSpan_ = level("HiOut", 1) - to_;
    }
    DORVO_INLINE Light of(const Light& light) const { return {of(light.r, 0), of(light.g, 1), of(light.b, 2)}; }

private:
    DORVO_INLINE Floats of(Floats values, int i) const {
        // Clamping comes before the new span, so the result stays between the two output ends.
        // From 51..153 to 0..255, a value of 102 becomes 127.5.
        return to_[i] + clamp((values - from_[i]) * perSpan_[i], 0, 1) * newSpan_[i];
    }

    Vector3 from_, perSpan_, to_, newSpan_;
};

struct Grade {
    Levels shadows, highlights;
    float balance, contrast;
};

DORVO_LANES void applyGrade(const PixelBatch& batch, const Grade& grade) {
    const Floats middle = Floats{} + 127.5f;
    for (int i = 0; i < batch.count; i += count) {
        Pixels pixels(batch, i);
        Light light = pixels.light();
        // A balance of 0.5 shifts nothing; more of it gives more pixels to the highlights. At 0.75
        // a middle grey moves from 0.5 to 0.75, which the smooth curve turns into a share of about
        // 0.84.
        Floats high = clamp(luminance(light) * (1 / 255.0f) + (grade.balance - 0.5f), 0, 1);
        Light tinted = mixed(grade.shadows.of(light), grade.highlights.of(light), high * high * (3 - 2 * high));
        // Contrast 0 changes nothing, and -1 leaves plain grey. At 0.5, a value of 167.5 moves to
        // 187.5.
        pixels.set(mixed({middle, middle, middle}, tinted, Floats{} + (1 + grade.contrast)));
    }
}

void grading(const DrawItem& item, Shading& shading) {
    const Material& material = *item.material;
    // A contrast below -1 would make the mixing factor negative and invert the image.
    Grade grade{{material, "_Shadow"},
                {material, "_High"},
                material.number("_Blance"),
                std::max(material.number("_ContrastRatio"), -1.0f)};
    shading.coloring = [grade](const PixelBatch& batch) { applyGrade(batch, grade); };
}

// Antialiasing

/// The image around the pixels of a batch.
struct Surroundings {
    /// Eight pixels' worth, each so many pixels aside.
    DORVO_INLINE Light at(const PixelBatch& batch, int first, Floats right, Floats up) const {
        float u[count], v[count];
        Color32 colors[count];
        store(u, load<Floats>(batch.u + first, batch.count - first) + right / static_cast<float>(image.width()));
        store(v, load<Floats>(batch.v + first, batch.count - first) + up / static_cast<float>(image.height()));
        image.read(u, v, count, colors);
        return lightOf(load<Colors>(colors));
    }

    // Read apart from the batch, so neighbours are seen as they were before smoothing.
    Sampler image;
};

/// The brightness at a pixel's four corners tells which way an edge runs through it. Blurred along that way only, the
/// edge loses its steps and stays sharp.
DORVO_LANES void smoothEdges(const PixelBatch& batch, const Surroundings& around, float threshold) {
    constexpr float farthest = 1.5f;  // pixels; more would round corners off
    const Floats half = Floats{} + 0.5f;
    for (int i = 0; i < batch.count; i += count) {
        Floats rising = luminance(around.at(batch, i, half, half)) - luminance(around.at(batch, i, -half, -half));
        Floats falling = luminance(around.at(batch, i, half, -half)) - luminance(around.at(batch, i, -half, half));
        // This is the brightness gradient turned by a quarter, so it points along the edge. If the
        // right side is 100 brighter than the left, rising and falling are both 100, which gives
        // right 0 and up 200.
        Floats right = falling - rising, up = falling + rising;
        Floats contrast = larger(larger(right, -right), larger(up, -up));
        // The half step keeps flat areas from counting as edges at a threshold of 0.
        Ints isEdge = contrast > threshold * 255 + 0.5f;
        if (!any(isEdge)) continue;
        // The flatter the edge, the longer its steps.
        Floats slope = larger(right, -right) + larger(up, -up) - contrast;
        // An upright edge with contrast 200 and slope 0 gets the full 1.5 pixels; a diagonal one
        // with 200 in both gets half a pixel each way. The last bound keeps flat pixels in the
        // group from dividing by zero.
        Floats reach = 1 / larger(larger(slope * 2, contrast / farthest), half);
        right *= reach, up *= reach;
        Pixels pixels(batch, i);
        Light near = mixed(around.at(batch, i, right / 3, up / 3), around.at(batch, i, -right / 3, -up / 3), half);
        Light far = mixed(around.at(batch, i, right, up), around.at(batch, i, -right, -up), half);
        // The group is worked out as a whole, so pixels that aren't on an edge get a part of 0 and
        // keep their light.
        pixels.set(mixed(pixels.light(), mixed(near, far, half), isEdge ? half + half : Floats{}));
    }
}

void antialiasing(const DrawItem& item, Shading& shading) {
    shading.coloring = [around = Surroundings{Sampler(item.texture)}, threshold = item.material->number("_Threshold")](
                           const PixelBatch& batch) { smoothEdges(batch, around, threshold); };
}

}  // namespace

std::vector<Ref<Shader>> filterShaders() {
    using Passes = std::vector<Shader::Pass>;
    Passes bloom{overAll(bright),
                 glow({"_BloomTex0", "_BloomTex1"}),
                 listedBlur(sideways, "_HBloomOffsets0", "_BloomWeights0"),
                 listedBlur(upwards, "_VBloomOffsets0", "_BloomWeights0"),
                 listedBlur(sideways, "_HBloomOffsets1", "_BloomWeights1"),
                 listedBlur(upwards, "_VBloomOffsets1", "_BloomWeights1")};
    Passes dof{overAll(focus)};
    // After focus at 0, blur i takes passes 2i + 1 and 2i + 2, as `DofPass::blur` expects. Blur 5
    // has passes 11 and 12 and uses size entry 3, the last.
    for (int i = 0; i < DofPass::blurs; ++i)
        for (Vector2 along : {sideways, upwards}) dof.push_back(bellBlur(along, std::min(i, DofPass::blurSizes - 1)));
    // Here the glow comes first and the bright pass second, the other way round from the list for
    // the fast bloom.
    Passes simpleBloom{glow({"_Bloom"}), overAll(bright), bellBlur(sideways), bellBlur(upwards)};
    return {
        create<Shader>("dorvo/DorvoFastBloomShader", bloom),
        create<Shader>("dorvo/DorvoDofShader", dof),
        create<Shader>("dorvo/DorvoColorGradingShader", Passes{overAll(grading)}),
        create<Shader>("dorvo/DorvoAntialiasingShader", Passes{overAll(antialiasing)}),
        create<Shader>("dorvo/DorvoPostProcessShader", simpleBloom, 3000,
                       std::vector<Shader::Default>{{"_Threshold", 0.6f}}),
    };
}

}  // namespace dorvo
