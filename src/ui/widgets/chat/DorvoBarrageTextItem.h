#pragma once
#include "ui/widgets/chat/DorvoTextImgItemBase.h"

namespace dorvo {

class DorvoBarrageTextArea;
class DorvoItemRender;

/// The message in a slot of a barrage, up to a screen wide. It flies that slot across.
class DorvoBarrageTextItem : public DorvoTextImgItemBase {
public:
    static void describe(ClassOf<DorvoBarrageTextItem>& it);
    void onStart() override;

    void playMsg(const std::string& message);

    // Its barrage sets these.
    float posYInContent = 0;  // its lane
    Ref<DorvoBarrageTextArea> parentBarrageTextArea;
    Ref<DorvoItemRender> parentItemRender;

private:
    void onFinished();
};

}  // namespace dorvo
