/*
 * Shows a picture, works out which part of it lies under the frame and turns that into a square
 * JPEG icon. Init() starts showPicture(), which sizes the picture through setResSize(); confirm()
 * later reads the same transform back into pixels. Both the framed part and a whole picture go
 * through deliver(), which scales, saves, queues and announces. isUp lets one confirmation through
 * for each Init(), or again after a failed save.
 */
#include "media/paint/tailor.h"

#include <cmath>

#include "app/AppNotices.h"
#include "app/GameMain.h"
#include "core/DorvoEventEnum.h"
#include "effects/filters/FilterTools.h"
#include "engine/data/Base64.h"
#include "engine/drawing/Drawing.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/platform/Platform.h"
#include "engine/ui/RawImage.h"
#include "media/uploadingPhoto.h"
#include "sdk/SDK.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/override_ScrollRect.h"

namespace dorvo {
namespace {

Ref<Texture2D> pictureAt(const std::string& path) {
    bool isContent = Platform::isIphone() && !SDK::iosSelectImg_flag;
    Ref<Texture2D> texture = create<Texture2D>();
    if (!texture->load(isContent ? base64::decode(path) : tailor::ReadPNG(path)))
        throw FormatError("what is to be cropped is no picture, or too large");
    return texture;
}

int iconSide() {
    std::int32_t type = GameMain::Instance()->scaleTextureType;
    return type == 2 ? 512 : type == 3 ? 256 : 128;
}

/// The whole part of a number within limits; 0/0 is the lower one.
int wholeWithin(float number, int low, int high) { return int(std::fmin(std::fmax(number, float(low)), float(high))); }

// Runs on time alone, 99 steps of 0.02 seconds or about two seconds, and doesn't measure the
// upload. The button is tested again after each wait.
Routine countProgress(Ref<DorvoButton> button) {
    for (int percent = 1; percent < 100 && button; ++percent) {
        button->setLabel(std::to_string(percent) + "%");
        co_await seconds(0.02);
    }
}

}  // namespace

constinit Ref<tailor> tailor::Instance;

void tailor::Init(const std::optional<std::string>& path) {
    objLoading->setActive(false);
    start(showPicture(Ref<tailor>(this), path));
    btn1->addEventListener(DorvoEventEnum::onClickEvent, {this, &tailor::btn_onClick_ScaleTextureCutOut});
    isUp = true;
}

// The parameters are values because a coroutine would keep a reference as a mere reference, and
// the path belongs to the caller of Init(). An empty path counts as none.
Routine tailor::showPicture(Ref<tailor> self, std::optional<std::string> path) {
    Ref<Texture2D> picture = path && !path->empty() ? pictureAt(*path) : GameMain::Instance()->originalTexture;
    self->res->setTexture(picture);
    Color color = self->res->color();
    self->res->setColor({color.r, color.g, color.b, 1});
    self->originalTexture = picture;
    self->setResSize();
    co_await nextFrame();
}

Bytes tailor::ReadPNG(const std::string& path) { return Files::read(path); }

void tailor::setResSize() {
    RectTransform& shown = res->rectTransform();
    // The size stays in the picture's own pixels and the scale alone fits it to the width: 1280 by
    // 960 gets 0.5 and shows as 640 by 480. confirm() relies on this to get back to pixels.
    float scale = shownWidth / originalTexture->width();
    shown.setSizeDelta({originalTexture->width(), originalTexture->height()});
    shown.setLocalScale({scale, scale, 1});
    shown.setAnchoredPosition({0, 0});
    if (auto* view = sceneObject().get<override_ScrollRect>()) view->setScaleParameter(scale);
}

void tailor::confirm() {
    // Spent before the work starts, so a second tap in the meantime does nothing.
    if (!std::exchange(isUp, false)) return;
    RectTransform& shown = res->rectTransform();
    Vector2 scale = shown.localScale();
    // A picture that shows lower than 640 is taken whole, without regard to the frame: 1280 by 960
    // at scale 0.5 is 480 high.
    if (shown.sizeDelta().y * scale.y < shownWidth) {
        upLoadOriginalIcon();
    } else {
        Vector2 size = frameSide / scale;
        // Dividing by the scale turns screen units into pixels. For 1280 by 1280 at 0.5, with the
        // pivot in the middle and unmoved, the frame is 1200 wide and the corner is 640 - 0 - 600
        // = 40. Moving the picture 10 to the right makes that 640 - 20 - 600 = 20.
        Vector2 corner = shown.sizeDelta() * shown.pivot() - shown.anchoredPosition() / scale - size / 2.0f;
        pos_x = corner.x, pos_y = corner.y;
        originalWidth = size.x, originalHeight = size.y;
        ScaleTextureCutOut();
    }
    if (isRunning()) start(countProgress(btn1));  // whoever heard of the icon may have closed the screen
}

void tailor::ScaleTextureCutOut() {
    // The size is limited before the position, so the upper limits of x and y can't fall below 0.
    // With 1280 pixels and a width of 1200, a pos_x of 100 becomes 80.
    int width = wholeWithin(originalWidth, 1, originalTexture->width());
    int height = wholeWithin(originalHeight, 1, originalTexture->height());
    int x = wholeWithin(pos_x, 0, originalTexture->width() - width);
    int y = wholeWithin(pos_y, 0, originalTexture->height() - height);
    Ref<Texture2D> framed = create<Texture2D>(width, height);
    framed->setPixels(originalTexture->block(x, y, width, height));
    framed->anisotropy = 10;
    deliver(framed);
}

void tailor::deliver(const Ref<Texture2D>& picture) {
    Bytes icon = ScaleTex(picture, iconSide(), iconSide(), Texture::Filter::trilinear)->toJpeg(75);
    std::string path = Folders::persistentData() + "/icon_head.jpg";
    try {
        // Written before the photo is queued, so a failed save leaves the queue as it was and a
        // second confirmation doesn't queue the icon twice.
        Files::write(path, icon);
    } catch (const FileError&) {
        isUp = true;  // the player may make room and confirm again
        throw;
    }
    uploadingPhoto::addPhotoBytes(icon);
    if (uploadEnabled) return AppNotices::uploadIcon(path);
    afterTailor();
}

void tailor::afterTailor() {
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>(DorvoEventEnum::OnTrailorEndEvent, uploadingPhoto::getCount()));
}

Ref<Texture2D> tailor::ScaleTex(const Ref<Texture2D>& source, int width, int height, Texture::Filter filter) {
    source->setFilter(filter);
    // ScaleTextureCutOut() sets pixels without applying them, so this has to come before the
    // drawing.
    source->apply();
    BorrowedTexture target("ScaleTex", width, height);
    Rect all{0, 0, float(width), float(height)};
    // Without this, what the target held before could show through transparent parts of the
    // source.
    Drawing::clear(target.texture);
    Drawing::texture(source, target.texture, all);
    Ref<Texture2D> scaled = create<Texture2D>();
    scaled->load(Drawing::read(target.texture, all));
    return scaled;
}

void tailor::letGo() {
    stopRoutines();
    // Another screen may have started since and put itself here; its entry has to stay.
    if (Instance.behind() == this) Instance = nullptr;
    if (res) {
        if (res->texture()) res->texture()->destroy();
        res->setTexture(nullptr);
    }
    // Without a path this is the main component's own texture, not a copy, so it ends here as
    // well. The references are emptied below because disabling and destroying both lead here.
    if (originalTexture) originalTexture->destroy();
    res = nullptr;
    originalTexture = nullptr;
}

void tailor::describe(ClassOf<tailor>& it) {
    it.extends<Component>();
    it.operation("Init", &tailor::Init);
    it.operation("btn_onClick_ScaleTextureCutOut", +[](tailor& self, Ref<DorvoEvent>) { self.confirm(); });
    it.operation("ScaleTextureCutOut", &tailor::ScaleTextureCutOut);
    it.function("ScaleTex", &tailor::ScaleTex);
    it.property("originalTexture", &tailor::originalTexture);
    it.field("res", &tailor::res);
    it.field("btn1", &tailor::btn1);
    it.field("btn2", &tailor::btn2);
    it.field("objLoading", &tailor::objLoading);
    it.variable("Instance", &tailor::Instance);
    it.variable("uploadEnabled", &tailor::uploadEnabled);
}
DORVO_CLASS(tailor);

}  // namespace dorvo
