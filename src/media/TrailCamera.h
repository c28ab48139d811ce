#pragma once
#include "engine/object/Value.h"

namespace dorvo {

/// Switches the camera that films the trail of a finger. Nothing happens in a scene without one.
class TrailCamera {
public:
    static void open();
    /// Also lets go of what was drawn.
    static void close();
    /// Hands the finished picture to the scripts, and switches off.
    static void sendPicture(const Bytes& picture);
};

}  // namespace dorvo
