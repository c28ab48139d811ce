#pragma once
#include <vector>

#include "engine/ui/Image.h"

namespace dorvo {

/// A radar chart: a polygon in its colour, with a band inside its edge and a dot on each corner. The first corner is
/// at the top and the others follow clockwise, each as far out as its value says: 1 is all the way.
class UIRadar : public MaskableGraphic {
public:
    static void describe(ClassOf<UIRadar>& it);

    /// Takes the first `sides` of the values. With fewer than that it only logs.
    void DrawPolygon(std::int32_t sides, const std::vector<float>& values);
    std::int32_t sides() const { return sides_; }
    /// Every value becomes 1, unless there is one for each corner and one more.
    void setSides(std::int32_t sides);

    void onStart() override;
    void onUpdate() override;

    float outLineThickness = 5;
    Color outlineColor{0, 0, 0, 1};
    Ref<Sprite> dotSprite;
    float dotRadius = 0;  // its whole width
    Color dotColor{0, 1, 0, 1};
    bool bTop = false;  // new dots are drawn with the chart's material

protected:
    void buildMesh(VertexList& mesh) override;

private:
    void drawSix(std::int32_t sides, float a, float b, float c, float d, float e, float f);
    void setDistances(const std::vector<float>& values);
    void prepare();
    /// So far inside a corner, on the way to the middle.
    Vector2 corner(std::int32_t index, float inset = 0) const;
    void placeDots();
    Ref<Image> makeDot();

    std::int32_t sides_ = 3;
    std::vector<float> distances_{0, 0, 0};  // once prepared, the first follows the last again
    float size_ = 0;
    std::vector<Ref<Image>> dots_;
    bool dotsAreStale_ = true;
};

}  // namespace dorvo
