/*
 * Fetches a picture, deciphers it with the keys from PackConfig and hands it on as a texture.
 * `loadImg` starts a routine that waits for the download and passes the bytes to
 * `DecryptStringFromBytes`, which checks the size in front of the image and starts a second
 * routine to build the texture.
 */
#include "base/ImageDESManager.h"

#include <cstring>

#include "base/ToolUtils.h"
#include "config/PackConfig.h"
#include "engine/data/Des.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Folders.h"
#include "engine/net/WebRequest.h"

namespace dorvo {
namespace {

// Before the image stand its width and its height, the least significant byte first.
constexpr std::size_t INT_SIZE = 4;

// The bytes 2, 1, 0, 0 give 2 + 256 = 258. If the highest bit is set the result is negative, which
// the caller's test for sizes above 0 refuses.
std::int32_t numberAt(const Bytes& bytes, std::size_t at) {
    return static_cast<std::int32_t>(bytes[at] | bytes[at + 1] << 8 | bytes[at + 2] << 16 |
                                     static_cast<std::uint32_t>(bytes[at + 3]) << 24);
}

}  // namespace

void ImageDESManager::loadImg(const std::string& url, const Loaded& loaded) { start(waiteHandler(url, loaded)); }

// The parameters are taken by value because the routine goes on after its caller's references may
// have ended.
Routine ImageDESManager::waiteHandler(std::string url, Loaded loaded) {
    co_await endOfFrame();
    Ref<WebRequest> request = WebRequest::get(url);
    request->send();
    Wait download = until(request);
    co_await download;
    if (request->error().empty()) Instance()->DecryptStringFromBytes(request->bytes(), loaded);
}

void ImageDESManager::DecryptStringFromBytes(const Bytes& bytes, const Loaded& loaded) {
    Bytes plain;
    try {
        const Ref<PackConfig>& keys = PackConfig::GetInstance();
        plain = des::decrypt(view(bytes), keys->Picture_Key, keys->Picture_Vector);
    } catch (const Error&) {
        // It stays empty.
    }
    std::int32_t width = 0, height = 0;
    // At least one byte has to follow the two numbers. Shorter data, or none after a failed
    // decryption, leaves both sizes 0 and so leads to the callback without a texture.
    if (plain.size() > 2 * INT_SIZE) width = numberAt(plain, 0), height = numberAt(plain, INT_SIZE);
    if (width > 0 && height > 0 && Picture::fits(width, height))
        start(FormatTexture2D(Bytes(plain.begin() + 2 * INT_SIZE, plain.end()), width, height, loaded));
    else if (loaded)
        loaded(nullptr);
}

Routine ImageDESManager::FormatTexture2D(Bytes image, std::int32_t width, std::int32_t height, Loaded loaded) {
    Ref<Texture2D> texture = create<Texture2D>();
    // Bytes that don't load as an image still give a texture, of the size that stood before them.
    if (!texture->load(image)) texture = create<Texture2D>(width, height);
    co_await endOfFrame();
    if (loaded) loaded(texture);
}

std::string ImageDESManager::getLocalResPath(const std::string& name) {
    return Folders::persistentData() + (ToolUtils::isWindowEditor() ? "/" : "/res/") + name;
}

void ImageDESManager::describe(ClassOf<ImageDESManager>& it) { it.extends<Component>(); }
DORVO_CLASS(ImageDESManager);

}  // namespace dorvo
