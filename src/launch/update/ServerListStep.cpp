/*
 * Gets the text of the server list from the app's package, the cache or the network, and hands it
 * to the scripts. loadServerList picks the source, request starts a download, and the handlers for
 * its end turn a zip or a plain file into the cached list, which is checked before its version is
 * recorded. Each failure, the time-out included, goes through qonLoadError3, which starts over
 * from loadServerList until the retries are used up. The counter serverlist_loadn ties these
 * together: it chooses the address, the format and the handler of an attempt.
 */
#include "launch/update/ServerListStep.h"

#include "app/GameuiPanel.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoServices.h"
#include "core/DorvoEventEnum.h"
#include "engine/data/Json.h"
#include "engine/data/Zip.h"
#include "engine/files/Files.h"
#include "launch/Loading.h"
#include "resources/DorvoLoader.h"
#include "script/DorvoCallLuaTool.h"
#include "services/DorvoLuaIO.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

constexpr float patience = 10;  // seconds
constexpr std::int32_t zipRetries = 3, allRetries = 5;
// Scripts can read these numbers in DorvoLuaIO::loadServerListError, so a change here has to be
// made there too.
constexpr std::int32_t loaded = 2, failed = 3;  // for the scripts

// 16 << 20 is 16,777,216. It is held against the size that the archive states for the entry,
// before the entry is unpacked.
constexpr std::int64_t largestList = 16 << 20;  // bytes

std::string cachedZip() { return StringUtils::remove2Line(CacheFolder::path + "/server_list.zip"); }
std::string cachedList() { return StringUtils::remove2Line(CacheFolder::path + "/server_list.json"); }

void reportList(const std::string& funnel) {
    constexpr std::int32_t serverListEvent = 10;
    DorvoLuaIO::gameCustomBehaviourReport(serverListEvent, funnel, "", "", "");
}

/// Anybody on the way may have made the archive. So nothing else in it becomes a file, least of all a "lua.zip".
Bytes listIn(const ZipReader& archive) {
    const std::optional<std::size_t> list = archive.find("server_list.json");
    if (!list) throw FormatError("the archive has no server list");
    if (archive.entries()[*list].size > largestList) throw FormatError("the server list is too large");
    return archive.read(*list);
}

/// A hotel's login page would otherwise be kept as the list until the next version.
bool isList(const std::string& text) {
    // The parsed value is thrown away: only whether the text is JSON counts, not what it contains.
    try {
        json::parse(text);
        return true;
    } catch (const FormatError&) {
        return false;
    }
}

}  // namespace

ServerListStep::ServerListStep() : LaunchStage("Loading1") {}
ServerListStep::~ServerListStep() = default;

void ServerListStep::loadServerList() {
    trace("loadServerList");
    report("loadServerList");
    const Ref<VersionListVO>& cached = DorvoCore::clientVersion;
    // Here the list comes from the package, without any download. If it isn't valid, the retries
    // read the same text again until they run out, and then onFailed is called.
    if (DorvoCore::isTest3() || DorvoCore::noNeedUpdate) {
        cached->writeToCacheAfterUpdate3();
        const std::string text = packagedText("config/server_list");
        return isList(text) ? loadServerListEnd(text) : qonLoadError3();
    }
    // Both must hold, the same version and a readable file. Otherwise the list is downloaded.
    if (cached->server_list_version == DorvoCore::httpVersion->server_list_version)
        if (const std::string text = cachedText(cachedList()); isList(text)) return loadServerListEnd(text);
    request();
}

// The counter goes from 0 to 5: at 0, 1, 2 and 3 the zip is asked for, at 4 and 5 the plain list.
bool ServerListStep::wantsZip() const { return serverlist_loadn <= zipRetries; }

void ServerListStep::request() {
    // Both files go before the download starts, so that an old list can't be taken for the new one
    // if nothing arrives.
    Loading::deleteCached(cachedZip());
    Loading::deleteCached(cachedList());
    reportList("10");
    const bool isRetry = serverlist_loadn > 0;
    std::string url = wantsZip() ? DorvoServices::serverListURL : DorvoServices::serverListURL2;
    // Only the part after the last slash is passed on. Without a slash, rfind gives npos, adding 1
    // wraps it to 0, and the whole address is kept.
    if (DorvoCore::isTest2() && ToolUtils::isPhone()) url = innerAddress(url.substr(url.rfind('/') + 1));
    // The first attempt names the list by its version. A retry has another query, so it doesn't
    // repeat the same address.
    url += "?" + (isRetry ? freshQuery() : DorvoCore::httpVersion->server_list_version);
    const std::string path = wantsZip() ? cachedZip() : cachedList();
    trace("loadServerList222", isRetry, url, path);
    GameuiPanel::addReportURL(url);
    load(textRequest(url, path),
         {this, isRetry ? &ServerListStep::loadServerListEnd22 : &ServerListStep::loadServerListEnd2});
}

void ServerListStep::loadServerListEnd2(DorvoEvent&) {
    report("loadServerListEnd2");
    trace("loadServerList suc11");
    // No need to ask for the format: this handler serves only the first attempt, whose counter is
    // 0 and which therefore wants the zip.
    unzipServerList();
}

void ServerListStep::loadServerListEnd22(DorvoEvent&) {
    report("loadServerListEnd22");
    trace("loadServerList suc22");
    // Gives the same answer as it did in request(), because the counter changes only in
    // qonLoadError3, which drops the loader first.
    if (wantsZip())
        unzipServerList();
    else
        loadServerListEnd3();
}

void ServerListStep::unzipServerList() {
    report("unzipServerList");
    try {
        // The list is written out under the name of the plain download, so both formats go on
        // through the same file.
        Files::write(cachedList(), listIn(ZipReader::open(cachedZip())));
    } catch (const Error& error) {
        trace("the server list can't be unzipped", error.what());
        return qonLoadError3();
    }
    loadServerListEnd3();
}

void ServerListStep::loadServerListEnd3() {
    report("loadServerListEnd3");
    // Ends the time-out too, or it would later count a finished attempt as a failed one.
    stopLoading();
    loadServerListEnd4(cachedText(cachedList()));
}

void ServerListStep::loadServerListEnd4(const std::string& text) {
    report("loadServerListEnd4");
    if (!isList(text)) return qonLoadError3();
    reportList("11");
    // The version is stored only after the text has passed, so that it isn't recorded for a page
    // that is no list.
    DorvoCore::clientVersion->writeToCacheAfterUpdate3();
    loadServerListEnd(text);
}

void ServerListStep::loadServerListEnd(const std::string& text) {
    report("loadServerListEnd");
    trace("serverlist");
    // The text and the state are set before the script is called, which may read both at once.
    DorvoServices::serverListStr = text;
    DorvoLuaIO::loadServerListError = loaded;
    if (DorvoEngConfig::luaInit) DorvoCallLuaTool::callLua("GameMMLua.loadServerListEnd");
}

void ServerListStep::later_loadServerList(const Arguments&) {
    report("later_loadServerList");
    qonLoadError3();
}

void ServerListStep::qonLoadError3() {
    report("qonLoadError3");
    trace("qonLoadError3,qonLoadError3");
    stopLoading();
    reportList("12");
    DorvoCore::clientVersion->server_list_version = "-1";  // no later attempt takes the cached list
    // The counter is raised before the new attempt, so retries 1 to 5 follow the first try, six
    // attempts in all.
    if (serverlist_loadn < allRetries) {
        ++serverlist_loadn;
        return loadServerList();
    }
    onFailed();
}

/// Nobody waits for the list but the scripts.
void ServerListStep::onFailed() {
    stopLoading();
    DorvoLuaIO::loadServerListError = failed;
    sendAppEvent(DorvoEventEnum::loadServerListErrorEvent);
}

void ServerListStep::load(const Ref<ResTempData>& request, const DorvoEvent::EventCallback& then) {
    // One attempt at a time: the loader and the time-out of the last one go before new ones are
    // made.
    stopLoading();
    serverListLoader = newLoader(then, {this, &ServerListStep::onError});
    // The timer is set before the loader starts, so that a load which ends at once finds it and
    // can clear it.
    serverlist_time_n = setTimeout({this, &ServerListStep::later_loadServerList}, patience, getReportSign());
    serverListLoader->load(request);
}

void ServerListStep::stopLoading() {
    clearSetTimeout(std::exchange(serverlist_time_n, 0));
    drop(serverListLoader);
}

void ServerListStep::describe(ClassOf<ServerListStep>& it) {
    it.extends<LaunchStage>();
    it.holds(&ServerListStep::serverListLoader);
}
DORVO_CLASS(ServerListStep);

}  // namespace dorvo
