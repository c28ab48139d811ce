/*
 * Collects the pieces that panels name during a frame and turns them into draw steps. `beginFrame`
 * empties the list and settles who owns a press, the controls then `add` their pieces, `rebuild`
 * brings the meshes in line, and `addSteps` hands them to the drawing. The built pieces outlive
 * the frame, which lets unchanged ones keep their meshes, and lets touches and label heights be
 * judged by what was last drawn.
 */
#include "engine/panels/Panels.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/drawing/Material.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Target.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"

namespace dorvo {
namespace {

/// A piece as it was last drawn.
struct Built {
    Panels::Piece piece;
    TextGenerator generator;
    VertexList ground, letters;

    void build(const Panels::Piece& from) {
        piece = from;
        ground.clear(), letters.clear();
        if (piece.fill.a > 0) ground.addRect(piece.box, piece.fill);
        TextSettings settings = piece.look;
        settings.extents = {piece.box.width, piece.box.height};
        // A box at (100, 50), 200 by 40, gets the pivot (-0.5, -1.25), so its letters come out in
        // screen coordinates. The minimum of 1 keeps an empty box from dividing by zero.
        settings.pivot = -Vector2(piece.box.x, piece.box.y) / glm::max(settings.extents, 1.0f);  // the screen's corner
        generator.generate(piece.text, settings);
        const std::vector<Vertex>& corners = generator.vertices();
        // Twelve corners give two quads. Adding 7 to `i`, instead of subtracting from the size,
        // also works for an empty list, where the unsigned size would wrap around.
        for (std::size_t i = 0; i + 7 < corners.size(); i += 4)  // without the trailing four
            letters.addQuad({corners[i], corners[i + 1], corners[i + 2], corners[i + 3]});
        ground.changed(), letters.changed();
    }
};

struct State {
    std::vector<Panels::Piece> pieces;
    std::vector<Built> built;
    std::optional<Vector2> press;
};
State& state() {
    static State now = [] {
        // The function must run later and not at once, since it calls `state` itself, which can't
        // be entered again while `now` is being made.
        Object::atEnd([] { state() = {}; });
        return State();
    }();
    return now;
}

}  // namespace

const std::vector<Panels::Piece>& Panels::pieces() { return state().pieces; }
std::optional<Vector2> Panels::press() { return state().press; }

// Looks at the built pieces because `beginFrame` asks right after emptying the new list.
bool Panels::covers(Vector2 point) {
    return std::ranges::any_of(
        state().built, [&](const Built& one) { return one.piece.takesTouches && one.piece.box.contains(point); });
}

// The index holds until the next `beginFrame`.
std::size_t Panels::add(Piece piece) {
    state().pieces.push_back(std::move(piece));
    return state().pieces.size() - 1;
}

const Panels::Piece* Panels::nextAsOfLastFrame() {
    State& now = state();
    // The piece at the index that `add` will give out next, or null if the last frame had fewer.
    // `rebuild` may invalidate the pointer.
    return now.pieces.size() < now.built.size() ? &now.built[now.pieces.size()].piece : nullptr;
}

void Panels::extendDown(std::size_t piece, float bottom) {
    Rect& box = state().pieces.at(piece).box;
    // The top stays where it is, and a box that already reaches lower isn't shortened.
    if (bottom < box.y) box = {box.x, bottom, box.width, box.top() - bottom};
}

void Panels::beginFrame() {
    State& now = state();
    now.pieces.clear();
    if (Input::isPressed(0) && covers(Input::mousePosition()))
        now.press = Input::mousePosition();
    else if (Input::isPressed(0) || !(Input::isHeld(0) || Input::isReleased(0)))
        now.press.reset();
}

bool Panels::rebuild() {
    State& now = state();
    now.built.resize(now.pieces.size());
    bool changed = false;
    for (std::size_t i = 0; i < now.built.size(); ++i) {
        // Pieces are matched by index alone, so one inserted early can cause those behind it to be
        // built anew. The generator is asked as well, because its result can go out of date under
        // an unchanged piece.
        if (now.built[i].piece == now.pieces[i] && !now.built[i].generator.isOutdated()) continue;
        now.built[i].build(now.pieces[i]);
        changed = true;
    }
    return changed;
}

void Panels::addSteps(std::vector<Step>& steps) {
    auto add = [&](const VertexList& mesh, const Texture* texture) {
        // The item points to a mesh inside the state, so the steps must be used before the next
        // `rebuild`.
        DrawItem item{&mesh, Material::plain().get(), texture};
        item.toClip = Canvas::screenProjection();
        item.view = item.clip = Screen::target().all();
        item.onTop = true;
        steps.push_back({item});
    };
    // In the order of adding, ground before letters, so that a window's ground comes ahead of its
    // controls.
    for (const Built& one : state().built) {
        if (!one.ground.indices.empty()) add(one.ground, nullptr);
        if (!one.letters.indices.empty()) add(one.letters, one.piece.look.font->texture().get());
    }
}

}  // namespace dorvo
