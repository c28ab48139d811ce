#include "engine/drawing/shaders/BuiltInShaders.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/drawing/Material.h"
#include "engine/drawing/Sampler.h"
#include "engine/drawing/raster/PixelRows.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

/// Hides what lies outside the material's clip rectangle, which goes from -1 to 1 over the screen.
void clip(const PixelBatch& pixels, Vector4 rect) {
    float perColumn = 2.0f / pixels.width, perRow = 2.0f / pixels.height;
    for (int i = 0; i < pixels.count; ++i) {
        float x = (pixels.x[i] + 0.5f) * perColumn - 1, y = (pixels.y[i] + 0.5f) * perRow - 1;
        if (x < rect.x || x > rect.z || y < rect.y || y > rect.w) pixels.colors[i].a = 0;
    }
}

/// Adds the clip rectangle to what a shader does, where somebody has set one. The plain shader goes without: all
/// canvases share its material, and one mask would clip them all.
Shading::Coloring clipped(const Material& material, Shading::Coloring coloring) {
    Value rect = material.get("_ClipRectMask");
    if (rect.kind() != Value::Kind::vector4) return coloring;
    return [coloring = std::move(coloring), rect = rect.vector4()](const PixelBatch& pixels) {
        if (coloring) coloring(pixels);
        clip(pixels, rect);
    };
}

/// A pass that only changes colours, and lets its material clip it.
Shader::Pass clippedPass(Shading::Coloring (*coloring)(const Material&), bool depthTest = true) {
    auto prepare = [coloring](const DrawItem& item, Shading& shading) {
        shading.coloring = clipped(*item.material, coloring(*item.material));
    };
    return {prepare, Shader::Blend::alpha, depthTest};
}

Shading::Coloring unchanged(const Material&) { return {}; }

/// What is white gets the material's "_MainColor", and a pure colour stays as it is.
Shading::Coloring inked(const Material& material) {
    return [ink = Color32(material.color("_MainColor"))](const PixelBatch& pixels) {
        for (int i = 0; i < pixels.count; ++i) {
            Color32& color = pixels.colors[i];
            const int white = std::min({color.r, color.g, color.b});
            for (std::uint8_t Color32::* channel : {&Color32::r, &Color32::g, &Color32::b})
                color.*channel = static_cast<std::uint8_t>(color.*channel - white * (255 - ink.*channel) / 255);
        }
    };
}

Shading::Coloring gray(const Material&) {
    return [](const PixelBatch& pixels) {
        for (int i = 0; i < pixels.count; ++i) {
            Color32& color = pixels.colors[i];
            color.r = color.g = color.b = static_cast<std::uint8_t>((color.r * 77 + color.g * 150 + color.b * 29) >> 8);
        }
    };
}

/// The darkest spots of the dissolve texture go first, each with a glowing seam. Without a texture everything fades.
Shading::Coloring dissolve(const Material& material) {
    float amount = material.number("_Amount");
    if (amount <= 0) return {};
    Ref<Texture> noise = material.texture("_DissolveTex");
    if (!noise || noise->picture().isEmpty())
        return [rest = std::max(1 - amount, 0.0f)](const PixelBatch& pixels) {
            for (int i = 0; i < pixels.count; ++i)
                pixels.colors[i].a = static_cast<std::uint8_t>(pixels.colors[i].a * rest);
        };
    return [amount, &picture = noise->picture()](const PixelBatch& pixels) {
        auto pixel = [](float place, int size) {
            float part = place - std::floor(place);  // not a number where the place is endless
            return part >= 0 ? std::min(int(part * size), size - 1) : 0;
        };
        for (int i = 0; i < pixels.count; ++i) {
            Color32 spot = picture.at(pixel(pixels.u[i], picture.width()), pixel(pixels.v[i], picture.height()));
            float left = (spot.r / 255.0f - amount) * 10;  // below 1 it glows, below 0 it is gone
            Color32& color = pixels.colors[i];
            if (left < 1) color = {255, int(std::max(left, 0.0f) * 220), 0, color.a};
            color.a = static_cast<std::uint8_t>(color.a * std::clamp(left * 4, 0.0f, 1.0f));
        }
    };
}

/// How far a texture has moved at the material's "_Time", by the speed in one of its properties.
Vector4 scrollOf(const Material& material, const char* speedName) {
    Vector4 speed = material.get(speedName).vector4();
    double time = material.get("_Time").real();
    return Vector4(0, 0, std::fmod(speed.x * time, 1.0), std::fmod(speed.y * time, 1.0));
}

/// The main texture moves by "_Scroll_XY" a second. It is multiplied by "_MainTex2", where the material has one, which
/// moves by "_Scroll_XY_2".
void scrolled(const DrawItem& item, Shading& shading) {
    const Material& material = *item.material;
    shading.scaleOffset += scrollOf(material, "_Scroll_XY");
    Ref<Texture> second = material.texture("_MainTex2");
    if (!second) return;
    Vector4 placed = material.textureScaleOffset("_MainTex2") + scrollOf(material, "_Scroll_XY_2");
    shading.valueCount = 2;
    shading.vertexStep = [placed](std::size_t, Vertex& vertex, float* values) {
        values[0] = vertex.uv.x * placed.x + placed.z, values[1] = vertex.uv.y * placed.y + placed.w;
    };
    shading.coloring = [sampler = Sampler(second.get())](const PixelBatch& batch) {
        std::array<Color32, PixelBatch::most> read;
        sampler.read(batch.values[0], batch.values[1], batch.count, read.data());
        for (int i = 0; i < batch.count; ++i) batch.colors[i] = pixels::times(batch.colors[i], read[i]);
    };
}

}  // namespace

std::vector<Ref<Shader>> builtInShaders() {
    using Passes = std::vector<Shader::Pass>;
    return {
        create<Shader>(plainShaderName, Passes(1)),
        create<Shader>(spriteShaderName, Passes{clippedPass(unchanged)}),
        create<Shader>("dorvo/DorvoUIShader", Passes{clippedPass(gray)}),
        create<Shader>("dorvo/DorvoUIDissolveEffectShader", Passes{clippedPass(dissolve)}, 3000,
                       std::vector<Shader::Default>{{"_Amount", 0}}),
        create<Shader>("dorvo/DorvoUINoDepthTestShader", Passes{clippedPass(unchanged, false)}),
        create<Shader>("Mobile/Particles/Additive", Passes{{{}, Shader::Blend::additive}}),
        create<Shader>("dorvo/DorvoTrailShader", Passes{clippedPass(inked, false)}),
        create<Shader>("dorvo/DorvoEffectShader", Passes{{scrolled}}),
        create<Shader>("dorvo/DorvoEffectShaderOpaque", Passes{{scrolled, Shader::Blend::opaque, true, true}}, 2000),
    };
}

}  // namespace dorvo
