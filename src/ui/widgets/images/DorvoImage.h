#pragma once
#include "resources/ImageLoadQueue.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoLoader;
class DorvoTweenImageFillAmount;
class Graphic;
class QRCodeEncode;
class RawImage;
class Sprite;
class Task;
class Texture;
class Texture2D;
class UIAtlas;

/// The picture widget. What its object carries says what it shows:
///
/// - with an image, a sprite: its source is a `SpriteSource`, and an atlas that isn't there is loaded;
/// - with a raw image, a texture: its source is a path or a web address. "onCompleteEvent" says that it shows.
///
/// A source that is set again costs nothing and sends "onCompleteEvent". One whose load failed is forgotten, so that it
/// can be tried again. `DorvoImageLoading.cpp` has all about sources.
class DorvoImage : public DorvoComponent, public IQueuedImage {
public:
    static void describe(ClassOf<DorvoImage>& it);

    bool isAssetImage() const;

    // Sources. An empty one unloads.
    const std::optional<std::string>& source() const { return source_; }
    void setSource(const std::optional<std::string>& source);
    /// After a random time between two bounds, so that a screen of pictures doesn't load in one frame. At once unless
    /// both are above 0.
    void delayLoadAssetImg(const std::string& source, float seconds, float mostSeconds);
    /// Shows a file, which is downloaded first when it is missing or broken. Three attempts, a second apart; then
    /// "onErrorEvent".
    void downloadImg(const std::string& url, const std::string& localPath) { downloadImg2(url, localPath, 0, 0); }
    /// The same after some seconds, or a random time from there up to `mostSeconds` where that is above 0.
    void downloadImg2(const std::string& url, const std::string& localPath, float seconds, float mostSeconds);
    /// A picture that each region has its own of, by its path without the ending.
    static void addResLang(const std::string& name);

    // What waits for its time.
    void clearDownloadImgRoutine() { stop(delayedDownload_); }
    void clearLoadAssetImgRoutine() { stop(delayedSource_); }
    void stopLoadImgErrorCor() { stop(retry_); }
    /// All three.
    void clearSource();

    // For the queues.
    void startLoadInQueue() override;
    void stopLoadInQueue() override { unLoad(); }
    void removeLoadInQueue() override;
    void loadImgInQueue() override;
    std::string queuedSource() const override;

    // Letting go.
    /// Shows nothing and loads nothing. What was loaded stays in the registry.
    void unLoad();
    /// The texture goes for everybody, at once or after the registry's countdown. Nothing in an editor.
    void UnloadAsset(bool immediately);
    /// Ends it, and takes what it has loaded out of the registry.
    void disposeAndDelCache();

    // Textures that need no load.
    void setTexture(const Ref<Texture>& shown);
    /// From a PNG or JPEG file. One that is neither is only logged.
    void setTextureByByte(const Bytes& file);
    void setTextureFromUploadByte(std::int32_t index);
    void setTextureFromScreenShot();
    /// Fails when the text is empty or too long. The first size stays.
    void createQRcode(const std::string& text, std::int32_t width, std::int32_t height);

    // What it shows.
    Ref<Texture> getTexture() const;
    Ref<Sprite> getSprite() const;
    /// What it has loaded, or else what it was given.
    Ref<Texture2D> getData() const;
    /// Puts it among the photos to upload: as JPEG for type 0, else as PNG.
    void addPhotoBytes(std::int32_t type, std::int32_t quality) const;
    /// Unless the file is there.
    void writePng(const std::string& path) const;

    // Looks. Alpha and colour answer what was set last.
    float alpha() const { return alpha_; }
    void setAlpha(float alpha);
    Color color() const { return color_; }
    void setImageColor(Color color);
    void toGray(bool gray);
    /// For a texture, and for this widget alone.
    void setShader(const std::string& name);
    /// Back to the material that it began with.
    void resetShader();
    void checkMaterialKeyword();
    void setImageRaycastTarget(bool target);
    /// Now, and after each load.
    void setNativeSize();
    float fillAmount() override;
    void setFillAmount(float amount) override;
    /// "onFillAmountEndEvent" follows when it ends full.
    void playFillAmount(float from, float to, float seconds);

    std::string cache_source;   // as it was asked for last
    std::string loadBindScene;  // keeps what it loads
    bool loadImage_async = true, loadAtlas_async = true;
    bool immLoad = false;     // atlases don't queue up
    bool isCompress = false;  // files come compressed, and have this size
    std::int32_t imgSizeW = 0, imgSizeH = 0;
    float preSet_alpha = -1;     // from 0 on, its alpha after each load
    std::int32_t loadTimes = 0;  // the attempts of this download that have failed
    // For the scripts.
    std::optional<std::string> loadimgFromBind;
    bool loadasync = true;

    static inline std::vector<std::string> resLang;
    static inline bool downloadNeedCompress = false;  // downloads set `isCompress`
    static inline bool flag6 = true;                  // a source that doesn't suit its object is refused

    void onCopied(const Component& original) override;

protected:
    void myAwake() override;
    void onEnd() override;
    void _callMouseEvt(const std::string& name) override;

private:
    struct Download {
        std::string url, localPath;
    };
    static void stop(Ref<Task>& task);
    void dropDelayed();
    std::string withRegion(const std::string& source) const;
    bool isCurrent(const std::optional<std::string>& source) const;
    bool holdTexture() const;
    Ref<ResTempData> newRequest() const;
    void refuse(const char* why);
    void showLoaded();
    void clearPicture();
    Ref<Graphic> graphic() const;

    // Sprites.
    void loadSprite();
    bool showSprite();
    void loadAtlas();
    Ref<ResTempData> atlasRequest() const;
    void onAtlasLoaded(DorvoEvent&);
    void onAtlasError(DorvoEvent&);

    // Textures.
    void loadTexture(const std::string& localPath = {});
    void prepareLoader();
    Ref<ResTempData> textureRequest(const std::string& localPath) const;
    void startDownload(const Download& download);
    void fetch(Download download);
    bool isOwn(const DorvoEvent& event) const;
    void onTextureLoaded(DorvoEvent& event);
    void onFileStored(DorvoEvent& event);
    void onTextureProgress(DorvoEvent& event);
    void onTextureError(DorvoEvent& event);
    void retry();

    void onFilled(DorvoEvent&);
    void onQRcode(const Ref<Texture2D>& code);

    WidgetPart<RawImage> texture{this};
    WidgetPart<Image> image{this};
    std::optional<std::string> source_;
    std::string spriteName_;  // stays when a source names none
    Ref<DorvoLoader> loader, atlasloader;
    Ref<UIAtlas> atlas_;              // that of the sprite that shows
    std::optional<Download> cached_;  // while its source is a file that could be fetched again
    Ref<Task> delayedDownload_, delayedSource_, retry_;

    Ref<Material> firstMaterial_, shaded_;  // what it began with, and what `setShader` has made of that
    float alpha_ = 1;
    Color color_;
    bool keepsNativeSize_ = false;
    float fillAmount_ = -1;  // below 0: the image's own
    Ref<DorvoTweenImageFillAmount> fillAmountTween_;
    Ref<QRCodeEncode> qrController_;
    Ref<Texture2D> encodedTxt_;
};

}  // namespace dorvo
