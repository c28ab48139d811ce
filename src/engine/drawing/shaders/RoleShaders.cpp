/*
 * Colours characters in a cartoon light. `surface` collects small colouring steps made from the
 * material and joins them into one function that changes the pixels of a batch in place; a step
 * with nothing to do is an empty function and drops out. The vertex steps write values such as the
 * cosine toward the light, and the pixel steps read them under the same numbers, so both have to
 * change together. The edge is a pass of its own, and `mergeDecals` packs three pictures into the
 * channels of one.
 */
#include "engine/drawing/shaders/RoleShaders.h"

#include "engine/drawing/Sampler.h"
#include "engine/drawing/shaders/Lighting.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

using namespace lighting;
using Coloring = Shading::Coloring;
using Texels = std::array<Color32, PixelBatch::most>;

constexpr float glossy = 1, dissolving = 2, dissolveSeconds = 1.2f;
// Numbers of the values that `lightPixels` writes and the colourings read. `towardLight` has to
// stay first: without gloss, one value is all that is reserved.
enum OwnValue { towardLight, towardGlint, ballU, ballV, ownValues };

float effectOf(const Material& material) { return material.get("_FunctionVector").vector4().x; }

/// From 0 to 1.
float dissolvedOf(const Material& material) {
    // 0.6 seconds give 0.5; times outside 0 to 1.2 stay at the ends.
    return effectOf(material) == dissolving ? saturated(material.number("_DissolvedTime") / dissolveSeconds) : 0;
}

Texels texelsOf(const Sampler& sampler, const PixelBatch& pixels, float scale = 1) {
    std::array<float, PixelBatch::most> u, v;
    for (int i = 0; i < pixels.count; ++i) u[i] = pixels.u[i] * scale, v[i] = pixels.v[i] * scale;
    Texels texels;
    sampler.read(u.data(), v.data(), pixels.count, texels.data());
    return texels;
}

int channelOf(Color32 color, int channel) { return channel == 0 ? color.r : channel == 1 ? color.g : color.b; }

/// One region of the mask with its dye and its decal.
Coloring dyed(const Material& material, int region) {
    const std::string number = std::to_string(region + 1);
    const Ref<Texture> mask = material.texture("_MaskTex"), decals = material.texture("_MaskDecalDiyTex");
    const Color dye = material.color("_MaskBaseDiyColor" + number, {1, 1, 1, 0});
    const Color ink = decals ? material.color("_MaskDecalDiyColor" + number) : Color{1, 1, 1, 0};
    // Without a mask only region 0 goes on, or the whole mesh could be dyed three times. `inTurn`
    // leaves out the empty function returned here.
    if ((!mask && region > 0) || (dye.a <= 0 && ink.a <= 0)) return {};
    return [=, mask = Sampler(mask.get()), decals = Sampler(decals.get()),
            scale = material.get("_MaskDecalDiyUVScale" + number).single(1)](const PixelBatch& pixels) {
        const Texels regions = texelsOf(mask, pixels);
        if (std::none_of(regions.begin(), regions.begin() + pixels.count,
                         [&](Color32 one) { return channelOf(one, region) > 0; }))
            return;
        const Texels pattern = texelsOf(decals, pixels, scale);
        for (int i = 0; i < pixels.count; ++i) {
            const float inside = channelOf(regions[i], region) / 255.0f;
            if (inside == 0) continue;
            const Vector3 color = rgb(pixels.colors[i]) * glm::mix(Vector3(1), rgb(dye), inside * dye.a);
            // Doubling `inside` gives the decal its full strength where the mask is only half, at
            // 0.5, while the dye has half of its own there. So the soft rim of a region hardly
            // thins the decal.
            const float covered = saturated(inside * 2) * ink.a * channelOf(pattern[i], region) / 255;
            setRgb(pixels.colors[i], glm::mix(color, rgb(ink), covered));
        }
    };
}

Vector3 shadeOf(const Material& material) { return rgb(material.color("_ShadeColor", {0.82f, 0.76f, 0.88f})); }

/// Light and shade meet in a soft line, and the lit side is still a little round.
float brightness(float towardLight) { return eased(-0.02f, 0.2f, towardLight) * (0.8f + 0.2f * towardLight); }

// The light is worked out once for 129 directions and only looked up for each pixel. Entry 0 faces
// away from the light, 64 stands at a right angle to it, and 128, the extra one, is for a cosine
// of exactly 1.
Coloring shaded(const Material& material) {
    constexpr int steps = 128;
    std::array<Color32, steps + 1> ramp;
    const Vector3 shade = shadeOf(material);
    for (int i = 0; i <= steps; ++i) setRgb(ramp[i], glm::mix(shade, Vector3(1), brightness(i * 2.0f / steps - 1)));
    return [ramp](const PixelBatch& pixels) {
        const float* facing = pixels.values[towardLight];
        for (int i = 0; i < pixels.count; ++i) {
            const Color32 light = ramp[int(saturated(facing[i] * 0.5f + 0.5f) * steps)], own = pixels.colors[i];
            // Adding 255 before the shift keeps both ends exact without a division: 255 * 255 +
            // 255 is 65280, which gives 255, and 0 stays 0.
            pixels.colors[i] = {(own.r * light.r + 255) >> 8, (own.g * light.g + 255) >> 8,
                                (own.b * light.b + 255) >> 8, own.a};
        }
    };
}

Coloring glossed(const Material& material) {
    const Ref<Texture> mirrored = material.texture("_ReflTex");
    return [gloss = Sampler(material.texture("_FuncTex").get()), ball = Sampler(mirrored.get()),
            mirrors = mirrored ? 0.5f : 0.0f](const PixelBatch& pixels) {
        const Texels amounts = texelsOf(gloss, pixels);
        Texels mirror;
        // These values exist only when `lightPixels` was asked for gloss, so `surface` uses the
        // same condition for both.
        ball.read(pixels.values[ballU], pixels.values[ballV], pixels.count, mirror.data());
        for (int i = 0; i < pixels.count; ++i) {
            const float glint = std::pow(saturated(pixels.values[towardGlint][i]), 32.0f) * 0.5f;
            setRgb(pixels.colors[i],
                   rgb(pixels.colors[i]) + (rgb(mirror[i]) * mirrors + glint) * (amounts[i].r / 255.0f));
        }
    };
}

Coloring highlighted(const Material& material) {
    const Ref<Texture> mask = material.texture("_MaskDiyTex");
    const Vector4 channels = material.get("_MaskChannel").vector4();
    if (!mask || !(channels.w > 0)) return {};
    // From 1 downward, w also sets the strength, so the light fades as w nears 0. With channels
    // (1, 0, 0), a w of 0.5 and full red in the mask, the colour goes 0.5 * 0.7 = 0.35 of the way
    // to yellow.
    return [mask = Sampler(mask.get()), chosen = Vector3(channels) * saturated(channels.w)](const PixelBatch& pixels) {
        const Texels regions = texelsOf(mask, pixels);
        for (int i = 0; i < pixels.count; ++i)
            setRgb(pixels.colors[i], glm::mix(rgb(pixels.colors[i]), Vector3(1, 1, 0.6f),
                                              saturated(glm::dot(rgb(regions[i]), chosen)) * 0.7f));
    };
}

/// Two more values of a pass: the place in a picture of that side which faces the camera. Answers the first's number.
int addPlaceBeforeCamera(const DrawItem& item, Shading& shading, float side) {
    // The x and y rows of `toClip` point to the camera's right and up, in the mesh's own space.
    // `unit` drops the scale of the projection, and the division lets `side` units fill the
    // picture once.
    auto axis = [&](int row) { return unit({item.toClip[0][row], item.toClip[1][row], item.toClip[2][row]}) / side; };
    const int first = std::exchange(shading.valueCount, shading.valueCount + 2);
    // The step set before still runs first, so it has to be there already. Setting another one
    // afterwards would lose these two values.
    shading.vertexStep = [before = std::move(shading.vertexStep), first, right = axis(0), up = axis(1)](
                             std::size_t index, Vertex& vertex, float* values) {
        before(index, vertex, values);
        // The origin is in the middle sideways, but at the bottom upward. With a side of 2, a
        // vertex 1 to the right and 1 up gets (1, 0.5).
        values[first] = glm::dot(vertex.position, right) + 0.5f, values[first + 1] = glm::dot(vertex.position, up);
    };
    return first;
}

/// What is about to go glows.
Coloring dissolved(const DrawItem& item, Shading& shading) {
    constexpr float seam = 0.08f;
    const Material& material = *item.material;
    const float gone = dissolvedOf(material), span = material.number("_DissolveSpan");
    if (gone == 0) return {};
    const int place = span > 0 ? addPlaceBeforeCamera(item, shading, span) : -1;
    // The level runs from -0.08 to 1, so even black spots are untouched at the start, without a
    // glow, and white ones are gone at the end. Half way it is 0.46.
    return [noise = Sampler(material.texture("_FuncTex").get()), place,
            level = gone * (1 + seam) - seam](const PixelBatch& pixels) {
        Texels spots;
        if (place < 0)
            spots = texelsOf(noise, pixels);
        else
            noise.read(pixels.values[place], pixels.values[place + 1], pixels.count, spots.data());
        for (int i = 0; i < pixels.count; ++i) {
            // Up to 0 a spot is gone, and from 1 on it is untouched. At a level of 0.46 a red of
            // 128 gives about 0.52, which glows between near white and orange.
            const float left = (spots[i].r / 255.0f - level) / seam;
            if (left <= 1e-3f)
                pixels.colors[i].a = 0;
            else if (left < 1)
                setRgb(pixels.colors[i], glm::mix(Vector3(1, 1, 0.9f), Vector3(1, 0.7f, 0.35f), left));
        }
    };
}

Coloring inTurn(std::vector<Coloring> steps) {
    // Empty functions have to go first, as the loop below calls each step without asking.
    std::erase(steps, nullptr);
    if (steps.empty()) return {};
    return [steps = std::move(steps)](const PixelBatch& pixels) {
        for (const Coloring& step : steps) step(pixels);
    };
}

void lightVertices(const DrawItem& item, Shading& shading) {
    shading.vertexStep = [normals = Normals(item), light = lightOf(*item.material), shade = shadeOf(*item.material)](
                             std::size_t index, Vertex& vertex, float*) {
        setRgb(vertex.color,
               rgb(vertex.color) * glm::mix(shade, Vector3(1), brightness(glm::dot(normals[index], light))));
    };
}

void lightPixels(const DrawItem& item, Shading& shading, bool withGloss) {
    shading.valueCount = withGloss ? ownValues : 1;
    // The item is held by reference, so it has to outlive this step.
    shading.vertexStep = [&item, withGloss, normals = Normals(item), light = lightOf(*item.material)](
                             std::size_t index, Vertex& vertex, float* values) {
        const Vector3 normal = normals[index];
        values[towardLight] = glm::dot(normal, light);
        if (!withGloss) return;
        const Vector3 eye = unit(item.eye - Vector3(item.toWorld * Vector4(vertex.position, 1)));
        // The axes of the mirrored ball come from the direction to the eye and the world's y. A
        // normal that points at the eye gets (0.5, 0.5), the middle of the picture.
        const Vector3 right = unit(glm::cross(eye, Vector3(0, 1, 0)));
        values[towardGlint] = glm::dot(normal, unit(eye + light));
        values[ballU] = glm::dot(normal, right) / 2 + 0.5f;
        values[ballV] = glm::dot(normal, glm::cross(right, eye)) / 2 + 0.5f;
    };
}

void surface(Level level, const DrawItem& item, Shading& shading) {
    const Material& material = *item.material;
    const bool withGloss = level == Level::high && effectOf(material) == glossy;
    // The order shows in the picture: the shade darkens the dye but not the gloss, which is added
    // later, and dissolving comes last, so nothing changes its glow. It also has to follow the
    // lighting, whose vertex step it may wrap.
    std::vector<Coloring> steps;
    if (material.isKeywordEnabled("TL_BODY_DIY")) steps = {dyed(material, 0), dyed(material, 1), dyed(material, 2)};
    if (level == Level::low) {
        lightVertices(item, shading);
    } else {
        lightPixels(item, shading, withGloss);
        steps.push_back(shaded(material));
    }
    if (withGloss) steps.push_back(glossed(material));
    steps.push_back(highlighted(material));
    steps.push_back(dissolved(item, shading));
    shading.coloring = inTurn(std::move(steps));
}

/// The far side of a slightly fatter mesh, which shows all around the real one. It would show through holes too.
void edge(const DrawItem& item, Shading& shading) {
    const Material& material = *item.material;
    // An empty `touches` means that the pass reaches no part of the view.
    if (material.get("_FunctionVector").vector4().y < 0.5f || dissolvedOf(material) > 0) {
        shading.touches = Rect();
        return;
    }
    const Color ink = material.color("_EdgeColor", {0.62f, 0.48f, 0.56f});
    shading.tint = {shading.tint.r * ink.r, shading.tint.g * ink.g, shading.tint.b * ink.b, shading.tint.a};
    // The width is in the mesh's own units, as the vertex isn't in the world yet: a mesh drawn at
    // twice its size gets an edge twice as wide.
    shading.vertexStep = [mesh = item.mesh, width = material.get("_EdgeWidth").single(0.004f)](std::size_t index,
                                                                                               Vertex& vertex, float*) {
        vertex.position += unit(mesh->normal(index)) * width;
    };
}

Ref<Shader> roleShader(const std::string& name, Level level, bool seeThrough) {
    const Shader::Blend blend = seeThrough ? Shader::Blend::alpha : Shader::Blend::opaque;
    std::vector<Shader::Pass> passes{
        {[level](const DrawItem& item, Shading& shading) { surface(level, item, shading); }, blend, true, true,
         Shader::Cull::back}};
    if (level != Level::low) passes.push_back({edge, blend, true, true, Shader::Cull::front});
    return create<Shader>(name, std::move(passes), seeThrough ? seeThroughQueue : solidQueue);
}

void mergeDecals(const DrawItem& item, Shading& shading) {
    std::array<std::optional<Sampler>, 3> decals;
    for (int slot = 0; slot < 3; ++slot)
        if (Ref<Texture> decal = item.material->texture("_DecalTex" + std::to_string(slot + 1)))
            decals[slot] = Sampler(decal.get());
    shading.coloring = [decals](const PixelBatch& pixels) {
        // A slot without a texture covers nothing. Otherwise the brightest channel counts, times
        // alpha: 200 with an alpha of 128 gives 200 * 128 / 255 = 100.
        auto covers = [&](int slot, int i) {
            const Color32 texel = decals[slot] ? decals[slot]->at(pixels.u[i], pixels.v[i]) : Color32(0, 0, 0, 0);
            return std::max({texel.r, texel.g, texel.b}) * texel.a / 255;
        };
        for (int i = 0; i < pixels.count; ++i) pixels.colors[i] = {covers(0, i), covers(1, i), covers(2, i)};
    };
}

}  // namespace

void addRoleShaders(std::vector<Ref<Shader>>& shaders) {
    using Passes = std::vector<Shader::Pass>;
    for (auto [level, ending] : levels) {
        shaders.push_back(roleShader(std::string("dorvo/DorvoRoleShader") + ending, level, false));
        shaders.push_back(roleShader(std::string("dorvo/DorvoRoleShaderAlphaBlend") + ending, level, true));
    }
    shaders.push_back(roleShader("dorvo/DorvoQuzoRole", Level::high, false));
    shaders.push_back(roleShader("dorvo/DorvoQuzoRoleAlpha", Level::high, true));
    shaders.push_back(
        create<Shader>("dorvo/DorvoRoleDepthShader", Passes{{{}, Shader::Blend::replace, true, true}}, solidQueue));
    shaders.push_back(create<Shader>("dorvo/DiyBodyMerger", Passes{{mergeDecals, Shader::Blend::replace, false}}));
}

}  // namespace dorvo
