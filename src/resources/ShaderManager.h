#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class Shader;

/// Where the whole framework gets its shaders by name. As a component it brings some; the first of a name stays.
class ShaderManager : public Component {
public:
    static void describe(ClassOf<ShaderManager>& it);
    void onCreated() override;

    /// One that was brought or set, or else the engine's. A name that nobody knows is logged once.
    static Ref<Shader> Find(const std::string& name);
    static void setShader(const std::string& name, const Ref<Shader>& shader);

    std::vector<Ref<Shader>> c_shaders;
};

}  // namespace dorvo
