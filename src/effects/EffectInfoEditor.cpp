/*
 * Runs an effect from its set-up to its end. Set-up indexes the sound sources by clip name, turns
 * the "clip,seconds" entries into `EffectSound`s and trims particles and children to the render
 * level, so it has to come before the updates that play anything. Each running update ages the
 * effect, may hide or destroy it, and lets the sounds compare their delays with the clock and the
 * shared `pauseTime`. The sounds call back to send the app events. Disabling rewinds them for the
 * next showing. The drawing methods stand apart and work on the renderers below the object.
 */
#include "effects/EffectInfoEditor.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "config/DorvoCore.h"
#include "core/DorvoBehaviour.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEvent.h"
#include "effects/EffectSound.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Shader.h"
#include "engine/drawing/renderers/ParticleSystem.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/object/Text.h"
#include "engine/platform/Platform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"
#include "resources/ShaderManager.h"
#include "scene/LayerEnum.h"
#include "scene/RenderLevel.h"
#include "services/DorvoLuaIO.h"
#include "ui/DorvoRenderSort.h"

namespace dorvo {
namespace {

constexpr const char* opaqueShader = "dorvo/DorvoEffectShaderOpaque";

float now() { return static_cast<float>(Clock::time()); }

// A renderer without a material or shader counts as no match. `replaceShader` relies on that when
// it uses the shared material without a test of its own.
bool hasShader(const Renderer& renderer, const std::string& name) {
    Ref<Material> material = renderer.sharedMaterial();
    return material && material->shader() && material->shader()->name() == name;
}

/// By the exact class: a skinned renderer doesn't count as a plain one.
std::vector<Ref<Renderer>> renderersBelow(const SceneObject& root, std::string_view rendererClass) {
    std::vector<Ref<Renderer>> found = root.getBelow<Renderer>(true);
    std::erase_if(found, [&](const Ref<Renderer>& one) { return one->classInfo().name != rendererClass; });
    return found;
}

}  // namespace

// Its set-up ----------------------------------------------------------------------------------------------------------

void EffectInfoEditor::onCreated() {
    soundEnabled = DorvoLuaIO::effect_sound_enabled;
    // With `flag` on, set-up waits for `onStart`, so fields filled in between creation and start
    // still count.
    if (!flag) setUp();
}

void EffectInfoEditor::onStart() {
    setUp();
    shaderRecover(owner(), "dorvo/DorvoEffectShader");
}

void EffectInfoEditor::setUp() {
    // The mark is set before the work, so creation and start together set up once. A second run
    // would append the sounds to `soundls` again.
    if (std::exchange(_init_ed, true)) return;
    findSounds();
    trimToRenderLevel();
}

void EffectInfoEditor::findSounds() {
    for (const Ref<SoundSource>& source : sceneObject().getAll<SoundSource>()) {
        if (!source->clip()) continue;
        // The first source with a given clip keeps the name; `try_emplace` passes over later ones,
        // so a sound entry plays that first source.
        dict.try_emplace(source->clip()->name(), source);
        if (!DorvoLuaIO::effect_sound_enabled) source->stop();
    }
    // "hit,0.5" makes a sound that starts after half a second. "hit" alone has no delay, so it is
    // logged and skipped. "hit,0", or a clip that no source has, is skipped without a log entry.
    for (const std::string& entry : sounds) {
        if (entry.empty()) continue;
        std::vector<std::string> parts = text::split(entry, ",");
        std::optional<float> delay = parts.size() < 2 ? std::nullopt : text::to<float>(text::trim(parts[1]));
        if (!delay) DorvoDebug::LogWarning("effect sound error", sceneObject().name(), entry);
        // The test of `delay` has to come first, as the next one reads its value. `contains` also
        // keeps the `dict[...]` below from adding an empty source.
        if (!delay || !(*delay > 0) || parts[0].empty() || !dict.contains(parts[0])) continue;
        EffectSound& sound = *soundls.emplace_back(create<EffectSound>());
        sound.effect = this;
        sound.time = *delay;
        sound.audioSc = dict[parts[0]];
    }
}

void EffectInfoEditor::trimToRenderLevel() {
    for (const Ref<ParticleSystem>& system : sceneObject().getBelow<ParticleSystem>())
        RenderLevel::trim(*system, 100, DorvoCore::renderLevel);
    auto hide = [&](std::string_view name) {
        if (Ref<Transform> child = transform().find(name)) child->sceneObject().setActive(false);
    };
    // A chosen level hides "q" if it is high and "g" if it isn't. A low level hides "z" as well.
    if (RenderLevel::isChosen()) hide(RenderLevel::isHigh() ? "q" : "g");
    if (RenderLevel::isLow()) hide("z");
}

// While it runs -------------------------------------------------------------------------------------------------------

void EffectInfoEditor::onEnabled() { startTime = now(); }

void EffectInfoEditor::onUpdate() {
    // This comes before the counters, so a parked or paused effect gains no updates and its cache
    // countdown stands still.
    if (transform().position().x == 10000 || isPauseing) return;
    // While the effect only warms the caches its sounds are off: they still come due, but are
    // silenced instead of played.
    soundEnabled = DorvoLuaIO::effect_sound_enabled && preCacheDisTime <= 0;
    // The old count is compared, so from 0 an effect without a parent goes at its 62nd counted
    // update. The count also rises under a parent, so one that is detached later than that goes at
    // its next update.
    if (update_n++ > 60 && !transform().parent()) sceneObject().destroy();
    if (isUIEffect && startTime > 0 && time > 0 && now() - startTime > time) sceneObject().setActive(false);
    // A check can send an app event in the middle of this loop. Reading the index and size anew
    // copes with a listener that changes `soundls`, where iterators could be left dangling.
    for (std::size_t i = 0; i < soundls.size(); ++i) soundls[i]->check(pauseTime);
    // With 3, the third counted update hides the effect. The first test keeps a finished countdown
    // at 0. Counting down after the sounds keeps them off during the last of these updates too.
    if (preCacheDisTime > 0 && --preCacheDisTime == 0 && owner()) sceneObject().setActive(false);
}

void EffectInfoEditor::onDisabled() {
    startTime = 0;
    // During a pause `pauseTime` holds the moment it began, which `resume` still needs, so it is
    // kept then.
    if (!isPauseing) pauseTime = 0;  // a pause of this play doesn't delay the sounds of the next
    for (std::size_t i = 0; i < soundls.size(); ++i) soundls[i]->stop();
}

void EffectInfoEditor::onDestroyed() {
    // `dict` is emptied before the loop, which runs over the map that was taken out of it.
    for (auto& [name, source] : std::exchange(dict, {}))
        if (source) source->setClip(nullptr);
    soundls.clear();
    startPlayEvent = stopPlayEvent = nullptr;
}

// `pauseTime` now holds a moment and not a length. The early return in `onUpdate` keeps the sounds
// from reading it as a length.
void EffectInfoEditor::pause() {
    pauseTime = now();
    isPauseing = true;
}

void EffectInfoEditor::resume() {
    // Turns the moment into a length: paused at 12 and resumed at 15 gives 3, which the sounds
    // take off their waiting time. Without a pause before it, the call changes nothing.
    if (std::exchange(isPauseing, false)) pauseTime = now() - pauseTime;
}

// Makes the event at its first use and refills the same object for later sends, so a listener that
// keeps it will see its fields change.
DorvoEvent& EffectInfoEditor::soundEvent(Ref<DorvoEvent>& kept, const std::string& name,
                                         const std::string& sourceName) {
    if (!kept) kept = create<DorvoEvent>(name);
    kept->target = this;
    kept->data2 = sourceName;
    kept->data3 = "EffectInfoEditor";
    return *kept;
}

// The sound must have its source. `EffectSound::check` makes sure of that before it calls.
void EffectInfoEditor::dispachStartPlay(EffectSound& sound) {
    soundEvent(startPlayEvent, "startPlayEvent", sound.audioSc->sceneObject().name()).data4 = &sound;
    DorvoBehaviour::sendAppEvent(startPlayEvent);
}

void EffectInfoEditor::dispachStopPlay(const std::string& sourceName) {
    DorvoBehaviour::sendAppEvent(&soundEvent(stopPlayEvent, "stopPlayEvent", sourceName));
}

// How it is drawn -----------------------------------------------------------------------------------------------------

void EffectInfoEditor::layer_resetCompLayerByLayer(std::int32_t base) {
    std::vector<Ref<Renderer>> renderers = sceneObject().getBelow<Renderer>(true);
    std::vector<Ref<DorvoRenderSort>> sorts = sceneObject().getBelow<DorvoRenderSort>(true);
    // The map sorts the old orders and folds equal ones. With orders 5, -2, 5 and a base of 10, -2
    // becomes 11 and both fives become 12, so what was level stays level.
    std::map<std::int32_t, std::int32_t> renumbered;
    // Reading a missing key adds it. All old orders must be in the map before the first one is
    // changed below.
    for (const Ref<Renderer>& one : renderers) renumbered[one->sortingOrder()];
    for (const Ref<DorvoRenderSort>& one : sorts) renumbered[one->order];
    for (auto& [old, number] : renumbered) number = ++base;
    for (const Ref<Renderer>& one : renderers) one->setSortingOrder(renumbered[one->sortingOrder()]);
    for (const Ref<DorvoRenderSort>& one : sorts) one->order = renumbered[one->order];
}

void EffectInfoEditor::resetEffectFlower() {
    for (const char* rendererClass : {"SkinnedMeshRenderer", "MeshRenderer", "ParticleRenderer"}) {
        for (const Ref<Renderer>& renderer : renderersBelow(sceneObject(), rendererClass)) {
            if (!renderer->sharedMaterial()) continue;
            bool isOpaque = hasShader(*renderer, opaqueShader);
            // The material already has a shader of this name; this puts in the one that
            // `ShaderManager` finds.
            if (isOpaque) setMaterialUIMVP(*renderer->sharedMaterial());
            renderer->sceneObject().setLayer(isOpaque ? LayerEnum::swf : LayerEnum::ui);
        }
    }
}

void EffectInfoEditor::setMaterialUIMVP(Material& material) { material.setShader(ShaderManager::Find(opaqueShader)); }

void EffectInfoEditor::replaceShader(std::string_view rendererClass, const std::string& old, const std::string& name) {
    // When several renderers share a material, the first one switches it and the rest no longer
    // match `old`, unless both names are the same.
    for (const Ref<Renderer>& renderer : renderersBelow(sceneObject(), rendererClass))
        if (hasShader(*renderer, old)) renderer->sharedMaterial()->setShader(ShaderManager::Find(name));
}

void EffectInfoEditor::replaceShader_SkinnedMeshRenderer(const std::string& old, const std::string& name) {
    replaceShader("SkinnedMeshRenderer", old, name);
}
void EffectInfoEditor::replaceShader_MeshRenderer(const std::string& old, const std::string& name) {
    replaceShader("MeshRenderer", old, name);
}
void EffectInfoEditor::replaceShader_ParticleSystem(const std::string& old, const std::string& name) {
    replaceShader("ParticleRenderer", old, name);
}

void EffectInfoEditor::shaderRecover(const Ref<SceneObject>& object, const std::string& name) {
    // Returns at once elsewhere, so `onStart` can call it without a test. In that editor each
    // material found gets the named shader, whatever it had before.
    if (!Platform::isMacEditor()) return;
    for (const Ref<Renderer>& renderer : object->getBelow<Renderer>())
        if (Ref<Material> own = renderer->material()) own->setShader(Shader::find(name));
}

void EffectInfoEditor::describe(ClassOf<EffectInfoEditor>& it) {
    it.extends<Component>();
    it.field("order", &EffectInfoEditor::order);
    it.field("isUIEffect", &EffectInfoEditor::isUIEffect);
    it.field("time", &EffectInfoEditor::time);
    it.field("repeat", &EffectInfoEditor::repeat);
    it.field("sounds", &EffectInfoEditor::sounds);
    // A running update overwrites this, so a value set from outside lasts only until then.
    it.property("soundEnabled", &EffectInfoEditor::soundEnabled);
    it.property("preCacheDisTime", &EffectInfoEditor::preCacheDisTime);
    it.property("update_n", &EffectInfoEditor::update_n);
    it.property("isPauseing", &EffectInfoEditor::isPauseing);
    it.property("startTime", &EffectInfoEditor::startTime);
    it.variable("flag", &EffectInfoEditor::flag);
    it.variable("flag2", &EffectInfoEditor::flag2);
    it.operation("pause", &EffectInfoEditor::pause);
    it.operation("resume", &EffectInfoEditor::resume);
    it.operation("layer_resetCompLayerByLayer", &EffectInfoEditor::layer_resetCompLayerByLayer);
    it.operation("resetEffectFlower", &EffectInfoEditor::resetEffectFlower);
    it.operation("replaceShader_SkinnedMeshRenderer", &EffectInfoEditor::replaceShader_SkinnedMeshRenderer);
    it.operation("replaceShader_MeshRenderer", &EffectInfoEditor::replaceShader_MeshRenderer);
    it.operation("replaceShader_ParticleSystem", &EffectInfoEditor::replaceShader_ParticleSystem);
    it.operation("dispachStartPlay", &EffectInfoEditor::dispachStartPlay);
    it.operation("dispachStopPlay", &EffectInfoEditor::dispachStopPlay);
    it.operation("onUpdate", &EffectInfoEditor::onUpdate);
    it.operation("onEnabled", &EffectInfoEditor::onEnabled);
    it.operation("onDisabled", &EffectInfoEditor::onDisabled);
    it.function("shaderRecover", &EffectInfoEditor::shaderRecover);
    it.holds(&EffectInfoEditor::dict, &EffectInfoEditor::soundls, &EffectInfoEditor::startPlayEvent,
             &EffectInfoEditor::stopPlayEvent);
}
DORVO_CLASS(EffectInfoEditor);

}  // namespace dorvo
