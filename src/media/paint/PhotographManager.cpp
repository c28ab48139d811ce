/*
 * Gives scripts one object for editing photos. Backgrounds are drawn into textures that are made
 * on first use and kept; a bound camera's effect supplies the filters, which are switched and
 * tuned through it; render textures can be read back and written as PNG. Painting itself holds no
 * state here: those operations go straight to static functions of the painter and the magic photo,
 * so every instance drives the same two engines. `BindPostProcessEffect` has to come before the
 * filter calls, and the engines have their own initializing operations.
 */
#include "media/paint/PhotographManager.h"

#include "base/DorvoIO.h"
#include "effects/filters/PostProcessingEffect.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/FileError.h"
#include "engine/files/Files.h"
#include "engine/object/Finite.h"
#include "engine/scene/GetOrAdd.h"
#include "media/magicphoto/MagicPhotoManager.h"
#include "media/paint/PainterManager.h"
#include "media/paint/PainterTextHelper.h"

namespace dorvo {
namespace {

using Painter = Tolvane::PainterManager;
using Magic = Tolvane::MagicPhotoManager;

/// A static function as an operation of the facade.
template <auto function, class = decltype(function)>
constexpr auto forwarded = nullptr;
// Matches a static function by its type and puts a `PhotographManager&` in front, which the call
// ignores. `Painter::Initialize`, which takes three ints, thus becomes an operation on the manager
// and three ints. The plus turns the lambda, which captures nothing, into a plain function
// pointer. Parameter types are taken over as they are, so a change to a forwarded function's
// signature also changes what scripts must pass.
template <auto function, class R, class... A>
constexpr auto forwarded<function, R (*)(A...)> =
    +[](PhotographManager&, A... arguments) -> R { return function(arguments...); };

// None for a missing object as well as for one without the helper, so the painter is handed none
// in both cases.
Ref<Tolvane::PainterTextHelper> textSourceOn(const Ref<SceneObject>& object) {
    return Ref<Tolvane::PainterTextHelper>(object ? object->get<Tolvane::PainterTextHelper>() : nullptr);
}

}  // namespace

// Backgrounds --------------------------------------------------------------------------------------------------------

Ref<RenderTexture> PhotographManager::InitializeCurBgRT(const Ref<Texture>& picture) {
    // Without a picture the answer is none even if a background exists, and that one keeps its
    // content.
    if (!picture) return nullptr;
    // Only the first picture decides the size. After one of 800 by 600, a picture of 400 by 400 is
    // still drawn over the whole 800 by 600 texture, until `DeinitializeCurBgRT` lets a new size
    // be chosen.
    if (!curBgRT) curBgRT = create<RenderTexture>(picture->width(), picture->height());
    CopyTextureToTargetTexture(picture, curBgRT);
    return curBgRT;
}

Ref<RenderTexture> PhotographManager::InitializeCurBgRTFullSize(const Ref<Texture>& picture, Vector4 scaleOffset) {
    // The material is asked for first, so that no texture of screen size is made when there is
    // nothing to draw it with.
    if (!picture || !InitializeHideMaterial()) return nullptr;
    // The screen is measured only when the texture is made; a later change of its size shows after
    // `DeinitializeCurBgRT` and a new call.
    if (!curBgRTFull) curBgRTFull = create<RenderTexture>(Screen::width(), Screen::height());
    CopyTextureToTargetTextureFullSize(picture, curBgRTFull, scaleOffset);
    return curBgRTFull;
}

// Emptying the holders is what makes the next call create textures anew. Whoever still refers to
// the old ones is left with destroyed textures, so displays should be given another picture first.
void PhotographManager::DeinitializeCurBgRT() {
    Tolvane::destroyTexture(curBgRT);
    Tolvane::destroyTexture(curBgRTFull);
    ReleaseHideMaterial();
}

bool PhotographManager::InitializeHideMaterial() {
    // The held material is passed in and replaced by the result. Both full-size paths come through
    // here before they draw, so a material given up with `ReleaseHideMaterial` returns without a
    // separate call.
    materialHide = switchedMaterial(true, materialHide, "Painter/RT");
    return bool(materialHide);
}

void PhotographManager::CopyTextureToTargetTexture(const Ref<Texture>& source, const Ref<RenderTexture>& target) {
    if (source && target) Drawing::copy(source, target);
}

void PhotographManager::CopyTextureToTargetTextureFullSize(const Ref<Texture>& source, const Ref<RenderTexture>& target,
                                                           Vector4 scaleOffset) {
    if (!source || !target || !InitializeHideMaterial()) return;
    // With {0.5, 0.5, 0.25, 0.25} the coordinates 0 to 1 become 0.25 to 0.75, so the middle half
    // of the picture fills the target. {1, 1, 0, 0} shows all of it. The value is set before each
    // pass because the material is shared by all full-size copies.
    materialHide->set("_ScaleOffset", finite(scaleOffset, "scaleOffset"));
    Drawing::pass(source, target, *materialHide, 0);
}

// Filters ------------------------------------------------------------------------------------------------------------

bool PhotographManager::BindPostProcessEffect(const Ref<Camera>& camera) {
    // A call without a camera leaves an earlier binding in force.
    if (!camera) return false;
    // An effect that is already on the camera is used again, so binding twice doesn't stack a
    // second one.
    postEffectInstance = getOrAdd<Tolvane::PostProcessingEffect>(camera->sceneObject());
    fastBloomFilterObj = postEffectInstance->GetFastBloomFilter();
    colorGradingFilterObj = postEffectInstance->GetColorGradingFilter();
    dofFilterObj = postEffectInstance->GetDofFilter();
    // These go through `postEffectInstance`, so they must follow its assignment. They matter for a
    // reused effect, whose filters may still be on from before. Their answers are dropped: true
    // from here says that there was a camera, not that its filters are supported.
    EnableFastBloom(false);
    EnableColorGrading(false);
    EnableDof(false);
    return true;
}

// These three guard the filter calls below. An effect that isn't bound and a filter that isn't
// supported look the same to the caller: both answer false.
bool PhotographManager::hasBloom() const { return postEffectInstance && postEffectInstance->SupportFastBloom(); }
bool PhotographManager::hasGrading() const { return postEffectInstance && postEffectInstance->SupportColorGrading(); }
bool PhotographManager::hasDof() const { return postEffectInstance && postEffectInstance->SupportDof(); }

bool PhotographManager::EnableFastBloom(bool enable) {
    return hasBloom() && postEffectInstance->EnableFastBloom(enable);
}
bool PhotographManager::IsFastBloomEnabled() const { return hasBloom() && postEffectInstance->IsFastBloomEnabled(); }

bool PhotographManager::ChangeFastBloomParam(float luminanceThreshold, int downSample, float blurSpread,
                                             Color bloomTint, float gaussMultiplier, float gaussMean,
                                             float gaussStdDev) {
    // The filter is tested apart from the effect, because both are properties of their own and one
    // may be empty while the other is set. Whether bloom is switched on isn't asked, so it can be
    // tuned before it is enabled.
    if (!hasBloom() || !fastBloomFilterObj) return false;
    fastBloomFilterObj->setLuminanceThreshold(luminanceThreshold);
    fastBloomFilterObj->setDownSample(downSample);
    fastBloomFilterObj->setBlurSpread(blurSpread);
    fastBloomFilterObj->setBloomTint(bloomTint);
    fastBloomFilterObj->setGaussMultiplier(gaussMultiplier);
    fastBloomFilterObj->setGaussMean(gaussMean);
    fastBloomFilterObj->setGaussStdDev(gaussStdDev);
    return true;
}

bool PhotographManager::EnableColorGrading(bool enable) {
    return hasGrading() && postEffectInstance->EnableColorGrading(enable);
}
bool PhotographManager::IsColorGradingEnabled() const {
    return hasGrading() && postEffectInstance->IsColorGradingEnabled();
}

// As with bloom, the values are stored whether or not the filter is on, and false means that none
// was changed. Here the fields are written directly, each through `finite` under the field's own
// spelling.
bool PhotographManager::ChangeColorGradingParam(Color shadows, Color highlights, float balance, float contrastRatio) {
    if (!hasGrading() || !colorGradingFilterObj) return false;
    colorGradingFilterObj->Shadows = finite(shadows, "Shadows");
    colorGradingFilterObj->Hilights = finite(highlights, "Hilights");
    colorGradingFilterObj->Blance = finite(balance, "Blance");
    colorGradingFilterObj->ContrastRatio = finite(contrastRatio, "ContrastRatio");
    return true;
}

bool PhotographManager::EnableDof(bool enable) { return hasDof() && postEffectInstance->EnableDof(enable); }
bool PhotographManager::IsDofEnabled() const { return hasDof() && postEffectInstance->IsDofEnabled(); }

bool PhotographManager::ChangeDofParam(int iterations, float blurSpread, int downSample, float depth, float range,
                                       float anim) {
    // The two whole numbers are stored as they come; only the floats can be infinite or not a
    // number, so only they go through `finite`.
    if (!hasDof() || !dofFilterObj) return false;
    dofFilterObj->Iterations = iterations;
    dofFilterObj->BlurSpread = finite(blurSpread, "BlurSpread");
    dofFilterObj->DownSample = downSample;
    dofFilterObj->Depth = finite(depth, "Depth");
    dofFilterObj->Range = finite(range, "Range");
    dofFilterObj->Anim = finite(anim, "Anim");
    return true;
}

// Reading back and saving --------------------------------------------------------------------------------------------

Ref<Texture2D> PhotographManager::GetFinalRenderTextureToTexture(const Ref<RenderTexture>& texture) {
    // The rectangle is in pixels and covers the whole texture. The result is a copy, so what is
    // painted afterwards doesn't appear in it.
    Rect all{0, 0, float(texture->width()), float(texture->height())};
    Ref<Texture2D> copy = create<Texture2D>();
    copy->load(Drawing::read(texture, all));
    return copy;
}

void PhotographManager::writePng(const std::string& path, const Ref<Texture2D>& texture) {
    // Tested before encoding, so that no work is spent on a file that is to stay. To replace a
    // picture, scripts delete the old file first.
    if (Files::isFile(path) || !texture) return;
    // Encoded before the folder is made, so a failure here leaves no empty folder behind.
    Bytes file = texture->toPng();
    try {
        // A path without a folder above it has nothing to create.
        if (std::string folder = Files::above(path); !folder.empty()) DorvoIO::createDirectory(folder);
    } catch (const FileError&) {
        // Without the folder the write is given up with a warning only. `Files::write` stands
        // outside the `try`, so an error of its own isn't caught here.
        return DorvoDebug::LogWarning("not write", path);
    }
    Files::write(path, file);
}

// The scripts' view --------------------------------------------------------------------------------------------------

void PhotographManager::describePainter(ClassOf<PhotographManager>& it) {
    it.operation("InitializePainterMgr", forwarded<&Painter::Initialize>);
    it.operation("DeinitializePainterMgr", forwarded<&Painter::Deinitialize>);
    it.operation("Painter_SetLineSectionMinNum", forwarded<&Painter::SetLineSectionMinNum>);
    it.operation("Painter_SetBgTex2D", forwarded<&Painter::SetPaintTex2D>);
    it.operation("Painter_GetFinalRenderTexture", forwarded<&Painter::GetFinalPaintRT>);
    it.operation("GetRecordLayerPaintRenderTexture", forwarded<&Painter::GetRecordLayerPaintRT>);
    it.operation("GeGetMainLayerPaintRenderTexture", forwarded<&Painter::GetMainLayerPaintRT>);
    it.operation("PaintLine_MainRecordLayer", forwarded<&Painter::PaintLine_MainRecordLayer>);
    it.operation("PaintLine_MainLayer", forwarded<&Painter::PaintLine_MainLayer>);
    it.operation("PaintLine_RecordLayer", forwarded<&Painter::PaintLine_RecordLayer>);
    it.operation("PaintPoint_MainLayer", forwarded<&Painter::PaintPoint_MainLayer>);
    // Written out instead of forwarded because it drops the painter's answer: scripts get a result
    // from `PaintPoint_MainLayer`, but none from this.
    it.operation(
        "PaintPoint_RecordLayer",
        +[](PhotographManager&, Ref<Texture> brush, Vector2 point, float scale, float alpha, float rotation) {
            Painter::PaintPoint_RecordLayer(brush, point, scale, alpha, rotation);
        });
    // Scripts pass the text's object, and the helper beside the text is looked up on each call.
    it.operation(
        "PaintText_RecordLayer", +[](PhotographManager&, Ref<SceneObject> text, Ref<Camera> camera) {
            return Painter::PaintText_RecordLayer(textSourceOn(text), camera);
        });
    it.operation(
        "PaintText_RecordLayerOffset",
        +[](PhotographManager&, Ref<SceneObject> text, Ref<Camera> camera, Vector2 offset) {
            return Painter::PaintText_RecordLayerOffset(textSourceOn(text), camera, offset);
        });
    it.operation("Painter_ClearRecordLayer", forwarded<&Painter::ClearRecordLayer>);
    it.operation("Painter_PaintEnd", forwarded<&Painter::PaintEnd>);
    it.operation("Painter_Undo", forwarded<&Painter::Undo>);
    it.operation("Painter_Redo", forwarded<&Painter::Redo>);
    it.operation("Painter_CanUndoNum", forwarded<&Painter::CanUndoNum>);
    it.operation("Painter_CanRedoNum", forwarded<&Painter::CanRedoNum>);
    it.operation("Painter_ClearUndoRedoState", forwarded<&Painter::ClearUndoRedoState>);
}

// These reach the magic photo, not the painter, even where the name lacks the prefix, as with
// `GetCurOprateType`. The two engines have separate histories, so `Magic_Undo` and `Painter_Undo`
// are not interchangeable.
void PhotographManager::describeMagicPhoto(ClassOf<PhotographManager>& it) {
    it.operation("InitializeMagicMgr", forwarded<&Magic::Initialize>);
    it.operation("DeinitializeMagicMgr", forwarded<&Magic::Deinitialize>);
    it.operation("Magic_SetBgTex2D", forwarded<&Magic::SetPaintTex2D>);
    it.operation("Magic_GetFinalPaintRT", forwarded<&Magic::GetFinalPaintRT>);
    it.operation("Magic_GetFinalPaintRTByTime", forwarded<&Magic::GetFinalPaintRTByTime>);
    it.operation("Magic_PaintTravel", forwarded<&Magic::PaintTravel>);
    it.operation("Magic_PaintProtect", forwarded<&Magic::PaintProtect>);
    it.operation("Magic_Clear", forwarded<&Magic::Clear>);
    it.operation("Magic_PaintEnd", forwarded<&Magic::PaintEnd>);
    it.operation("Magic_EnableSystemUpdate", forwarded<&Magic::EnableSystemUpdate>);
    it.operation("Magic_IsEnableSystemUpdate", forwarded<&Magic::IsEnableSystemUpdate>);
    it.operation("GetCurOprateType", forwarded<&Magic::GetCurOprateType>);
    it.operation("Magic_Undo", forwarded<&Magic::Undo>);
    it.operation("Magic_Redo", forwarded<&Magic::Redo>);
    it.operation("Magic_CanUndoNum", forwarded<&Magic::CanUndoNum>);
    it.operation("Magic_CanRedoNum", forwarded<&Magic::CanRedoNum>);
    it.operation("Magic_GetCurFlowSpeed", forwarded<&Magic::GetCurFlowSpeed>);
    it.operation("Magic_SetTravelSpeed", forwarded<&Magic::SetTravelSpeed>);
    it.operation("Magic_ClearUndoRedoState", forwarded<&Magic::ClearUndoRedoState>);
    it.operation("Magic_checkIsHasTravelOp", forwarded<&Magic::checkIsHasTravelOp>);
    // One flag for both layers: scripts can't show one without the other through this operation.
    it.operation(
        "Magic_isShowTravelAndProtectLayer", +[](PhotographManager&, bool show) {
            Magic::ShowTravelLayer(show);
            Magic::ShowProtectLayer(show);
        });
}

void PhotographManager::describe(ClassOf<PhotographManager>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("InitializeCurBgRT", &PhotographManager::InitializeCurBgRT);
    it.operation("InitializeCurBgRTFullSize", &PhotographManager::InitializeCurBgRTFullSize);
    it.operation("InitializeHideMaterial", &PhotographManager::InitializeHideMaterial);
    it.operation("ReleaseHideMaterial", &PhotographManager::ReleaseHideMaterial);
    it.operation("DeinitializeCurBgRT", &PhotographManager::DeinitializeCurBgRT);
    it.operation("CopyTextureToTargetTexture", &PhotographManager::CopyTextureToTargetTexture);
    it.operation("CopyTextureToTargetTextureFullSize", &PhotographManager::CopyTextureToTargetTextureFullSize);
    it.operation("BindPostProcessEffect", &PhotographManager::BindPostProcessEffect);
    it.operation("EnableFastBloom", &PhotographManager::EnableFastBloom);
    it.operation("IsFastBloomEnabled", &PhotographManager::IsFastBloomEnabled);
    it.operation("ChangeFastBloomParam", &PhotographManager::ChangeFastBloomParam);
    it.operation("EnableColorGrading", &PhotographManager::EnableColorGrading);
    it.operation("IsColorGradingEnabled", &PhotographManager::IsColorGradingEnabled);
    it.operation("ChangeColorGradingParam", &PhotographManager::ChangeColorGradingParam);
    it.operation("EnableDof", &PhotographManager::EnableDof);
    it.operation("IsDofEnabled", &PhotographManager::IsDofEnabled);
    it.operation("ChangeDofParam", &PhotographManager::ChangeDofParam);
    it.operation("GetFinalRenderTextureToTexture", &PhotographManager::GetFinalRenderTextureToTexture);
    // The active target belongs to `RenderTexture`, not to this manager, so a change made here
    // holds for other drawing too.
    it.operation("setActiveRenderTexture", forwarded<&RenderTexture::setActive>);
    it.operation("getActiveRenderTexture", forwarded<&RenderTexture::active>);
    // The path is optional so that scripts may pass none; it is handed on untested.
    it.function("deleteFile", +[](std::optional<std::string> path) { DorvoIO::DeleteFile(path); });
    it.function("writePng", &PhotographManager::writePng);
    describePainter(it);
    describeMagicPhoto(it);
    it.property("postEffectInstance", &PhotographManager::postEffectInstance);
    it.property("fastBloomFilterObj", &PhotographManager::fastBloomFilterObj);
    it.property("colorGradingFilterObj", &PhotographManager::colorGradingFilterObj);
    it.property("dofFilterObj", &PhotographManager::dofFilterObj);
    it.holds(&PhotographManager::curBgRT, &PhotographManager::curBgRTFull, &PhotographManager::materialHide);
}
DORVO_CLASS(PhotographManager);

}  // namespace dorvo
