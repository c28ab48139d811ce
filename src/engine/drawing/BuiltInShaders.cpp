#include "engine/drawing/BuiltInShaders.h"

#include <cmath>

#include "engine/drawing/Material.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

/// Hides what lies outside the material's clip rectangle, which goes from -1 to 1 over the screen.
void clip(const PixelRun& run, Vector4 rect) {
    float toClip = 2.0f / run.width;
    float y = (run.y + 0.5f) * 2 / run.height - 1;
    bool rowInside = y >= rect.y && y <= rect.w;
    for (int i = 0; i < run.count; ++i) {
        float x = (run.x + i + 0.5f) * toClip - 1;
        if (!rowInside || x < rect.x || x > rect.z) run.colors[i].a = 0;
    }
}

/// Adds the clip rectangle to what a shader does, where somebody has set one. The plain shader goes without: all canvases
/// share its material, and one mask would clip them all.
Shader::Coloring clipped(const Material& material, Shader::Coloring coloring) {
    Value rect = material.get("_ClipRectMask");
    if (rect.kind() != Value::Kind::vector4) return coloring;
    return [coloring = std::move(coloring), rect = rect.vector4()](const PixelRun& run) {
        if (coloring) coloring(run);
        clip(run, rect);
    };
}

Shader::Coloring unchanged(const Material& material) { return clipped(material, {}); }

Shader::Coloring gray(const Material& material) {
    return clipped(material, [](const PixelRun& run) {
        for (int i = 0; i < run.count; ++i) {
            Color32& color = run.colors[i];
            color.r = color.g = color.b = static_cast<std::uint8_t>((color.r * 77 + color.g * 150 + color.b * 29) >> 8);
        }
    });
}

/// The darkest spots of the dissolve texture go first, each with a glowing seam. Without a texture everything fades.
Shader::Coloring dissolve(const Material& material) {
    float amount = material.number("_Amount");
    if (amount <= 0) return unchanged(material);
    Ref<Texture> noise = material.texture("_DissolveTex");
    if (!noise || noise->picture().isEmpty())
        return clipped(material, [rest = std::max(1 - amount, 0.0f)](const PixelRun& run) {
            for (int i = 0; i < run.count; ++i) run.colors[i].a = static_cast<std::uint8_t>(run.colors[i].a * rest);
        });
    return clipped(material, [amount, noise](const PixelRun& run) {
        const Picture& picture = noise->picture();
        auto pixel = [](float place, int size) { return std::min(int((place - std::floor(place)) * size), size - 1); };
        for (int i = 0; i < run.count; ++i) {
            Color32 spot = picture.at(pixel(run.u[i], picture.width()), pixel(run.v[i], picture.height()));
            float left = (spot.r / 255.0f - amount) * 10;  // below 1 it glows, below 0 it is gone
            Color32& color = run.colors[i];
            if (left < 1) color = {255, int(std::max(left, 0.0f) * 220), 0, color.a};
            color.a = static_cast<std::uint8_t>(color.a * std::clamp(left * 4, 0.0f, 1.0f));
        }
    });
}

}  // namespace

std::vector<Ref<Shader>> builtInShaders() {
    using Passes = std::vector<Shader::Pass>;
    return {
        create<Shader>(plainShaderName, Passes(1)),
        create<Shader>(spriteShaderName, Passes{{unchanged}}),
        create<Shader>("dorvo/DorvoUIShader", Passes{{gray}}),
        create<Shader>("dorvo/DorvoUIDissolveEffectShader", Passes{{dissolve}}, 3000,
                       std::vector<Shader::Default>{{"_Amount", 0}}),
        create<Shader>("dorvo/DorvoUINoDepthTestShader", Passes{{unchanged, Shader::Blend::alpha, false}}),
    };
}

}  // namespace dorvo
