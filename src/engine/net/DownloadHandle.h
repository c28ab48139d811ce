#pragma once
#include <memory>
#include <string>

#include "engine/net/HttpRequest.h"
#include "engine/threads/Worker.h"
#include "engine/time/Routine.h"

namespace dorvo {

class AssetPackage;
class SoundClip;
class Texture2D;

/// Fetches an address that may be a web page's or a file's: `http(s)://…`, `file:///…`, and `jar:file://…` for what
/// ships inside the app. It starts at once. What it fetched stays empty or none until it is done, and after an error.
class DownloadHandle : public PendingOperation {
public:
    static Ref<DownloadHandle> start(const std::string& url);
    static void describe(ClassOf<DownloadHandle>& it);

    bool isDone() const override;
    float progress() const override;
    /// Empty when all is well.
    std::string error() const;
    const std::string& url() const { return url_; }

    const Bytes& bytes() const;
    std::string text() const;
    // Each is made once. None when the bytes are something else.
    Ref<Texture2D> texture();
    Ref<SoundClip> audioClip();
    Ref<AssetPackage> assetBundle();
    /// Hands its picture to a texture of the caller's making, instead. False when it has none.
    bool loadInto(Texture2D& texture);

    /// Ends it, if need be, and lets go of what it fetched.
    void dispose();

    static inline double longestSilence = 30;  ///< seconds without a byte after which it gives up on a server
    static inline std::size_t memoryLimit = HttpRequest::usualMemoryLimit;  ///< for a server's answer

protected:
    void releaseHeld() override { dispose(); }

private:
    template <class U, class... A>
    friend Ref<U> create(A&&...);
    explicit DownloadHandle(const std::string& url);

    std::string url_;
    struct Content;  // filled by the worker
    std::shared_ptr<Content> content_;
    Worker worker_;
    Ref<Texture2D> texture_;
    Ref<SoundClip> audioClip_;
    Ref<AssetPackage> assetBundle_;
};

}  // namespace dorvo
