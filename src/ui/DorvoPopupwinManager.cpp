/*
 * Makes the one manager at the first call of Instance and keeps it in a static reference, which
 * later calls return.
 */
#include "ui/DorvoPopupwinManager.h"

namespace dorvo {

constinit Ref<DorvoPopupwinManager> DorvoPopupwinManager::sinstance;

const Ref<DorvoPopupwinManager>& DorvoPopupwinManager::Instance() {
    if (!sinstance) sinstance = create<DorvoPopupwinManager>();
    return sinstance;
}

void DorvoPopupwinManager::describe(ClassOf<DorvoPopupwinManager>& it) {
    it.extends<DorvoManaBase>();
    it.variable("sinstance", &DorvoPopupwinManager::sinstance);
}
DORVO_CLASS(DorvoPopupwinManager);

}  // namespace dorvo
