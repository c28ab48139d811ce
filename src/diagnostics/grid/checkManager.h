#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class Button;
class check;
class Dropdown;
class InputField;
class Text;

/// The control panel of the grid tool: loads one of the files that were there when it was shown, and saves under a
/// typed name.
class checkManager : public Component {
public:
    static void describe(ClassOf<checkManager>& it);

    /// Loads the chosen file and hides the panel. Of several files, the one that was loaded last is refused.
    void btn_Oclick_BuildSence();
    void btn_Oclick_BuildConfig();

    void onStart() override;
    void onEnabled() override;

    Ref<Dropdown> checkConfigList;
    Ref<Button> btnLoadToSence, btnLoadToTxt;
    Ref<Text> txtTip;
    Ref<InputField> input;
    Ref<check> ck;

private:
    void onLoadClick(const Value&) { btn_Oclick_BuildSence(); }
    void onSaveClick(const Value&) { btn_Oclick_BuildConfig(); }

    std::int32_t reNum = 0;  // the place in the list of the file that was loaded last
};

}  // namespace dorvo
