#pragma once
#include "ui/GuiTools.h"
#include "ui/widgets/chat/DorvoChatTextItemBase.h"

namespace dorvo {

/// A message that belongs to the nearest chat of one class above it. Without one it only shows its text.
template <class Area>
class ChatLineOf : public DorvoChatTextItemBase {
public:
    /// The nearest from there upwards.
    Ref<Area> findParent(const Ref<Transform>& from) const { return GuiTools::FindInParents<Area>(from); }

    void resetCellLineHeight() override {
        if (!area()) return;
        cellHeight = area()->cellHeight;
        lineHeight = area()->lineHeight;
    }
    void resetParentContent() override {
        if (area()) area()->resetContent();
    }

protected:
    Ref<Area> m_parentTextArea;

private:
    const Ref<Area>& area() {
        if (!m_parentTextArea && !hasEnded()) m_parentTextArea = findParent(getTransform());
        return m_parentTextArea;
    }
};

}  // namespace dorvo
