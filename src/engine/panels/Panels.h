#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/text/TextGenerator.h"

namespace dorvo {

struct Step;

/// What all `Panel`s of a frame have put on the screen. What is named the same as in the last frame is neither built
/// nor painted again.
class Panels {
public:
    Panels() = delete;

    /// A rectangle of the screen, from its bottom left, with a colour and a text.
    struct Piece {
        Rect box;
        Color32 fill;
        bool takesTouches = false;
        std::string text;
        TextSettings look;
        bool operator==(const Piece&) const = default;
    };
    /// Those of this frame so far, back to front; between frames, those of the last one.
    static const std::vector<Piece>& pieces();

    /// Whether a touch at a point of the screen goes to a panel, and so to no canvas.
    static bool covers(Vector2 point);
    /// Where the finger came down on a panel, up to the frame in which it is lifted. Whatever reads `Input` by itself
    /// leaves the finger alone while there is such a place.
    static std::optional<Vector2> press();

    // For `Panel`.
    static std::size_t add(Piece piece);
    /// What stood in the last frame where the next piece will; none when nothing did.
    static const Piece* nextAsOfLastFrame();
    static void extendDown(std::size_t piece, float bottom);

    // For the frame.
    static void beginFrame();
    /// False when all meshes were up to date.
    static bool rebuild();
    static void addSteps(std::vector<Step>& steps);
};

}  // namespace dorvo
