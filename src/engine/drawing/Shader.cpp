/*
 * Keeps the list of shaders that can be found by name. It is filled with the engine's own on first
 * use, by `find` or `add` alike, so added ones come after them.
 */
#include "engine/drawing/Shader.h"

#include <algorithm>
#include <iterator>

#include "engine/drawing/shaders/BuiltInShaders.h"
#include "engine/drawing/shaders/FilterShaders.h"
#include "engine/drawing/shaders/PaintShaders.h"
#include "engine/drawing/shaders/RoleShaders.h"
#include "engine/drawing/shaders/SceneShaders.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace {

std::vector<Ref<Shader>>& known() {
    static std::vector<Ref<Shader>> shaders;
    if (shaders.empty()) {
        shaders = builtInShaders();
        std::ranges::copy(filterShaders(), std::back_inserter(shaders));
        std::ranges::copy(paintShaders(), std::back_inserter(shaders));
        addRoleShaders(shaders);
        addSceneShaders(shaders);
        // An emptied list is filled again by the next call, which then registers its clearing
        // anew.
        Object::atEnd([] { shaders.clear(); });
    }
    return shaders;
}

}  // namespace

Ref<Shader> Shader::find(std::string_view name) {
    // The first match wins: a shader added under a name already taken stays hidden behind the
    // earlier one.
    for (const Ref<Shader>& shader : known())
        if (shader->name() == name) return shader;
    return nullptr;
}

void Shader::add(const Ref<Shader>& shader) { known().push_back(shader); }

void Shader::describe(ClassOf<Shader>& it) {
    it.extends<Object>();
    it.function("Find", &Shader::find);
    it.property("name", &Shader::name);
    it.property("isSupported", &Shader::isSupported);
    it.property("renderQueue", &Shader::renderQueue);
}
DORVO_CLASS(Shader);

}  // namespace dorvo
