#pragma once
#include "engine/object/Object.h"

namespace dorvo {

class Camera;
class RenderTexture;

/// For a component beside a renderer. While it runs it hears of each camera that is about to draw that renderer, once a
/// frame. All of this happens before any camera draws, so what it prepares for a shadow shows in the same frame.
class WillRenderListener {
public:
    virtual ~WillRenderListener() = default;
    virtual void onWillRender(Camera& camera) = 0;
};

/// For a component beside a camera. While it runs, what the camera has drawn passes through it on its way to the
/// camera's target; several take their turns in the order of the components.
class ImageEffect {
public:
    virtual ~ImageEffect() = default;
    static bool isSupported() { return true; }

    /// Fills all of `destination`, which is as large as `source`: see `Drawing`. Where it fails it is passed over.
    virtual void onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) = 0;
};

}  // namespace dorvo
