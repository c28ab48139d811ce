/*
 * Colours scenery with lightmaps, bumps and the shadows that fall on it. For each item a pass
 * builds a `Scenery` or a `Shadows`, whose copies serve both the vertex step and the colouring.
 * The vertex step fills a row of own values, in `Scenery` the lightmap place first and then what
 * bumps or shadows need, and the colouring reads them at the same numbers, so the two have to
 * change together. `Shadows` turns a place into a share of shadow from 0 to 1, and for small
 * meshes can also bound the part of the view to draw.
 */
#include "engine/drawing/shaders/SceneShaders.h"

#include <glm/matrix.hpp>

#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Sampler.h"
#include "engine/drawing/shaders/Lighting.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

using namespace lighting;
using Texels = std::array<Color32, PixelBatch::most>;

constexpr float blendsLightmaps = 2;

/// What is left of a polygon on that side of a plane to which its normal points.
std::vector<Vector4> cutBy(Vector4 plane, const std::vector<Vector4>& polygon) {
    // Goes around the edges, keeping the corners in front and adding one where an edge crosses the
    // plane. An empty polygon stays empty.
    std::vector<Vector4> left;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vector4 from = polygon[i], to = polygon[(i + 1) % polygon.size()];
        const float start = glm::dot(plane, from), end = glm::dot(plane, to);
        if (start >= 0) left.push_back(from);
        // With 1 at the start and -3 at the end, the new corner lies 1 / 4 along the edge. The
        // signs differ here, so the divisor is never 0.
        if ((start >= 0) != (end >= 0)) left.push_back(glm::mix(from, to, start / (start - end)));
    }
    return left;
}

/// How much of a place lies in shadow. A place is four of a pass's own values, as the light's camera sees it.
class Shadows {
public:
    static constexpr int values = 4;

    /// `slack` is how many of the depth texture's pixels a place may lie behind what was seen: a surface that throws
    /// shadows would speckle itself otherwise.
    static std::optional<Shadows> of(const DrawItem& item, Level level, float slack) {
        const Ref<Texture> depths = item.material->texture("_DepthTex");
        if (!depths || item.material->number("_ShadowEnable") < 0.5f) return std::nullopt;
        // The side, in pixels, of the square over which `at` averages; 0 asks a single pixel.
        return Shadows(item, *depths, level == Level::high ? 3 : level == Level::medium ? 1 : 0, slack);
    }

    void place(const Vertex& vertex, float* own) const {
        const Vector4 seen = toLight_ * Vector4(vertex.position, 1);
        for (int i = 0; i < values; ++i) own[i] = seen[i];
    }

    /// Looks once where the texture has seen anything, so that all places beside that are answered at once.
    void findOutline() {
        // Starts inside out, and stays so if nothing was seen: in a texture of 64 with a softness
        // of 1, `low_` becomes 62 and `high_` 2, and `at` finds no place between them.
        Vector2 low = size_, high(0);
        for (float y = 0.5f; y < size_.y; ++y)
            for (float x = 0.5f; x < size_.x; ++x)
                if (depthAt(x, y) < 1) low = glm::min(low, Vector2(x, y)), high = glm::max(high, Vector2(x, y));
        low_ = low - float(softness_ + 1), high_ = high + float(softness_ + 1);
    }

    /// The part of the view in which an item lies within that outline. None where that isn't known at little cost.
    std::optional<Rect> partOfView(const DrawItem& item) const {
        const VertexList& mesh = *item.mesh;
        // No answer is not the same as an empty one: `Rect()` at the end means that no part of the
        // item lies within the outline.
        if (mesh.indices.size() > 60) return std::nullopt;
        // Each row gives one clip coordinate as a dot product, so x >= from * w becomes the plane
        // `rows[0] - rows[3] * from`, and cutting needs no division. Pixel 64 of 256 is a bound of
        // -0.5.
        const glm::mat4 rows = glm::transpose(toLight_);
        const Vector2 from = low_ / size_ * 2.0f - 1.0f, to = high_ / size_ * 2.0f - 1.0f;
        Vector2 low(1), high(0);
        for (std::size_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
            std::vector<Vector4> polygon;
            for (int n = 0; n < 3; ++n) polygon.emplace_back(mesh.vertices.at(mesh.indices[i + n]).position, 1);
            for (int axis = 0; axis < 2; ++axis)
                polygon = cutBy(rows[3] * to[axis] - rows[axis], cutBy(rows[axis] - rows[3] * from[axis], polygon));
            for (Vector4 corner : polygon) {
                const Vector4 seen = item.toClip * corner;
                // A corner level with the camera or behind it has no place in the view, so the
                // bound is given up.
                if (!(seen.w > 0)) return std::nullopt;
                const Vector2 place = Vector2(seen) / seen.w / 2.0f + 0.5f;
                low = glm::min(low, place), high = glm::max(high, place);
            }
        }
        return low.x < high.x ? Rect{low.x, low.y, high.x - low.x, high.y - low.y} : Rect();
    }

    float at(const float* const* own, int pixel) const {
        // x and y are taken from -1 to 1 into pixels, but the depth is compared as it comes, so
        // "_MatrixShadow" has to yield depths in the texture's own range.
        const float nearness = 1 / own[3][pixel], depth = (own[2][pixel] - slack_) * nearness;
        const float x = (own[0][pixel] * nearness + 1) * size_.x / 2, y = (own[1][pixel] * nearness + 1) * size_.y / 2;
        // As a negation this also catches places that are no number, which count as lit. So do
        // depths from 1 on, since 1 is where the texture has seen nothing.
        if (!(x > low_.x && x < high_.x && y > low_.y && y < high_.y && nearness > 0 && depth < 1)) return 0;
        if (softness_ == 0) return depthAt(x, y) < depth;
        // The share of a square around the place that is hidden, each pixel by how much of it lies in the square.
        const float left = x - softness_ / 2.0f, bottom = y - softness_ / 2.0f;
        // With a softness of 3 and an x of 10.2 the square starts at 8.7, and columns 8 to 11
        // count 0.3, 1, 1 and 0.7, together 3. Dividing by the square's area then gives a share.
        const float firstX = std::floor(left), firstY = std::floor(bottom);
        auto share = [&](int step, float cut) { return step == 0 ? 1 - cut : step == softness_ ? cut : 1; };
        float hidden = 0;
        for (int row = 0; row <= softness_; ++row)
            for (int column = 0; column <= softness_; ++column)
                if (depthAt(firstX + column + 0.5f, firstY + row + 0.5f) < depth)
                    hidden += share(column, left - firstX) * share(row, bottom - firstY);
        return hidden / float(softness_ * softness_);
    }

private:
    Shadows(const DrawItem& item, const Texture& depths, int softness, float slack)
        : depths_(&depths), size_(depths.width(), depths.height()), high_(size_), softness_(softness) {
        const glm::mat4& matrix = item.material->matrix("_MatrixShadow");
        auto perUnit = [&](int row) { return glm::length(Vector3(matrix[0][row], matrix[1][row], matrix[2][row])); };
        toLight_ = matrix * item.toWorld;
        // Turns pixels into depth by way of world units. In a texture 200 wide, with 0.1 of clip
        // space to a unit, a pixel is 2 / (200 * 0.1) = 0.1 units; 4 pixels are 0.4, which at 0.05
        // of depth to a unit makes 0.02.
        slack_ = slack * 2 / (size_.x * perUnit(0)) * perUnit(2);
    }
    float depthAt(float x, float y) const { return depths_.at(x * pixel_.x, y * pixel_.y); }

    DepthSampler depths_;
    // `size_` has to stand before `pixel_`, which is made from it. Until `findOutline` runs, the
    // outline is the whole texture.
    Vector2 size_, pixel_ = 1.0f / size_, low_{0}, high_;
    glm::mat4 toLight_;
    int softness_;  // in the texture's pixels
    float slack_;
};

Color shadowColorOf(const Material& material) { return material.color("_ShadowColor", {0.22f, 0.1f, 0.3f, 0.28f}); }

void shadowsOnly(Level level, const DrawItem& item, Shading& shading) {
    std::optional<Shadows> shadows = Shadows::of(item, level, 0.5f);
    if (!shadows) {
        shading.touches = Rect();
        return;
    }
    // `findOutline` reads every pixel of the depth texture, so it runs only for a "_ShadowSize"
    // from 1 to 256. It has to come before `partOfView`, which needs its result, and before the
    // copies below, which take the outline along.
    if (int size = item.material->get("_ShadowSize").int32(); size > 0 && size <= 256) {
        shadows->findOutline();
        shading.touches = shadows->partOfView(item);
    }
    shading.texture = nullptr;
    shading.valueCount = Shadows::values;
    shading.vertexStep = [shadows](std::size_t, Vertex& vertex, float* values) { shadows->place(vertex, values); };
    shading.coloring = [shadows = *shadows, color = Color32(shadowColorOf(*item.material))](const PixelBatch& pixels) {
        for (int i = 0; i < pixels.count; ++i)
            pixels.colors[i] = {color.r, color.g, color.b, int(color.a * shadows.at(pixels.values, i) + 0.5f)};
    };
}

/// What a family adds to the plain shader. No family has both, so they share their own values.
enum class Extra { nothing, bumps, shadows };

/// One mesh of scenery. Its own values: the place in the lightmap, then what the extra needs.
class Scenery {
public:
    Scenery(const DrawItem& item, Extra extra, Level level)
        : item_(&item), normals_(item), light_(lightOf(*item.material)), shade_(shadowColorOf(*item.material)) {
        const Material& material = *item.material;
        const Ref<Texture> function = material.texture("_FuncTex");
        if (item.lightmap) lightmap_ = Sampler(item.lightmap);
        // "_FuncTex" has one role at a time: as a second lightmap it is no normal map, even in the
        // family with bumps. Bumps also need a tangent for each vertex.
        if (function && material.number("_FunctionID") == blendsLightmaps) {
            nextLightmap_ = Sampler(function.get());
            blend_ = saturated(material.number("_FuncLerpValue"));
        } else if (function && extra == Extra::bumps && item.mesh->tangents.size() == item.mesh->vertices.size()) {
            bumps_ = Sampler(function.get());
        }
        if (extra == Extra::shadows) shadows_ = Shadows::of(item, level, 4);
    }

    // Has to match what `step` writes. At 0 `sceneShader` sets no colouring, and the light in the
    // vertex colours is all there is.
    int valueCount() const { return shadows_ ? 2 + Shadows::values : bumps_ ? 5 : lightmap_ || nextLightmap_ ? 2 : 0; }

    void step(std::size_t index, Vertex& vertex, float* values) const {
        const VertexList& mesh = *item_->mesh;
        // A cosine of 0.5 gives 0.65 + 0.35 * 0.75 = 0.91, and from 2 / 3 on the light is full.
        if (!lightmap_ && !mesh.normals.empty())
            setRgb(vertex.color,
                   rgb(vertex.color) * (0.65f + 0.35f * saturated(glm::dot(normals_[index], light_) * 1.5f)));
        if (valueCount() == 0) return;
        const Vector4& part = item_->lightmapScaleOffset;
        values[0] = mesh.secondUv(index).x * part.x + part.z, values[1] = mesh.secondUv(index).y * part.y + part.w;
        if (shadows_) shadows_->place(vertex, values + 2);
        if (!bumps_) return;
        // Takes the light into the axes of the normal map, so that `color` needs just one dot
        // product for a pixel. The tangent's w sets the sign of the second axis.
        const Vector3 normal = normals_[index],
                      along = unit(item_->toWorld * Vector4(Vector3(mesh.tangents[index]), 0));
        values[2] = glm::dot(light_, along);
        values[3] = glm::dot(light_, glm::cross(normal, along)) * mesh.tangents[index].w;
        values[4] = glm::dot(light_, normal);
    }

    void color(const PixelBatch& pixels) const {
        Texels light, next, bumps;  // white where there is no texture
        if (lightmap_) lightmap_->read(pixels.values[0], pixels.values[1], pixels.count, light.data());
        if (nextLightmap_) nextLightmap_->read(pixels.values[0], pixels.values[1], pixels.count, next.data());
        if (bumps_) bumps_->read(pixels.u, pixels.v, pixels.count, bumps.data());
        for (int i = 0; i < pixels.count; ++i) {
            Vector3 color = rgb(pixels.colors[i]) * glm::mix(rgb(light[i]), rgb(next[i]), blend_);
            if (bumps_) {
                const Vector3 toLight(pixels.values[2][i], pixels.values[3][i], pixels.values[4][i]);
                // Compares the bump with the flat surface: a normal straight out of it gives 1 and
                // changes nothing, while 0.8 toward the light against 0.5 gives 1.15.
                color *= 1 + (glm::dot(rgb(bumps[i]) * 2.0f - 1.0f, toLight) - toLight.z) / 2;
            }
            if (shadows_) color = glm::mix(color, rgb(shade_), shade_.a * shadows_->at(pixels.values + 2, i));
            setRgb(pixels.colors[i], color);
        }
    }

private:
    const DrawItem* item_;  // for the vertices only
    Normals normals_;
    Vector3 light_;
    Color shade_;
    std::optional<Sampler> lightmap_, nextLightmap_, bumps_;
    float blend_ = 0;
    std::optional<Shadows> shadows_;
};

Ref<Shader> sceneShader(const std::string& name, Extra extra, Level level, int queue) {
    auto prepare = [=](const DrawItem& item, Shading& shading) {
        const Scenery scenery(item, level == Level::low ? Extra::nothing : extra, level);
        shading.valueCount = scenery.valueCount();
        // The bound copy still points to the item, which therefore has to outlive the vertex step.
        shading.vertexStep = std::bind_front(&Scenery::step, scenery);
        if (shading.valueCount > 0) shading.coloring = std::bind_front(&Scenery::color, scenery);
    };
    const bool solid = queue <= Shader::lastSolidQueue;
    Shader::Pass pass{prepare, solid ? Shader::Blend::opaque : Shader::Blend::alpha, true, solid, Shader::Cull::back};
    return create<Shader>(name, std::vector{pass}, queue);
}

}  // namespace

void addSceneShaders(std::vector<Ref<Shader>>& shaders) {
    const std::pair<std::string, Extra> families[] = {{"dorvo/DorvoSceneShader", Extra::nothing},
                                                      {"dorvo/DorvoSceneNormalShader", Extra::bumps},
                                                      {"dorvo/DorvoSceneShadowShader", Extra::shadows}};
    for (const auto& variant : levels) {
        const Level level = variant.first;
        const std::string ending = variant.second;
        for (const auto& [family, extra] : families) {
            shaders.push_back(sceneShader(family + ending, extra, level, solidQueue));
            shaders.push_back(sceneShader(family + "AlphaBlend" + ending, extra, level, seeThroughQueue));
            if (extra != Extra::shadows)
                shaders.push_back(sceneShader(family + "First" + ending, extra, level, solidQueue - 100));
        }
        // The default of 1 for "_ShadowEnable" passes the test in `Shadows::of`, which gives up
        // below 0.5.
        Shader::Pass pass{[level](const DrawItem& item, Shading& shading) { shadowsOnly(level, item, shading); }};
        // On all that is solid, and under all that is seen through.
        shaders.push_back(create<Shader>("dorvo/DorvoReceiveShadow" + ending, std::vector{pass},
                                         Shader::lastSolidQueue + 1,
                                         std::vector<Shader::Default>{{"_ShadowEnable", 1}}));
    }
}

}  // namespace dorvo
