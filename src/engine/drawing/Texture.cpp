#include "engine/drawing/Texture.h"

#include <algorithm>

#include "engine/object/ClassOf.h"

namespace dorvo {

void Texture::changed() {
    static std::uint64_t last = 0;
    version_ = ++last;
}

bool Texture::isOpaque() const {
    if (opaqueAsked_ != version_) {
        opaqueAsked_ = version_;
        opaque_ = std::all_of(picture_.pixels.begin(), picture_.pixels.end(), [](Color32 pixel) { return pixel.a == 255; });
    }
    return opaque_;
}

void Texture::describe(ClassOf<Texture>& it) {
    it.extends<Object>();
    it.abstract();
    it.property("name", &Texture::name, &Texture::setName);
    it.property("width", &Texture::width);
    it.property("height", &Texture::height);
    it.property("wrapMode", &Texture::wrap, &Texture::setWrap);
    it.property("filterMode", &Texture::filter, &Texture::setFilter);
}

}  // namespace dorvo
