#pragma once
#include "ui/widgets/chat/DorvoTextImgAreaBase.h"

namespace dorvo {

/// A chat that needs no scripts: it is given the texts themselves, shows the last `maxTotal` of them and keeps to the
/// newest.
class DorvoChatListArea : public DorvoTextImgAreaBase {
public:
    static void describe(ClassOf<DorvoChatListArea>& it);

    void addMsg(const std::string& message);
    /// Puts the lines one below the other.
    void resetContent();
    /// In the next frame, when the new lines have their heights.
    void scrollToBottom();
    void clear();

    Ref<SceneObject> itemRenderer;  // the template of a line, with a `DorvoChatListItem` in it
    std::int32_t maxTotal = 10;
    std::int32_t cellHeight = 30;  // no line is lower

private:
    Ref<DorvoItemRender> takeRenderer();
    Ref<DorvoItemRender> createItemRenderer();
    static Routine scrollLater(Ref<DorvoChatListArea> self);
};

}  // namespace dorvo
