#pragma once
#include <string>
#include <vector>

#include "engine/drawing/RenderTexture.h"

namespace dorvo::Tolvane {

/// Render textures of one size, for layers, snapshots and flow maps. None is destroyed before the end.
class PainterRTPool {
public:
    void Initialize(int w, int h) { rtW = w, rtH = h; }
    /// Destroys those that were given back.
    void Deinitialize();

    /// The one that came back last, with whatever it held; else a transparent one.
    Ref<RenderTexture> Get(const std::string& name = {});
    /// Takes it out of its holder.
    void Back(Ref<RenderTexture>&& texture);
    /// So that the next `Get` needs no new memory.
    void keepOneReady();

private:
    std::vector<Ref<RenderTexture>> s_RTPool;
    int rtW = 1, rtH = 1;
};

/// The active target stays what it is.
void ClearRT(const Ref<RenderTexture>& texture, Color color = {0, 0, 0, 0});
/// Frees the pixels at once, though scripts may still refer to it, and empties the holder.
void destroyTexture(Ref<RenderTexture>& texture);

}  // namespace dorvo::Tolvane
