#pragma once
#include "Skeleton.h"

namespace dorvo::girl {

constexpr Color32 rgb(int hex) { return {hex >> 16, hex >> 8 & 255, hex & 255}; }
Color32 mixed(Color32 one, Color32 other, float part);

/// A colour for each place.
struct Paint {
    Paint(Color32 everywhere) : at([everywhere](Vector3) { return everywhere; }) {}
    template <std::invocable<Vector3> F>
    Paint(F function) : at(function) {}
    std::function<Color32(Vector3 position)> at;
};

/// One part of her, made of forms.
class Sculpture {
public:
    /// In so many steps around and along.
    void add(const Form& form, int around, int along, const Paint& paint);
    void addBall(Vector3 center, float radius, Color32 color);
    /// Two loops, a knot and two ribbons, facing the front before it is turned.
    void addBow(Vector3 center, float size, Color32 color, Vector3 degrees = Vector3(0));
    /// Five petals that lie on a surface.
    void addFlower(const Spot& spot, float size, Color32 petals, Color32 heart);

    /// Only her face has the bones that shape it. All clothes have the same, so one's model can stand in for another's.
    int bonesNeeded() const;

    /// What moves the forms that are added from now on.
    Hold hold = by(hips);
    VertexList mesh;
    std::vector<BoneWeight> weights;
};

}  // namespace dorvo::girl
