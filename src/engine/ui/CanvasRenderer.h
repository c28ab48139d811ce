#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Stands on every object with a graphic and has an alpha of its own, apart from that of the graphic's colour.
class CanvasRenderer : public Component {
public:
    static void describe(ClassOf<CanvasRenderer>& it);

    float alpha() const { return alpha_; }
    void setAlpha(float alpha);
    /// The colour that a control gives the graphic to show its state.
    const Color& tint() const { return tint_; }
    void setTint(Color tint) { tint_ = tint; }
    /// What the graphic's colours are multiplied with.
    Color color() const { return {tint_.r, tint_.g, tint_.b, tint_.a * alpha_}; }

private:
    float alpha_ = 1;
    Color tint_;
};

}  // namespace dorvo
