/*
 * Enters the engine's classes in the `ClassRegistry` under the module name `Engine`, one `add` for
 * each type, and then has the enumerations registered in the same module. The names that scripts
 * use come from each type's class info, since no name is passed along here. A new class needs its
 * header above and one line in the list.
 */
#include "engine/script/EngineClasses.h"

#include "engine/animation/Animation.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Curve.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Scenes.h"
#include "engine/assets/TextAsset.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/LineRenderer.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Shader.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteMeshInstance.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/FileStream.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/input/TouchKeyboard.h"
#include "engine/net/DownloadHandle.h"
#include "engine/net/Socket.h"
#include "engine/net/WebForm.h"
#include "engine/net/WebRequest.h"
#include "engine/object/Collections.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "engine/platform/Application.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/script/EngineEnumerations.h"
#include "engine/script/ScriptLooper.h"
#include "engine/sound/SoundListener.h"
#include "engine/sound/SoundSource.h"
#include "engine/text/Font.h"
#include "engine/time/Clock.h"
#include "engine/time/Routine.h"
#include "engine/ui/AxisEventData.h"
#include "engine/ui/BaseEventData.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/ContentSizeFitter.h"
#include "engine/ui/ControlEvent.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/GraphicRaycaster.h"
#include "engine/ui/GridLayoutGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/LayoutController.h"
#include "engine/ui/LayoutElement.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/LineLayoutGroup.h"
#include "engine/ui/Outline.h"
#include "engine/ui/PointerEventData.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Scrollbar.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Shadow.h"
#include "engine/ui/Slider.h"
#include "engine/ui/SlidingControl.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextCaret.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace dorvo {
namespace {

// Takes the type as a template argument only, as there is no object to make: `classOf<T>` yields
// the class info, and the registry gets that together with the module name. The type must be
// complete enough for `classOf`, which is why the headers are included and forward declarations
// wouldn't do. `EngineEnumerations.cpp` has an `add` of its own, and the unnamed namespaces keep
// the two apart.
template <class T>
void add() {
    ClassRegistry::add(classOf<T>(), "Engine");
}

}  // namespace

// The list goes by name, not by descent: `BoxCollider` comes before `Collider`, and `Button`
// before `Selectable`. Nothing that runs during registration may therefore count on a more general
// class being known already.
void registerEngineClasses() {
    add<Animation>();
    add<AnimationClip>();
    // No header above bears this name, so the type arrives through one of the others. The same
    // holds for `KeyCode`, `Random` and `SceneLoad`, so an include that seems unused may still be
    // needed.
    add<AnimationState>();
    add<AnimationTrack>();
    add<Application>();
    add<Array>();
    add<Asset>();
    add<AssetPackage>();
    add<AssetRequest>();
    add<AssetSource>();
    add<AxisEventData>();
    add<BaseEventData>();
    add<BoxCollider>();
    add<Button>();
    add<Camera>();
    add<Canvas>();
    add<CanvasRenderer>();
    add<CanvasScaler>();
    add<CapsuleCollider>();
    add<Clock>();
    add<Collider>();
    // General classes are listed beside the special ones. `World::find` compares with `isA`, so
    // asking it for a class such as this one also finds components of the classes derived from it.
    add<Component>();
    add<ContentSizeFitter>();
    add<ControlEvent>();
    add<Curve>();
    add<DeviceFacts>();
    add<Dictionary>();
    add<DictionaryEntry>();
    add<DownloadHandle>();
    add<Dropdown>();
    add<Enumerator>();
    // A nested type is registered like any other. How scripts spell it is settled by its class
    // info, not by the C++ qualification written here.
    add<EventTrigger::Entry>();
    add<EventTrigger>();
    add<FileEntry>();
    add<FileStream>();
    add<Font>();
    add<FontTexture>();
    add<Graphic>();
    add<GraphicRaycaster>();
    add<GridLayoutGroup>();
    add<HorizontalLayoutGroup>();
    add<Image>();
    add<Input>();
    add<InputField>();
    add<KeyCode>();
    add<LayoutController>();
    add<LayoutElement>();
    add<LayoutGroup>();
    add<LineLayoutGroup>();
    add<LineRenderer>();
    // `ScriptCall` hands `Arguments` to a script as one `List`, so scripts can meet this class
    // without having made one.
    add<List>();
    add<MaskableGraphic>();
    add<Material>();
    add<Mesh>();
    add<MeshRenderer>();
    add<Object>();
    add<Outline>();
    add<PackageRequest>();
    add<PendingOperation>();
    add<Physics>();
    add<PointerEventData>();
    add<Preferences>();
    add<Random>();
    add<RawImage>();
    add<RectMask>();
    add<RectTransform>();
    add<Renderer>();
    add<Resources>();
    add<RunningRoutine>();
    add<SceneLoad>();
    add<SceneObject>();
    add<Scenes>();
    add<Screen>();
    // One of the two things a `ScriptCall` can be built from; the other is a dotted name that is
    // looked up in the script state.
    add<ScriptFunction>();
    add<ScriptLooper>();
    add<Scrollbar>();
    add<ScrollRect>();
    add<Selectable>();
    add<Shader>();
    add<Shadow>();
    add<Slider>();
    add<SlidingControl>();
    add<Socket>();
    add<SoundClip>();
    add<SoundListener>();
    add<SoundSource>();
    add<SphereCollider>();
    add<Sprite>();
    add<SpriteMeshInstance>();
    add<SpriteRenderer>();
    add<Text>();
    add<TextAsset>();
    add<TextCaret>();
    add<Texture2D>();
    add<Texture>();
    add<Toggle>();
    add<ToggleGroup>();
    add<TouchKeyboard>();
    add<Transform>();
    add<VerticalLayoutGroup>();
    add<WebForm>();
    add<WebRequest>();
    // Enumerations are no C++ classes with a `classOf`, so they are built by hand over there. That
    // function has its own check against a second run.
    registerEngineEnumerations();
}

}  // namespace dorvo
