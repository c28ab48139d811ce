#pragma once
#include "engine/ui/Graphic.h"

namespace dorvo {

/// Shows a texture, or a part of it; without one a rectangle of its colour.
class RawImage : public MaskableGraphic {
public:
    static void describe(ClassOf<RawImage>& it);

    const Ref<Texture>& texture() const { return texture_; }
    void setTexture(const Ref<Texture>& texture);
    /// The part that is shown, in fractions of the texture.
    const Rect& uvRect() const { return uvRect_; }
    void setUvRect(Rect rect);

    void setNativeSize() override;
    Ref<Texture> mainTexture() const override;

protected:
    void buildMesh(VertexList& mesh) override;

private:
    Ref<Texture> texture_;
    Rect uvRect_{0, 0, 1, 1};
};

}  // namespace dorvo
