#pragma once
#include <array>

#include "engine/object/ClassOf.h"

namespace dorvo {

class Material;
class MeshRenderer;
class SceneAssets;
class SkinnedMeshRenderer;
class TemplateLightmapData;
class Texture;

/// The materials below a scene's root, sorted by the families of their shaders once, when it is made.
///
/// A material's "_FuncTex" is its normal map, unless it is lent to a lightmap that the scene fades to.
class DorvoSceneRenderManager : public Object {
public:
    static void describe(ClassOf<DorvoSceneRenderManager>& it);
    DorvoSceneRenderManager(const Ref<SceneAssets>& root, const Ref<TemplateLightmapData>& lightmaps);

    /// Gives all the shaders for the render level.
    void refreshRenderLevel();

    /// Lends the slot to the first lightmap of a set, in all materials that take part in fades.
    void setFuncTexLightMap(std::int32_t set);
    /// How far the fade has come, from 0 to 1.
    void setFuncLerpValue(float value);
    /// Ends the loan.
    void resetNormalMap();

    Ref<SceneAssets> m_SceneAssets;
    Ref<TemplateLightmapData> m_TemplateLightmapData;
    std::vector<Ref<MeshRenderer>> m_meshRenders;
    std::vector<Ref<SkinnedMeshRenderer>> m_skinnedMeshRenders;

private:
    /// The other two lists say what each material had at first. Scripts may change them all.
    struct Family {
        std::vector<Ref<Material>> materials;
        std::vector<float> functions;
        std::vector<Ref<Texture>> normalMaps;  // only where the family has any

        float functionOf(std::size_t i) const { return i < functions.size() ? functions[i] : 0; }
        void giveNormalMapBack(std::size_t i) const;
    };
    enum Kind { normalFirst, normal, normalAlphaBlend, first, plain, alphaBlend, role, kinds };

    void sortIn(const Ref<Material>& material);
    /// Each material of the scene families that is still there.
    template <class F>
    void forEachScenery(F visit);
    template <Kind kind, auto list>
    static void describeList(ClassOf<DorvoSceneRenderManager>& it, std::string_view name);

    std::array<Family, kinds> families_;
};

}  // namespace dorvo
