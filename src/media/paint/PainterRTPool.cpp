/*
 * Recycles render textures through a list that holds only idle ones: one that is handed out leaves
 * the list, so `Deinitialize` doesn't reach it until it has come back.
 */
#include "media/paint/PainterRTPool.h"

#include <utility>

#include "engine/drawing/Drawing.h"
#include "engine/object/ClassOf.h"

namespace dorvo::Tolvane {

void PainterRTPool::Deinitialize() {
    for (Ref<RenderTexture>& texture : s_RTPool) destroyTexture(texture);
    s_RTPool.clear();
}

Ref<RenderTexture> PainterRTPool::Get(const std::string& name) {
    Ref<RenderTexture> texture;
    // The pop runs after the body, so the texture taken leaves the list as well. An entry that
    // tests false is dropped and the one before it tried.
    for (; !texture && !s_RTPool.empty(); s_RTPool.pop_back()) texture = s_RTPool.back();
    if (!texture) texture = create<RenderTexture>(rtW, rtH);
    texture->setName(name);
    return texture;
}

void PainterRTPool::Back(Ref<RenderTexture>&& texture) {
    if (!texture) return;
    texture->setName("PoolRT");
    s_RTPool.push_back(std::exchange(texture, nullptr));
}

void PainterRTPool::keepOneReady() {
    if (!s_RTPool.empty()) return;
    Ref<RenderTexture> texture = Get();
    ClearRT(texture);
    Back(std::move(texture));
}

void ClearRT(const Ref<RenderTexture>& texture, Color color) { Drawing::clear(texture, color); }

void destroyTexture(Ref<RenderTexture>& texture) {
    if (texture) texture->releasePixels(), texture->destroy();
    texture = nullptr;
}

}  // namespace dorvo::Tolvane
