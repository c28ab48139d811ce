#pragma once
#include <optional>
#include <vector>

#include "engine/object/Math.h"
#include "engine/object/Object.h"

namespace dorvo {

class Camera;
struct Step;
struct PixelRect;

/// The notice that a camera has had its turn on its target, before the next one has.
class AfterRender {
public:
    AfterRender() = delete;
    using Handler = void (*)(const Ref<Camera>&);

    /// Adding one twice adds nothing.
    static void add(Handler handler);
    static void remove(Handler handler);
    /// For handlers: clears that camera's part of its target. At any other time it does nothing.
    static void clearTarget(bool depth, std::optional<Color> color);

    /// For the frame's drawing: what the handlers do is added to the steps.
    static void tell(const Ref<Camera>& camera, const PixelRect& view, std::vector<Step>& steps);
};

}  // namespace dorvo
