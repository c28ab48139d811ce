/*
 * Loads the bytes behind a web address or a local path on a worker, and makes assets of them on
 * request. The worker fills a Content that it shares with the handle; until it has ended, the
 * handle reads only the progress from there. Textures, sounds and packages are made when first
 * asked for and then kept.
 */
#include "engine/net/DownloadHandle.h"

#include <atomic>
#include <optional>

#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/net/HttpStream.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/sound/SoundClip.h"

namespace dorvo {

struct DownloadHandle::Content {
    // Atomic, as it is read while the worker writes it. The other fields need no lock, because the
    // handle looks at them only once isDone holds.
    std::atomic<float> progress = 0;
    std::string error;
    Bytes bytes;
    std::optional<Picture> picture;
};

Ref<DownloadHandle> DownloadHandle::start(const std::string& url) { return create<DownloadHandle>(url); }

DownloadHandle::DownloadHandle(const std::string& url) : url_(url), content_(std::make_shared<Content>()) {
    std::shared_ptr<HttpStream> answer;
    // For anything else answer stays null, and the worker reads a file.
    if (url.starts_with("http") || url.starts_with("www."))
        answer = std::make_shared<HttpStream>(
            HttpRequest{.url = url, .timeout = longestSilence, .memoryLimit = memoryLimit});
    // Holds its own share of the Content, so what it writes to lives on even if the handle takes a
    // new one.
    worker_.start([answer, content = content_, url](Worker::Life& life) {
        if (answer) life.whenStopping([answer] { answer->abort(); });
        try {
            content->bytes = answer ? answer->readAll([&] { content->progress = answer->progress(); })
                                    : Files::read(Folders::fileToLoad(url));
            // Decoded on the worker, so that texture and loadInto only have to take the finished
            // picture.
            content->picture = Picture::decode(content->bytes);
        } catch (const std::exception& failure) {
            // After an error no bytes are left, even if some had come.
            content->bytes = Bytes();
            content->error = failure.what();
        }
    });
}

bool DownloadHandle::isDone() const { return !worker_.isRunning(); }
// 1 after a failure too. A local file stays at 0 until it is done.
float DownloadHandle::progress() const { return isDone() ? 1 : content_->progress.load(); }
std::string DownloadHandle::error() const { return isDone() ? content_->error : ""; }

const Bytes& DownloadHandle::bytes() const {
    // Something has to outlive the call, as a reference is returned.
    static const Bytes none;
    return isDone() ? content_->bytes : none;
}

std::string DownloadHandle::text() const {
    const Bytes& all = bytes();
    return text::decode({reinterpret_cast<const char*>(all.data()), all.size()});
}

Ref<Texture2D> DownloadHandle::texture() {
    // The picture is moved out, so only one call can take it: later ones return the kept texture,
    // and loadInto then returns false.
    if (isDone() && content_->picture) {
        texture_ = create<Texture2D>(std::move(*content_->picture));
        content_->picture.reset();
    }
    return texture_;
}

bool DownloadHandle::loadInto(Texture2D& texture) {
    if (!isDone() || !content_->picture) return false;
    texture.load(std::move(*content_->picture));
    content_->picture.reset();
    return true;
}

Ref<SoundClip> DownloadHandle::audioClip() {
    if (!audioClip_ && isDone()) audioClip_ = SoundClip::load("", content_->bytes);
    return audioClip_;
}

Ref<AssetPackage> DownloadHandle::assetBundle() {
    if (!assetBundle_ && isDone()) assetBundle_ = AssetPackage::open(content_->bytes);
    return assetBundle_;
}

void DownloadHandle::dispose() {
    // The worker is stopped first, then an empty Content replaces the old one. References from
    // bytes must not be used after this.
    worker_.stop();
    content_ = std::make_shared<Content>();
    texture_ = nullptr;
    audioClip_ = nullptr;
    assetBundle_ = nullptr;
}

void DownloadHandle::describe(ClassOf<DownloadHandle>& it) {
    it.extends<PendingOperation>();
    it.function("start", &DownloadHandle::start);
    it.operation("dispose", &DownloadHandle::dispose);
    it.property("error", &DownloadHandle::error);
    it.property("url", &DownloadHandle::url);
    it.property("bytes", &DownloadHandle::bytes);
    it.property("text", &DownloadHandle::text);
    it.property("texture", &DownloadHandle::texture);
    it.property("audioClip", &DownloadHandle::audioClip);
    it.property("assetBundle", &DownloadHandle::assetBundle);
}
DORVO_CLASS(DownloadHandle);

}  // namespace dorvo
