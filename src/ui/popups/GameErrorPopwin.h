#pragma once
#include "ui/popups/DorvoPopupwin.h"

namespace dorvo {

class DorvoButton;
class DorvoTextArea;

/// Shows an error: its request's `data` is the message, and `data2` says where it happened.
class GameErrorPopwin : public DorvoPopupwin {
public:
    static void describe(ClassOf<GameErrorPopwin>& it);
    void onStart() override;

private:
    void onClick(DorvoEvent&);

    WidgetPart<DorvoTextArea> text{this, "txt"};
    WidgetPart<DorvoButton> btn{this, "okBtn"};
};

}  // namespace dorvo
