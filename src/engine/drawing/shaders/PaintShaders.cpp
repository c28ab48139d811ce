#include "engine/drawing/shaders/PaintShaders.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>

#include "engine/drawing/Material.h"
#include "engine/drawing/Sampler.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

using Blend = Shader::Blend;

/// A texture's colours at the pixels of a batch, when it is stretched over the target.
class Under {
public:
    Under(const Sampler& texture, const PixelBatch& pixels) {
        if (texture.width() != pixels.width || texture.height() != pixels.height) {
            texture.read(pixels.u, pixels.v, pixels.count, colors_);
            return;
        }
        for (int i = 0; i < pixels.count; ++i) colors_[i] = texture.row(pixels.y[i])[pixels.x[i]];
    }
    Color32 operator[](int i) const { return colors_[i]; }

private:
    Color32 colors_[PixelBatch::most];
};

Sampler samplerOf(const DrawItem& item, std::string_view name) { return Sampler(item.material->texture(name).get()); }
Vector4 vectorOf(const DrawItem& item, std::string_view name) { return item.material->get(name).vector4(); }
Vector2 sizeOf(const DrawItem& item) { return {item.view.width(), item.view.height()}; }

/// Two colours, each by its share of 255 and by its alpha: what can't be seen lends no colour, so nothing gets a rim.
Color32 joined(Color32 one, int oneShare, Color32 other, int otherShare) {
    int first = one.a * oneShare, second = other.a * otherShare, both = first + second;
    if (both == 0) return one;
    auto part = [&](int a, int b) { return (a * first + b * second + both / 2) / both; };
    return {part(one.r, other.r), part(one.g, other.g), part(one.b, other.b), (both + 127) / 255};
}
inline Color32 mixed(Color32 from, Color32 to, int share) {
    if (share == 0) return from;
    if (share == 255) return to;
    if ((from.a & to.a) != 255) return joined(from, 255 - share, to, share);
    auto part = [&](unsigned a, unsigned b) { return int((a * (255 - share) + b * share + 127) / 255); };
    return {part(from.r, to.r), part(from.g, to.g), part(from.b, to.b)};
}
Color32 laidOver(Color32 under, Color32 over) { return mixed(under, {over.r, over.g, over.b}, over.a); }

/// Moves the four corners of a pass to where "_WidthHeightPos" wants the stamp, so that it costs what it covers.
void placeStamp(const DrawItem& item, Shading& shading, float scale, float radians) {
    Vector4 place = vectorOf(item, "_WidthHeightPos");
    Vector2 size = sizeOf(item);
    glm::mat4 toClip = glm::translate(glm::mat4(1), Vector3(place.z * 2 - 1, place.w * 2 - 1, 0));
    toClip = glm::scale(toClip, Vector3(1.0f / size, 1));
    toClip = glm::rotate(toClip, -radians, Vector3(0, 0, 1));
    shading.toClip = glm::scale(toClip, Vector3(Vector2(place) * size * scale, 1));
}

// Painting -----------------------------------------------------------------------------------------------------------

/// The picture, with the background where it is erased, and the paint over both. Only within "_Touched", when set.
void combine(const DrawItem& item, Shading& shading) {
    if (item.material->has("_Touched")) {
        Vector4 part = vectorOf(item, "_Touched");
        shading.touches = Rect{part.x, part.y, part.z, part.w};
    }
    // The background comes as the pass's own texture: so it is stretched to the very pixels that a copy of it has.
    shading.texture = item.material->texture("_BackTex").get();
    shading.coloring = [picture = Sampler(item.texture), paint = samplerOf(item, "_MainLayerRT"),
                        mask = samplerOf(item, "_ClearLayerRT")](const PixelBatch& pixels) {
        Under kept(picture, pixels), painted(paint, pixels), erased(mask, pixels);
        for (int i = 0; i < pixels.count; ++i)
            pixels.colors[i] = laidOver(mixed(kept[i], pixels.colors[i], erased[i].a), painted[i]);
    };
}

void brushStamp(const DrawItem& item, Shading& shading, bool turns) {
    Vector4 setting = vectorOf(item, "_ScaleAlphaRot");
    placeStamp(item, shading, setting.x, turns ? setting.z : 0);
    shading.tint = {1, 1, 1, setting.y};
}
void uprightStamp(const DrawItem& item, Shading& shading) { brushStamp(item, shading, false); }
void turnedStamp(const DrawItem& item, Shading& shading) { brushStamp(item, shading, true); }

void letters(const DrawItem& item, Shading& shading) {
    shading.toClip = item.material->matrix("_MatrixText");
    shading.tint = item.material->color("_Color");
}

void background(const DrawItem& item, Shading& shading) { shading.texture = item.material->texture("_BackTex").get(); }

void scaledAndMoved(const DrawItem& item, Shading& shading) { shading.scaleOffset = vectorOf(item, "_ScaleOffset"); }

// The magic photo ----------------------------------------------------------------------------------------------------

/// How a flow texture keeps a motion: x in red and y in green, each from -1 to 1 around a half. A byte has no exact
/// half, so both bytes beside it stand still.
namespace flow {

float ofByte(int byte) { return float(byte > 127 ? byte - 128 : byte - 127) * (1 / 127.0f); }
int toByte(float part) {
    int steps = int(std::lround(std::clamp(part, -1.0f, 1.0f) * 127));
    return steps < 0 ? 127 + steps : 128 + steps;
}
bool isStill(Color32 pixel) { return (pixel.r + 1) / 2 == 64 && (pixel.g + 1) / 2 == 64; }
Vector2 of(Color32 pixel) { return {ofByte(pixel.r), ofByte(pixel.g)}; }
Color32 toPixel(Vector2 motion) { return {toByte(motion.x), toByte(motion.y), 128, 128}; }

}  // namespace flow

/// Two copies of the photo drift along the flow, half a round apart. Each shows fully where it hasn't moved, and not
/// at all when it jumps back: so the motion never ends, and at time 0 the photo is as it was.
struct Drift {
    static constexpr float reach = 0.07f;        // of the longer side, in one round
    static constexpr float roundsPerSecond = 2;  // at full speed

    explicit Drift(const DrawItem& item) : flowMap(samplerOf(item, "_FlowRT")), photo(item.texture) {
        Vector2 size = sizeOf(item), way = reach * std::max(size.x, size.y) / size;
        double rounds = item.material->get("_T").real() * item.material->number("_Speed") * roundsPerSecond;
        float phase = float(rounds - std::floor(rounds)) - 0.5f;
        first = way * phase, second = way * (phase < 0 ? phase + 0.5f : phase - 0.5f);
        secondShare = int(std::abs(phase) * 510 + 0.5f);
        float density = std::max(photo.width() / size.x, photo.height() / size.y);
        photo = photo.reduced(photo.halvingsFor(density * density));
    }

    void move(const PixelBatch& pixels) const {
        Under flows(flowMap, pixels);
        int moving[PixelBatch::most], count = 0;
        float u[2][PixelBatch::most], v[2][PixelBatch::most];
        for (int i = 0; i < pixels.count; ++i) {
            if (flow::isStill(flows[i])) continue;
            Vector2 motion = flow::of(flows[i]);
            u[0][count] = within(pixels.u[i] - motion.x * first.x);
            v[0][count] = within(pixels.v[i] - motion.y * first.y);
            u[1][count] = within(pixels.u[i] - motion.x * second.x);
            v[1][count] = within(pixels.v[i] - motion.y * second.y);
            moving[count++] = i;
        }
        if (count == 0) return;
        Color32 seen[2][PixelBatch::most];
        for (int copy = 0; copy < 2; ++copy) photo.read(u[copy], v[copy], count, seen[copy]);
        for (int i = 0; i < count; ++i) pixels.colors[moving[i]] = mixed(seen[0][i], seen[1][i], secondShare);
    }
    /// A photo that repeats must not show its other side.
    static float within(float place) { return std::clamp(place, 0.0f, 1.0f); }

    Sampler flowMap, photo;
    Vector2 first, second;  // how far the strongest flow has moved each copy
    int secondShare;        // of 255
};

/// A colour as far as one channel of a mark, with the mark's alpha, asks for it.
Color32 marked(Color32 color, int channel, int alpha) {
    return {color.r, color.g, color.b, color.a * channel * alpha / (255 * 255)};
}

void animated(const DrawItem& item, Shading& shading) {
    shading.coloring = [drift = Drift(item), overlay = samplerOf(item, "_TravelProtectRT"),
                        travel = Color32(item.material->color("_TravelColor")),
                        protect = Color32(item.material->color("_ProtectColor"))](const PixelBatch& pixels) {
        drift.move(pixels);
        if (travel.a == 0 && protect.a == 0) return;
        Under marks(overlay, pixels);
        for (int i = 0; i < pixels.count; ++i)
            if (Color32 mark = marks[i]; mark.a > 0)
                pixels.colors[i] = laidOver(laidOver(pixels.colors[i], marked(travel, mark.r, mark.a)),
                                            marked(protect, mark.g, mark.a));
    };
}

/// It is added as light, which leaves the other channels as they are.
void markStamp(const DrawItem& item, Shading& shading) {
    placeStamp(item, shading, 1, item.material->number("_Rot"));
    Vector4 channels = vectorOf(item, "_ChannelMask");
    shading.tint = {channels.x, channels.y, channels.z, 1};
}

/// Within a round brush the flow gets at least as strong as the brush is there, and turns its way. So it is the same
/// however closely the points of a stroke lie.
void flowBrush(const DrawItem& item, Shading& shading) {
    Vector4 point = vectorOf(item, "_DirPos"), brush = vectorOf(item, "_WidthHeightRotR");
    Vector2 direction(point), middle(point.z, point.w), radius = Vector2(brush) * brush.w / 2.0f;
    shading.touches = Rect{middle.x - radius.x, middle.y - radius.y, radius.x * 2, radius.y * 2};
    shading.coloring = [=](const PixelBatch& pixels) {
        for (int i = 0; i < pixels.count; ++i) {
            float inside = std::max(1 - glm::length((Vector2(pixels.u[i], pixels.v[i]) - middle) / radius), 0.0f);
            Vector2 old = flow::of(pixels.colors[i]), added = direction * (inside * inside * (3 - 2 * inside));
            float oldStrength = glm::length(old), strength = glm::length(added);
            Vector2 way = old * oldStrength + added * strength;
            if (strength > 0 && glm::length(way) > 0)
                pixels.colors[i] = flow::toPixel(glm::normalize(way) * std::max(oldStrength, strength));
        }
    };
}

/// Flows add up, but get no faster than one stroke is.
void mergedFlows(const DrawItem& item, Shading& shading) {
    shading.texture = nullptr;
    shading.coloring = [one = samplerOf(item, "_FlowRT0"),
                        other = samplerOf(item, "_FlowRT1")](const PixelBatch& pixels) {
        Under all(one, pixels), stroke(other, pixels);
        for (int i = 0; i < pixels.count; ++i) {
            Vector2 sum = flow::of(all[i]) + flow::of(stroke[i]);
            pixels.colors[i] = flow::toPixel(sum / std::max(glm::length(sum), 1.0f));
        }
    };
}

/// Each pixel with its four neighbours, so that the photo doesn't tear where strokes meet.
void smoothedFlow(const DrawItem& item, Shading& shading) {
    shading.coloring = [map = Sampler(item.texture)](const PixelBatch& pixels) {
        auto at = [&](int x, int y) {
            return flow::of(map.row(std::clamp(y, 0, map.height() - 1))[std::clamp(x, 0, map.width() - 1)]);
        };
        for (int i = 0; i < pixels.count; ++i) {
            int x = pixels.x[i], y = pixels.y[i];
            Vector2 sum = at(x, y) + at(x - 1, y) + at(x + 1, y) + at(x, y - 1) + at(x, y + 1);
            pixels.colors[i] = flow::toPixel(sum / 5.0f);
        }
    };
}

/// Red and green times the x and y of "_ClearDir", plus its z and w.
void clearedFlow(const DrawItem& item, Shading& shading) {
    shading.coloring = [by = vectorOf(item, "_ClearDir")](const PixelBatch& pixels) {
        for (int i = 0; i < pixels.count; ++i) {
            Color color = pixels.colors[i];
            pixels.colors[i] = Color{color.r * by.x + by.z, color.g * by.y + by.w, 0.5f, 0.5f};
        }
    };
}

Shader::Pass pass(void (*prepare)(const DrawItem&, Shading&), Blend blend) { return {prepare, blend, false}; }

}  // namespace

std::vector<Ref<Shader>> paintShaders() {
    using Passes = std::vector<Shader::Pass>;
    Passes painter{pass(combine, Blend::replace),    pass(combine, Blend::replace),   pass(uprightStamp, Blend::alpha),
                   pass(uprightStamp, Blend::alpha), pass(turnedStamp, Blend::alpha), pass(letters, Blend::alpha),
                   pass(background, Blend::replace)};
    Passes magic{pass(animated, Blend::replace),     pass(markStamp, Blend::additive),
                 pass(flowBrush, Blend::replace),    pass(mergedFlows, Blend::replace),
                 pass(smoothedFlow, Blend::replace), pass(clearedFlow, Blend::replace),
                 pass(nullptr, Blend::alpha)};
    return {create<Shader>("Painter/Painter", painter), create<Shader>("Painter/Magic", magic),
            create<Shader>("Painter/RT", Passes{pass(scaledAndMoved, Blend::replace)})};
}

}  // namespace dorvo
