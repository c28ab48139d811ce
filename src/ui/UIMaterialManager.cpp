/*
 * Creates the shared materials once, assigns them to graphics and drives the dissolve effect. The
 * manager itself appears at the first `instance()`, but its materials stay null until `init` has
 * run. `suitMaterial` tells materials apart by name, whereas `isChanged` compares the objects
 * themselves. The dissolve needs `playDissolve` to start it and then a call of `update` in each
 * frame, which writes the progress into the material.
 */
#include "ui/UIMaterialManager.h"

#include "engine/assets/Resources.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture2D.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "resources/ShaderManager.h"

namespace dorvo {
namespace {

// A material that exists is left alone, so `init` may be called again. An empty name leaves the
// one that the material was created with.
void makeOnce(Ref<Material>& material, const char* shader, const std::string& name, bool splitAlpha = false) {
    if (material) return;
    material = create<Material>(ShaderManager::Find(shader));
    if (!name.empty()) material->setName(name);
    if (splitAlpha) material->enableKeyword(UIMaterialManager::getETC1KeyWordStr());
}

}  // namespace

constinit Ref<UIMaterialManager> UIMaterialManager::instance_;

const Ref<UIMaterialManager>& UIMaterialManager::instance() {
    if (!instance_) instance_ = create<UIMaterialManager>();
    return instance_;
}

void UIMaterialManager::init() {
    makeOnce(gray_, "dorvo/DorvoUIShader", uiGrayMaterialName());
    makeOnce(grayETC1_, "dorvo/DorvoUIShader", uiGrayETC1MaterialName(), true);
    // Tested here as well as in `makeOnce`, so that a repeated `init` doesn't load the pattern
    // again.
    if (!dissolve_) {
        makeOnce(dissolve_, "dorvo/DorvoUIDissolveEffectShader", "");
        if (Ref<Texture2D> pattern = Resources::load<Texture2D>("res/img2/dissolve/dissolve")) {
            pattern->setWrap(Texture::Wrap::repeat);
            dissolve_->set("_DissolveTex", pattern);
        }
    }
    makeOnce(noDepthTestRawImage_, "dorvo/DorvoUINoDepthTestShader", uiNoDepthTestRawImageMaterialName());
    makeOnce(noDepthTestText_, "dorvo/DorvoUINoDepthTestShader", uiNoDepthTestTextMaterialName());
}

// A call during a dissolve starts it again from 0. The material shows this only after the next
// `update`.
void UIMaterialManager::playDissolve() { dissolved_ = 0; }

void UIMaterialManager::update() {
    if (!dissolve_ || dissolved_ < 0) return;
    // Grows by 0.5 a second: a frame of 0.1 seconds adds 0.05, and 1.2 is reached after about 2.4
    // seconds. The last value is still written before -1 stops the effect, so the material keeps
    // it.
    dissolved_ += static_cast<float>(Clock::delta()) * 0.5f;
    dissolve_->set("_Amount", dissolved_);
    if (dissolved_ >= 1.2f) dissolved_ = -1;
}

// Plain and gray materials are swapped for the shared form that fits the sprite. With any other
// material the keyword is switched on the material itself, so all graphics that share it change
// with this one.
void UIMaterialManager::suitMaterial(Graphic& graphic, const Sprite& sprite) {
    bool split = sprite.alphaTexture() != nullptr;
    Ref<Material> material = graphic.material();
    const std::string& name = material->name();
    if (name == Material::plain()->name() || name == Material::alphaSplit()->name())
        graphic.setMaterial(split ? Material::alphaSplit() : Material::plain());
    else if (name == uiGrayMaterialName() || name == uiGrayETC1MaterialName())
        graphic.setMaterial(split ? instance()->grayETC1_ : instance()->gray_);
    else if (split)
        material->enableKeyword(getETC1KeyWordStr());
    else
        material->disableKeyword(getETC1KeyWordStr());
}

// A widget without an owner, a graphic or a material gives false. The test of `shown` also keeps a
// missing material from matching a null `made`.
bool UIMaterialManager::isChanged(const Component& widget, const Ref<Material>& made) {
    const auto* graphic = widget.owner() ? widget.sceneObject().get<Graphic>() : nullptr;
    const Ref<Material> shown = graphic ? graphic->material() : nullptr;
    return shown && (shown == instance()->gray_ || shown == instance()->grayETC1_ || shown == made);
}

void UIMaterialManager::describe(ClassOf<UIMaterialManager>& it) {
    it.extends<Object>();
    it.variable("instance", &instance_);
    it.property("gray", &UIMaterialManager::gray_);
    it.property("grayETC1", &UIMaterialManager::grayETC1_);
    it.property("dissolve", &UIMaterialManager::dissolve_);
    it.property("noDepthTestRawImage", &UIMaterialManager::noDepthTestRawImage_);
    it.property("noDepthTestText", &UIMaterialManager::noDepthTestText_);
}
DORVO_CLASS(UIMaterialManager);

}  // namespace dorvo
