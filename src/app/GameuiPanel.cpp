/*
 * Drives a repair panel and gathers the data for a network check. Opening it offers a topic;
 * asking for a repair leads to a confirmation, and confirming starts a countdown that ends by
 * deleting downloaded data and quitting. Apart from the windows, reported addresses collect in
 * shared lists, and a check sends them together with the product, channel and player ids as one
 * JSON text.
 */
#include "app/GameuiPanel.h"

#include <algorithm>

#include "app/NetCheckJsonData.h"
#include "base/JsonSerializer.h"
#include "base/ToolUtils.h"
#include "config/DorvoLang.h"
#include "config/DorvoVer.h"
#include "core/DorvoEventEnum.h"
#include "engine/log/Log.h"
#include "engine/scene/GetOrAdd.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/events/GraphicRaycaster.h"
#include "launch/Loading.h"
#include "launch/expansion/Loading_base.h"
#include "sdk/SDK.h"
#include "sdk/SDKEventManager.h"
#include "services/NetUtils.h"
#include "ui/DorvoPanel.h"
#include "ui/GuiTools.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/DorvoText.h"

namespace dorvo {
namespace {

constexpr const char* sign = "GameuiPanel";
constexpr std::int32_t countdownSeconds = 5, backgroundOrder = 1099;

// The search runs over `known` while `reported` is what gets serialized, so both lists must grow
// and be emptied together. An address left in `known` alone would never be reported again.
void noteOnce(const std::string& address, std::vector<std::string>& known, std::vector<std::string>& reported) {
    if (std::ranges::find(known, address) != known.end()) return;
    known.push_back(address);
    reported.push_back(address);
}

}  // namespace

// Takes a maker instead of an object, because constinit allows no creation at run time during
// start-up.
constinit FirstUse<NetCheckJsonData> GameuiPanel::jsonData{+[] { return create<NetCheckJsonData>(); }};

// Closes the windows before wiring the buttons, so the panel starts with none of them open
// whatever state the scene was saved in.
void GameuiPanel::myAwake() {
    DorvoBehaviour::myAwake();
    closeRepairWindows();
    logWin()->forceHide();
    bind(xfBtn(), &GameuiPanel::onOpen);

    findDorvoChild<DorvoText>("confirmWin2/txtTitle")->setText(DorvoLang::s35);
    bind(m_btnClose4(), &GameuiPanel::onClose);
    bind(m_btnXiuFu44(), &GameuiPanel::onRepairTopic);
    bind(m_btnXiuFu55(), &GameuiPanel::onAskForRepair, DorvoLang::s36);
    bind(m_btnXiuFu555(), &GameuiPanel::onNetCheck, DorvoLang::s38);

    findDorvoChild<DorvoText>("confirmWin/txtTitle")->setText(DorvoLang::s37);
    bind(m_btnXiuFu(), &GameuiPanel::onShowConfirmation, DorvoLang::s22);
    bind(m_btnClose(), &GameuiPanel::onClose, DorvoLang::s21);
    bind(m_btnClose2(), &GameuiPanel::onClose, DorvoLang::s21);
    bind(m_btnOK(), &GameuiPanel::onConfirm, DorvoLang::s23);

    findDorvoChild<DorvoText>("uploadWin/txtTitle")->setText(DorvoLang::s37);
    m_txtInfo2()->setText(DorvoLang::s32);
    bind(m_btnXiuFu2(), &GameuiPanel::onUpload, DorvoLang::s200);
    bind(m_btnClose3(), &GameuiPanel::onRepairAtOnce, DorvoLang::s22);

    Ref<Canvas> canvas = getOrAdd<Canvas>(*bgImg());
    // The order below takes effect only when this canvas overrides the sorting of its parent.
    canvas->setOverridesSorting(true);
    canvas->setSortingOrder(backgroundOrder);
    getOrAdd<GraphicRaycaster>(*bgImg());
    listenerAppEvent(DorvoEventEnum::quitGameEvent, {this, &GameuiPanel::onClose}, sign);
}

// An empty label leaves the button's present caption alone.
void GameuiPanel::bind(const Ref<DorvoButton>& button, Handler onClick, const std::string& label) {
    if (!label.empty()) button->setLabel(label);
    button->addEventListener(DorvoEventEnum::onClickEvent, DorvoEvent::EventCallback(this, onClick));
}

// The windows ---------------------------------------------------------------------------------------------------------

void GameuiPanel::show(bool isFirst) {
    DorvoBehaviour::show(isFirst);
    if (xfBtn()) xfBtn()->sceneObject().setActive(true);
}

void GameuiPanel::hide() {
    if (hasEnded()) return;
    DorvoBehaviour::hide();
    // The windows must know it too, or they would count as open, and one that waits to be shown would still come.
    closeRepairWindows();
    logWin()->forceHide();
    setAllChildVisible(false);
}

// Names the base class's show, which bypasses this class's override and its step of activating the
// repair button.
void GameuiPanel::showUploadLog() {
    DorvoBehaviour::show();
    if (logWin()) logWin()->show();
}

void GameuiPanel::closeRepairWindows() {
    confinWin2()->forceHide();
    confinWin()->forceHide();
    bgImg()->setActive(false);
}

// A second click while the window is open is ignored, so it cannot throw the player back to the
// repair topic.
void GameuiPanel::onOpen(DorvoEvent&) {
    if (confinWin2()->isShow()) return;
    showTopic(false);
    confinWin2()->forceShow();
    bgImg()->setActive(true);
}

// Exactly one of the two action buttons stays visible: the network check when `network` is true,
// the repair otherwise. Icon and text change with it.
void GameuiPanel::showTopic(bool network) {
    const std::string atlas = "atlas2/uiloadinglogin/mainloginatlas";
    m_btnXiuFu44()->setSource(atlas + (network ? ".denglu-003" : ".denglu-001"));
    m_txtInfo3()->setText(network ? DorvoLang::s34 : DorvoLang::s33);
    (network ? m_btnXiuFu55() : m_btnXiuFu555())->forceHide();
    (network ? m_btnXiuFu555() : m_btnXiuFu55())->forceShow();
}

// The background stays active from onOpen, so only the windows are exchanged here.
void GameuiPanel::onAskForRepair(DorvoEvent&) {
    confinWin2()->forceHide();
    showUI();
    confinWin()->forceShow();
}

// Puts the confirmation window into its second layout: other heights, the warning text, and the
// close and OK pair in place of the other two buttons.
void GameuiPanel::showUI() {
    m_bg()->setSize(1, static_cast<float>(c_bgheight2));
    m_bg2()->setSize(1, static_cast<float>(c_bg2height2));
    m_txtInfo()->setText(DorvoLang::s92);
    m_btnClose2()->forceHide();
    m_btnXiuFu()->forceHide();
    m_btnClose()->forceShow();
    m_btnOK()->forceShow();
}

void GameuiPanel::onUpload(DorvoEvent&) {
    NetUtils::uploadLog(false);
    hide();
}

// The repair ----------------------------------------------------------------------------------------------------------

void GameuiPanel::onConfirm(DorvoEvent&) {
    logWin()->forceShow();
    confinWin()->forceHide();
    // A positive maxStep means a countdown is running. Going on would upload the log again and
    // start a second timer, which would make the steps pass twice as fast.
    if (maxStep > 0) return;
    NetUtils::uploadLog(false);
    // Must be set before showCountdown, which prints it.
    maxStep = countdownSeconds;
    showCountdown();
    countdownTimer_ = setInterval({this, &GameuiPanel::onTick}, 1, sign);
}

void GameuiPanel::showCountdown() { m_txtInfo2()->setText(DorvoLang::s32 + " ... " + std::to_string(maxStep)); }

// Starting from 5, the first four ticks show 4, 3, 2 and 1; the fifth reaches 0, stops the timer
// and clears. Since maxStep is then 0, a later confirmation can start a new countdown, which
// matters in the editor, where the program goes on running.
void GameuiPanel::onTick(const Arguments&) {
    if (--maxStep > 0) return showCountdown();
    clearInterval(countdownTimer_);
    m_txtInfo2()->setText(DorvoLang::s32);
    clear();
}

// Deletion comes before quitting, so that the next start no longer finds the old data.
void GameuiPanel::clear() {
    Loading_base::deleteAllVersions();  // starts take an expansion that is there unread
    Loading::removeAllCache();
    if (ToolUtils::isEditor())
        log::information("quitttttttttttttttt");
    else
        World::quit();
}

// The check of the network --------------------------------------------------------------------------------------------

void GameuiPanel::addReportURL(const std::string& url) {
    // Cuts the query off first, so "a/b?x=1" and "a/b?x=2" count as one entry, "a/b". Without a
    // question mark the whole url is kept.
    if (!url.empty()) noteOnce(url.substr(0, url.find('?')), report_urls, jsonData->url);
}

void GameuiPanel::addSocket(const std::string& host, std::int32_t port) {
    // The port is part of the entry: one host on ports 80 and 81 gives two.
    if (!host.empty()) noteOnce(host + ":" + std::to_string(port), socket_urls, jsonData->socket);
}

void GameuiPanel::clearReport() {
    report_urls.clear();
    jsonData->url.clear();
}

void GameuiPanel::clearSocket() {
    socket_urls.clear();
    jsonData->socket.clear();
}

// The ids are stored first because _netCheck reads them from there and takes no arguments.
void GameuiPanel::netCheck(const std::optional<std::string>& userId, const std::optional<std::string>& serverId) {
    game_userId = userId;
    game_serverId = serverId;
    _netCheck();
}

// Refreshes only the game part; the url and socket lists go out as gathered so far and are not
// emptied afterwards.
void GameuiPanel::_netCheck() {
    NetCheckJsonData2& game = *jsonData->game;
    game.projectId = DorvoVer::productid();
    game.projectName = DorvoVer::productName();
    game.projectVersion = DorvoVer::reportVersion();
    // Without an SDK instance the channel is sent as an empty string.
    game.channelId = SDK::instance ? SDK::instance->GetChannelCode() : "";
    game.userId = game_userId;
    game.serverId = game_serverId;
    Tolvane::SDKEventManager::CheckDomain(JsonSerializer().Serialize(jsonData.get()));
}

void GameuiPanel::describe(ClassOf<GameuiPanel>& it) {
    using Given = std::optional<std::string>;
    it.extends<DorvoBehaviour>();
    it.operation("showUploadLog", &GameuiPanel::showUploadLog);
    it.operation("netCheck", &GameuiPanel::netCheck);
    it.function("clipboardString", &GuiTools::setClipboard);
    // A missing url turns into an empty string, which addReportURL ignores; the host below is
    // treated likewise.
    it.function("addReportURL", +[](Given url) { addReportURL(url.value_or("")); });
    it.function("addSocket", +[](Given host, std::int32_t port) { addSocket(host.value_or(""), port); });
    it.function("clearReport", &GameuiPanel::clearReport);
    it.function("clearSocket", &GameuiPanel::clearSocket);
    it.field("c_bgheight1", &GameuiPanel::c_bgheight1);
    it.field("c_bg2height1", &GameuiPanel::c_bg2height1);
    it.field("c_bgheight2", &GameuiPanel::c_bgheight2);
    it.field("c_bg2height2", &GameuiPanel::c_bg2height2);
    it.variable("report_urls", &GameuiPanel::report_urls);
    it.variable("socket_urls", &GameuiPanel::socket_urls);
    it.variable("jsonData", &GameuiPanel::jsonData);
    it.variable("game_userId", &GameuiPanel::game_userId);
    it.variable("game_serverId", &GameuiPanel::game_serverId);
}
DORVO_CLASS(GameuiPanel);

}  // namespace dorvo
