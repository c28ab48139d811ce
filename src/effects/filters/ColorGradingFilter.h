#pragma once
#include "effects/filters/IBaseFilter.h"
#include "engine/drawing/Material.h"

namespace dorvo::Tolvane {

/// Tints the shadows and the highlights apart, and changes the contrast. As it is made it changes nothing.
class ColorGradingFilter : public Asset, public IBaseFilter {
public:
    static void describe(ClassOf<ColorGradingFilter>& it);

    bool EnableColorGrading(bool enable);
    bool IsColorGradingEnabled() const { return bool(m_ColorGradingMaterial); }
    bool EnableFilter(bool enable) override { return EnableColorGrading(enable); }
    void Filter(const Ref<RenderTexture>& src, const Ref<RenderTexture>& dest) override;

    /// In each channel, what lies between the two "in" values is stretched to lie between the two "out" values.
    struct Levels {
        Vector4 lowIn{0, 0, 0, 1}, hiIn{1}, lowOut{0, 0, 0, 1}, hiOut{1};
    };
    /// For a hue up to 360, a saturation up to 100 and a shift of lightness from -100 to 100.
    static Levels GetLevels(Vector3 tint);

    // An alpha above 0.5 brightens, one below darkens.
    Color Shadows{1, 1, 1, 0.5f};
    Color Hilights{1, 1, 1, 0.5f};
    float Blance = 0.5f;      ///< the higher, the more of the image counts as highlight
    float ContrastRatio = 0;  ///< at -1 all is gray, 1 doubles the contrast

private:
    void setLevels(const std::string& side, Color tint);

    Ref<Material> m_ColorGradingMaterial;  // held while it is on
};

}  // namespace dorvo::Tolvane
