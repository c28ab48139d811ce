#pragma once
#include <deque>

#include "ui/widgets/chat/DorvoTextImgAreaBase.h"

namespace dorvo {

/// Messages that fly across a panel from right to left. The children of the panel "Content" are its slots, two at
/// least, each with a `DorvoBarrageTextItem` in it; half as many lanes are spread down the panel. A message that finds
/// no idle slot waits for one.
class DorvoBarrageTextArea : public DorvoTextImgAreaBase {
public:
    static void describe(ClassOf<DorvoBarrageTextArea>& it);
    bool needCheckLoad() override { return true; }

    void addMsg(const std::string& message);
    /// Whether one waits.
    bool haveMsg() const { return !msgBuffer.empty(); }
    /// Starts the one that has waited longest, if a slot is idle.
    void checkAndPlayMsg();
    /// False for what is no slot.
    bool playMsg(const Ref<DorvoItemRender>& slot, const std::string& message);
    /// None while all are busy.
    Ref<DorvoItemRender> findEmptyItem();
    std::int32_t getMaxItemCount() const;
    Ref<DorvoPanel> getContent() const { return content(); }

protected:
    void myAwake() override;

private:
    void prepareSlot(SceneObject& slot, float lane);

    WidgetPart<DorvoPanel> content{this, "Content"};
    std::deque<std::string> msgBuffer;
};

}  // namespace dorvo
