#include "sdk/collectors/BaseCollection.h"

#include "engine/files/Preferences.h"
#include "engine/platform/Application.h"

namespace dorvo::Tolvane {

BaseCollection::BaseCollection(const char* prefKey, bool isOnAtFirst) : prefKey_(prefKey) {
    bSwitch = GetSwitchConf(isOnAtFirst);
}

void BaseCollection::SetSwitch(bool isOpen, bool isImmediateEffect) {
    if (isImmediateEffect) bSwitch = isOpen;
    Preferences::setInt(prefKey_, isOpen ? 1 : 0);
}

bool BaseCollection::GetSwitchConf(bool fallback) const { return Preferences::getInt(prefKey_, fallback ? 1 : 0) != 0; }

bool BaseCollection::IsFirstLaunch() {
    if (sLaunchStatus == Launch::unknown) {
        const bool isKnown = Preferences::getText(Collection::prefs_switch_isfirstlaunch) == Application::version();
        sLaunchStatus = isKnown ? Launch::later : Launch::first;
        if (!isKnown) Preferences::setText(Collection::prefs_switch_isfirstlaunch, Application::version());
    }
    return sLaunchStatus == Launch::first;
}

}  // namespace dorvo::Tolvane
