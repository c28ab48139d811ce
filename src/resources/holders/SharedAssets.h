#pragma once
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class Material;
class Shader;
class Texture2D;

/// Assets that a scene or template carries along for others.
class SharedAssets : public Component {
public:
    static void describe(ClassOf<SharedAssets>& it);

    /// Once: makes the textures known by their paths, each with "res/" in front.
    void parser();
    /// None before that.
    Ref<Texture2D> getTexture(const std::string& path) const;

    std::vector<std::string> img_paths;  // one for each texture
    std::vector<Ref<Texture2D>> textures;
    std::vector<Ref<Shader>> shaders;
    std::vector<Ref<SceneObject>> gos;
    std::vector<Ref<Material>> materials;

private:
    std::unordered_map<std::string, Ref<Texture2D>> texture_map;
};

}  // namespace dorvo
