#pragma once
#include "engine/drawing/Sprite.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/layout/LayoutItem.h"

namespace dorvo {

/// Shows a sprite; without one a rectangle of its colour.
class Image : public MaskableGraphic, public LayoutItem {
public:
    static void describe(ClassOf<Image>& it);

    const Ref<Sprite>& sprite() const { return sprite_; }
    void setSprite(const Ref<Sprite>& sprite);
    /// Shown in place of its sprite until it is none again: a control's look while it is pressed, for example.
    const Ref<Sprite>& stateSprite() const { return stateSprite_; }
    void setStateSprite(const Ref<Sprite>& sprite);

    /// Stretched; stretched between borders that keep their width; repeated; or a part of it, as a bar shows it.
    enum class Type { simple, sliced, tiled, filled };
    Type type() const { return type_; }
    void setType(Type type);
    enum class Fill { horizontal, vertical, radial90, radial180, radial360 };
    Fill fillMethod() const { return fillMethod_; }
    void setFillMethod(Fill method);
    /// Where filling starts: for bars 0 is left or bottom and 1 the other end; for circles 0 is the bottom, then
    /// right, top and left.
    std::int32_t fillOrigin() const { return fillOrigin_; }
    void setFillOrigin(std::int32_t origin);
    bool fillClockwise() const { return fillClockwise_; }
    void setFillClockwise(bool clockwise);
    /// The part that is shown, from 0 to 1. A part of nothing, 0/0, leaves it as it is.
    float fillAmount() const { return fillAmount_; }
    void setFillAmount(float amount);
    bool preservesAspect() const { return preservesAspect_; }
    void setPreservesAspect(bool preserves);

    void setNativeSize() override;
    Ref<Texture> mainTexture() const override;
    Ref<Texture> alphaTexture() const override;
    /// That of its sprite. Axis 0 is the width.
    float preferredSize(int axis) const;
    /// The same; a sliced one only asks for its borders.
    WantedSize wantedSize(int axis) const override;

protected:
    void buildMesh(VertexList& mesh) override;

private:
    void buildFilled(VertexList& mesh, Rect rect, Rect uv);
    void buildSliced(VertexList& mesh, Rect rect, Rect uv);
    void buildTiled(VertexList& mesh, Rect rect, Rect uv);

    const Ref<Sprite>& shownSprite() const { return stateSprite_ ? stateSprite_ : sprite_; }

    Ref<Sprite> sprite_, stateSprite_;
    Type type_ = Type::simple;
    Fill fillMethod_ = Fill::radial360;
    std::int32_t fillOrigin_ = 0;
    bool fillClockwise_ = true;
    float fillAmount_ = 1;
    bool preservesAspect_ = false;
};

}  // namespace dorvo
