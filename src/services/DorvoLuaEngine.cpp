/*
 * Gives scripts static helpers for widgets, effects, sprites and pictures, which `describe`
 * registers under the names that scripts call. The widget lookups share findChild and componentOn,
 * so flag1 changes the search for all of them. CreateTexture2 works on two shared canvases: the
 * base goes to Control1, the layers are blended into a plain array, and that array ends in
 * Control2. Each call therefore overwrites the picture that the one before returned.
 */
#include "services/DorvoLuaEngine.h"

#include <array>

#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "core/DorvoBehaviour.h"
#include "effects/EffectInfoEditor.h"
#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/script/ScriptFunction.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"
#include "scene/scenery/TemplateLightmapData.h"
#include "script/DorvoLuaBinderOne.h"
#include "ui/DorvoComponent.h"
#include "ui/DorvoUITools.h"

namespace dorvo {
namespace {

constexpr int side = 512;

// Null in gives null out, so getNextCompAndBindPop can chain two lookups without checking the
// first.
Ref<Transform> findChild(const Ref<Transform>& transform, const std::string& name) {
    if (!transform) return nullptr;
    return DorvoLuaEngine::flag1 ? DorvoUITools::findChild(transform, name) : transform->find(name);
}

// A missing child and a class name that the registry doesn't know both give null.
Ref<Component> componentOn(const Ref<Transform>& child, const std::string& className) {
    const ClassInfo* info = ClassRegistry::find(className);
    return child && info ? child->sceneObject().get(*info) : nullptr;
}

Ref<Texture2D> newCanvas() { return create<Texture2D>(side, side); }

/// Both canvases, made again when somebody has destroyed them.
void requireCanvases() {
    for (FirstUse<Texture2D>* canvas : {&DorvoLuaEngine::Control1, &DorvoLuaEngine::Control2})
        if (!*canvas) *canvas = newCanvas();
}

// "10|20|0|0|64|32" gives dx 10, dy 20, sx 0, sy 0, w 64 and h 32. Whatever follows the sixth
// number is ignored.
std::array<int, 6> placementOf(const std::string& text) {
    std::array<int, 6> numbers{};
    const char* at = text.c_str();
    for (int& number : numbers) {
        char* end;
        number = static_cast<int>(std::strtol(at, &end, 10));
        // strtol leaves `end` at the start when it finds no digits, which is how a missing number
        // shows.
        if (end == at) throw ArgumentError("'" + text + "' is no placement: dx|dy|sx|sy|w|h");
        at = *end == '|' ? end + 1 : end;
    }
    return numbers;
}

std::uint8_t mixed(std::uint8_t over, std::uint8_t under, float alpha) {
    return static_cast<std::uint8_t>(over * alpha + under * (1 - alpha) + 0.5f);
}

void drawLayer(const Texture2D& layer, const std::string& placement, std::vector<Color32>& canvas) {
    auto [dx, dy, sx, sy, w, h] = placementOf(placement);
    if (w <= 0 || h <= 0) return;
    // Comparing w with `side - x` can't overflow, as `x + w` could, because x is known to be at
    // least 0 by then. At x 500 the widest layer that fits is 12.
    auto fits = [&, w = w, h = h](int x, int y) { return x >= 0 && y >= 0 && w <= side - x && h <= side - y; };
    if (layer.width() != side || layer.height() != side || !fits(dx, dy) || !fits(sx, sy))
        throw ArgumentError("the layer at " + placement + " reaches out of its 512 by 512 pixels");
    const std::vector<Color32>& source = layer.pixels();
    for (int row = 0; row < h; ++row) {
        // A placement counts rows from the top, the pixel array from the bottom. With sy 0 and h
        // 32, row 0 reads array row 480, the lowest row of that strip.
        const Color32* from = &source[(side - sy - h + row) * side + sx];
        Color32* to = &canvas[(side - dy - h + row) * side + dx];
        for (int column = 0; column < w; ++column, ++from, ++to) {
            float alpha = from->a / 255.0f;
            // A skipped pixel leaves the canvas as it is, alpha included; a drawn one always
            // becomes opaque.
            if (alpha <= DorvoLuaEngine::offsetAlpha) continue;
            *to = {mixed(from->r, to->r, alpha), mixed(from->g, to->g, alpha), mixed(from->b, to->b, alpha), 255};
        }
    }
}

}  // namespace

bool DorvoLuaEngine::flag1 = false;
float DorvoLuaEngine::offsetAlpha = 0.001f;
// constinit guarantees that no code runs for this at start-up, so only the way to make a canvas is
// stored here, not a texture.
constinit FirstUse<Texture2D> DorvoLuaEngine::Control1(&newCanvas);
constinit FirstUse<Texture2D> DorvoLuaEngine::Control2(&newCanvas);

// The source's class decides which properties are copied; each is then set on the target by its
// name.
void DorvoLuaEngine::copyClassAttris(const Ref<Component>& source, const Ref<Component>& target) {
    if (!source || !target) return;
    for (const Property* property : source->classInfo().allProperties()) {
        if (!property->member || property->setter.operations.empty()) continue;
        if (property->name == "eventDis") continue;  // the other's listeners would hear both, and end with either
        ClassInfo::set(*target, property->name, ClassInfo::get(*source, property->name));
    }
}

Ref<Component> DorvoLuaEngine::getComp(const Ref<Transform>& transform, const std::string& child,
                                       const std::string& className) {
    Ref<Component> component = componentOn(findChild(transform, child), className);
    // A component that is no DorvoComponent counts as none.
    return as<DorvoComponent>(component) ? component : nullptr;
}

Ref<Component> DorvoLuaEngine::getCompAndBindPop(const Ref<Transform>& transform, const std::string& name,
                                                 const std::string& className, const std::string& popSign) {
    Ref<Transform> child = findChild(transform, name);
    if (!child) return nullptr;
    // Comes after the check of the child, so a missing child registers nothing.
    DorvoLuaBinderOne::registerCode(className);
    Ref<Component> component = componentOn(child, className);
    if (className == "UIRadar") return component;  // a graphic, which belongs to no pop-up
    Ref<DorvoComponent> widget = as<DorvoComponent>(component);
    if (widget) widget->setBindPop(popSign);
    return widget;
}

Ref<Component> DorvoLuaEngine::getNextCompAndBindPop(const Ref<Transform>& transform, const std::string& first,
                                                     const std::string& second, const std::string& className,
                                                     const std::string& popSign) {
    return getCompAndBindPop(findChild(transform, first), second, className, popSign);
}

void DorvoLuaEngine::LoadAllAssets(const Ref<AssetPackage>& package) {
    if (!package) return;
    for (const std::string& path : package->names()) {
        // "effects/fire.prefab" becomes "fire.prefab" here and "fire" in the next line. Without a
        // slash, npos + 1 wraps round to 0 and the whole path stays.
        std::string name = path.substr(path.rfind('/') + 1);
        Ref<SceneObject> effectTemplate = package->load<SceneObject>(name.substr(0, name.find('.')));
        if (!effectTemplate) continue;
        Ref<SceneObject> made = effectTemplate->copy();
        if (auto* effect = made->get<EffectInfoEditor>()) {
            effect->soundEnabled = false;
            for (const Ref<SoundSource>& source : made->getBelow<SoundSource>(true)) source->setMuted(true);
            // Drawn anew for each copy: at a frame rate of 30 it lies between 150 and 210.
            effect->preCacheDisTime =
                Random::whole(5 * DorvoEngConfig::targetFrameRate, 7 * DorvoEngConfig::targetFrameRate);
        }
        made->transform().setParent(DorvoCore::getdelObjs());
        made->transform().setPosition(Vector3(1000));
    }
}

void DorvoLuaEngine::destroySceneObject(const Ref<SceneObject>& object) {
    if (!object) return;
    // The lightmaps and the renderers' materials are let go while the object still exists;
    // destroying it has to come last.
    if (auto* lightmaps = object->get<TemplateLightmapData>()) lightmaps->dispose();
    std::vector<Ref<MeshRenderer>> renderers = object->getBelow<MeshRenderer>();
    DorvoDebug::Log("destroySceneObject", object->name(), static_cast<std::int32_t>(renderers.size()));
    for (const Ref<MeshRenderer>& renderer : renderers) renderer->setSharedMaterials({});
    object->destroy();
}

// A sprite comes back as it is, a texture gets a new sprite, and anything else ends in the shared
// empty one.
Ref<Sprite> DorvoLuaEngine::GetSprite(const Ref<Object>& picture) {
    if (Ref<Sprite> sprite = as<Sprite>(picture)) return sprite;
    return CreateSprite(as<Texture2D>(picture));
}
Ref<Sprite> DorvoLuaEngine::CreateSprite(const Ref<Texture2D>& texture) {
    return texture ? create<Sprite>(texture) : GetEmptySprite();
}
// Made at the first call and shared from then on, so callers must not change it.
const Ref<Sprite>& DorvoLuaEngine::GetEmptySprite() {
    static constinit Ref<Sprite> empty;
    if (!empty) {
        empty = create<Sprite>(create<Texture2D>(), Rect{}, Vector2(0));
        atEnd([] { empty = nullptr; });
    }
    return empty;
}

Ref<Texture2D> DorvoLuaEngine::CreateTexture2(const Arguments& arguments) {
    requireCanvases();
    // The base counts only as the fifteenth argument. With any other number of arguments there is
    // no base, and the check below throws.
    Value colors = arguments.size() == 15 ? arguments.back() : Value();
    Ref<List> base = colors.as<List>();
    if (Ref<ScriptTable> table = colors.as<ScriptTable>()) base = table->toList();
    if (!base || base->items.size() != side * side)
        throw ArgumentError("CreateTexture2 takes seven pairs of picture and placement, then 512 by 512 colours");
    std::vector<Color32> canvas;
    canvas.reserve(side * side);
    for (const Value& color : base->items) canvas.push_back(Color32(color.color()));
    // Control1 gets the plain base before a layer changes the array.
    Control1->setPixels(canvas);
    for (std::size_t layer = 0; layer < 7; ++layer) {
        // The third pair is arguments 4 and 5, counted from 0. Later layers cover earlier ones,
        // and a pair without a picture or a placement is skipped.
        Ref<Texture2D> picture = arguments.at(2 * layer).as<Texture2D>();
        const std::string& placement = arguments.at(2 * layer + 1).text();
        if (picture && !placement.empty()) drawLayer(*picture, placement, canvas);
    }
    // Written only after all layers are drawn, so a layer that throws leaves the previous picture
    // in Control2.
    Control2->setPixels(std::move(canvas));
    Control2->apply();
    return Control2;
}

void DorvoLuaEngine::describe(ClassOf<DorvoLuaEngine>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("copyClassAttris", &copyClassAttris);
    it.function("getComp", &getComp);
    it.function("getCompAndBindPop", &getCompAndBindPop);
    // Takes a component where the others take a transform; null is passed on and gives null.
    it.function(
        "getOtherCompAndBindPop",
        +[](Ref<Component> from, std::string child, std::string className, std::string popSign) {
            return getCompAndBindPop(from ? Ref<Transform>(&from->transform()) : nullptr, child, className, popSign);
        });
    it.function("getNextCompAndBindPop", &getNextCompAndBindPop);
    it.function("LoadAllAssets", &LoadAllAssets);
    it.function("destroySceneObject", &destroySceneObject);
    it.function(
        "dontDestroyOnLoad", +[](Ref<Object> object) {
            // Takes an object or one of its components, and for a component the whole object is
            // kept.
            if (Ref<SceneObject> kept = as<SceneObject>(object))
                kept->keepAcrossScenes();
            else if (Ref<Component> component = as<Component>(object))
                component->sceneObject().keepAcrossScenes();
        });
    it.function("GetSprite", &GetSprite);
    it.function("GetEmptySprite", +[] { return GetEmptySprite(); });
    it.function("CreateSprite", &CreateSprite);
    it.function("CreateTexture2", &CreateTexture2);
    // Scripts can call this, but it does nothing.
    it.function("diyHSVA", +[] {});
    it.variable("flag1", &flag1);
    it.variable("offsetAlpha", &offsetAlpha);
    it.variable("Control1", &Control1);
    it.variable("Control2", &Control2);
}
DORVO_CLASS(DorvoLuaEngine);

}  // namespace dorvo
