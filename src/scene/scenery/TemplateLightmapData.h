#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class Renderer;
class Texture2D;

/// Where one renderer lies in the lightmaps.
class RendererInfo : public Object {
public:
    static void describe(ClassOf<RendererInfo>& it);

    std::int32_t lightmapIndex = -1;
    Vector4 lightmapOffsetScale{1, 1, 0, 0};
    bool isStatic = false;
    // Only carried: a record belongs to the renderer that has its place in the order of the hierarchy.
    Ref<Renderer> renderer;
    Vector3 pos{0}, rot{0}, scale{0};
    std::string name;
};

/// The lightmaps of a piece of scenery that comes as a template, on its root. It has two sets, such as day and night:
/// 0 and 1 name the first, 2 the second. The engine shows one set of one template at a time.
class TemplateLightmapData : public Component {
public:
    static void describe(ClassOf<TemplateLightmapData>& it);
    void dropListeners() override;
    using Set = std::optional<std::vector<Ref<Texture2D>>>;

    /// For tools: notes the renderers below it, and the engine's lightmaps as the first set.
    void SaveLightmap();
    /// Tells the renderers their places again, and shows a set.
    void LoadLightmap(std::int32_t set);
    /// Only shows it.
    void renderLightMap(std::int32_t set);
    /// Gives back the textures of both sets, except on desktops, where the tools still need them.
    void dispose();

    /// The set that shows, and the instance id of its template's root; 0 is none.
    static inline std::int32_t currShowDay = 0, currShowLight = 0;

    Set lightmapTexs, lightmapTexs2;
    std::vector<Ref<RendererInfo>> rendererList;

private:
    bool isShown() const;
};

/// Two more lists of lightmaps that templates may carry.
class LightmapAssets : public Component {
public:
    static void describe(ClassOf<LightmapAssets>& it);

    std::vector<Ref<Texture2D>> lightmapFar, lightmapNear;
};

}  // namespace dorvo
