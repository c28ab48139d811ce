#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/MeshModifier.h"

namespace dorvo {

/// Draws the graphic on its object a second time, shifted and in one colour, behind itself.
class Shadow : public Component, public MeshModifier {
public:
    static void describe(ClassOf<Shadow>& it);

    const Color& color() const { return color_; }
    void setColor(Color color);
    Vector2 distance() const { return distance_; }
    void setDistance(Vector2 distance);
    /// Whether it fades with the graphic.
    bool usesGraphicAlpha() const { return usesGraphicAlpha_; }
    void setUsesGraphicAlpha(bool uses);

    void modifyMesh(VertexList& mesh) override { addCopies(mesh, {distance_}); }
    void onEnabled() override { redraw(); }
    void onDisabled() override { redraw(); }

protected:
    /// The copies come first, so that they lie behind. The graphic's own vertices keep their places in the list.
    void addCopies(VertexList& mesh, const std::vector<Vector2>& offsets) const;

private:
    void redraw() const;

    Color color_{0, 0, 0, 0.5f};
    Vector2 distance_{1, -1};
    bool usesGraphicAlpha_ = true;
};

}  // namespace dorvo
