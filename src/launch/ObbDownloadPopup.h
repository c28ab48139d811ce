#pragma once
#include <optional>

#include "core/DorvoBehaviour.h"
#include "core/WidgetPart.h"

namespace dorvo {

class DorvoButton;
class DorvoProgressBar;
class Text;

/// What the first scene shows while an Android phone's native side fetches the store's expansion files.
class ObbDownloadPopup : public DorvoBehaviour {
public:
    /// A line from the native side: "total|current|speed|percent|message|status|code".
    struct Progress {
        explicit Progress(const std::string& line);
        /// Some negative percentages are states in which nothing moves.
        bool isFailure() const;
        bool canBeRepeated() const;

        std::string speed, percentText, message;
        std::int32_t percent = 0;
    };

    static void describe(ClassOf<ObbDownloadPopup>& it);
    ObbDownloadPopup();
    ~ObbDownloadPopup() override;

    void present(const Progress& progress);
    /// As after a failure that can be repeated.
    void offerAnotherCheck(const std::string& reason);

    std::string strErrorTips = "加載出錯，請重新打開";

protected:
    void myAwake() override;

private:
    void onQuitButton(DorvoEvent&);
    void onCheckAgain(DorvoEvent&);

    WidgetPart<Text> pretxt{this, "txtinfo"}, txtprogress{this, "txtprogress"};
    WidgetPart<DorvoProgressBar> progressBar{this, "progressBar"};
    WidgetPart<DorvoButton> btnui{this, "btnMin"};                               // quits, where nothing else helps
    WidgetPart<DorvoButton> btnui2{this, "btnMin2"}, btnui3{this, "btnCancel"};  // check again, or quit
};

}  // namespace dorvo
