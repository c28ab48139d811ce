#pragma once
#include "engine/object/ClassOf.h"

namespace dorvo {

class Component;
class Graphic;
class Material;
class Sprite;

/// The materials that UI graphics share: gray, without depth test, and the one that dissolves.
class UIMaterialManager : public Object {
public:
    static void describe(ClassOf<UIMaterialManager>& it);
    static const Ref<UIMaterialManager>& instance();

    /// Makes those that aren't there yet.
    void init();
    void playDissolve();
    /// Advances the dissolve, which takes 2.4 seconds.
    void update();

    /// Gives a graphic the form of its material that suits a sprite, whose alpha may lie in a texture apart.
    static void suitMaterial(Graphic& graphic, const Sprite& sprite);

    /// Whether a widget's graphic is gray, or has another material that the widget has made, in place of its own.
    static bool isChanged(const Component& widget, const Ref<Material>& made = nullptr);

    // Widgets tell the materials apart by these.
    static std::string uiGrayMaterialName() { return "dorvoGray"; }
    static std::string uiGrayETC1MaterialName() { return "dorvoGrayETC1"; }
    static std::string uiNoDepthTestRawImageMaterialName() { return "dorvoNoDepthTestRawImage"; }
    static std::string uiNoDepthTestTextMaterialName() { return "dorvoNoDepthTestText"; }
    static std::string getETC1KeyWordStr() { return "DORVO_ETC1_EXTERNAL_ALPHA"; }

    const Ref<Material>& getMaterialUIGray() const { return gray_; }
    const Ref<Material>& getMaterialUIGrayETC1() const { return grayETC1_; }
    const Ref<Material>& getMaterialUIDissolve() const { return dissolve_; }
    const Ref<Material>& getMaterialuiNoDepthTestRawImage() const { return noDepthTestRawImage_; }
    const Ref<Material>& getMaterialuiNoDepthTestText() const { return noDepthTestText_; }

private:
    static Ref<UIMaterialManager> instance_;
    Ref<Material> gray_, grayETC1_, dissolve_, noDepthTestRawImage_, noDepthTestText_;
    float dissolved_ = -1;  // how far; below 0: none is running
};

}  // namespace dorvo
