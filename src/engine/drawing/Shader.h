#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/drawing/DrawItem.h"
#include "engine/object/Object.h"

namespace dorvo {

/// Pixels on their way to a target: one entry of each list a pixel. They need not be neighbours.
struct PixelBatch {
    static constexpr int most = 256;

    int count;
    int width, height;           // of the target
    const std::int32_t *x, *y;   // where on the target
    const float *u, *v;          // texture coordinates
    const float* const* values;  // `values[n][i]`: the pass's own n-th value at pixel i
    Color32* colors;             // in: texture times vertex colour; out: what is laid into the target
};

/// What one pass does to one mesh. It starts as "the texture times the colours", placed as the item says.
struct Shading {
    static constexpr int mostValues = 12;

    glm::mat4 toClip;
    Color tint;
    Vector4 scaleOffset;
    /// None is white: a pass that reads its textures by itself saves the time.
    const Texture* texture;
    /// The part of the view outside of which it changes nothing, from 0 to 1. It costs what it touches.
    std::optional<Rect> touches;

    /// Runs once for each vertex. It may change its copy of the vertex, and writes `valueCount` values of its own,
    /// which run over the triangles in perspective: light, a place in a shadow, second texture coordinates.
    std::function<void(std::size_t index, Vertex& vertex, float* values)> vertexStep;
    int valueCount = 0;

    /// Changes the colours of pixels. It runs on several threads at once: let it hold numbers and `Sampler`s only.
    using Coloring = std::function<void(const PixelBatch&)>;
    Coloring coloring;
};

/// How a material colours triangles: one or more passes, each a C++ function.
///
///     void lit(const DrawItem& item, Shading& shading) {
///         shading.valueCount = 1;
///         shading.vertexStep = [&item](std::size_t index, Vertex&, float* values) {
///             values[0] = (item.toWorld * Vector4(item.mesh->normal(index), 0)).y;
///         };
///         shading.coloring = [dark = Color32(item.material->color("_Shade"))](const PixelBatch& pixels) {
///             for (int i = 0; i < pixels.count; ++i)
///                 if (pixels.values[0][i] < 0) pixels.colors[i] = dark;
///         };
///     }
///
/// A mesh is drawn again when it, its place or its material has changed: what moves with time reads the time from a
/// property.
class Shader : public Object {
public:
    static void describe(ClassOf<Shader>& it);

    enum class Blend {
        alpha,     ///< laid over what is there
        additive,  ///< adds light, as far as its alpha goes
        opaque,    ///< hides what is there; a pixel of alpha 0 is left out
        replace    ///< written as it is, its alpha too
    };
    /// Which triangles are left out. Seen from the front, their corners go clockwise.
    enum class Cull { none, back, front };
    struct Pass {
        /// Reads what it needs from the item and its material, once for a mesh, on the main thread. May be empty.
        std::function<void(const DrawItem&, Shading&)> prepare;
        Blend blend = Blend::alpha;
        bool depthTest = true;  // hidden behind what was drawn with its depth
        bool depthWrite = false;
        Cull cull = Cull::none;
    };
    /// A value that a material answers while nobody has set another.
    struct Default {
        std::string name;
        float value;
    };
    /// Up to this render queue things count as solid: they are drawn from front to back, which saves what is hidden.
    static constexpr int lastSolidQueue = 2500;

    Shader(std::string name, std::vector<Pass> passes, int renderQueue = 3000, std::vector<Default> defaults = {})
        : name_(std::move(name)),
          passes_(std::move(passes)),
          renderQueue_(renderQueue),
          defaults_(std::move(defaults)) {}

    /// By its exact name; none when there is no such shader.
    static Ref<Shader> find(std::string_view name);
    /// Makes one known by its name.
    static void add(const Ref<Shader>& shader);

    const std::string& name() const { return name_; }
    const std::vector<Pass>& passes() const { return passes_; }
    int renderQueue() const { return renderQueue_; }
    bool isSupported() const { return !passes_.empty(); }
    const std::vector<Default>& defaults() const { return defaults_; }

    std::string toText() const override { return name_; }

private:
    std::string name_;
    std::vector<Pass> passes_;
    int renderQueue_;
    std::vector<Default> defaults_;
};

}  // namespace dorvo
