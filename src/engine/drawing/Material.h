#pragma once
#include <glm/mat4x4.hpp>
#include <map>
#include <set>
#include <string>
#include <string_view>

#include "engine/drawing/Shader.h"
#include "engine/drawing/Texture.h"
#include "engine/object/Value.h"

namespace dorvo {

/// A shader and what it is set to. Everyone who draws with a material sees its changes.
///
/// Whatever cameras and canvases draw with it is multiplied by its "_Color", and the offset and scale of "_MainTex"
/// move the texture coordinates.
class Material : public Asset {
public:
    static void describe(ClassOf<Material>& it);

    explicit Material(const Ref<Shader>& shader);
    /// Carries the shader, the keywords and all properties of another.
    explicit Material(const Material& other);

    /// What is drawn with where nobody has given a material, and the same for sprites whose alpha lies in a texture
    /// apart. Both are known by their names.
    static const Ref<Material>& plain() { return shared().plain; }
    static const Ref<Material>& alphaSplit() { return shared().alphaSplit; }
    /// What sprites in the world are drawn with.
    static const Ref<Material>& sprites() { return shared().sprites; }

    const Ref<Shader>& shader() const { return shader_; }
    /// The properties stay.
    void setShader(const Ref<Shader>& shader);
    void copyFrom(const Material& other);

    // Properties by name. What nobody has set reads as none or 0.
    bool has(std::string_view name) const;
    Value get(std::string_view name) const;
    void set(const std::string& name, const Value& value);
    float number(std::string_view name) const;
    Color color(std::string_view name, Color fallback = {}) const;
    Ref<Texture> texture(std::string_view name) const;
    const glm::mat4& matrix(std::string_view name) const;
    void setMatrix(const std::string& name, const glm::mat4& matrix);
    const std::vector<float>& numbers(std::string_view name) const;
    void setNumbers(const std::string& name, std::vector<float> numbers);
    /// Whether any property is this texture.
    bool holds(const Texture& texture) const;
    /// Scale in x and y, offset in z and w.
    Vector4 textureScaleOffset(std::string_view name) const;
    void setTextureScale(const std::string& name, Vector2 scale);
    void setTextureOffset(const std::string& name, Vector2 offset);

    void enableKeyword(const std::string& keyword);
    void disableKeyword(const std::string& keyword);
    bool isKeywordEnabled(std::string_view keyword) const { return keywords_.contains(keyword); }

    /// When it is drawn among others of one sorting order; the shader's own until somebody sets it.
    int renderQueue() const;
    void setRenderQueue(int queue);

    /// A higher number whenever it or one of its textures has changed.
    std::uint64_t version() const;
    void releaseHeld() override;

private:
    /// Made when one of them is first asked for.
    struct Shared {
        Ref<Material> plain, alphaSplit, sprites;
    };
    static const Shared& shared();
    void changed();

    Ref<Shader> shader_;
    std::map<std::string, Value, std::less<>> values_;
    std::map<std::string, glm::mat4, std::less<>> matrices_;
    std::map<std::string, std::vector<float>, std::less<>> lists_;
    std::map<std::string, Vector4, std::less<>> scaleOffsets_;
    std::set<std::string, std::less<>> keywords_;
    int renderQueue_ = -1;
    mutable std::vector<Ref<Texture>> textures_;  // those among the values
    mutable std::uint64_t version_ = 0;
};

}  // namespace dorvo
