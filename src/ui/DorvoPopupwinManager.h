#pragma once
#include "core/DorvoManaBase.h"
#include "engine/log/Log.h"
#include "ui/DorvoPopupwinData.h"

namespace dorvo {

class DorvoPanel;

/// Opens, stacks and closes the game's pop-up windows.
class DorvoPopupwinManager : public DorvoManaBase {
public:
    static void describe(ClassOf<DorvoPopupwinManager>& it);
    static const Ref<DorvoPopupwinManager>& Instance();

    void initCont() { log::notBuiltYet("DorvoPopupwinManager::initCont"); }
    void onUpdate() override { log::notBuiltYet("DorvoPopupwinManager::onUpdate"); }
    /// The opener learns of the window through the request's callback or the event "popupwinShowEvent".
    void openPopupwin(const Ref<DorvoPopupwinData>& request) { log::notBuiltYet("DorvoPopupwinManager::openPopupwin"); }
    /// Nothing for an empty key and for a window that isn't open.
    void closePopupwin(const std::string& sign, bool announce) {
        log::notBuiltYet("DorvoPopupwinManager::closePopupwin");
    }
    /// Puts the UI's layers back in their order.
    void movePopwinFront() { log::notBuiltYet("DorvoPopupwinManager::movePopwinFront"); }
    const Ref<DorvoPanel>& getTopContainerComp() const { return topCont_; }

private:
    static Ref<DorvoPopupwinManager> sinstance;
    Ref<DorvoPanel> topCont_;
};

}  // namespace dorvo
