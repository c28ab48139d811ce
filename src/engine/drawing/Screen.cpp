/*
 * Holds the one picture that the player sees and brings it up to date. A frame first runs the
 * layout, then fits the canvases, rebuilds graphics and panels until they settle, and only then
 * draws. Whoever changes the picture calls `drawn`, which raises the version.
 */
#include "engine/drawing/Screen.h"

#include <algorithm>

#include "engine/drawing/Target.h"
#include "engine/drawing/frame/Rendering.h"
#include "engine/object/ClassOf.h"
#include "engine/panels/Panels.h"
#include "engine/scene/World.h"
#include "engine/tween/Excursion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {
namespace {

// The target is made on the picture, so the picture has to be declared first.
struct Shown {
    Picture picture{640, 1136, {0, 0, 0}};
    Target target{picture, Target::Channels::rgb, true};
    std::uint64_t version = 1;
};
Shown& screen() {
    static Shown shown;
    return shown;
}

/// Graphics and fonts may change while others are made anew, so this goes on until all are settled; a handler that
/// marks its own graphic every time waits for the next frame.
void rebuildGraphics() {
    for (int tries = 0; tries < 3; ++tries) {
        bool settled = true;
        std::uint32_t asOf = World::changes();
        // Goes over a copy, since rebuilding may change the list itself.
        for (const Canvas::Shown& shown : std::vector(Canvas::shown())) {
            World::guard("drawing", shown.graphic, [&] { settled &= !shown.graphic->rebuildIfSeen(shown.mask); });
            // Once the world has changed, the rest of the copy may be out of date, so the next try
            // fetches a new list.
            if (World::changes() == asOf) continue;
            settled = false;
            break;
        }
        if (Panels::rebuild()) settled = false;
        if (settled) return;
    }
}

}  // namespace

int Screen::width() { return screen().picture.width(); }
int Screen::height() { return screen().picture.height(); }
void Screen::setSize(int width, int height) {
    if (width == Screen::width() && height == Screen::height()) return;
    screen().picture = Picture(std::max(width, 1), std::max(height, 1), {0, 0, 0});
    // Makes the target forget its last steps; otherwise it would compare the next frame with them
    // and leave unchanged parts black.
    target().reset();
    drawn();
    Canvas::fitAll();
}

const Picture& Screen::picture() { return screen().picture; }
std::uint64_t Screen::version() { return screen().version; }
Target& Screen::target() { return screen().target; }
void Screen::drawn() { ++screen().version; }

void Screen::draw() {
    LayoutPass::run();
    Canvas::fitAll();
    Excursion::during([] {
        Rendering rendering;
        rebuildGraphics();
        rendering.draw();
    });
}

void Screen::describe(ClassOf<Screen>& it) {
    it.extends<Object>();
    it.abstract();
    it.staticProperty("width", &Screen::width);
    it.staticProperty("height", &Screen::height);
}
DORVO_CLASS(Screen);

}  // namespace dorvo
