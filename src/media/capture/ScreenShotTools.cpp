/*
 * Takes a picture of the screen at the end of a frame and keeps it until the next one. `begin`
 * starts `capture` as a task, which drops the old textures, reads the screen, tells the app and
 * then cuts out `shotRect` if that has a width. `Content` works out where the design lies on the
 * screen and how its units become pixels. A full picture stays in screen pixels, while the other
 * is stretched to the design's size, so the block is converted only for the full one.
 */
#include "media/capture/ScreenShotTools.h"

#include <cmath>

#include "base/DorvoIO.h"
#include "config/DorvoCore.h"
#include "core/DorvoEventEnum.h"
#include "core/Task.h"
#include "effects/filters/FilterTools.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/platform/Platform.h"
#include "ui/DorvoUIRoot.h"

namespace dorvo {
namespace {

/// Where the design lies on the screen.
struct Content {
    Content() {
        const DorvoUIRoot& root = *DorvoUIRoot::Instance();
        Rect whole = root.m_rootRT->rect();
        float side = std::trunc(root.screenLeftWidth), bar = std::trunc(root.screenTopHeight);
        float across = std::trunc(whole.width) - 2 * side, up = std::trunc(whole.height) - 2 * bar;
        // On a screen of 4:3 the UI is only a band of it.
        Rect seen = DorvoCore::uiCamera ? DorvoCore::uiCamera->pixelRect()
                                        : Rect{0, 0, float(Screen::width()), float(Screen::height())};
        // Must be set before `inPixels` divides by it. With a UI of 1600 by 720 units, side bars
        // of 160 and 3200 by 1440 pixels, the first case gives 720 / 1440 = 0.5, so the content
        // starts at x = 320 and is 2560 wide.
        unitsPerPixel = root.bCanvasScalerWidth ? up / seen.height : across / seen.width;
        if (root.bCanvasScalerWidth)
            pixels = {seen.x + inPixels(side), seen.y, inPixels(across), seen.height};
        else
            pixels = {seen.x, seen.y + inPixels(bar), seen.width, inPixels(up)};
    }
    float inPixels(float units) const { return std::trunc(units / unitsPerPixel); }

    float unitsPerPixel;
    Rect pixels;
};

// Cuts the rectangle down to the given bounds, so nothing outside is read; what is left may be
// empty.
PixelRect within(Rect rect, int width, int height) {
    return pixelsBetween(rect.x, rect.y, rect.right(), rect.top()).inside({0, 0, width, height});
}

Ref<Texture2D> newTexture(PixelRect size, Texture::Filter filter) {
    Ref<Texture2D> texture = create<Texture2D>(size.width(), size.height(), Texture2D::Format::rgb24);
    texture->setFilter(filter);
    return texture;
}

Ref<Texture2D> readScreen(Rect wanted, Texture::Filter filter) {
    PixelRect part = within(wanted, Screen::width(), Screen::height());
    Rect pixels{float(part.left), float(part.bottom), float(part.width()), float(part.height())};
    Ref<Texture2D> texture = newTexture(part, filter);
    texture->load(Drawing::read(nullptr, pixels));
    return texture;
}

// Afterwards one pixel of the picture is one unit of the design, so `cutBlock` can take `shotRect`
// as it stands. The proportions of the screen aren't kept.
void stretchToDesign(const Ref<Texture2D>& texture) {
    int width = DorvoUIRoot::c_DesignScreenWidth, height = DorvoUIRoot::c_DesignScreenHeight;
    BorrowedTexture design("ScreenShot", width, height);
    Drawing::copy(texture, design.texture);
    texture->load(Drawing::read(design.texture, {0, 0, float(width), float(height)}));
}

}  // namespace

ScreenShotTools& ScreenShotTools::Instance() {
    static ScreenShotTools s_ScreenShotTools = [] {
        // Registered inside the initializer, and so only once. At the end an empty object takes
        // the place of the old state and its references go. `Instance` may be called in there
        // because it runs only after the initialization.
        Object::atEnd([] { Instance() = {}; });
        return ScreenShotTools();
    }();
    return s_ScreenShotTools;
}

void ScreenShotTools::genScreenTex() {
    DorvoDebug::Log("genScreenTex");
    begin(false);
}

void ScreenShotTools::genFullScreenTex() {
    DorvoDebug::Log("genFullScreenTex");
    begin(true);
}

void ScreenShotTools::begin(bool full) {
    // A request that still waits for its frame gives way to the new one, so two calls in one frame
    // give one picture.
    if (m_Task) m_Task->Stop();
    m_Task = create<Task>(capture(full), true);
}

Routine ScreenShotTools::capture(bool full) {
    // The frame must be drawn completely before the screen is read.
    co_await endOfFrame();
    ScreenShotTools& tools = Instance();
    std::exchange(tools.m_Task, nullptr)->Stop();  // now: a listener may ask for the next picture
    // This destroys the former textures, so whoever kept one from the last capture can't use it
    // any longer.
    tools.destoryScreenTex();
    if (full) {
        tools.m_curTex = readScreen({0, 0, float(Screen::width()), float(Screen::height())}, Texture::Filter::point);
    } else {
        tools.m_curTex = readScreen(Content().pixels, Texture::Filter::trilinear);
        stretchToDesign(tools.m_curTex);
    }
    DorvoDebug::Log("_getScreenTex");
    // The block isn't cut yet: `m_curTex2` is null while the listeners run, and a `shotRect` that
    // they set still counts for this picture.
    DorvoBehaviour::sendAppEvent(DorvoEventEnum::getScreenShotBackEvent);
    // Asked again, since a listener may have called `destoryScreenTex`.
    if (tools.m_curTex && tools.shotRect.width > 0)
        tools.cutBlock(full ? getScreenRectByLogicRect(tools.shotRect) : tools.shotRect);
}

void ScreenShotTools::cutBlock(Rect block) {
    // Rounded up to whole pixels: x = 10.2 becomes 11 and a width of 99.5 becomes 100.
    block = {std::ceil(block.x), std::ceil(block.y), std::ceil(block.width), std::ceil(block.height)};
    PixelRect part = within(block, m_curTex->width(), m_curTex->height());
    // A block wholly outside the picture leaves `m_curTex2` null.
    if (part.isEmpty()) return;
    m_curTex2 = newTexture(part, m_curTex->filter());
    m_curTex2->setPixels(m_curTex->block(part.left, part.bottom, part.width(), part.height()));
    m_curTex2->apply();
    // Only the editor writes a copy, and only if the setting names a path.
    std::string copy = Platform::isEditor() ? Preferences::getText(editorCopySetting) : "";
    if (!copy.empty()) DorvoIO::writePngBytes(m_curTex2->toPng(), copy);
}

Rect ScreenShotTools::getScreenRectByLogicRect(Rect rect) {
    Content content;
    float units = content.unitsPerPixel;
    // With 0.5 units per pixel and content from x = 320 on, a rectangle at x = 100 with a width of
    // 200 lands at 520 and is 400 wide.
    return {rect.x / units + content.pixels.x, rect.y / units + content.pixels.y, rect.width / units,
            rect.height / units};
}

// No picture, no path and a failed write each end in a log line; the caller isn't told.
void ScreenShotTools::saveScreenTexFile(const std::optional<std::string>& path, std::int32_t quality, bool) const {
    Ref<Texture2D> picture = getSpecialScreenTex();
    if (!picture) return DorvoDebug::LogWarning("saveScreenTexFile error1");
    if (!path || path->empty()) return DorvoDebug::LogWarning("saveScreenTexFile error2");
    try {
        Files::write(*path, picture->toJpeg(quality));
    } catch (const std::exception&) {
        return DorvoDebug::loadLog("get screen png error");
    }
    DorvoDebug::Log("截屏了一张图片: " + *path);
}

void ScreenShotTools::destoryScreenTex() {
    DorvoDebug::Log("destoryScreenTex");
    // Each member is emptied before its texture is destroyed, so none points to a dead one and a
    // second call does no harm.
    for (Ref<Texture2D>* held : {&m_curTex, &m_curTex2})
        if (Ref<Texture2D> texture = std::exchange(*held, nullptr)) texture->destroy();
}

}  // namespace dorvo
