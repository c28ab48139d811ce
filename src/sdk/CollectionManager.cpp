/*
 * Turns the steps of a patch download into reports of one shared patch collector, and sets the
 * switches of the behaviour collectors. A step first writes the collector's fields, then calls
 * `Report` with its state. Steps without a patch argument, such as a retry or an install, write no
 * `PatchId` and count on the one an earlier step left, so the order of calls matters.
 */
#include "sdk/CollectionManager.h"

#include "config/DorvoVer.h"
#include "sdk/CollectionContants.h"

namespace dorvo::Tolvane {

namespace {

using State = PatchCollectionContants;

/// The patch collector, with its next reports being about this patch.
PatchCollection& about(const std::string& patch) {
    PatchCollection& collector = CollectionManager::PatchCollection();
    // A number "1024", a file "1024.pkg" and an address ending in "/1024.pkg" all give "1024.pkg".
    collector.PatchId = CollectionManager::getNameByFileOrUrl(patch) + ".pkg";
    return collector;
}

void report(std::int32_t state, const std::string& extra = {}) {
    // Written each time, empty by default, so the text of an earlier report doesn't go out with
    // this one.
    CollectionManager::PatchCollection().ExtraParam = extra;
    CollectionManager::PatchCollection().Report(state);
}

}  // namespace

void CollectionManager::SetFullCollectionSwitch(const std::string& conf) {
    const bool isGiven = !conf.empty();
    const int level = isGiven ? conf[0] - '0' : 0;
    // "2" turns exception and custom on, full and step off. "0" gives level 0 and returns here, so
    // it changes nothing; only an empty text turns all off.
    if (isGiven && (level < 1 || level > 4)) return;
    GameBehaviourExceptionCollection().SetSwitch(level >= 1, isGiven);
    GameBehaviourCustomCollection().SetSwitch(level >= 2, isGiven);
    GameBehaviourFullCollection().SetSwitch(level >= 3, isGiven);
    GameBehaviourStepCollection().SetSwitch(level >= 4, isGiven);
}

std::string CollectionManager::GetIsMainLand() { return DorvoVer::code_name() == "KVRT_cn_cn" ? "1" : "0"; }

std::string CollectionManager::GetFirstReportTime() {
    // Only a non-empty time is kept. While it is empty, each call asks again.
    if (m_firstReportTime.empty()) m_firstReportTime = SDKEventManager::GetFirstReportTime();
    return m_firstReportTime;
}

std::string CollectionManager::getNameByFileOrUrl(const std::string& url) {
    // "cdn/patches/1024.pkg?v=a/b" becomes "cdn/patches/1024.pkg", then "1024.pkg", then "1024".
    // The query goes first, or its slash would count as the last folder. Without a slash, `npos +
    // 1` wraps to 0 and the whole text stays.
    const std::string path = url.substr(0, url.find('?')), file = path.substr(path.rfind('/') + 1);
    return file.substr(0, file.find('.'));
}

void CollectionManager::OnPatchDownloadStart(const std::string& patch, const std::string& url, std::int32_t eventType) {
    auto& collector = about(patch);
    collector.PatchUrl = url;
    collector.EventType = eventType;
    collector.Report(State::patch_download_start);
}

void CollectionManager::OnPatchDownloadProgress(const std::string& patch, std::int64_t size, const std::string& speed) {
    // `about` and `report` reach the same collector, so the size set here is part of the report
    // below.
    about(patch).PatchSize = size;
    report(State::patch_download_speed, speed);
}

void CollectionManager::OnPatchDownloadFinish(const std::string& patch, std::int64_t size, const std::string& url) {
    about(patch).PatchSize = size;
    // The address goes out as the extra text; `PatchUrl` stays as it was.
    report(State::patch_download_finsh, url);
}

void CollectionManager::OnPatchCrcValid(const std::string& patch, const std::string& extra) {
    about(patch);
    report(State::patch_crc_check, extra);
}

void CollectionManager::OnPatchInstallSuccess() { report(State::patch_install_success); }

void CollectionManager::OnPatchDownloadFromBreakPoint(const std::string& patch, std::int64_t startBytes) {
    about(patch);
    report(State::patch_breakpoint_start, "StartBytes:" + std::to_string(startBytes));
}

void CollectionManager::OnPatchDownloadSwitchLine(const std::string& url) {
    // Only the address changes, as the patch is still the same.
    PatchCollection().PatchUrl = url;
    report(State::patch_line_switch);
}

void CollectionManager::OnPatchDownloadRetry() { report(State::patch_download_retry); }

void CollectionManager::OnPatchDownloadError(const std::string& patch, const std::string& url,
                                             const std::string& error) {
    about(patch).PatchUrl = url;
    report(State::patch_download_failed, error);
}

void CollectionManager::OnPatchCrcValidFail(const std::string& error, bool isCrcErr, const std::string& patch,
                                            const std::string& url) {
    // Otherwise the collector keeps the patch and address it had.
    if (isCrcErr) about(patch).PatchUrl = url;
    report(State::patch_crc_valid_fail, (isCrcErr ? "PatchCrcInvalid:" : "CheckPatchesError:") + error);
}

void CollectionManager::OnPatchApplyFail() { report(State::patch_apply_fail); }

}  // namespace dorvo::Tolvane
