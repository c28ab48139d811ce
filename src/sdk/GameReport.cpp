/*
 * Sends a step of the start as a form post, once a row of guards and a progress check have let it
 * through. gameReportDataByDefault has advanceTo record the step in DorvoCore, then saves, then
 * lets post build the form. The time of the first report is kept both in timerNum and in
 * DorvoCore, so later reports carry the same one.
 */
#include "sdk/GameReport.h"

#include "base/GameSaveData.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "config/PackConfig.h"
#include "core/DorvoTimeUtils.h"
#include "engine/data/Checksum.h"
#include "engine/drawing/Screen.h"
#include "engine/object/Text.h"
#include "engine/platform/DeviceFacts.h"
#include "net/DorvoHttp.h"
#include "sdk/SDK.h"
#include "services/DorvoLuaIO.h"
#include "update/VersionListVO.h"

namespace dorvo {

void GameReport::gameReportDataByDefault(const std::string& id, const std::string& exp) {
    if (ToolUtils::isEditor() || !toggle_1) return;
    // Checked before anything is recorded, because post dereferences the instance without asking
    // again.
    if (!SDK::instance) return DorvoDebug::LogWarning("sdk is null");
    if (!ToolUtils::isPhone()) return;
    const std::optional<std::int32_t> step = text::to<std::int32_t>(id);
    if (!step) throw ArgumentError("the start step '" + id + "' is no number");
    if (!advanceTo(*step)) return;
    // Comes after advanceTo, which changes the values in DorvoCore, and before the post, so that
    // trouble in sending can't skip the save.
    GameSaveData::save();
    post(id, exp);
}

/// False when the step isn't to be reported.
bool GameReport::advanceTo(std::int32_t step) {
    const bool isFirst = DorvoLuaIO::isFirstInstall;
    // Both are references, so the assignments below change DorvoCore itself. A first install and a
    // later one each have their own step, time and role flag.
    std::int32_t& furthest = isFirst ? DorvoCore::reportId1 : DorvoCore::reportId2;
    std::string& storedTime = isFirst ? DorvoCore::timerNum1 : DorvoCore::timerNum2;
    // An equal step passes: with 5 as the furthest, 4 is refused, while 5 and 6 are reported.
    if (step < furthest || (isFirst ? DorvoCore::haveRoled : DorvoCore::haveRoled2)) return false;
    furthest = step;
    if (timerNum.empty()) timerNum = storedTime;
    // Only reached when neither the memory nor DorvoCore has a time; the chained assignment fills
    // both.
    if (timerNum.empty()) timerNum = storedTime = DorvoTimeUtils::xDateSeconds();
    return true;
}

void GameReport::post(const std::string& id, const std::string& exp) {
    // The address from the remote version list wins; the built-in one serves until that list is
    // there, or when it names none.
    const bool isRemote = DorvoCore::httpVersion && !DorvoCore::httpVersion->domain_gam.empty();
    const std::string url = isRemote ? DorvoCore::httpVersion->domain_gam : DorvoVer::report_url();
    if (url.empty()) return;  // this build reports to nobody

    SDK& sdk = *SDK::instance;
    const std::string mac = sdk.GetMac(), first = GameSaveData::firstSaveDataBool ? "1" : "0";
    Ref<DorvoHttp> http = create<DorvoHttp>();
    http->AddField("time", timerNum);
    http->AddField("productid", DorvoVer::productid());
    http->AddField("mac", mac);
    http->AddField("pfcode", sdk.GetChannelCode());
    http->AddField("device", sdk.GetImei());
    http->AddField("model", sdk.GetModel());
    http->AddField("resolution", std::to_string(Screen::width()) + "," + std::to_string(Screen::height()));
    http->AddField("os", getoperatingSystem());
    http->AddField("number", "");
    // International builds join the two with "#": a first save with `exp` "a" gives "1#a", other
    // builds send just "1".
    http->AddField("first", DorvoVer::isInter() ? first + "#" + exp : first);
    http->AddField("state", id);
    http->AddField("updateTime", "");
    http->AddField("appversion", DorvoVer::reportVersion());
    // Hashes the same time, product id and mac as the fields above, in this order and with the
    // salt last. A change to one of those fields has to be made here too.
    http->AddField("verifyKey",
                   checksum::md5(timerNum + DorvoVer::productid() + mac + PackConfig::GetInstance()->Report_Salt));
    http->post(url);
    DorvoDebug::Log("gameReportData post", id);
}

std::string GameReport::getoperatingSystem() {
    const std::string& system = DeviceFacts::get("operatingSystem");
    // "A/B" gives "A". Without a slash find answers npos, and substr then keeps the whole text.
    return system.substr(0, system.find('/'));
}

void GameReport::describe(ClassOf<GameReport>& it) {
    it.extends<Object>();
    it.variable("toggle_1", &toggle_1);
}
DORVO_CLASS(GameReport);

}  // namespace dorvo
