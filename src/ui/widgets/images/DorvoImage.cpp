/*
 * Drives what a picture widget shows apart from its sources: its life from waking to its end,
 * textures handed over directly, QR codes, photos to upload, and looks such as alpha, material and
 * fill. Most calls go to the raw image or the image on the object, whichever is there, and the
 * widget keeps its own copy of alpha, colour and fill. The first material is recorded on waking,
 * and later shader or gray changes are undone by going back to it. At the end, waiting tasks stop
 * and the picture is cleared before the textures and loaders behind it go.
 */
#include "ui/widgets/images/DorvoImage.h"

#include "base/DorvoIO.h"
#include "core/DorvoEventEnum.h"
#include "core/Task.h"
#include "effects/tweens/DorvoTweenImageFillAmount.h"
#include "engine/files/Files.h"
#include "engine/scene/GetOrAdd.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "media/QRCodeEncode.h"
#include "media/capture/ScreenShotTools.h"
#include "media/uploadingPhoto.h"
#include "resources/DorvoLoader.h"
#include "resources/ShaderManager.h"
#include "ui/UIMaterialManager.h"
#include "ui/atlases/GuiStatistics.h"
#include "ui/needsHits.h"

namespace dorvo {

void DorvoImage::myAwake() {
    DorvoComponent::myAwake();
    // A copied widget may already have its first material from onCopied. What its graphic carries
    // now can be the changed one, and recording that would make resetShader() go back to the wrong
    // material.
    const bool isKnown = firstMaterial_.object() && UIMaterialManager::isChanged(*this, shaded_);
    if (texture() && !isKnown) firstMaterial_ = texture()->material();
    if (!image()) return;
    if (!isKnown) firstMaterial_ = image()->material();
    // Below 0 nothing was set, and the image keeps the amount that it came with.
    if (fillAmount_ >= 0) image()->setFillAmount(fillAmount_);
    GuiStatistics::setImageSprite(image());
    checkMaterialKeyword();
}

// Carries over what the copy can't find out from its own object: the material before any change,
// and a QR code of its own.
void DorvoImage::onCopied(const Component& original) {
    const auto& from = static_cast<const DorvoImage&>(original);
    if (UIMaterialManager::isChanged(*this, shaded_ = from.shaded_)) firstMaterial_ = from.firstMaterial_;
    RawImage* shown = sceneObject().get<RawImage>();
    if (!from.encodedTxt_ || !shown || shown->texture() != from.encodedTxt_) return;
    // onEnd() destroys encodedTxt_, so two widgets can't share one: the first to end would take
    // the picture from the other. A raw image that shows something else by now is left alone.
    encodedTxt_ = create<Texture2D>(from.encodedTxt_->picture());
    shown->setTexture(encodedTxt_);
}

void DorvoImage::onEnd() {
    clearSource();
    ImageLoadQueue::removeImage(Ref<DorvoImage>(this));
    // Before the destroy below, so that the raw image doesn't hold a texture that is gone.
    clearPicture();
    if (encodedTxt_) encodedTxt_->destroy();
    for (const Ref<DorvoLoader>& one : {loader, atlasloader})
        if (one) one->Dispose();
    DorvoComponent::onEnd();
}

void DorvoImage::clearPicture() {
    atlas_ = nullptr;
    if (image.known()) image.known()->setSprite(nullptr);
    if (texture.known()) texture.known()->setTexture(nullptr);
}

bool DorvoImage::isAssetImage() const { return image() != nullptr; }

// The raw image wins where both are there.
Ref<Graphic> DorvoImage::graphic() const { return texture() ? Ref<Graphic>(texture()) : Ref<Graphic>(image()); }

// Textures that need no load ------------------------------------------------------------------------------------------

void DorvoImage::setTexture(const Ref<Texture>& shown) {
    if (hasEnded() || !texture()) return;
    texture()->setTexture(shown);
    // Goes through setAlpha(), so 1 is also what later loads show with, unless preSet_alpha says
    // otherwise. source_ isn't touched.
    setAlpha(1);
    show();
    sendEvent(DorvoEventEnum::onCompleteEvent);
}

// Bytes that can't be decoded leave the picture as it is, and no event is sent.
void DorvoImage::setTextureByByte(const Bytes& file) {
    Ref<Texture2D> decoded = create<Texture2D>();
    if (decoded->load(file))
        setTexture(decoded);
    else
        LogWarning("DorvoImage got bytes that are no picture, or one that is damaged, too large, or in CMYK",
                   static_cast<std::int64_t>(file.size()));
}

void DorvoImage::setTextureFromUploadByte(std::int32_t index) {
    // The list is indexed directly below, so -1, or 3 with three photos, has to stop here.
    if (index < 0 || index >= uploadingPhoto::getCount()) throw ArgumentError("no photo " + std::to_string(index));
    setTextureByByte(uploadingPhoto::photoBytesList[index]);
}

void DorvoImage::setTextureFromScreenShot() { setTexture(ScreenShotTools::Instance().getSpecialScreenTex()); }

void DorvoImage::createQRcode(const std::string& text, std::int32_t width, std::int32_t height) {
    if (hasEnded() || !texture()) return;
    // Made on first use, and the listener is added with it. Adding one on each call would run
    // onQRcode() several times for one code.
    if (!qrController_) {
        qrController_ = getOrAdd<QRCodeEncode>(sceneObject());
        qrController_->onQREncodeFinished.push_back({this, &DorvoImage::onQRcode});
    }
    qrController_->Encode(text, width, height);
}

void DorvoImage::onQRcode(const Ref<Texture2D>& code) {
    if (!code) return LogWarning("createQRcode error");
    // The widget owns the code that it shows, so the one before is destroyed. The same texture may
    // come back, and must then survive.
    if (Ref<Texture2D> replaced = std::exchange(encodedTxt_, code); replaced && replaced != code) replaced->destroy();
    if (texture()) texture()->setTexture(code);
}

// What it shows -------------------------------------------------------------------------------------------------------

Ref<Texture> DorvoImage::getTexture() const { return texture() ? texture()->texture() : nullptr; }
Ref<Sprite> DorvoImage::getSprite() const { return image() ? image()->sprite() : nullptr; }
// A loader counts first: after setTexture() on a widget that has one, this still answers with the
// loader's texture.
Ref<Texture2D> DorvoImage::getData() const { return loader ? loader->getTexture() : as<Texture2D>(getTexture()); }

// Quality matters for JPEG alone. Without a picture nothing is added.
void DorvoImage::addPhotoBytes(std::int32_t type, std::int32_t quality) const {
    if (Ref<Texture2D> photo = getData())
        uploadingPhoto::addPhotoBytes(type != 0 ? photo->toPng() : photo->toJpeg(quality));
}

void DorvoImage::writePng(const std::string& path) const {
    Ref<Texture2D> picture = getData();
    if (!picture || DorvoIO::exitFile(path)) return;
    const Bytes file = picture->toPng();
    // A failed write is logged and goes no further. Encoding stands outside, so an error from
    // there reaches the caller.
    try {
        Files::write(path, file);
    } catch (const Error&) {
        LogWarning("not write", path);
    }
}

// Looks ---------------------------------------------------------------------------------------------------------------

void DorvoImage::setAlpha(float alpha) {
    if (Ref<Graphic> shown = graphic(); shown && shown->color().a != alpha) {
        Color color = shown->color();
        color.a = alpha;
        shown->setColor(color);
    }
    alpha_ = alpha;
}

void DorvoImage::setImageColor(Color color) {
    // The alpha inside the colour reaches the graphic, but alpha_ stays as it was.
    if (Ref<Graphic> shown = graphic()) shown->setColor(color);
    color_ = color;
}

// Turning gray off goes back to the first material, so it also drops a shader from setShader(). An
// image with a separate alpha texture needs a gray material that reads it; a raw image takes the
// plain one.
void DorvoImage::toGray(bool gray) {
    if (!gray) return resetShader();
    if (texture()) texture()->setMaterial(grayMaterial(false));
    if (image()) image()->setMaterial(grayMaterial(image()->alphaTexture() != nullptr));
}

// A name that is set already, or that no shader has, changes nothing. The copy is taken from the
// material in use, so its other settings carry over.
void DorvoImage::setShader(const std::string& name) {
    if (!texture()) return;
    const Ref<Material> shared = texture()->material();
    if (shared->shader() && shared->shader()->name() == name) return;
    const Ref<Shader> shader = ShaderManager::Find(name);
    if (!shader) return;
    // Set on the material itself, it would change everybody who draws with that, and for good.
    const Ref<Material> own = create<Material>(*shared);
    own->setShader(shader);
    // shaded_ remembers the copy, for myAwake() and onCopied() to tell whether the material was
    // changed.
    texture()->setMaterial(shaded_ = own);
}

// Also undoes toGray(). The keyword check comes last because it has to see the material that is
// now set.
void DorvoImage::resetShader() {
    if (texture()) texture()->setMaterial(firstMaterial_);
    if (image()) image()->setMaterial(firstMaterial_);
    checkMaterialKeyword();
}

void DorvoImage::checkMaterialKeyword() { _checkMaterialKeyword(image()); }

void DorvoImage::setImageRaycastTarget(bool target) {
    if (texture()) texture()->setHitTarget(target);
    if (image()) image()->setHitTarget(target);
}

void DorvoImage::_callMouseEvt(const std::string& name) {
    // An image has to take hits before a mouse listener on it can hear of them. Only events that
    // need hits switch this on, and nothing here switches it off again.
    if (image() && needsHits(name)) image()->setHitTarget(true);
    DorvoComponent::_callMouseEvt(name);
}

void DorvoImage::setNativeSize() {
    // Remembered because the next picture can have another size; showLoaded() then calls this
    // again.
    keepsNativeSize_ = true;
    if (texture()) texture()->setNativeSize();
    if (image()) image()->setNativeSize();
}

// Without an image the remembered amount answers, and the -1 of an unset one reads as 0.
float DorvoImage::fillAmount() { return image() ? image()->fillAmount() : std::max(fillAmount_, 0.0f); }

void DorvoImage::setFillAmount(float amount) {
    if (image()) image()->setFillAmount(amount);
    // Kept within 0 to 1, so 1.4 is remembered as 1. NaN has no place in that order, which clamp
    // relies on, so the amount before it stays.
    if (!std::isnan(amount)) fillAmount_ = std::clamp(amount, 0.0f, 1.0f);
}

void DorvoImage::playFillAmount(float from, float to, float seconds) {
    forceInit();
    if (hasEnded()) return;
    // One tween serves all plays, so its listener is added once. Duration and both ends are set
    // anew below, because they may differ from the last play.
    if (!fillAmountTween_) {
        fillAmountTween_ = create<DorvoTweenImageFillAmount>(owner(), seconds);
        fillAmountTween_->addEventListener(DorvoEventEnum::onCompleteEvent, {this, &DorvoImage::onFilled});
    }
    fillAmountTween_->duration = seconds;
    // The amount travels in x; y and z are unused.
    fillAmountTween_->setFromPos({from, 0, 0});
    fillAmountTween_->setToPos({to, 0, 0});
    fillAmountTween_->play();
}

void DorvoImage::onFilled(DorvoEvent&) {
    // A play from 1 down to 0 also ends here, but at 0, and sends nothing.
    if (fillAmount() >= 1) sendEvent(DorvoEventEnum::onFillAmountEndEvent);
}

// Some names differ from their members: "bNative" is keepsNativeSize_, and "_fillAmount" is the
// remembered amount, where -1 means unset. Properties with a setter act when written: "source"
// starts a load, and "alpha" and "color" reach the graphic. Plain fields such as "isCompress" or
// "imgSizeW" are only read by the next load.
void DorvoImage::describe(ClassOf<DorvoImage>& it) {
    using Number = std::int32_t;
    it.extends<DorvoComponent>();
    it.field("texture", &DorvoImage::texture);
    it.field("image", &DorvoImage::image);
    it.operation("isAssetImage", &DorvoImage::isAssetImage);

    it.property("source", &DorvoImage::source, &DorvoImage::setSource);
    it.operation("delayLoadAssetImg", &DorvoImage::delayLoadAssetImg);
    it.operation("downloadImg", &DorvoImage::downloadImg);
    it.operation("downloadImg2", &DorvoImage::downloadImg2);
    it.operation("clearDownloadImgRoutine", &DorvoImage::clearDownloadImgRoutine);
    it.operation("clearLoadAssetImgRoutine", &DorvoImage::clearLoadAssetImgRoutine);
    it.operation("stopLoadImgErrorCor", &DorvoImage::stopLoadImgErrorCor);
    it.operation("clearSource", &DorvoImage::clearSource);
    it.operation("loadImgInQueue", &DorvoImage::loadImgInQueue);
    it.operation("unLoad", &DorvoImage::unLoad);
    it.operation("UnloadAsset", &DorvoImage::UnloadAsset);
    it.operation("disposeAndDelCache", &DorvoImage::disposeAndDelCache);
    it.property("loader", &DorvoImage::loader);
    it.property("atlasloader", &DorvoImage::atlasloader);
    it.property("cache_source", &DorvoImage::cache_source);
    it.property("loadimgFromBind", &DorvoImage::loadimgFromBind);
    it.property("loadTimes", &DorvoImage::loadTimes);
    it.field("loadBindScene", &DorvoImage::loadBindScene);
    it.field("loadasync", &DorvoImage::loadasync);
    it.field("loadImage_async", &DorvoImage::loadImage_async);
    it.field("loadAtlas_async", &DorvoImage::loadAtlas_async);
    it.field("immLoad", &DorvoImage::immLoad);
    it.field("isCompress", &DorvoImage::isCompress);
    it.field("imgSizeW", &DorvoImage::imgSizeW);
    it.field("imgSizeH", &DorvoImage::imgSizeH);

    it.operation("setTexture", &DorvoImage::setTexture);
    // Scripts name a size too, but a texture takes that of its picture.
    it.operation(
        "setTextureByByte", +[](DorvoImage& self, Bytes file, Number, Number) { self.setTextureByByte(file); });
    it.operation(
        "setTextureFromUploadByte",
        +[](DorvoImage& self, Number index, Number, Number) { self.setTextureFromUploadByte(index); });
    it.operation("setTextureFromScreenShot", &DorvoImage::setTextureFromScreenShot);
    it.operation("createQRcode", &DorvoImage::createQRcode);
    it.operation("getTexture", &DorvoImage::getTexture);
    it.operation("getSprite", &DorvoImage::getSprite);
    it.operation("getData", &DorvoImage::getData);
    it.operation("addPhotoBytes", &DorvoImage::addPhotoBytes);
    it.operation("writePng", &DorvoImage::writePng);
    it.operation("deleteFile", +[](DorvoImage&, std::optional<std::string> path) { DorvoIO::DeleteFile(path); });

    it.property("alpha", &DorvoImage::alpha, &DorvoImage::setAlpha);
    it.property("color", &DorvoImage::color, &DorvoImage::setImageColor);
    it.field("preSet_alpha", &DorvoImage::preSet_alpha);
    it.field("bNative", &DorvoImage::keepsNativeSize_);
    it.field("_fillAmount", &DorvoImage::fillAmount_);
    it.operation("toGray", &DorvoImage::toGray);
    it.operation("setShader", &DorvoImage::setShader);
    it.operation("resetShader", &DorvoImage::resetShader);
    it.operation("checkMaterialKeyword", &DorvoImage::checkMaterialKeyword);
    it.operation("setImageRaycastTarget", &DorvoImage::setImageRaycastTarget);
    it.operation("setNativeSize", &DorvoImage::setNativeSize);
    it.operation("playFillAmount", &DorvoImage::playFillAmount);

    // Scripts still use these, which are meant to do nothing.
    for (const char* name : {"loadImgFromBindfun", "playDissolve", "restoreMaterial"})
        it.operation(name, +[](DorvoImage&, Arguments) {});
    // Reads as an empty value and ignores what is written.
    it.property("baseOnWidth", +[](DorvoImage&) { return Value(); }, +[](DorvoImage&, Value) {});

    it.function("addResLang", &DorvoImage::addResLang);
    it.variable("resLang", &resLang);
    it.variable("downloadNeedCompress", &downloadNeedCompress);
    it.variable("flag6", &flag6);
    it.holds(&DorvoImage::atlas_, &DorvoImage::delayedDownload_, &DorvoImage::delayedSource_, &DorvoImage::retry_,
             &DorvoImage::firstMaterial_, &DorvoImage::shaded_, &DorvoImage::fillAmountTween_,
             &DorvoImage::qrController_, &DorvoImage::encodedTxt_);
}
DORVO_CLASS(DorvoImage);

}  // namespace dorvo
