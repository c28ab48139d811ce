#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoLoader;
class Image;
class ResTempData;
class UIAtlas;
class UISpriteAnimation;

/// A small film in the UI: loads an atlas and plays its sprites through the `UISpriteAnimation` on its object. It sends
/// "onCompleteEvent" when the frames are there, and "m_playEndEvent" at the end of each pass.
class DorvoMotion : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoMotion>& it);

    /// The request's url gets the folder of the region in front. Another film stops and hides this one until
    /// `play`. None unloads.
    void load(const Ref<ResTempData>& request);
    /// For faces, of which one atlas holds many: the url stays, and another `animSign` is another film.
    void loadFromChat(const Ref<ResTempData>& request);
    void unload();
    /// Also gives the texture back. Others who show it keep it.
    void UnloadAsset();
    void disposeAndDelCache();
    bool needCheckLoad() override { return getTotalFrames() == 0; }

    /// Shows it, too.
    void play();
    /// Hides it, too.
    void stop();
    void ResetToBeginning();
    void setLoop();
    void setOnce();
    void setFps(std::int32_t rate);
    /// Also lets the frame player know its motion.
    void setFPS(std::int32_t rate);
    void setPlayRange(std::int32_t start, std::int32_t end);
    std::int32_t getTotalFrames();
    float alpha() const { return alpha_; }
    void setAlpha(float alpha);

    // On its own object; none where that has none.
    const Ref<UISpriteAnimation>& movieCp();
    const Ref<Image>& image();

    std::string animSign;            // only the sprites whose name has this are frames
    bool hidePlayEndEnabled = true;  // it hides at the end of a pass, also when it loops
    bool isPlaying = false;          // it shows itself when the frames arrive
    Ref<DorvoLoader> loader;
    std::string cache_source, cache_animSign;  // of the last load
    std::int32_t cache_fps = 0;

    static inline bool flag2 = true;  // its two events are made once and sent again

protected:
    void myAwake() override;
    void onEnd() override;
    void _callMouseEvt(const std::string& name) override;

private:
    bool accepts(const Ref<ResTempData>& request);
    bool isCurrent(const Ref<ResTempData>& request) const;
    void loadFrames(const Ref<ResTempData>& request);
    void onLoaded(DorvoEvent&) { takeFrames(); }
    void takeFrames();
    void clearFrames();
    void hookPlayEnd();
    void onPlayEnd();
    void send(Ref<DorvoEvent>& kept, const std::string& name);

    Ref<UISpriteAnimation> movieCp_;
    Ref<Image> image_;
    Ref<DorvoEvent> completeEvt, playEndEvt;
    Ref<UIAtlas> atlas_;  // that of the frames
    std::string resId_;   // as it was asked for: the loader works on the request itself
    float alpha_ = 1;
};

}  // namespace dorvo
