#pragma once
#include <vector>

#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoMotion;
class Image;
class Sprite;

/// Shows sprites in turn on the image of its object, by real time, one step a frame at most.
class UISpriteAnimation : public DorvoComponent {
public:
    static void describe(ClassOf<UISpriteAnimation>& it);

    void Play() { mActive = true; }
    void Pause() { mActive = false; }
    void ResetToBeginning();
    bool isPlaying() const { return mActive; }
    std::int32_t frames() const { return static_cast<std::int32_t>(sprites.size()); }
    /// After `sprites` were set: shows the first.
    void onLoadSpritesOK();
    void unload();
    /// Calls those in `playEndHandle`.
    void playEnd();

    void onUpdate() override;
    void onCopied(const Component& original) override;

    std::vector<Ref<Sprite>> sprites;
    std::int32_t framesPerSecond = 30;
    bool loop = true;
    std::int32_t startIndex = 0;
    std::int32_t endIndex = 0;                        // the first that isn't shown; 0, or more than there are: all are
    std::vector<std::int32_t> mSpritePlayFrameCount;  // for how many steps each is held; 0 or missing: one
    std::vector<Callback<void()>> playEndHandle;      // called at the end of each pass
    // For the scripts.
    Ref<DorvoMotion> motion;
    float alpha = 1;

protected:
    void onEnd() override;

private:
    const Ref<Image>& image();
    void showSprite();
    void showFirst();
    void advance();

    Ref<Image> mImage;
    Ref<Sprite> mSprite;
    float mDelta = 0;
    std::int32_t mIndex = 0, mCurSubSpriteIndex = 0;
    bool mActive = true;
};

}  // namespace dorvo
