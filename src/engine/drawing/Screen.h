#pragma once
#include "engine/drawing/Picture.h"

namespace dorvo {

class Target;

/// What the player sees: one picture, the same with and without a window.
class Screen : public Object {
public:
    static void describe(ClassOf<Screen>& it);

    static int width();
    static int height();
    /// Takes effect at once: canvases lay themselves out anew.
    static void setSize(int width, int height);

    /// The last frame that was drawn, the bottom row first.
    static const Picture& picture();
    /// Another number whenever the picture has changed: a window shows it anew only then.
    static std::uint64_t version();

    /// Lays out and draws what has changed since the last frame.
    static void draw();

    /// For the engine: what is drawn into, and the word that something was.
    static Target& target();
    static void drawn();
};

}  // namespace dorvo
