/*
 * Plays a list of sprites on an image like a flip book. onUpdate gathers real time and calls
 * advance, which moves the index, picks the next sprite and reports the end of a pass. mSprite is
 * what should be shown, and showSprite brings the image in line with it. Filling the list from
 * outside has to be followed by onLoadSpritesOK, which goes back to the first sprite.
 */
#include "effects/motions/UISpriteAnimation.h"

#include <algorithm>
#include <optional>

#include "effects/motions/DorvoMotion.h"
#include "engine/drawing/Sprite.h"
#include "engine/script/ScriptFunction.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"

namespace dorvo {

const Ref<Image>& UISpriteAnimation::image() {
    if (!mImage && owner()) mImage = sceneObject().get<Image>();
    return mImage;
}

void UISpriteAnimation::showSprite() {
    // Cheap enough for every update: an image that already shows the sprite is left alone.
    if (!image() || mImage->sprite() == mSprite) return;
    mImage->setSprite(mSprite);
    _checkMaterialKeyword(mImage);
}

void UISpriteAnimation::showFirst() {
    mIndex = mCurSubSpriteIndex = 0;
    // An empty list still resets the position, but the shown sprite stays.
    if (sprites.empty()) return;
    mSprite = sprites.front();
    showSprite();
}

void UISpriteAnimation::ResetToBeginning() {
    // Starts a film again that ended without looping. onLoadSpritesOK doesn't do this, so a paused
    // player stays paused when new frames arrive.
    mActive = true;
    showFirst();
}

void UISpriteAnimation::onLoadSpritesOK() {
    showFirst();
    alpha = 1;
}

void UISpriteAnimation::unload() {
    sprites.clear();
    mSprite = nullptr;
    // mSprite is none by now, so this empties the image.
    showSprite();
}

void UISpriteAnimation::onEnd() {
    unload();
    DorvoComponent::onEnd();
}

/// Until its first step it shows what the first one did.
void UISpriteAnimation::onCopied(const Component& original) {
    if (static_cast<const UISpriteAnimation&>(original).mSprite && image()) mSprite = mImage->sprite();
}

void UISpriteAnimation::onUpdate() {
    if (isDispose || !image()) return;
    // Comes before the step, so a sprite picked by advance reaches the image in the next update.
    // It also runs for a single sprite or a paused film.
    showSprite();
    if (frames() < 2 || !mActive || framesPerSecond <= 0) return;
    float period = 1.0f / static_cast<float>(framesPerSecond);
    mDelta += static_cast<float>(Clock::realDelta());
    if (mDelta <= period) return;
    // Makes at most one step per update and carries the rest over. At 10 frames per second the
    // period is 0.1: an update of 0.25 makes one step and leaves 0.15, enough for another step in
    // the next update.
    mDelta -= period;
    advance();
}

void UISpriteAnimation::advance() {
    if (mIndex == 0) mIndex = std::clamp(startIndex, 0, frames());
    // The number of steps a sprite stays: with 3, the index moves on at the third call. A missing
    // entry, 0 and 1 all mean a single step.
    std::int32_t steps = mIndex < std::ssize(mSpritePlayFrameCount) ? mSpritePlayFrameCount[mIndex] : 0;
    if (++mCurSubSpriteIndex >= steps) {
        mCurSubSpriteIndex = 0;
        ++mIndex;
    }
    if (mIndex >= (endIndex > 0 ? std::min(endIndex, frames()) : frames())) {
        mIndex = 0;
        // Set before the handlers run, so one that calls ResetToBeginning can keep a film going
        // that doesn't loop.
        mActive = loop;
        playEnd();
    }
    // Checked after the handlers, which may have paused the player or emptied the list. Without a
    // loop the last sprite stays.
    if (mActive && mIndex < frames()) mSprite = sprites[mIndex];
}

void UISpriteAnimation::playEnd() {
    // Runs over a copy, since a handler may change the list, as DorvoMotion does when it hooks
    // itself in again.
    for (const Callback<void()>& handler : std::vector(playEndHandle)) handler();
}

void UISpriteAnimation::describe(ClassOf<UISpriteAnimation>& it) {
    it.extends<DorvoComponent>();
    it.operation("Play", &UISpriteAnimation::Play);
    it.operation("Pause", &UISpriteAnimation::Pause);
    it.operation("ResetToBeginning", &UISpriteAnimation::ResetToBeginning);
    it.operation("onLoadSpritesOK", &UISpriteAnimation::onLoadSpritesOK);
    it.operation("unload", &UISpriteAnimation::unload);
    it.function("playEnd", &ScriptFunction::bind);  // makes a callback for `playEndHandle`
    it.field("sprites", &UISpriteAnimation::sprites);
    it.field("framesPerSecond", &UISpriteAnimation::framesPerSecond);
    it.field("loop", &UISpriteAnimation::loop);
    it.field("startIndex", &UISpriteAnimation::startIndex);
    it.field("endIndex", &UISpriteAnimation::endIndex);
    it.field("mSpritePlayFrameCount", &UISpriteAnimation::mSpritePlayFrameCount);
    it.property("motion", &UISpriteAnimation::motion);
    it.property("alpha", &UISpriteAnimation::alpha);
    it.property("frames", &UISpriteAnimation::frames);
    it.property("isPlaying", &UISpriteAnimation::isPlaying);
    // Scripts see the list as one function; what they write takes its place.
    it.property(
        "playEndHandle",
        +[](UISpriteAnimation& self) -> Callback<void()> {
            if (self.playEndHandle.empty()) return nullptr;
            // Captures the list as it is now; handlers added later aren't called through this
            // function.
            return [all = self.playEndHandle] {
                for (const Callback<void()>& handler : all) handler();
            };
        },
        +[](UISpriteAnimation& self, std::optional<Callback<void()>> handler) {
            // Drops every handler, the one of a DorvoMotion included, which adds itself again when
            // it next takes frames. Writing none leaves the list empty.
            self.playEndHandle.clear();
            if (handler && *handler) self.playEndHandle.push_back(*handler);
        });
    it.holds(&UISpriteAnimation::playEndHandle, &UISpriteAnimation::mImage, &UISpriteAnimation::mSprite);
}
DORVO_CLASS(UISpriteAnimation);

}  // namespace dorvo
