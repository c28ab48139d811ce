#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Frustum.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/VertexList.h"

namespace dorvo {

class Mesh;

/// Anything that cameras see in the world.
class Renderer : public Component {
public:
    static void describe(ClassOf<Renderer>& it);

    // Materials by slot, shared with everybody who has them: a change to one shows everywhere. A slot may be none.
    const std::vector<Ref<Material>>& sharedMaterials() const { return materials_; }
    void setSharedMaterials(const std::vector<Ref<Material>>& materials) { materials_ = materials; }
    Ref<Material> sharedMaterial() const { return materials_.empty() ? nullptr : materials_.front(); }
    void setSharedMaterial(const Ref<Material>& material);
    /// Its own copy of the first one, made when it is first asked for. Whoever asked for it destroys it.
    Ref<Material> material();

    /// Solid ones are drawn first. Of equals, and with canvases, the higher layer comes later, then the higher order.
    const std::string& sortingLayer() const { return sortingLayer_; }
    void setSortingLayer(const std::string& name);
    std::int32_t sortingOrder() const { return sortingOrder_; }
    void setSortingOrder(std::int32_t order);

    /// Which of the `Lightmaps` lies on it, and the part of that: scale in x and y, offset in z and w.
    std::int32_t lightmapIndex = -1;
    Vector4 lightmapScaleOffset{1, 1, 0, 0};

    /// Triangles in the coordinates of its object, or of the world.
    struct Part {
        const VertexList* mesh;
        Ref<Material> material;
        Ref<Texture> texture;
        Ref<Texture> alphaTexture;
        bool inWorld = false;
    };
    /// What a camera sees of it now. The meshes stay as they are until all cameras have drawn.
    virtual std::vector<Part> parts(const Camera& camera) = 0;

    /// A sphere in the world around all its parts: a camera that doesn't see that asks for none. Without one it is
    /// always asked.
    virtual std::optional<BoundingSphere> bounds() { return std::nullopt; }

    /// All running ones.
    static std::vector<Ref<Renderer>> all();

protected:
    /// Each sub-mesh with the material in its slot.
    std::vector<Part> partsOf(const Mesh& mesh) const;

private:
    std::vector<Ref<Material>> materials_;
    Ref<Material> own_;
    std::string sortingLayer_;
    std::int32_t sortingOrder_ = 0;
};

}  // namespace dorvo
