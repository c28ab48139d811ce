#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Math.h"
#include "engine/object/Object.h"

namespace dorvo {

class Material;

/// Neighbouring pixels of one row, on their way to the picture.
struct PixelRun {
    int x, y, count;         // where, in pixels of the target
    int width, height;       // of the target
    const float *u, *v;      // texture coordinates, one of each a pixel
    Color32* colors;         // in: texture times vertex colour; out: what is laid over the picture
};

/// How a material colours triangles: one or more passes, each a C++ function.
class Shader : public Object {
public:
    static void describe(ClassOf<Shader>& it);

    /// Changes the colours of a run of pixels.
    using Coloring = std::function<void(const PixelRun&)>;
    enum class Blend { alpha, additive, none };
    struct Pass {
        /// Reads what it needs from the material, once for a mesh. An empty function leaves the colours as they are.
        std::function<Coloring(const Material&)> coloring;
        Blend blend = Blend::alpha;
        bool depthTest = true;   // hidden behind what was drawn with its depth
        bool depthWrite = false;
    };
    /// A value that a material answers while nobody has set another.
    struct Default {
        std::string name;
        float value;
    };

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
