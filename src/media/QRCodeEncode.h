#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

class Texture2D;

/// Draws texts as QR codes, black on white, all into one square texture of its own.
class QRCodeEncode : public Component {
public:
    using QREncodeFinished = Callback<void(const Ref<Texture2D>&)>;
    static void describe(ClassOf<QRCodeEncode>& it);

    /// Links lose their "http://" and "https://". The first call settles the side: the smaller of the two sizes, from
    /// 128 to 1,024 pixels. Fails, and leaves the picture as it is, when the text is empty or doesn't fit.
    void Encode(const std::string& text, std::int32_t width, std::int32_t height);

    void dropListeners() override { onQREncodeFinished.clear(); }

    std::vector<QREncodeFinished> onQREncodeFinished;

private:
    Ref<Texture2D> texture_;
};

}  // namespace dorvo
