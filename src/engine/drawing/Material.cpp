/*
 * Keeps a shader with values, matrices, lists of numbers, texture placements and keywords that are
 * looked up by name. A setter that alters something draws a new version number, so whoever caches
 * work for a material compares one number instead of its properties. Textures lie among the
 * ordinary values, and `set` mirrors them in a list of their own, from which the version takes
 * their changes too. A value that the material lacks is looked for among the shader's defaults.
 */
#include "engine/drawing/Material.h"

#include <glm/mat4x4.hpp>

#include "engine/drawing/Version.h"
#include "engine/drawing/shaders/BuiltInShaders.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"

namespace dorvo {
namespace {

/// Every shader has it: what is drawn with the material is multiplied by it.
constexpr std::string_view tintName = "_Color";

}  // namespace

Material::Material(const Ref<Shader>& shader) : shader_(shader) { changed(); }
// Passes on the name here, since `copyFrom` leaves names alone.
Material::Material(const Material& other) : Asset(other.name()) { copyFrom(other); }

const Material::Shared& Material::shared() {
    static Shared made;
    if (made.plain) return made;
    made.plain = create<Material>(Shader::find(plainShaderName));
    made.plain->setName("Default UI Material");
    // Copied from the plain one, it differs in its name and in one keyword, by which a painter
    // knows to take the alpha from a second texture.
    made.alphaSplit = create<Material>(*made.plain);
    made.alphaSplit->setName("Default UI Material ETC1");
    made.alphaSplit->enableKeyword(alphaSplitKeyword);
    made.sprites = create<Material>(Shader::find(spriteShaderName));
    made.sprites->setName("Default Sprite Material");
    // Emptied through `atEnd`, the references don't wait for the destruction of statics, whose
    // order between files C++ leaves open. A later call would find `plain` empty and make all
    // three again.
    atEnd([] { made = {}; });
    return made;
}

// Takes the list of textures along with the values, because the one must mirror the other. The
// version isn't copied but drawn anew, so that caches of this material notice the change.
void Material::copyFrom(const Material& other) {
    shader_ = other.shader_;
    values_ = other.values_;
    textures_ = other.textures_;
    matrices_ = other.matrices_;
    lists_ = other.lists_;
    scaleOffsets_ = other.scaleOffsets_;
    keywords_ = other.keywords_;
    renderQueue_ = other.renderQueue_;
    changed();
}

void Material::changed() { version_ = nextVersion(); }

std::uint64_t Material::version() const {
    // One that was destroyed reads as none from then on.
    if (std::erase_if(textures_, [](const Ref<Texture>& texture) { return !texture; })) version_ = nextVersion();
    // Own version 40 with textures at 35 and 52 gives 52: a texture that changes raises the result
    // without telling the material.
    std::uint64_t highest = version_;
    for (const Ref<Texture>& texture : textures_) highest = std::max(highest, texture->version());
    return highest;
}

bool Material::holds(const Texture& texture) const {
    return std::ranges::find(textures_, &texture, &Ref<Texture>::behind) != textures_.end();
}

void Material::setShader(const Ref<Shader>& shader) { shader_ = shader, changed(); }

// A name that was set counts even without a shader, and even when its value is none. Texture
// scales and offsets don't count.
bool Material::has(std::string_view name) const {
    if (values_.contains(name) || matrices_.contains(name) || lists_.contains(name)) return true;
    if (!shader_) return false;
    if (name == tintName) return true;
    for (const Shader::Default& one : shader_->defaults())
        if (one.name == name) return true;
    return false;
}

// What was set wins over the shader's default, even a value of none. The tint comes last, so that
// a shader may list its own default for it.
Value Material::get(std::string_view name) const {
    if (auto found = values_.find(name); found != values_.end()) return found->second;
    if (shader_)
        for (const Shader::Default& one : shader_->defaults())
            if (one.name == name) return one.value;
    return shader_ && name == tintName ? Value(Color()) : Value();
}

void Material::set(const std::string& name, const Value& value) {
    auto [place, added] = values_.try_emplace(name, value);
    if (!added && place->second == value) return;
    // Asked before the old value is overwritten: a number that replaces a texture must take it off
    // the list as well.
    bool objects = place->second.kind() == Value::Kind::object || value.kind() == Value::Kind::object;
    place->second = value;
    // Built anew rather than patched, since one texture may stand under two names and must stay
    // listed when only one of them is changed.
    if (objects) {
        textures_.clear();
        for (const auto& [key, held] : values_)
            if (Ref<Texture> texture = held.as<Texture>()) textures_.push_back(texture);
    }
    changed();
}

float Material::number(std::string_view name) const { return get(name).single(); }
// Four numbers set as a vector serve as a colour too; a value of another kind gives the fallback.
Color Material::color(std::string_view name, Color fallback) const {
    Value value = get(name);
    if (value.kind() == Value::Kind::color) return value.color();
    if (value.kind() != Value::Kind::vector4) return fallback;
    Vector4 parts = value.vector4();
    return {parts.x, parts.y, parts.z, parts.w};
}
Ref<Texture> Material::texture(std::string_view name) const { return get(name).as<Texture>(); }

const glm::mat4& Material::matrix(std::string_view name) const {
    // Static, because the caller gets a reference. It is all zeros, not the identity.
    static const glm::mat4 none(0);
    auto found = matrices_.find(name);
    return found == matrices_.end() ? none : found->second;
}
void Material::setMatrix(const std::string& name, const glm::mat4& matrix) {
    auto [place, added] = matrices_.try_emplace(name, matrix);
    // A new entry already equals the matrix, so only `added` tells that something has changed.
    if (std::exchange(place->second, matrix) != matrix || added) changed();
}

const std::vector<float>& Material::numbers(std::string_view name) const {
    static const std::vector<float> none;
    auto found = lists_.find(name);
    return found == lists_.end() ? none : found->second;
}
void Material::setNumbers(const std::string& name, std::vector<float> numbers) {
    lists_[name] = std::move(numbers);
    changed();
}

Vector4 Material::textureScaleOffset(std::string_view name) const {
    auto found = scaleOffsets_.find(name);
    return found == scaleOffsets_.end() ? Vector4(1, 1, 0, 0) : found->second;
}
void Material::setTextureScale(const std::string& name, Vector2 scale) {
    // Scale and offset share one entry, so the other half is read and put back: scale 2, 1 on an
    // offset of 0.5, 0 gives 2, 1, 0.5, 0.
    Vector4 old = textureScaleOffset(name);
    scaleOffsets_[name] = {finite(scale, "a scale"), old.z, old.w};
    changed();
}
void Material::setTextureOffset(const std::string& name, Vector2 offset) {
    Vector4 old = textureScaleOffset(name);
    scaleOffsets_[name] = {old.x, old.y, finite(offset, "an offset")};
    changed();
}

void Material::enableKeyword(const std::string& keyword) {
    if (keywords_.insert(keyword).second) changed();
}
void Material::disableKeyword(const std::string& keyword) {
    if (keywords_.erase(keyword)) changed();
}

// A negative number stands for none, so setting -1 goes back to the shader's own. Without a shader
// the raw number is returned.
int Material::renderQueue() const { return renderQueue_ >= 0 || !shader_ ? renderQueue_ : shader_->renderQueue(); }
void Material::setRenderQueue(int queue) { renderQueue_ = queue, changed(); }

// Lets go of what can refer to other objects; matrices, lists and keywords are plain data and
// stay.
void Material::releaseHeld() {
    shader_ = nullptr;
    values_.clear();
    textures_.clear();
}

void Material::describe(ClassOf<Material>& it) {
    it.extends<Asset>();
    it.function(
        "New", +[](Ref<Object> from) {
            if (Ref<Material> other = as<Material>(from)) return create<Material>(*other);
            // None passes this test and makes a material without a shader.
            if (from && !as<Shader>(from)) throw ArgumentError("a material is made from a shader or from a material");
            return create<Material>(as<Shader>(from));
        });
    it.staticProperty("defaultMaterial", &Material::plain);
    it.staticProperty("defaultETC1Material", &Material::alphaSplit);
    it.property("shader", &Material::shader, &Material::setShader);
    it.property("renderQueue", &Material::renderQueue, &Material::setRenderQueue);
    auto texture = +[](Material& self) { return self.texture("_MainTex"); };
    it.property("mainTexture", texture, +[](Material& self, Ref<Texture> texture) { self.set("_MainTex", texture); });
    it.property(
        "color", +[](Material& self) { return self.color("_Color"); },
        +[](Material& self, Color color) { self.set("_Color", color); });
    it.property(
        "mainTextureScale", +[](Material& self) { return Vector2(self.textureScaleOffset("_MainTex")); },
        +[](Material& self, Vector2 scale) { self.setTextureScale("_MainTex", scale); });
    auto offset = +[](Material& self) {
        Vector4 both = self.textureScaleOffset("_MainTex");
        return Vector2(both.z, both.w);
    };
    it.property(
        "mainTextureOffset", offset, +[](Material& self, Vector2 to) { self.setTextureOffset("_MainTex", to); });
    it.operation("HasProperty", &Material::has);
    it.operation("GetFloat", &Material::number);
    it.operation("SetFloat", +[](Material& self, std::string name, float value) { self.set(name, value); });
    it.operation("GetInt", +[](Material& self, std::string name) { return self.get(name).int32(); });
    it.operation("SetInt", +[](Material& self, std::string name, int value) { self.set(name, value); });
    it.operation("GetVector", +[](Material& self, std::string name) { return self.get(name).vector4(); });
    it.operation("SetVector", +[](Material& self, std::string name, Vector4 value) { self.set(name, value); });
    it.operation("GetColor", +[](Material& self, std::string name) { return self.color(name, {0, 0, 0, 0}); });
    it.operation("SetColor", +[](Material& self, std::string name, Color value) { self.set(name, value); });
    it.operation("GetTexture", &Material::texture);
    it.operation("SetTexture", +[](Material& self, std::string name, Ref<Texture> value) { self.set(name, value); });
    it.operation("SetTextureScale", &Material::setTextureScale);
    it.operation("SetTextureOffset", &Material::setTextureOffset);
    it.operation("EnableKeyword", &Material::enableKeyword);
    it.operation("DisableKeyword", &Material::disableKeyword);
    it.operation("IsKeywordEnabled", &Material::isKeywordEnabled);
    it.operation("CopyPropertiesFromMaterial", &Material::copyFrom);
}
DORVO_CLASS(Material);

}  // namespace dorvo
