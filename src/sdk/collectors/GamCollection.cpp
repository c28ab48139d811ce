/*
 * Passes on a progress status unless the device has already recorded one at least as high, and
 * hands a domain to the SDK proxy.
 */
#include "sdk/collectors/GamCollection.h"

#include "engine/files/Preferences.h"
#include "engine/log/Log.h"
#include "sdk/CollectionManager.h"
#include "sdk/SDKProxyManager.h"

namespace dorvo::Tolvane {

void GamCollection::Report(std::int32_t status, bool isMutiReport) {
    log::information("GamCollection status : " + std::to_string(status) +
                     " isMutiReport : " + Value(isMutiReport).toText());
    if (!bSwitch) return;
    if (!isMutiReport) {
        // 0 means that the stored mark hasn't been read yet.
        if (localId == 0) localId = Preferences::getInt(Collection::prefs_gam_report_localid);
        // With 5 recorded, 5 and 3 stop here, while 6 is stored and sent.
        if (localId >= status) return;
        localId = status;
        Preferences::setInt(Collection::prefs_gam_report_localid, status);
    }
    Send("reportEventToGam",
         {{"status", std::to_string(status)}, {"firstReportTime", CollectionManager::GetFirstReportTime()}});
}

void GamCollection::SetGamDomain(const std::string& gamDomain) { SDKProxyManager::Set("GamHost", gamDomain); }

}  // namespace dorvo::Tolvane
