#pragma once
#include <string_view>

#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"

namespace dorvo {

/// What a filter holds once it is switched: the material it has, or an own copy of the built-in one. None when it is
/// switched off, or when that material is missing or can't be drawn with.
Ref<Material> switchedMaterial(bool on, const Ref<Material>& held, std::string_view path);

/// A smooth texture from the pool, which goes back there however its user ends.
class BorrowedTexture {
public:
    BorrowedTexture(const char* name, int width, int height,
                    RenderTexture::Format format = RenderTexture::Format::argb32);
    /// In the format of another, at a part of its size.
    BorrowedTexture(const char* name, const RenderTexture& like, int divisor = 1)
        : BorrowedTexture(name, like.width() / divisor, like.height() / divisor, like.format()) {}
    BorrowedTexture(const BorrowedTexture&) = delete;
    ~BorrowedTexture() { RenderTexture::giveBack(texture); }

    const Ref<RenderTexture> texture;
};

/// A filter that would divide by zero leaves the image alone. It says so when that begins, not in every frame.
class DivisorCheck {
public:
    bool passes(bool sound, const char* complaint);

private:
    bool failed_ = false;
};

}  // namespace dorvo
