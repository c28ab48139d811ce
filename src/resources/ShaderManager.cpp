/*
 * Answers shaders by name from one table that all callers share, since the functions are static.
 * The lists that components bring are entered when a component is created; a lookup that finds no
 * entry asks the engine and stores the answer.
 */
#include "resources/ShaderManager.h"

#include <unordered_map>

#include "core/DorvoDebug.h"
#include "engine/drawing/Shader.h"
#include "engine/object/ClassOf.h"
#include "resources/loading/Kept.h"

namespace dorvo {
namespace {

auto& shaders() { return kept<std::unordered_map<std::string, Ref<Shader>>, ShaderManager>(); }

}  // namespace

void ShaderManager::onCreated() {
    for (const Ref<Shader>& shader : c_shaders)
        if (shader) shaders().try_emplace(shader->name(), shader);
}

Ref<Shader> ShaderManager::Find(const std::string& name) {
    if (name.empty()) return nullptr;
    if (auto known = shaders().find(name); known != shaders().end()) return known->second;
    // A null answer is stored as well, so the next call for that name returns null without asking
    // the engine or logging again.
    Ref<Shader> shader = shaders()[name] = Shader::find(name);
    if (!shader) DorvoDebug::LogError("not find shader", name);
    DorvoDebug::Log("add shader", name);
    return shader;
}

void ShaderManager::setShader(const std::string& name, const Ref<Shader>& shader) { shaders()[name] = shader; }

void ShaderManager::describe(ClassOf<ShaderManager>& it) {
    it.extends<Component>();
    it.function("Find", &ShaderManager::Find);
    it.function("setShader", &ShaderManager::setShader);
    it.field("c_shaders", &ShaderManager::c_shaders);
}
DORVO_CLASS(ShaderManager);

}  // namespace dorvo
