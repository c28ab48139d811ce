#pragma once
#include <cstdint>
#include <string>

#include "base/Singleton.h"
#include "engine/object/Callback.h"

namespace dorvo {

class Texture2D;

/// Fetches enciphered pictures. One instance stands in the scene.
class ImageDESManager : public Singleton<ImageDESManager> {
public:
    using Loaded = Callback<void(Ref<Texture2D>)>;
    static void describe(ClassOf<ImageDESManager>& it);

    /// The callback gets none when the picture can't be deciphered, and isn't called when it can't be fetched.
    void loadImg(const std::string& url, const Loaded& loaded);
    void DecryptStringFromBytes(const Bytes& bytes, const Loaded& loaded);
    /// Where a fetched resource lies on this device.
    static std::string getLocalResPath(const std::string& name);

private:
    static Routine waiteHandler(std::string url, Loaded loaded);
    static Routine FormatTexture2D(Bytes image, std::int32_t width, std::int32_t height, Loaded loaded);
};

}  // namespace dorvo
