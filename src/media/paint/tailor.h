#pragma once
#include <optional>
#include <string>

#include "engine/drawing/Texture2D.h"
#include "engine/scene/Component.h"

namespace dorvo {

class DorvoButton;
class DorvoEvent;
class RawImage;

/// The crop screen of an avatar. The player moves and pinches a picture under a square frame in the middle of the
/// picture's parent, and confirms. What is framed becomes the icon: saved as a JPEG file, queued for its upload and
/// announced to the scripts. It stands beside an `override_ScrollRect`; once disabled it isn't used again.
class tailor : public Component {
public:
    static void describe(ClassOf<tailor>& it);

    /// Shows the picture in a file, or without a path the main component's, and takes one confirmation. On an iPhone
    /// whose SDK hands over no files, the path is the picture itself in Base64.
    void Init(const std::optional<std::string>& path);
    void btn_onClick_ScaleTextureCutOut(DorvoEvent&) { confirm(); }
    /// Delivers the part that was last framed. Where that reaches outside, it is moved in and cut to the picture.
    void ScaleTextureCutOut();

    /// A new texture with all of the source. The source keeps the filter.
    static Ref<Texture2D> ScaleTex(const Ref<Texture2D>& source, int width, int height, Texture::Filter filter);
    /// All of a picture's file, whatever its format.
    static Bytes ReadPNG(const std::string& path);
    /// Tells the scripts how many photos wait.
    static void afterTailor();

    void onStart() override { Instance = Ref<tailor>(this); }
    void onDisabled() override { letGo(); }
    void onDestroyed() override { letGo(); }

    Ref<Texture2D> originalTexture;
    Ref<RawImage> res;            // shows it; the content of the scroll view
    Ref<DorvoButton> btn1, btn2;  // the first confirms, the second is the scripts'
    Ref<SceneObject> objLoading;

    static Ref<tailor> Instance;
    static inline bool uploadEnabled = true;  // a chosen picture is announced for upload, not as the end of cropping

private:
    static constexpr float frameSide = 600, shownWidth = 640;

    static Routine showPicture(Ref<tailor> self, std::optional<std::string> path);
    void deliver(const Ref<Texture2D>& picture);
    void setResSize();
    void confirm();
    void upLoadOriginalIcon() { deliver(originalTexture); }
    void letGo();

    // What is framed, in pixels of the picture from its bottom left.
    float pos_x = 0, pos_y = 0, originalWidth = frameSide, originalHeight = frameSide;
    bool isUp = true;  // a confirmation is taken
};

}  // namespace dorvo
