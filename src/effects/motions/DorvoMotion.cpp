/*
 * Turns a request for a film into frames on a player. loadFrames compares the request with the
 * last one, then answers at once, takes the frames from an atlas that is already there, or has the
 * loader fetch it and call takeFrames. That fills the player's sprite list, and the player calls
 * back at the end of each pass. isPlaying carries the wish to play across a load, so play may be
 * called while the frames are still on their way. resData and resId_ tell which film is current.
 */
#include "effects/motions/DorvoMotion.h"

#include <utility>

#include "base/ToolUtils.h"
#include "effects/motions/UISpriteAnimation.h"
#include "engine/assets/AssetSource.h"
#include "engine/drawing/Sprite.h"
#include "engine/object/Finite.h"
#include "engine/ui/Image.h"
#include "resources/DorvoLoader.h"
#include "resources/DorvoSceneEnum.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResTempData.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/atlases/GuiStatistics.h"
#include "ui/atlases/SpriteSource.h"
#include "ui/atlases/UIAtlas.h"

namespace dorvo {

// Looks the player up on first use and keeps it. A miss isn't kept, so one that is added later is
// still found. After a call that found one, the other methods use movieCp_ directly.
const Ref<UISpriteAnimation>& DorvoMotion::movieCp() {
    if (!movieCp_ && owner()) movieCp_ = sceneObject().get<UISpriteAnimation>();
    return movieCp_;
}

const Ref<Image>& DorvoMotion::image() {
    if (!image_ && owner()) image_ = sceneObject().get<Image>();
    return image_;
}

void DorvoMotion::myAwake() {
    DorvoComponent::myAwake();
    hookPlayEnd();
    _checkMaterialKeyword(image());
}

void DorvoMotion::onEnd() {
    isPlaying = false;
    resData = nullptr;
    // The member is emptied before Dispose, so whatever runs during it finds no loader here.
    if (Ref<DorvoLoader> last = std::exchange(loader, nullptr)) last->Dispose();
    // The player's unload also empties the image it draws on; only without a player is that done
    // directly.
    if (movieCp())
        movieCp_->unload();
    else if (image())
        image_->setSprite(nullptr);
    DorvoComponent::onEnd();
}

void DorvoMotion::_callMouseEvt(const std::string& name) {
    forceInit();
    // A listener for one of these six needs the image to be a hit target. Other names leave it as
    // it is.
    for (const char* hit :
         {"onClickEvent", "onMouseUpEvent", "onMouseDownEvent", "onDragStart", "onDragDropMove", "onDragDropRelease"})
        if (name == hit && image()) image_->setHitTarget(true);
    DorvoComponent::_callMouseEvt(name);
}

// With flag2 on, the name counts only when the event is made, so each slot has to belong to one
// name. The target is set again before every sending, because the same object is used each time.
void DorvoMotion::send(Ref<DorvoEvent>& kept, const std::string& name) {
    if (!flag2) return dispatchEvent(name);
    if (!kept) kept = create<DorvoEvent>(name);
    kept->target = this;
    dispatchEvent(Ref<DorvoEvent>(kept));
}

// Loading -------------------------------------------------------------------------------------------------------------

bool DorvoMotion::accepts(const Ref<ResTempData>& request) {
    forceInit();
    if (!request) unload();
    return request && request->type == EngObjectEnum::Sceneobject_t && !hasEnded();
}

void DorvoMotion::load(const Ref<ResTempData>& request) {
    if (!accepts(request)) return;
    request->url = SpriteSource::withRegion(request->url);
    loadFrames(request);
}

void DorvoMotion::loadFromChat(const Ref<ResTempData>& request) {
    if (!accepts(request)) return;
    // The resource can be the same while the sign differs. Forgetting resData makes loadFrames
    // treat it as another film; otherwise it could answer at once with the frames of the old sign
    // still in the player.
    if (std::exchange(cache_animSign, animSign) != animSign) resData = nullptr;
    loadFrames(request);
}

void DorvoMotion::loadFrames(const Ref<ResTempData>& request) {
    // Works on a copy, so the scene and the flag set below don't change the caller's request.
    Ref<ResTempData> own = request->createCopyData();
    own->userResourcesLoad = true;
    bool isLoose = own->scene.empty() || own->scene == DorvoSceneEnum::scene50;
    if (isLoose && bindPop && !bindPop->empty()) own->scene = *bindPop;
    // Must be compared before resId_ is overwritten below. After an unload resData is null, so the
    // same film counts as new.
    const bool isSame = resData && resId_ == own->resId();
    if (isSame && isCurrent(own)) return send(completeEvt, "onCompleteEvent");
    resId_ = own->resId();
    cache_source = request->url;
    resData = own;

    Ref<Sprite> shown = image() ? image_->sprite() : nullptr;
    const bool isThere = DorvoThemeManager::getAtlas(own->atlas()) != nullptr;
    // The image already shows this atlas, so the frames are taken without stopping or clearing
    // first, and the film doesn't vanish in between.
    if (isThere && shown && shown->texture() && shown->texture()->name() == own->atlas()) return takeFrames();
    // stop would reset isPlaying. When the same film is only fetched again, the flag survives, and
    // takeFrames shows the film on arrival.
    if (!isSame) stop();
    clearFrames();
    if (!loader || loader->isDispose) {
        loader = create<DorvoLoader>();
        // Added only when a loader is made. Doing it for each load would make one finished load
        // call takeFrames several times.
        loader->addEventListener("onCompleteEvent", DorvoEvent::EventCallback(this, &DorvoMotion::onLoaded));
    }
    loader->fromImage = true;
    loader->loadTarget = this;
    loader->load(own);
}

/// Its frames are on their way, or there to stay.
bool DorvoMotion::isCurrent(const Ref<ResTempData>& request) const {
    return (loader && loader->openLoad() != 0) || DorvoThemeManager::hold(atlas_, request);
}

void DorvoMotion::takeFrames() {
    if (!resData || !movieCp()) return;
    if (!loader) LogWarning("DorvoMotion error loader is null");
    Ref<UIAtlas> atlas = DorvoThemeManager::getAtlas(resData->atlas());
    if (!atlas) trace("DorvoMotion error DorvoSpriteAnimationConfig is null ", resData->url);
    if (atlas && loader) {
        DorvoThemeManager::hold(atlas_ = atlas, resData);
        movieCp_->sprites.clear();
        // With an animSign of "smile", a sprite named "smile_01" becomes a frame and "cry_01"
        // doesn't. The atlas order is kept as the play order.
        for (const Ref<Sprite>& sprite : atlas->sprites())
            if (sprite && sprite->name().find(animSign) != std::string::npos) movieCp_->sprites.push_back(sprite);
        // Comes after the list is filled, since it shows the first sprite in it.
        movieCp_->onLoadSpritesOK();
        // play was called before the frames were there, so the showing is made up for now.
        if (isPlaying && !atlas->sprites().empty()) show();
        GuiStatistics::addAtlas(atlas, resData);
    }
    hookPlayEnd();
    send(completeEvt, "onCompleteEvent");
}

void DorvoMotion::clearFrames() {
    atlas_ = nullptr;
    if (image()) image_->setSprite(nullptr);
    if (movieCp()) movieCp_->unload();
    // A live loader is only emptied and stays for the next load; a disposed one is left for
    // loadFrames to replace.
    if (loader && !loader->isDispose) loader->unload();
}

void DorvoMotion::unload() {
    // Without this, a later request for the same film could pass for the current one.
    resData = nullptr;
    stop();
    clearFrames();
}

void DorvoMotion::UnloadAsset() {
    if (Ref<Sprite> shown = image() ? image_->sprite() : nullptr; shown && !ToolUtils::isPC()) {
        // The image lets go of the sprite before its texture is released. The local reference
        // keeps the sprite, so its texture can still be asked for.
        image_->setSprite(nullptr);
        AssetSource::release(shown->texture());
    }
    // Taken out of the member first, so that clearFrames, reached through unload, doesn't unload
    // it as well.
    if (Ref<DorvoLoader> last = std::exchange(loader, nullptr)) last->disposeAndDelCache(false);
    unload();
}

void DorvoMotion::disposeAndDelCache() {
    if (loader) loader->disposeAndDelCache(false);
    Dispose();
}

// Playing -------------------------------------------------------------------------------------------------------------

void DorvoMotion::play() {
    isPlaying = true;
    if (movieCp()) movieCp_->Play();
    show();
}

void DorvoMotion::stop() {
    isPlaying = false;
    if (movieCp()) movieCp_->Pause();
    hide();
}

void DorvoMotion::ResetToBeginning() {
    isPlaying = true;
    movieCp()->ResetToBeginning();
}

void DorvoMotion::setLoop() { movieCp()->loop = true; }
void DorvoMotion::setOnce() { movieCp()->loop = false; }
void DorvoMotion::setFps(std::int32_t rate) { movieCp()->framesPerSecond = rate; }

void DorvoMotion::setFPS(std::int32_t rate) {
    // Has to come first: setFps asks movieCp(), which fills the member that the next line uses.
    setFps(cache_fps = rate);
    movieCp_->motion = this;
}

void DorvoMotion::setPlayRange(std::int32_t start, std::int32_t end) {
    movieCp()->startIndex = start;
    // The end is exclusive, and 0 means up to the last sprite. With 8 sprites and an end of 5, the
    // pass is over when the index reaches 5, so sprite 4 is the last one.
    movieCp_->endIndex = end;
}

std::int32_t DorvoMotion::getTotalFrames() { return movieCp() ? movieCp_->frames() : 0; }

void DorvoMotion::setAlpha(float alpha) {
    forceInit();
    // Kept even where there is no image, so alpha() still answers with it.
    alpha_ = finite(alpha, "alpha");
    if (!image()) return;
    Color color = image_->color();
    // The exchange puts the new alpha into the color and returns the old one, so the image is
    // touched only when the two differ.
    if (std::exchange(color.a, alpha) != alpha) image_->setColor(color);
}

void DorvoMotion::hookPlayEnd() {
    if (!movieCp()) return;
    Callback<void()> handler(this, &DorvoMotion::onPlayEnd);
    // Removed before it is added, so it stands in the list once however often this runs.
    // Otherwise, after myAwake and three loads, one pass would send its end event four times.
    std::erase(movieCp_->playEndHandle, handler);
    movieCp_->playEndHandle.push_back(handler);
}

void DorvoMotion::onPlayEnd() {
    // Hides before the event goes out, so a listener that calls play has the last word and the
    // film stays visible.
    if (hidePlayEndEnabled) forceHide();
    send(playEndEvt, "m_playEndEvent");
}

void DorvoMotion::describe(ClassOf<DorvoMotion>& it) {
    it.extends<DorvoComponent>();
    it.operation("load", &DorvoMotion::load);
    it.operation("loadFromChat", &DorvoMotion::loadFromChat);
    it.operation("unload", &DorvoMotion::unload);
    it.operation("UnloadAsset", &DorvoMotion::UnloadAsset);
    it.operation("disposeAndDelCache", &DorvoMotion::disposeAndDelCache);
    it.operation("needCheckLoad", &DorvoMotion::needCheckLoad);
    it.operation("play", &DorvoMotion::play);
    it.operation("stop", &DorvoMotion::stop);
    it.operation("ResetToBeginning", &DorvoMotion::ResetToBeginning);
    it.operation("setLoop", &DorvoMotion::setLoop);
    it.operation("setOnce", &DorvoMotion::setOnce);
    it.operation("setFps", &DorvoMotion::setFps);
    it.operation("setFPS", &DorvoMotion::setFPS);
    it.operation("setPlayRange", &DorvoMotion::setPlayRange);
    it.operation("getTotalFrames", &DorvoMotion::getTotalFrames);
    it.field("animSign", &DorvoMotion::animSign);
    it.field("hidePlayEndEnabled", &DorvoMotion::hidePlayEndEnabled);
    it.property("isPlaying", &DorvoMotion::isPlaying);
    it.property("loader", &DorvoMotion::loader);
    it.property("cache_source", &DorvoMotion::cache_source);
    it.property("cache_animSign", &DorvoMotion::cache_animSign);
    it.property("alpha", &DorvoMotion::alpha, &DorvoMotion::setAlpha);
    // Writing none makes the next read look the player up on the object again.
    it.property(
        "movieCp", &DorvoMotion::movieCp,
        +[](DorvoMotion& self, const Ref<UISpriteAnimation>& player) { self.movieCp_ = player; });
    it.property("image", &DorvoMotion::image, +[](DorvoMotion& self, const Ref<Image>& image) { self.image_ = image; });
    // A static, so a change applies to all motions at once.
    it.variable("flag2", &DorvoMotion::flag2);
    it.holds(&DorvoMotion::atlas_, &DorvoMotion::movieCp_, &DorvoMotion::image_, &DorvoMotion::completeEvt,
             &DorvoMotion::playEndEvt);
}
DORVO_CLASS(DorvoMotion);

}  // namespace dorvo
