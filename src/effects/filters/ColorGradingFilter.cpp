/*
 * Tints the shadows and highlights of an image in one pass. Each tint goes from a colour to hue,
 * saturation and lightness in `tintOf()`, then to bounds for each channel in `GetLevels()`, which
 * `setLevels()` gives to the material. The settings are read at each draw, so changes need no
 * further call.
 */
#include "effects/filters/ColorGradingFilter.h"

#include <glm/gtx/color_space.hpp>

#include "effects/filters/FilterTools.h"
#include "engine/drawing/Drawing.h"
#include "engine/object/ClassOf.h"

namespace dorvo {
namespace Tolvane {
namespace {

// Alpha carries the lightness: 0.5 gives 0, 0.75 gives 50 and 0.25 gives -50. The colour's own
// brightness is dropped, so a dark red tints like a bright one.
Vector3 tintOf(Color color) {
    float lightness = (color.a - 0.5f) * 200;
    if (color.r == color.g && color.g == color.b) return {0, 0, lightness};  // gray has no hue
    Vector3 hsv = glm::hsvColor(Vector3(color.r, color.g, color.b));
    return {hsv.x, hsv.y * 100, lightness};
}

}  // namespace

bool ColorGradingFilter::EnableColorGrading(bool enable) {
    m_ColorGradingMaterial = switchedMaterial(enable, m_ColorGradingMaterial, "PostEffects/ColorGrading");
    return IsColorGradingEnabled();
}

ColorGradingFilter::Levels ColorGradingFilter::GetLevels(Vector3 tint) {
    Levels levels;
    // Full saturation gives a channel at most 0.4, and so a share of 0.12. For pure red, red's
    // lower output rises to 0.12 and its upper input falls to 0.88, while green and blue get a
    // lower input of 0.12 and an upper output of 0.88: red gains, the others lose.
    Vector3 color = glm::rgbColor(Vector3(tint.x, 1, tint.y / 100 * 0.4f));
    for (int channel = 0; channel < 3; ++channel) {
        float share = color[channel] * 0.3f;
        Vector4 others(share, share, share, 1);
        others[channel] = 0;
        if (share > 0) {
            levels.lowIn += others, levels.lowOut[channel] += share;
            levels.hiIn[channel] -= share, levels.hiOut -= others;
        } else {
            levels.lowIn[channel] -= share, levels.lowOut -= others;
            levels.hiIn += others, levels.hiOut[channel] += share;
        }
    }
    // Lightness moves the three channels alike. At -51 the shift is -0.2, so the lower input rises
    // by 0.2 and the upper output falls by 0.2, which darkens.
    Vector4 shift(Vector3(tint.z / 255), 1);
    if (shift.x > 0)
        levels.lowOut += shift, levels.hiIn -= shift;
    else
        levels.lowIn -= shift, levels.hiOut += shift;
    return levels;
}

void ColorGradingFilter::setLevels(const std::string& side, Color tint) {
    Levels levels = GetLevels(tintOf(tint));
    m_ColorGradingMaterial->set(side + "LowIn", levels.lowIn);
    m_ColorGradingMaterial->set(side + "HiIn", levels.hiIn);
    m_ColorGradingMaterial->set(side + "LowOut", levels.lowOut);
    m_ColorGradingMaterial->set(side + "HiOut", levels.hiOut);
}

void ColorGradingFilter::Filter(const Ref<RenderTexture>& src, const Ref<RenderTexture>& dest) {
    // While off it draws nothing, not even a copy of `src`.
    if (!m_ColorGradingMaterial) return;
    setLevels("_Shadow", Shadows);
    setLevels("_High", Hilights);
    m_ColorGradingMaterial->set("_Blance", Blance);
    m_ColorGradingMaterial->set("_ContrastRatio", ContrastRatio);
    Drawing::pass(src, dest, *m_ColorGradingMaterial, 0);
}

void ColorGradingFilter::describe(ClassOf<ColorGradingFilter>& it) {
    using Self = ColorGradingFilter;
    it.extends<Asset>();
    it.constructor<>();
    it.operation("EnableColorGrading", &Self::EnableColorGrading);
    it.operation("IsColorGradingEnabled", &Self::IsColorGradingEnabled);
    it.operation("EnableFilter", &Self::EnableFilter);
    it.operation("Filter", &Self::Filter);
    it.field("Shadows", &Self::Shadows);
    it.field("Hilights", &Self::Hilights);
    it.field("Blance", &Self::Blance);
    it.field("ContrastRatio", &Self::ContrastRatio);
    it.holds(&Self::m_ColorGradingMaterial);
}

}  // namespace Tolvane

DORVO_CLASS(Tolvane::ColorGradingFilter);

}  // namespace dorvo
