#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class Graphic;
class Texture;

/// Keeps the number of a page, which a slide anywhere on the screen moves: to the right for the next. Beyond either end
/// comes the first. Showing the page is its owner's part.
class DorvoImgPages : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoImgPages>& it);

    std::vector<Ref<Texture>> textures;  // one for each page
    std::int32_t currSelIndex = 0;
    bool isAsset = false;  // for its owner

protected:
    void myAwake() override;

private:
    void onSlide(DorvoEvent& event);

    WidgetPart<Graphic> picture{this};
};

}  // namespace dorvo
