/*
 * Gives scripts named constants for the engine's enumerations. Each one becomes a `ClassInfo`
 * without a C++ class behind it, filled with pairs of name and number and registered in the module
 * `Engine`, where a script reads it like a class with constants. The names in quotes are what
 * scripts write and often differ from the C++ enumerators, while the numbers are taken from the
 * enumerators themselves. Renumbering an enumerator therefore needs no change here, but renaming a
 * quoted string breaks the scripts that use it.
 */
#include "engine/script/EngineEnumerations.h"

#include <deque>
#include <initializer_list>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture2D.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Application.h"
#include "engine/platform/DeviceFacts.h"
#include "engine/platform/Platform.h"
#include "engine/tween/TransformTween.h"
#include "engine/tween/TweenPath.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/InputField.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/controls/Selectable.h"
#include "engine/ui/controls/SlidingControl.h"
#include "engine/ui/events/BaseEventData.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "engine/ui/layout/GridLayoutGroup.h"

namespace dorvo {
namespace {

// Pairs the name for scripts with the C++ value. As an aggregate it can be written as a plain
// `{"Bold", bold}`, and keeping the type `E` makes the compiler refuse a value from another
// enumeration.
template <class E>
struct Named {
    const char* name;
    E value;
};

// Builds one enumeration and registers it. `E` must be given at each call, since the compiler
// can't deduce it from nested braces. The name is free of the C++ type, so one type may be
// registered under several names.
template <class E>
void add(const std::string& name, std::initializer_list<Named<E>> values) {
    // A static in a template exists once for each `E`, so `EventKind`, which is added twice, has
    // two entries in one deque. A deque leaves its elements where they are when it grows at the
    // end, so a reference to the first stays good when the second is added.
    static auto* all = new std::deque<ClassInfo>;  // lives as long as the program, like every class
    ClassInfo& info = all->emplace_back();
    // The name has to be in the info before it is registered, because the registry is handed only
    // the info and the module.
    info.settle(nullptr, name, 0);
    // Scripts deal in plain numbers, so the type is dropped here. `TextAnchor.MiddleCenter`
    // becomes whatever number `middleCenter` has in C++, and its position in the list plays no
    // part.
    for (const Named<E>& one : values) info.constants.emplace_back(one.name, static_cast<std::int32_t>(one.value));
    ClassRegistry::add(info, "Engine");
}

}  // namespace

// Most enumerations sit in a block of their own, because `using enum` brings in bare names that
// would clash in a shared scope: `none` occurs in three of them, `normal` and `linear` in two
// each.
void registerEngineEnumerations() {
    // One name stands for the whole set: if it is known, everything is taken as registered and a
    // second call adds nothing. If `TextAnchor` is ever renamed below, this line has to follow.
    if (ClassRegistry::find("TextAnchor")) return;
    {
        using enum SkinnedMeshRenderer::Quality;
        add<SkinnedMeshRenderer::Quality>("BlendWeights",
                                          {{"OneBone", oneBone}, {"TwoBones", twoBones}, {"FourBones", fourBones}});
    }
    {
        using enum TextAnchor;
        add<TextAnchor>("TextAnchor", {{"UpperLeft", upperLeft},
                                       {"UpperCenter", upperCenter},
                                       {"UpperRight", upperRight},
                                       {"MiddleLeft", middleLeft},
                                       {"MiddleCenter", middleCenter},
                                       {"MiddleRight", middleRight},
                                       {"LowerLeft", lowerLeft},
                                       {"LowerCenter", lowerCenter},
                                       {"LowerRight", lowerRight}});
    }
    {
        using enum FontStyle;
        add<FontStyle>("FontStyle",
                       {{"Normal", normal}, {"Bold", bold}, {"Italic", italic}, {"BoldAndItalic", boldAndItalic}});
    }
    // Written with qualified names, as both this enumeration and the next have an `overflow`. The
    // script's name for the type differs from the C++ one here too.
    add<HorizontalOverflow>("HorizontalWrapMode",
                            {{"Wrap", HorizontalOverflow::wrap}, {"Overflow", HorizontalOverflow::overflow}});
    add<VerticalOverflow>("VerticalWrapMode",
                          {{"Truncate", VerticalOverflow::truncate}, {"Overflow", VerticalOverflow::overflow}});
    {
        using enum Image::Type;
        // Script names are flat within the module, so nested types need a name that tells them
        // apart without their class: `Image::Type` becomes `ImageType`, and `Image::Fill` below
        // becomes `FillMethod`.
        add<Image::Type>("ImageType", {{"Simple", simple}, {"Sliced", sliced}, {"Tiled", tiled}, {"Filled", filled}});
    }
    {
        using enum Image::Fill;
        add<Image::Fill>("FillMethod", {{"Horizontal", horizontal},
                                        {"Vertical", vertical},
                                        {"Radial90", radial90},
                                        {"Radial180", radial180},
                                        {"Radial360", radial360}});
    }
    {
        using enum Canvas::Mode;
        // `Camera` here is a constant of `RenderMode` and doesn't collide with the class `Camera`
        // in the same module, because scripts reach it through the enumeration's name.
        add<Canvas::Mode>("RenderMode", {{"Screen", screen}, {"Camera", camera}, {"World", world}});
    }
    {
        using enum SlidingControl::Direction;
        // Named after the slider, but the type belongs to `SlidingControl`, so the numbers suit
        // whatever takes that type.
        add<SlidingControl::Direction>("SliderDirection", {{"LeftToRight", leftToRight},
                                                           {"RightToLeft", rightToLeft},
                                                           {"BottomToTop", bottomToTop},
                                                           {"TopToBottom", topToBottom}});
    }
    {
        using enum Selectable::Transition;
        // `ColorTint` stands for the enumerator `tint`. A search for the script's name won't lead
        // to the C++ one, so look it up in these pairs.
        add<Selectable::Transition>(
            "Transition", {{"None", none}, {"ColorTint", tint}, {"SpriteSwap", spriteSwap}, {"Animation", animation}});
    }
    {
        using enum ScrollRect::Movement;
        add<ScrollRect::Movement>("MovementType",
                                  {{"Unrestricted", unrestricted}, {"Elastic", elastic}, {"Clamped", clamped}});
    }
    {
        using enum ContentSizeFitter::Fit;
        // `MinSize` and `PreferredSize` stand for `minimum` and `preferred`.
        add<ContentSizeFitter::Fit>(
            "FitMode", {{"Unconstrained", unconstrained}, {"MinSize", minimum}, {"PreferredSize", preferred}});
    }
    {
        using enum GridLayoutGroup::Constraint;
        add<GridLayoutGroup::Constraint>(
            "GridConstraint",
            {{"Flexible", flexible}, {"FixedColumnCount", fixedColumns}, {"FixedRowCount", fixedRows}});
    }
    {
        using enum EventKind;
        // The first of two names for `EventKind`. Here the pointer events carry the prefix
        // `Pointer`, so `EventTriggerType.PointerDown` and `EventKind.Down` are the same number. A
        // new kind of event has to be added to both lists if scripts are to find it under both
        // names.
        add<EventKind>("EventTriggerType", {{"PointerEnter", enter},
                                            {"PointerExit", exit},
                                            {"PointerDown", down},
                                            {"PointerUp", up},
                                            {"PointerClick", click},
                                            {"PrepareDrag", prepareDrag},
                                            {"BeginDrag", beginDrag},
                                            {"Drag", drag},
                                            {"EndDrag", endDrag},
                                            {"Scroll", scroll},
                                            {"Select", select},
                                            {"UpdateSelected", updateSelected},
                                            {"Deselect", deselect},
                                            {"Move", move},
                                            {"Submit", submit}});
    }
    {
        using enum InputField::Content;
        add<InputField::Content>("ContentType", {{"Standard", standard},
                                                 {"IntegerNumber", integerNumber},
                                                 {"DecimalNumber", decimalNumber},
                                                 {"Alphanumeric", alphanumeric},
                                                 {"EmailAddress", emailAddress},
                                                 {"Password", password},
                                                 {"Pin", pin}});
    }
    {
        using enum EventKind;
        // The same C++ type again with shorter names. `PrepareDrag` is in the first list only, so
        // a script that needs it has to go through `EventTriggerType`.
        add<EventKind>("EventKind", {{"Enter", enter},
                                     {"Exit", exit},
                                     {"Down", down},
                                     {"Up", up},
                                     {"Click", click},
                                     {"BeginDrag", beginDrag},
                                     {"Drag", drag},
                                     {"EndDrag", endDrag},
                                     {"Scroll", scroll},
                                     {"Select", select},
                                     {"UpdateSelected", updateSelected},
                                     {"Deselect", deselect},
                                     {"Move", move},
                                     {"Submit", submit}});
    }
    {
        using enum Camera::Clear;
        // `Skybox` and `SolidColor` stand for `sky` and `color`.
        add<Camera::Clear>("CameraClearFlags",
                           {{"Skybox", sky}, {"SolidColor", color}, {"Depth", depth}, {"Nothing", nothing}});
    }
    {
        using enum Texture2D::Format;
        // The order of this list says nothing about the numbers. A script that stores one depends
        // on the C++ enumeration keeping its values.
        add<Texture2D::Format>("TextureFormat", {{"Alpha8", alpha8},
                                                 {"ARGB4444", argb4444},
                                                 {"RGB24", rgb24},
                                                 {"RGBA32", rgba32},
                                                 {"ARGB32", argb32},
                                                 {"DXT5", dxt5},
                                                 {"RGBA4444", rgba4444},
                                                 {"ETC2", etc2}});
    }
    {
        using enum Ease;
        // Ten curves in three forms each, and `Linear`, which has just one: 31 names. A new curve
        // needs its three forms here before scripts can choose it by name.
        add<Ease>("Ease", {{"InSine", inSine},       {"OutSine", outSine},       {"InOutSine", inOutSine},
                           {"InQuad", inQuad},       {"OutQuad", outQuad},       {"InOutQuad", inOutQuad},
                           {"InCubic", inCubic},     {"OutCubic", outCubic},     {"InOutCubic", inOutCubic},
                           {"InQuart", inQuart},     {"OutQuart", outQuart},     {"InOutQuart", inOutQuart},
                           {"InQuint", inQuint},     {"OutQuint", outQuint},     {"InOutQuint", inOutQuint},
                           {"InExpo", inExpo},       {"OutExpo", outExpo},       {"InOutExpo", inOutExpo},
                           {"InCirc", inCirc},       {"OutCirc", outCirc},       {"InOutCirc", inOutCirc},
                           {"InElastic", inElastic}, {"OutElastic", outElastic}, {"InOutElastic", inOutElastic},
                           {"InBack", inBack},       {"OutBack", outBack},       {"InOutBack", inOutBack},
                           {"InBounce", inBounce},   {"OutBounce", outBounce},   {"InOutBounce", inOutBounce},
                           {"Linear", linear}});
    }
    {
        using enum RotateMode;
        add<RotateMode>("RotateMode", {{"Fast", fast},
                                       {"FastBeyond360", fastBeyond360},
                                       {"WorldAxisAdd", worldAxisAdd},
                                       {"LocalAxisAdd", localAxisAdd}});
    }
    {
        using enum PathType;
        // `Linear` is also a constant of `Ease`, with a number of its own. Once in a script both
        // are plain numbers, so nothing in the value shows which enumeration it came from.
        add<PathType>("PathType", {{"Linear", linear}, {"CatmullRom", catmullRom}});
    }
    {
        using enum PathMode;
        add<PathMode>(
            "PathMode",
            {{"Ignore", ignore}, {"Full3D", full3D}, {"TopDown2D", topDown2D}, {"Sidescroller2D", sidescroller2D}});
    }
    {
        using enum PathOrientation;
        add<PathOrientation>("PathOrientation", {{"None", none},
                                                 {"ToPath", toPath},
                                                 {"LookAtTransform", lookAtTransform},
                                                 {"LookAtPosition", lookAtPosition}});
    }
    add<Texture::Wrap>("TextureWrapMode", {{"Repeat", Texture::Wrap::repeat}, {"Clamp", Texture::Wrap::clamp}});
    // `Bilinear` stands for `linear`, the one name of the three that differs by more than its
    // capital.
    add<Texture::Filter>("FilterMode", {{"Point", Texture::Filter::point},
                                        {"Bilinear", Texture::Filter::linear},
                                        {"Trilinear", Texture::Filter::trilinear}});
    {
        using enum Application::Priority;
        add<Application::Priority>("ThreadPriority",
                                   {{"Low", low}, {"BelowNormal", belowNormal}, {"Normal", normal}, {"High", high}});
    }
    // These two are constants of `Application` and no enumeration, so `E` is the integer itself
    // and the cast in `add` changes nothing. The braces in `Named` refuse a constant that doesn't
    // fit into 32 bits.
    add<std::int32_t>("SleepTimeout",
                      {{"NeverSleep", Application::neverSleep}, {"SystemSetting", Application::systemSleep}});
    {
        using enum DeviceFacts::Network;
        // `None` is the third constant of that name, after those of `Transition` and
        // `PathOrientation`. Each is reached through its own enumeration.
        add<DeviceFacts::Network>("NetworkReachability", {{"None", none}, {"Carrier", carrier}, {"Local", local}});
    }
    {
        using enum Platform::Kind;
        // Scripts can compare the platform by name only with the kinds listed here. One left out
        // would still reach them as a number, but without a name.
        add<Platform::Kind>("Platform", {{"MacEditor", macEditor},
                                         {"WindowsPlayer", windowsPlayer},
                                         {"WindowsEditor", windowsEditor},
                                         {"IPhone", iphone},
                                         {"Android", android}});
    }
}

}  // namespace dorvo
