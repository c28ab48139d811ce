#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoItemRender;

/// Base of the chats and the barrage: renderers, each with a message somewhere in it.
class DorvoTextImgAreaBase : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoTextImgAreaBase>& it);

    /// The content of its scroll view; none without one, and after its end.
    Ref<RectTransform> getScrollRectTran() const;
    /// How many children that has.
    std::int32_t getCurContentItemNum() const;
    /// Hangs a line by its top left corner.
    static void hangTopLeft(RectTransform& rectangle);

    std::vector<Ref<DorvoItemRender>> items;  // those in use, from the top down

protected:
    /// Scripts may dispose of any renderer at any time.
    static void forgetEnded(std::vector<Ref<DorvoItemRender>>& renderers);
    /// Every child of the content as a hidden renderer, numbered.
    std::vector<Ref<DorvoItemRender>> gatherRenderers() const;
    void numberItems();
    void setContentHeight(std::int64_t height);

    WidgetPart<ScrollRect> scrollRect{this};
};

}  // namespace dorvo
