#include "media/paint/PainterRTPool.h"

#include <utility>

#include "engine/object/ClassOf.h"

namespace dorvo::Tolvane {

void PainterRTPool::Deinitialize() {
    for (Ref<RenderTexture>& texture : spare_) destroyTexture(texture);
    spare_.clear();
}

Ref<RenderTexture> PainterRTPool::Get(const std::string& name) {
    Ref<RenderTexture> texture;
    for (; !texture && !spare_.empty(); spare_.pop_back()) texture = spare_.back();
    if (!texture) texture = create<RenderTexture>(rtW, rtH);
    texture->setName(name);
    return texture;
}

void PainterRTPool::Back(Ref<RenderTexture>&& texture) {
    if (!texture) return;
    texture->setName("PoolRT");
    spare_.push_back(std::exchange(texture, nullptr));
}

void destroyTexture(Ref<RenderTexture>& texture) {
    if (texture) texture->releasePixels(), texture->destroy();
    texture = nullptr;
}

}  // namespace dorvo::Tolvane
