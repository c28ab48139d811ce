#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoTextLink;
class Text;

/// Makes the font of its child "Text" that of the system, and has the common characters drawn ahead.
class DorvoGuiPre : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoGuiPre>& it);
    void onStart() override;
    void onEnabled() override;
    void onDisabled() override;

protected:
    void myAwake() override;

private:
    void onTestClickHandle(DorvoEvent&) {}
    void OnHrefClick(const Value& href);

    WidgetPart<Text> sample{this, "Text"};
    Ref<DorvoTextLink> links_;
};

}  // namespace dorvo
